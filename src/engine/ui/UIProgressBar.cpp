/*
 * Keeps a value from 0 to 1 and shows it by filling or widening a front picture; the slider adds a
 * thumb and takes its value from a touch. Both go through Set, which shows the new value and then
 * tells listeners. Show is virtual, so a slider's thumb moves with every change, whether it comes
 * from code or from a finger.
 */
#include "engine/ui/UIProgressBar.h"

#include <cmath>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UISystem.h"

namespace engine {

MEMBERS(UIProgressBar, front, stretches, value, Changed)
MEMBERS(UISlider, steps, thumb, track, DragFinished)

void UIProgressBar::Set(float newValue) {
    newValue = Clamp01(newValue);
    // An unchanged value, after clamping, raises no event.
    if (newValue == value) return;
    value = newValue;
    Show();
    Changed(value);
}

void UIProgressBar::OnStart() { Show(); }

void UIProgressBar::Show() {
    if (!front) return;
    if (!stretches) return front->SetFillAmount(value);
    // Read once, before this bar first changes the width; later the front's own width is already
    // the shortened one.
    if (!fullWidth) fullWidth = front->Width();
    front->SetWidth(int(std::lround(float(fullWidth) * value)));
}

void UISlider::OnEnable() {
    UICollider& collider = Object().GetOrAdd<UICollider>();
    // Enabling may happen repeatedly, so earlier listeners of this slider go first; otherwise one
    // touch would be answered twice.
    collider.Pressed.RemoveAllOf(this);
    collider.Dragged.RemoveAllOf(this);
    collider.Pressed.Add(this, [this](bool down) {
        if (down) FollowTouch();
        else DragFinished();
    });
    collider.Dragged.Add(this, [this](Vec2) { FollowTouch(); });
}

void UISlider::Show() {
    UIProgressBar::Show();
    const UIWidget* along = track ? track.Get() : front.Get();
    if (!thumb || !along) return;
    Vec3 corners[4];
    along->WorldCorners(corners);
    const Vec3 left = Lerp(corners[0], corners[1], 0.5f), right = Lerp(corners[3], corners[2], 0.5f);
    thumb->SetPosition(Lerp(left, right, value));
}

void UISlider::FollowTouch() {
    UISystem& system = GetWorld().Service<UISystem>();
    const UITouch* touch = system.CurrentTouch();
    const UIWidget* along = track ? track.Get() : front ? front.Get() : Object().widget;
    if (!touch || !touch->camera || !along) return;
    const Vec3 point = along->Object().WorldMatrix().Inverted().Point(touch->camera->ToWorld(touch->position));
    const Rect rect = along->LocalRect();
    float share = Clamp01((point.x - rect.x) / std::max(rect.width, 1.0f));
    // Snaps to the nearest of evenly spaced values, both ends included. With 5 steps a share of
    // 0.6 gives floor(2.9) / 4 = 0.5.
    if (steps > 1) share = std::floor(share * float(steps - 1) + 0.5f) / float(steps - 1);
    Set(share);
}

}  // namespace engine
