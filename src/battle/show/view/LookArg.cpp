#include "battle/show/view/LookArg.h"

#include "battle/rules/actor/IActor.h"
#include "battle/show/view/AfterImageEffect.h"
#include "engine/record/Record.h"

namespace game::ActionArg {

RECORD_OF(CreateAfterImage, Header, color, duration, fadeInDuration, fadeOutDuration, scale, scaleDuration, scaleTweenType, offset)
RECORD_OF(Rim, Header, type, duration, r, g, b, a)
RECORD_OF(SetEmissionPower, Header, from, to, duration, tweenType, pingpong)
RECORD_OF(SetScale, Header, scale, fadeInDuration, duration, fadeOutDuration)
RECORD_OF(ShowShadow, Header)
RECORD_OF(HideShadow, Header)
RECORD_OF(ColorCorrection, Header, lutTextureIndex, maskTextureIndex, blendAmount, fadeInDuration, fadeOutDuration, duration, forcePlay,
          targetCameraType)

void CreateAfterImage::OnExecute(IActor& body) const { AfterImageEffectLoader::Create(key, body, *this); }
void Rim::OnExecute(IActor& body) const {
    if (type == 0 || type == 1) body.RenderingSystem().SetRimEffectColor({r, g, b, a}, duration);
}
void SetEmissionPower::OnExecute(IActor& body) const {
    body.RenderingSystem().StartEmissionAnimation(key, from, to, duration, Ease(tweenType), pingpong);
}
void SetScale::OnExecute(IActor& body) const { body.RenderingSystem().PlayScale(scale, fadeInDuration, duration, fadeOutDuration); }
void ShowShadow::OnExecute(IActor& body) const { body.RenderingSystem().SetShadowActive(true); }
void HideShadow::OnExecute(IActor& body) const { body.RenderingSystem().SetShadowActive(false); }
void ColorCorrection::OnExecute(IActor&) const {
    ColorCorrectionEffect::Play(targetCameraType, lutTextureIndex, maskTextureIndex,
                                {blendAmount, fadeInDuration, fadeOutDuration, duration, forcePlay ? 999 : 0});
}

}  // namespace game::ActionArg
