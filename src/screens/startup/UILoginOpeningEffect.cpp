/*
 * Plays the opening of the login screen as a set of tweens that start together and are told apart
 * by their delays. OnCreate puts the parts into their first picture and remembers where the layers
 * belong; Run moves them to the last one, or has Finish set it at once. The tweens belong to this
 * component, so a new Run can cancel those of the one before.
 */
#include "screens/startup/UILoginOpeningEffect.h"

#include "core/SystemLanguageUtil.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UIWidget.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD(LoginOpeningLayer, widget, delay, duration, from)
MEMBERS(UILoginOpeningEffect, widgetBgBlack, durationBgBlackFadeIn, transBg, startScaleBg, endScaleBg, durationBgScale, layers,
        objLogoEffect, objLogoEffectKr, objLogoEffectCh, objLogoEffectJp, delayLogoEffect, logoEffectSound, delayLogoEffectSound,
        durationEffect)

void UILoginOpeningEffect::OnCreate() {
    if (widgetBgBlack) widgetBgBlack->SetAlpha(1);
    if (transBg) transBg->SetLocalScale(startScaleBg);
    for (const Ref<GameObject>& effect : {objLogoEffect, objLogoEffectKr, objLogoEffectCh, objLogoEffectJp}) Show(effect, false);
    for (const auto& layer : layers) {
        // A layer without a widget still gets an entry, so that `places[i]` goes with `layers[i]`.
        places.push_back(layer->widget ? layer->widget->Object().LocalPosition() : Vec3());
        if (layer->widget) layer->widget->SetAlpha(0);
    }
}

void UILoginOpeningEffect::Run(bool skip, Func<void()> callback) {
    Tweens& tweens = GetWorld().GetTweens();
    // Otherwise tweens of an earlier run would go on changing what Finish or the new tweens set.
    tweens.CancelAllOf(this);
    if (skip) {
        Finish();
        // When skipping, the callback runs before Run returns.
        if (callback) callback();
        return;
    }
    if (widgetBgBlack)
        tweens.Run(this, 1, 0, {.seconds = durationBgBlackFadeIn, .ease = Ease::OutQuad},
                   [black = widgetBgBlack](float alpha) { black->SetAlpha(alpha); });
    if (transBg)
        tweens.Run(this, startScaleBg, endScaleBg, {.seconds = durationBgScale, .ease = Ease::OutCubic},
                   [bg = transBg](float scale) { bg->SetLocalScale(scale); });
    for (size_t i = 0; i < layers.size(); ++i) {
        const Ptr<LoginOpeningLayer>& layer = layers[i];
        if (!layer->widget) continue;
        tweens.Run(this, 0, 1, {.seconds = layer->duration, .delay = layer->delay, .ease = Ease::OutCubic},
                   [layer, place = places[i]](float part) {
            layer->widget->SetAlpha(part);
            // The offset shrinks as the layer appears: with 40 in `from.y` it stands 40 beside its
            // place at part 0, 10 at 0.75 and exactly on it at 1.
            layer->widget->Object().SetLocalPosition(place + layer->from * (1 - part));
        });
    }
    // The effect is looked up again when the delay is over.
    if (LogoEffect()) tweens.After(this, delayLogoEffect, [this] { LogoEffect()->SetActive(true); });
    if (logoEffectSound && UIButton::playSound)
        tweens.After(this, delayLogoEffectSound, [sound = logoEffectSound] { UIButton::playSound(sound); });
    // Counted from the start of Run, not from the end of the last tween; a layer whose delay and
    // duration exceed `durationEffect` is still moving then.
    if (callback) tweens.After(this, durationEffect, std::move(callback));
}

// Sets the same end values as the tweens in Run, so a change to one has to be made in both. The
// sound is left out.
void UILoginOpeningEffect::Finish() {
    if (widgetBgBlack) widgetBgBlack->SetAlpha(0);
    if (transBg) transBg->SetLocalScale(endScaleBg);
    for (size_t i = 0; i < layers.size(); ++i)
        if (const Ref<UIWidget>& widget = layers[i]->widget) {
            widget->SetAlpha(1);
            widget->Object().SetLocalPosition(places[i]);
        }
    if (LogoEffect()) LogoEffect()->SetActive(true);
}

const Ref<GameObject>& UILoginOpeningEffect::LogoEffect() const {
    const SystemLanguageId language = Localizer::CurLanguage();
    const Ref<GameObject>& own = language == SystemLanguageId::Korean               ? objLogoEffectKr
                                 : language == SystemLanguageId::ChineseTraditional ? objLogoEffectCh
                                 : language == SystemLanguageId::Japanese           ? objLogoEffectJp
                                                                                    : objLogoEffect;
    // The general effect may be missing as well, so callers test the result.
    return own ? own : objLogoEffect;
}

}  // namespace game
