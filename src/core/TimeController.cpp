/*
 * Settles on one speed for game time out of several requests. The setters only write into one slot
 * per layer; Update then drops holds whose owner is gone, moves the fades on and takes the time of
 * the first enabled slot in enum order. A request therefore reaches TimeScale only with the next
 * Update. Holds are kept in a list of their own and reach their slot through the plain
 * SetTimeScale.
 */
#include "core/TimeController.h"

#include <algorithm>

#include "engine/base/Guard.h"
#include "engine/base/Math.h"
#include "engine/base/PerWorld.h"

namespace game {

// Settable refuses Base, so this slot stays enabled at 1 and ends the search in Update when no
// stronger layer asks.
TimeController::TimeController() { timeLayer[int(TimeLayerType::Base)].enabled = true; }

TimeController& TimeController::Instance() {
    static PerWorld<TimeController> controller;
    return *controller;
}

const TimeController::TimeLayer* TimeController::GetTimeLayer(TimeLayerType layer) const {
    // As an unsigned number a negative layer becomes huge, so one comparison refuses both ends of
    // the range.
    return uint32_t(layer) < uint32_t(TimeLayerType::Max) ? &timeLayer[int(layer)] : nullptr;
}

float TimeController::GetTimeScale(TimeLayerType layer) const {
    const TimeLayer* found = GetTimeLayer(layer);
    return found ? found->time : 1;
}

TimeController::TimeLayer* TimeController::Settable(TimeLayerType layer) {
    return layer == TimeLayerType::Base ? nullptr : const_cast<TimeLayer*>(GetTimeLayer(layer));
}

void TimeController::SetTimeScale(TimeLayerType layer, float value) {
    TimeLayer* asked = Settable(layer);
    if (!asked) return;
    // A fade left running would overwrite the new value in the next Update.
    asked->fade = {};
    asked->time = value;
    asked->enabled = value != 1;
}

void TimeController::SetTimeScale(TimeLayerType layer, float value, float fadeInDuration, float fadeOutDuration, float duration,
                                  Func<void()> endCallback) {
    TimeLayer* asked = Settable(layer);
    const auto stops = [layer](const Hold& hold) { return hold.layer == layer && hold.value == 0 && hold.owner && !hold.owner->IsDying(); };
    if (!asked || std::ranges::any_of(holds, stops)) return;
    // Update divides by the lengths of the fades, so none may be zero.
    const auto length = [](float seconds) { return seconds > 0 ? seconds : 0.01f; };
    asked->fade = {value, length(fadeInDuration), length(duration), length(fadeOutDuration), 0, true, std::move(endCallback)};
    asked->time = 1;
    asked->enabled = true;
}

void TimeController::SetTimeScaleFor(const Living& owner, TimeLayerType layer, float value) {
    const Ref<Living> holder = const_cast<Living*>(&owner);
    // An owner has one hold per layer. Removing and appending makes a repeated request the latest:
    // after A, B and A again, A's value counts.
    std::erase_if(holds, [&](const Hold& hold) { return hold.owner == holder && hold.layer == layer; });
    if (value != 1) holds.push_back({holder, layer, value});
    ApplyHolds(layer);
}

void TimeController::ApplyHolds(TimeLayerType layer) {
    float value = 1;
    for (const Hold& hold : holds)
        if (hold.layer == layer) value = hold.value;
    SetTimeScale(layer, value);
}

float TimeController::Update(float unscaledDelta) {
    // Backwards, so that erasing doesn't shift entries still to be visited.
    for (size_t i = holds.size(); i-- > 0;) {
        if (holds[i].owner && !holds[i].owner->IsDying()) continue;
        const TimeLayerType layer = holds[i].layer;
        holds.erase(holds.begin() + ptrdiff_t(i));
        ApplyHolds(layer);
    }
    for (TimeLayer& layer : timeLayer) {
        TimeLayer::Fade& fade = layer.fade;
        if (!fade.running) continue;
        fade.elapsed += unscaledDelta;
        // Negative until the way back begins. With fades of 1 s, a hold of 2 s and value 0.2, at
        // 3.5 s this is 0.5, depth is 0.5 and the layer's time 0.6.
        const float fadingOut = fade.elapsed - fade.fadeIn - fade.hold;
        if (fadingOut >= fade.fadeOut) {
            // The callback is moved out and the slot cleared before the call; clearing afterwards
            // would wipe a fade that the callback starts on this layer.
            const Func<void()> end = std::move(fade.end);
            layer = {};
            if (end) Guarded("end of a time-scale fade", end);  // it may ask for the next one
            continue;
        }
        const float depth = fadingOut > 0 ? 1 - fadingOut / fade.fadeOut : std::min(fade.elapsed / fade.fadeIn, 1.0f);
        layer.time = Lerp(1.0f, fade.value, depth);
    }
    for (const TimeLayer& layer : timeLayer)
        if (layer.enabled) return scale = layer.time;
    return scale = 1;
}

}  // namespace game
