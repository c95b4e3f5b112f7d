/*
 * Blurs what lies beneath popups through the camera of the popup layer. Showing and hiding both
 * end in Fade, which drives the camera's radius and switch by a share from 0 to 1. Tweens belong
 * to this component, so a new fade cancels the one before. Whether the blur may go depends on the
 * list of open popups.
 */
#include "ui/PopupLayer.h"

#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISystem.h"
#include "ui/UIPopupBase.h"

namespace game {
namespace {
PerWorld<Ref<PopupLayer>> _instance;
}

MEMBERS(PopupLayer, blurRadius)

PopupLayer* PopupLayer::Instance() { return _instance && !_instance->IsDying() ? _instance.Get() : nullptr; }
void PopupLayer::OnCreate() { _instance = this; }
void PopupLayer::OnDestroy() {
    // A newer layer may have registered already; the old one must not clear it.
    if (_instance == this) _instance = nullptr;
}

void PopupLayer::Fade(float from, float to, float seconds, const Ptr<Curve>& curve) {
    UICamera* camera = GetWorld().Service<UISystem>().CameraOf(LayerPopup);
    if (!camera) return;
    GetWorld().GetTweens().CancelAllOf(this);  // a running fade-out would switch a new blur off
    // The camera is held by a Ref and checked on each step, as it may go while the tween runs. At
    // a share of 0.01 or less the blur is switched off altogether.
    const auto set = [this, camera = Ref<UICamera>(camera)](float share) {
        if (!camera) return;
        camera->blurRadius = blurRadius * share;
        camera->blurs = share > 0.01f;
    };
    if (seconds <= 0) return set(to);
    set(from);
    GetWorld().GetTweens().Run(
        this, from, to, {.seconds = seconds, .ease = curve ? Ease::Curve : Ease::Linear, .curve = curve, .clock = TweenClock::Unscaled},
        set);
}

void PopupLayer::ShowBlurredBackground(float blurFadeInSec) {
    // With no `useBlur` set, the blur is allowed.
    if (!useBlur || useBlur()) Fade(0, 1, blurFadeInSec, nullptr);
}

void PopupLayer::CheckAllPopupsAndHideBlurredBackground(float blurFadeOutSec, const Ptr<Curve>& curve) {
    // One open popup that wants the blur keeps it, but if the option is off the blur goes
    // regardless.
    for (const Ref<UIPopupBase>& popup : UIPopupBase::Popups())
        if (popup && popup->useBlurredBackground && (!useBlur || useBlur())) return;
    HideBlurredBackground(blurFadeOutSec, curve);
}

void PopupLayer::BlurAgain() {
    for (const Ref<UIPopupBase>& popup : UIPopupBase::Popups())
        if (popup && popup->useBlurredBackground) return ShowBlurredBackground(0);
}

void PopupLayer::HideBlurredBackground(float blurFadeOutSec, const Ptr<Curve>& curve) {
    const UICamera* camera = GetWorld().Service<UISystem>().CameraOf(LayerPopup);
    // With no blur on, a fade from 1 would flash up a full one, so only the pending fade-in is
    // stopped.
    if (camera && camera->blurs) Fade(1, 0, blurFadeOutSec, curve);
    else GetWorld().GetTweens().CancelAllOf(this);  // of a popup that went as soon as it came
}

}  // namespace game
