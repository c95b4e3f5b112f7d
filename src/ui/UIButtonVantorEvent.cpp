/*
 * Turns the touches of a collider into events. A click starts Invoke, which tells of it a frame
 * later and ignores further clicks until then. A press starts Repeat, which tells of it at once
 * and then at intervals, until Press(false) stops it on release, on disabling or by
 * StopPressEvent.
 */
#include "ui/UIButtonVantorEvent.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISystem.h"

namespace game {

MEMBERS(UIButtonVantorEvent, onClick)
RECORD_IN(UIRepeatButtonVantorEvent, IntervalConfig, afterCnt, interval)
MEMBERS(UIRepeatButtonVantorEvent, pressEventInterval, intervalConfigs, soundType, onPress, onPressEnd)

void UIButtonVantorEvent::OnStart() {
    Object().GetOrAdd<UICollider>().Clicked.Add(this, [this] {
        if (IsActive() && !_isInvoking) GetWorld().Start(*this, Invoke());
    });
}

Routine UIButtonVantorEvent::Invoke() {
    _isInvoking = true;
    co_await NextFrame();
    _isInvoking = false;
    // It may have been disabled during the frame in between.
    if (Enabled()) onClick(Object());
}

bool IsFingerElsewhere(const UICollider& pressed) {
    UISystem& ui = pressed.GetWorld().Service<UISystem>();
    bool isHeld = false;
    for (const UITouch& touch : ui.Touches()) {
        if (!touch.down || touch.pressed != &pressed) continue;
        // One finger still on it is enough, even if another has slid off.
        if (ui.Pick(touch.position) == &pressed) return false;
        isHeld = true;
    }
    return isHeld;
}

void UIRepeatButtonVantorEvent::OnStart() {
    Object().GetOrAdd<UICollider>().Pressed.Add(this, [this](bool down) { Press(down); });
}

/// Its routine has ended with the object; who is told of a press is told of its end too.
void UIRepeatButtonVantorEvent::OnDisable() {
    if (_isPressed) Press(false);
}

void UIRepeatButtonVantorEvent::Press(bool down) {
    if (down) {
        if (_isPressed || !IsActive()) return;
        _isPressed = true;
        repeating.Stop();  // one that ended itself still waits for its next turn
        repeating = GetWorld().Start(*this, Repeat());
        return;
    }
    repeating.Stop();
    // The exchange lets onPressEnd be told once for each press, though a release may follow
    // StopPressEvent.
    if (std::exchange(_isPressed, false)) onPressEnd(Object());
}

Routine UIRepeatButtonVantorEvent::Repeat() {
    for (int count = 1; _isPressed; ++count) {
        while (IsFingerElsewhere(*Object().Get<UICollider>())) co_await NextFrame();
        onPress(Object());
        if (soundType && UIButton::playSound) UIButton::playSound(soundType);
        const float wait = IntervalAfter(count);
        // `_isPressed` stays true, so the release still tells onPressEnd.
        if (wait <= 0) co_return;
        co_await Seconds(wait + std::exchange(_rest, 0.0f));
    }
}

float UIRepeatButtonVantorEvent::IntervalAfter(int count) const {
    if (intervalConfigs.empty()) return pressEventInterval;
    // Takes the last entry that fits, so they must stand by rising afterCnt. With {1, 0.5} and {5,
    // 0.1}, counts 1 to 4 wait 0.5 seconds and later ones 0.1.
    for (size_t i = intervalConfigs.size(); i-- > 0;)
        if (intervalConfigs[i].afterCnt <= count) return intervalConfigs[i].interval;
    return 0;
}

}  // namespace game
