#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/base/Ptr.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"

namespace engine {
class UIWidget;
}

namespace game {

/// One thing that comes up by itself while the login screen opens: a part of the picture, the name, the buttons.
struct LoginOpeningLayer {
    Ref<UIWidget> widget;
    float delay = 0, duration = 0.3f;  // seconds
    Vec3 from;                         // where it comes from, beside its own place
    static const RecordType Type;
};

/// The curtain that rises over the login screen: darkness fades, the scene comes a little nearer, then one thing after the other.
class UILoginOpeningEffect : public Component {
    COMPONENT(UILoginOpeningEffect, Component)
public:
    /// `skip`: the last picture at once.
    void Run(bool skip, Func<void()> callback);

protected:
    void OnCreate() override;

private:
    void Finish();
    /// The current language's, or the general one.
    const Ref<GameObject>& LogoEffect() const;

    Ref<UIWidget> widgetBgBlack;  // over everything
    float durationBgBlackFadeIn = 1.2f;
    Ref<GameObject> transBg;
    float startScaleBg = 1.08f, endScaleBg = 1, durationBgScale = 2.5f;
    List<Ptr<LoginOpeningLayer>> layers;
    Ref<GameObject> objLogoEffect, objLogoEffectKr, objLogoEffectCh, objLogoEffectJp;  // what plays over the name, as it is written
    float delayLogoEffect = 1;
    int32_t logoEffectSound = 0;  // of the table of sounds; 0: none
    float delayLogoEffectSound = 1;
    float durationEffect = 5;

    List<Vec3> places;  // of the layers
};

}  // namespace game
