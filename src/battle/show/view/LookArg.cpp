/*
 * Lists the record fields of those steps of an action that are seen or heard, ties the steps to
 * their names, and carries them out. An OnExecute decides at most whether its step applies to this
 * actor now; the work is done by his effect, sound and rendering systems, or by shared helpers
 * such as the camera.
 */
#include "battle/show/view/LookArg.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/GameOptionExtension.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/view/AfterImageEffect.h"
#include "core/MersenneTwister.h"
#include "data/HeroRecords.h"
#include "engine/record/Record.h"

namespace game::ActionArg {

// These lists repeat the names from the header's structs, so the two have to be changed together.
RECORD_ENUM_NAMED(Effect::LoopOption, "LoopOption", CurState, Persistent, LifeTime, BuffKeepTime, MultiState, GradationTime)
RECORD_OF(Effect, Header, resourcePath, costumeResourcePathInfo, boneName, worldspace, follow, useLocalOffset, useLocalScale,
          useLocalRotation, useWorldRotation, loop, loopOption, multiStates, lifeTime, opIdx, gradationIdx, localOffset, localScale,
          localRotation, worldRotation, applyChargeGuage, alignParticleDirection, useDissolve, dissolveType, dissolveDelay,
          useCustomDissolveColor, customDissolveColor)
RECORD_OF(StopEffect, Header, resourcePath, costumeResourcePathInfo, immediate)
RECORD_IN(PlaySound, Clip, name, costumeResourcePathInfo, rate, loop, use2D)
RECORD_OF(PlaySound, Header, clips)
RECORD_OF(ShakeCamera, Header, intensity, decay, duration, force)
RECORD_OF(CreateAfterImage, Header, color, duration, fadeInDuration, fadeOutDuration, scale, scaleDuration, scaleTweenType, offset)
RECORD_OF(Rim, Header, type, duration, r, g, b, a)
RECORD_OF(SetEmissionPower, Header, from, to, duration, tweenType, pingpong)
RECORD_OF(SetScale, Header, scale, fadeInDuration, duration, fadeOutDuration)
RECORD_OF(ShowShadow, Header)
RECORD_OF(HideShadow, Header)
RECORD_OF(ColorCorrection, Header, lutTextureIndex, maskTextureIndex, blendAmount, fadeInDuration, fadeOutDuration, duration, forcePlay,
          targetCameraType)

namespace {

// Each object ties a step's type to the name given as text, which is separate from the name of the
// struct in the code.
const ActionKind<Effect> effect("Effect");
const ActionKind<StopEffect> stopEffect("StopEffect");
const ActionKind<PlaySound> playSound("PlaySound");
const ActionKind<ShakeCamera> shakeCamera("ShakeCamera");
const ActionKind<CreateAfterImage> createAfterImage("CreateAfterImage");
const ActionKind<Rim> rim("Rim");
const ActionKind<SetEmissionPower> setEmissionPower("SetEmissionPower");
const ActionKind<SetScale> setScale("SetScale");
const ActionKind<ShowShadow> showShadow("ShowShadow");
const ActionKind<HideShadow> hideShadow("HideShadow");
const ActionKind<ActionArg::ColorCorrection> colorCorrection("ColorCorrection");

}  // namespace

void Effect::OnExecute(IActor& body) const {
    // Where effects are to be simplified for this actor, the step is dropped as a whole.
    if (!GameOptionExtension::ShouldSimplifyEffect(body)) body.EffectSystem().PlayEffect(*this);
}
void StopEffect::OnExecute(IActor& body) const {
    // What to stop is named by way of his costume, as PlaySound below does it with the name of a
    // clip.
    body.EffectSystem().StopEffect(costumeResourcePathInfo.For(body.Parameter().Schema()->costume, resourcePath), immediate);
}
void PlaySound::OnExecute(IActor& body) const {
    if (clips.empty()) return;
    // One clip is drawn first, and then its own rate alone counts: if it stays silent, no other
    // takes its place. The empty list is turned away before, since it has no index to draw.
    const Clip& clip = clips[size_t(MersenneTwister::Range(0, int32_t(clips.size()) - 1))];
    if (clip.rate < 100 && clip.rate < MersenneTwister::Range(0, 99)) return;
    body.SoundSystem().PlaySound(clip.costumeResourcePathInfo.For(body.Parameter().Schema()->costume, clip.name), clip.loop, clip.use2D);
}
void ShakeCamera::OnExecute(IActor& body) const {
    CameraController* camera = CameraController::Instance();
    // Without force the picture shakes just for the actor whom the player controls or who is in
    // focus time, so that a crowd's steps don't keep the camera shaking.
    if (camera && (force || body.IsControlled() || ActorManager::Instance().IsInFocusTime(body))) camera->Shake(intensity, decay, duration);
}
void CreateAfterImage::OnExecute(IActor& body) const { AfterImageEffectLoader::Create(key, body, *this); }
void Rim::OnExecute(IActor& body) const { ShowRim(body, type, {r, g, b, a}, duration); }
void SetEmissionPower::OnExecute(IActor& body) const {
    // The record holds the tween as a bare number, which becomes an Ease only here.
    body.RenderingSystem().StartEmissionAnimation(key, from, to, duration, Ease(tweenType), pingpong);
}
void SetScale::OnExecute(IActor& body) const { body.RenderingSystem().PlayScale(scale, fadeInDuration, duration, fadeOutDuration); }
void ShowShadow::OnExecute(IActor& body) const { body.RenderingSystem().SetShadowActive(true); }
// Neither shadow step has a duration, so hiding lasts past this step until something such as
// ShowShadow switches it on again.
void HideShadow::OnExecute(IActor& body) const { body.RenderingSystem().SetShadowActive(false); }
void ColorCorrection::OnExecute(IActor& body) const {
    // Whoever stands in a screen has no picture of his own that could change, and the game's isn't his.
    if (!body.HasTag(ModelViewerActor))
        ColorCorrectionEffect::Play(targetCameraType, lutTextureIndex, maskTextureIndex,
                                    {blendAmount, fadeInDuration, fadeOutDuration, duration, forcePlay ? 999 : 0});
}

}  // namespace game::ActionArg
