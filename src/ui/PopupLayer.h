#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"
#include "engine/object/Tween.h"

namespace game {

/// Holds the topmost popup and its tooltips, seen by the camera of layer 22, and can blur all that lies beneath.
class PopupLayer : public Component {
    COMPONENT(PopupLayer, Component)
public:
    static PopupLayer* Instance();

    void ShowBlurredBackground(float blurFadeInSec);
    /// Unless an open popup still wants it.
    void CheckAllPopupsAndHideBlurredBackground(float blurFadeOutSec, const Ptr<Curve>& curve);
    void HideBlurredBackground(float blurFadeOutSec, const Ptr<Curve>& curve);
    /// After something that had to be seen clearly: as open popups want it.
    void BlurAgain();

    /// The player's option for the blur; low memory switches it off too. Set by the options.
    static inline Func<bool()> useBlur;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void Fade(float from, float to, float seconds, const Ptr<Curve>& curve);
    float blurRadius = 7;
};

}  // namespace game
