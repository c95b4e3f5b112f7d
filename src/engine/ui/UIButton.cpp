#include "engine/ui/UIButton.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"

namespace engine {

MEMBERS(UIButton, OnClick, pressedScale, sound, scaled, usable)

void UIButton::OnEnable() {
    UICollider* collider = Object().Get<UICollider>();
    if (!collider) collider = &Object().Add<UICollider>();
    collider->Pressed.RemoveAllOf(this);
    collider->Clicked.RemoveAllOf(this);
    collider->Pressed.Add(this, [this](bool down) { Press(down); });
    collider->Clicked.Add(this, [this] {
        if (!Enabled()) return;
        if (usable) OnClick();
        else OnRefused();
    });
}

void UIButton::OnDisable() {
    if (!pressed) return;
    pressed = false;
    GameObject& target = scaled ? *scaled : Object();
    GetWorld().GetTweens().CancelAllOf(this);
    target.SetLocalScale(restScale);
}

void UIButton::SetUsable(bool value) { usable = value; }

void UIButton::Press(bool down) {
    if (down == pressed || (down && !usable)) return;
    const Ref<GameObject> target = scaled ? scaled.Get() : &Object();
    Tweens& tweens = GetWorld().GetTweens();
    if (down && !tweens.IsAnyRunning(this)) restScale = target->LocalScale();
    pressed = down;
    if (down && sound >= 0 && playSound) playSound(sound);
    tweens.CancelAllOf(this);
    const Vec3 from = target->LocalScale(), to = down ? restScale * pressedScale : restScale;
    tweens.Run(this, 0, 1, {.seconds = 0.08f, .ease = Ease::OutQuad, .clock = TweenClock::Unscaled},
               [target, from, to](float t) { target->SetLocalScale(t == 1 ? to : Lerp(from, to, t)); });
}

}  // namespace engine
