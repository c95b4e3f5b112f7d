/*
 * Turns presses and clicks of the collider on its object into a button's behaviour. Press either
 * sinks the children or shrinks the target by a tween, and ShowState picks sprite and caption
 * colour from `usable` and `sunk`. The look at rest is saved before it changes and put back later.
 */
#include "engine/ui/UIButton.h"

#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICollider.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"

namespace engine {

MEMBERS(UIButton, OnClick, pressedScale, sound, scaled, usable, pressedSprite, disabledSprite, caption, disabledColor)
MAY_LACK(UIButton, scaled, caption)

void UIButton::OnEnable() {
    UICollider* collider = Object().Get<UICollider>();
    if (!collider) collider = &Object().Add<UICollider>();
    // Removed first, so that enabling again doesn't leave two handlers.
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
    if (!pressedSprite.empty()) return Sink(false);
    GameObject& target = scaled ? *scaled : Object();
    // Cancelled before the scale is set, or a running tween would write over it.
    GetWorld().GetTweens().CancelAllOf(this);
    target.SetLocalScale(restScale);
}

void UIButton::SetUsable(bool value) {
    usable = value;
    if (!usable && sunk) Sink(false);
    ShowState();
}

/// The sprite and the caption's colour that belong to how the button is now.
void UIButton::ShowState() {
    const bool gray = !usable && !disabledSprite.empty();
    if (restSprite.empty() && !gray && !sunk) return;  // still as the template made it
    UISprite* sprite = Object().Get<UISprite>();
    if (!sprite) return;
    // Saved only on leaving rest. From sunk to grey, the pressed sprite would otherwise be taken
    // for the one at rest.
    if (restSprite.empty()) {
        restSprite = sprite->Sprite();
        if (caption) restColor = caption->GetColor();
    }
    sprite->SetSprite(gray ? disabledSprite : sunk ? pressedSprite : restSprite);
    if (caption) caption->SetColor(gray ? disabledColor : restColor);
    // Empty means at rest, so a sprite set in the meantime is picked up next time.
    if (!gray && !sunk) restSprite = nullptr;
}

void UIButton::Sink(bool down) {
    // Keeps the moves in pairs; two sinks in a row would shift the children for good.
    if (sunk == down) return;
    sunk = down;
    for (const auto& child : Object().Children())
        child->SetLocalPosition(child->LocalPosition() + Vec3{0, down ? -SinkDepth : SinkDepth, 0});
    ShowState();
}

void UIButton::Press(bool down) {
    // A release passes even when not usable, so a button disabled while held comes up again.
    if (down == pressed || (down && !usable)) return;
    const Ref<GameObject> target = scaled ? scaled.Get() : &Object();
    Tweens& tweens = GetWorld().GetTweens();
    // In the middle of a tween the scale is not the one at rest, and quick presses would shrink
    // the button further each time.
    if (down && !tweens.IsAnyRunning(this)) restScale = target->LocalScale();
    pressed = down;
    if (down && sound >= 0 && playSound) playSound(sound);
    if (!pressedSprite.empty()) return Sink(down);
    tweens.CancelAllOf(this);
    const Vec3 from = target->LocalScale(), to = down ? restScale * pressedScale : restScale;
    tweens.Run(this, 0, 1, {.seconds = 0.08f, .ease = Ease::OutQuad, .clock = TweenClock::Unscaled},
               [target, from, to](float t) { target->SetLocalScale(t == 1 ? to : Lerp(from, to, t)); });
}

}  // namespace engine
