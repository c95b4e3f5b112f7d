/*
 * Shows the time left until a given tick as a number and a bar. OnUpdate compares the end with
 * Now() instead of adding up frames, and a duration of 0 keeps it idle.
 */
#include "screens/room/UIRoomCountdown.h"

#include <algorithm>

#include "core/TimeUtil.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIRoomCountdown, labelCountdown, barCountdown)

void UIRoomCountdown::Run(int64_t from, int32_t newDuration, Func<void()> newDone) {
    Object().SetActive(newDuration > 0);
    duration = std::max(0, newDuration);
    end = from + duration;
    done = std::move(newDone);
    // No count of seconds is -1, so the first Show after this draws in any case.
    shown = -1;
    if (duration > 0) Show(end - Now());
}
void UIRoomCountdown::Stop() {
    duration = 0;
    done = nullptr;
    if (labelCountdown) labelCountdown->SetText("-");
    if (barCountdown) barCountdown->Set(1);
}

void UIRoomCountdown::OnUpdate() {
    if (duration == 0) return;
    const int64_t left = end - Now();
    Show(left);
    if (left > 0) return;
    // Put out before the call, with `done` already taken, so that it is told once and may itself
    // call Run.
    duration = 0;
    if (const auto then = std::exchange(done, nullptr)) then();
}

void UIRoomCountdown::Show(int64_t left) {
    // Cut off to whole seconds: 2999 ms shows 2, and the last second shows 0.
    const int64_t seconds = std::max<int64_t>(0, left) / 1000;
    if (std::exchange(shown, seconds) == seconds) return;
    Write(labelCountdown, Format("{0}", seconds));
    if (barCountdown) barCountdown->Set(std::clamp(float(left) / float(duration), 0.0f, 1.0f));
}

}  // namespace game
