/*
 * Runs a timed gauge and reports its outcome once. Begin starts the countdown and the sound,
 * OnUpdate advances it by the world clock, and End closes it, whether time ran out or it was cut
 * short by Cancel or by disabling.
 */
#include "screens/adventure/field/UIAdventureGatheringState.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIAdventureGatheringState, labelText, labelProgress, progress)

bool UIAdventureGatheringState::Begin(const String& text, float duration, Func<void(bool)> callback) {
    if (_began) return false;
    Object().SetActive(true);
    Write(labelText, text);
    if (progress) progress->Set(0);
    _began = true;
    _timer = _duration = duration;
    _callback = std::move(callback);
    UISoundTable::PlaySound(UISoundType::CollectingGauge, true);
    return true;
}

void UIAdventureGatheringState::OnUpdate() {
    if (!_began) return;
    _timer -= GetWorld().Clock().delta;
    // With a duration of 2 and 0.5 left, share is 0.75 and the label reads 75%.
    const float share = std::clamp(1 - _timer / _duration, 0.0f, 1.0f);
    if (labelProgress) labelProgress->SetText(String(std::to_string(int(share * 100 + 0.5f)) + "%"));
    if (progress) progress->Set(share);
    if (_timer <= 0) End(true);
}

void UIAdventureGatheringState::End(bool success) {
    // The flag is cleared first because SetActive(false) below can reach OnDisable, whose Cancel
    // must then find nothing to end.
    if (!std::exchange(_began, false)) return;
    UISoundTable::StopSound(UISoundType::CollectingGauge);
    // Moved out before the call, so the callback may begin another gathering.
    const auto told = std::exchange(_callback, nullptr);
    Object().SetActive(false);
    if (told) told(success);
}

}  // namespace game
