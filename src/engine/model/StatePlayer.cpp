/*
 * Runs a model's states as a small stack of layers, the newest on top and the bottom one fully
 * shown. A request or an exit waits in `wanted` until the next Step, which enters it, moves the
 * layers on, drops those hidden by a finished fade and then looks for a way out. Tell comes
 * afterwards and reports what lies between `told` and `time`; `entries` changes with each entry,
 * which is how it notices that a listener has altered the layers.
 */
#include "engine/model/StatePlayer.h"

#include <algorithm>

namespace engine {

void StatePlayer::SetModel(const Model* value) {
    model = value;
    count = 0;
    wanted = -1;
    entryUntold = false;
    ++version;
    // Counted even if the new model has no states: a Tell that is under way must stop using the
    // old layers.
    ++entries;
    if (model && !model->states.empty()) Enter(0, 0);
}

bool StatePlayer::Play(std::string_view name, float normalizedTime) {
    const int state = model ? model->FindState(name) : -1;
    if (state < 0) return false;
    wanted = -1;
    Enter(state, 0);
    Layer& layer = layers[0];
    layer.time = std::max(normalizedTime, 0.0f) * model->states[size_t(state)].length;
    // Starting in the middle skips earlier events: 0.5 of a 2 s state sets both times to 1. From
    // 0, `told` stays -1 and events at time 0 still fire.
    if (layer.time > 0) layer.told = layer.time;
    return true;
}

bool StatePlayer::CrossFade(std::string_view name, float seconds) {
    const int state = model ? model->FindState(name) : -1;
    if (state < 0) return false;
    wanted = state;
    wantedFade = seconds;
    return true;
}

void StatePlayer::Enter(int state, float fade) {
    if (fade <= 0) {
        count = 0;
    } else if (count == MostLayers) {  // faded so often that the oldest hardly shows
        std::copy(layers + 1, layers + count, layers);
        --count;
        // The bottom layer has nothing to fade in over, so it must count as full.
        layers[0].faded = 1;
    }
    layers[count] = Layer();
    layers[count].state = state;
    layers[count].fade = fade;
    layers[count].faded = count ? 0.0f : 1.0f;
    ++count;
    entryUntold = true;
    ++entries;
    ++version;
}

void StatePlayer::Step(float seconds) {
    if (!count) return;
    // Stands before the test for zero time, so that Step(0) takes up a request too.
    if (wanted >= 0) {
        const int state = wanted;
        wanted = -1;
        Enter(state, wantedFade);
    }
    const float passed = seconds * speed;
    if (passed == 0) return;
    ++version;
    for (int i = 0; i < count; ++i) Advance(layers[i], passed);
    for (int i = count - 1; i > 0; --i) {
        if (layers[i].faded < 1) continue;
        std::copy(layers + i, layers + count, layers);
        count -= i;
        break;
    }
    AskForExit();
}

void StatePlayer::Advance(Layer& layer, float seconds) {
    const ModelState& state = model->states[size_t(layer.state)];
    layer.time += seconds;
    if (state.loop && layer.time < 0 && state.length > 0) {
        layer.time += std::ceil(-layer.time / state.length) * state.length;
        layer.told = layer.time;  // turns after the start are counted anew
    }
    layer.time = std::max(layer.time, 0.0f);
    constexpr float Long = 600;  // after days a float takes no more of a frame's time: the figure would stand still
    if (state.loop && layer.time > Long && state.length > 0) {
        // Whole turns are taken off both times, reckoned from `told` so that untold events stay
        // ahead: with length 2, told 601 and time 601.5 lose 598 and become 3 and 3.5.
        const float turns = std::max(std::floor((layer.told < 0 ? layer.time : layer.told) / state.length) - 1, 0.0f) * state.length;
        layer.time -= turns;
        if (layer.told >= 0) layer.told -= turns;
    }
    if (!state.loop) layer.time = std::min(layer.time, state.length);
    if (seconds < 0) layer.told = std::min(layer.told, layer.time);
    // The division never meets a fade of 0: Enter empties the stack for that, and a first layer
    // begins at 1.
    if (layer.faded < 1) layer.faded = std::min(layer.faded + std::abs(seconds) / layer.fade, 1.0f);
}

void StatePlayer::AskForExit() {
    if (speed < 0) return;
    const Layer& top = layers[count - 1];
    const ModelState& state = model->states[size_t(top.state)];
    for (const ModelExit& exit : state.exits) {
        if (exit.atEnd && top.time < state.length) continue;
        if (!exit.parameter.empty() && GetBool(exit.parameter) != exit.value) continue;
        wanted = exit.to;
        wantedFade = exit.fade;
        return;
    }
}

void StatePlayer::Tell(AnimationListener& listener) {
    if (!count) return;
    const uint32_t told = entries;
    if (entryUntold) {
        entryUntold = false;
        listener.OnStateEntered(model->states[size_t(layers[count - 1].state)]);
    }
    // Of several fades on top of each other only the last two states still count.
    for (int i = std::max(count - 2, 0); i < count && entries == told; ++i) TellEvents(layers[i], listener);
}

void StatePlayer::TellEvents(Layer& layer, AnimationListener& listener) {
    if (layer.time <= std::max(layer.told, 0.0f)) return;
    const ModelState& state = model->states[size_t(layer.state)];
    const float from = layer.told, to = layer.time;
    layer.told = to;
    if (state.events.empty()) return;
    const uint32_t told = entries;
    const float length = std::max(state.length, 0.001f);
    // Length 2, told 3.5, time 4.5: rounds 1 and 2 are tried, and an event at 0.3 fires for 4.3
    // but not for 2.3.
    const int first = from < 0 ? 0 : int(from / length), last = state.loop ? int(to / length) : 0;
    for (int round = first; round <= last; ++round)
        for (const ModelEvent& event : state.events) {
            const float at = float(round) * length + event.time;
            if (at <= from || at > to) continue;
            listener.OnAnimationEvent({event.function, event.text, &state});
            // The layers may have been moved or emptied, so `layer` need no longer stand for this
            // state.
            if (entries != told) return;
        }
}

const ModelState* StatePlayer::Current() const { return count ? &model->states[size_t(layers[count - 1].state)] : nullptr; }

float StatePlayer::NormalizedTime() const {
    const ModelState* state = Current();
    return state && state->length > 0 ? Seconds() / state->length : 0;
}

void StatePlayer::SetBool(std::string_view name, bool value) {
    for (Parameter& parameter : parameters) {
        // Slots fill from the front and aren't given back, so meeting an empty one means that the
        // name is new.
        if (parameter.name.empty()) parameter.name = name;
        if (parameter.name != name) continue;
        parameter.value = value;
        return;
    }
}

bool StatePlayer::GetBool(std::string_view name) const {
    for (const Parameter& parameter : parameters)
        if (parameter.name == name) return parameter.value;
    return false;
}

}  // namespace engine
