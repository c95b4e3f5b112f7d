/*
 * Carries out what a story timeline's items do when their moment comes: speech, narration, sounds,
 * effects, game speed, camera work and the fighters' animation. The timeline calls Fire, and on
 * some items Process with the seconds passed, Reverse or Stopped; the item then hands its fields
 * to a manager, a camera or an actor. What lasts, such as a looping sound or a spawned effect, is
 * kept in a field so that a later call can end it. Only speech steers the timeline itself: it
 * pauses it, and a callback plays it on.
 */
#include "battle/show/scene/CutsceneItems.h"

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/skill/ActionSystem.h"
#include "battle/rules/stage/Prop.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraShake.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/scene/CutsceneEvent.h"
#include "battle/show/scene/CutsceneObjects.h"
#include "battle/show/scene/UICutsceneFrame.h"
#include "battle/show/speech/SpeechConfig.h"
#include "core/TimeController.h"
#include "data/RaceUtil.h"
#include "data/tables/BattleTables.h"
#include "data/tables/SceneTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "sound/SoundManager.h"
#include "text/CutsceneDescTool.h"
#include "text/Localizer.h"
#include "ui/UILoader.h"
#include "ui/UIScrollingText.h"
#include "ui/resource/OwnLook.h"

namespace game {

// These lists name the fields that a scene configures. Run-time state, such as reading, looping,
// shown, previousTimescale, _prevCam and _curOrder, stays out of them.
MEMBERS(ShowSpeechAction, speechType, raceType, speaker, customName, msg, waitForInput, goesOn, animationStateName, facialName,
        isUnknownSpeaker, clickToNext, dontUseAutoJump)
MEMBERS(ShowNarrationEvent, narrationType, msg, fadeInTime, keepTime, fadeOutTime)
MEMBERS(ShowSpeechBalloonEvent, bgType, target, text, labelSize, duration, widthOffset, heightOffset, hideBg, atlasName, sprName, sprScale)
MEMBERS(ShowScrollingTextEvent, text, range, scrollSpeed, fadeOutTime, fadeInTime, spawnDelay)
MEMBERS(PlaySoundEvent, clip, loop, volume)
MEMBERS(ShowEffectEvent, figure, boneName, effect)
MEMBERS(TimeControlEvent, TimeScale)
MEMBERS(HidePlayerTeamEvent)
MEMBERS(ShowPlayerTeamEvent)
MEMBERS(AttachCutsceneCameraTarget, cutsceneTargetViewer, attachTo, interpolateTime)
MEMBERS(DetachCutsceneCameraTarget, cutsceneTargetViewer)
MEMBERS(CameraShakeEvent, cutsceneCamera, intensity, increaseTime, keepTime, decreaseTime)
MEMBERS(ColorCorrectionAction, lutTexture, blendAmount, fadeInDuration, fadeOutDuration)
MEMBERS(ActorItem, actor)
MEMBERS(PlayActorDissolve, actor, dissolveName)
MEMBERS(ChangeStateCharacterEvent, NormalizedAnimTime, Speed, Name, FacialName, DestroyAfterDie, EffectOff)
MEMBERS(ChangeCharacterStatesInSeq, actor, animationNames)
MEMBERS(BreakFracturedObjectEvent, fracturedObjectRoot, explosionPower)

void ShowSpeechAction::Fire(Timeline& timeline) {
    // Left before the pause, as no line would be there to end it.
    if (speechType == SpeechType::Empty) return;
    // The pause has to come before Say, because Say calls Play at once when the line can't be
    // shown. The other way round the scene would stand still with nothing to wait for.
    if (waitForInput) timeline.Pause();
    const auto goOn = [](Timeline& scene) { scene.Play(); };
    // Somebody who still lies on the ground rises first and gives thanks. GetUp returns a key only
    // the first time, so his later lines go straight to msg.
    HelpedUp* fallen = speaker ? speaker->Get<HelpedUp>() : nullptr;
    const String onGettingUp = fallen ? fallen->GetUp() : String(Empty);
    if (onGettingUp.empty()) return Say(timeline, msg, goOn);
    // Two lines in a row: when the thanks have been read, the callback says msg, and only the
    // callback of msg plays the scene on.
    Say(timeline, onGettingUp, [self = Ref<ShowSpeechAction>(this), goOn](Timeline& scene) {
        if (self) self->Say(scene, self->msg, goOn);
    });
}

void ShowSpeechAction::Say(Timeline& timeline, const String& key, Func<void(Timeline&)> then) {
    // It may run long after Fire, so it holds Refs and checks them: the item or the scene can be
    // gone by then.
    const auto read = [self = Ref<ShowSpeechAction>(this), scene = Ref<Timeline>(&timeline), then = std::move(then)](Speech&) {
        // A touch can come before the time is up. If the routine ran on, its Hide would close
        // whatever line is shown next.
        if (self) self->reading.Stop();
        UICutsceneFrame::PointAt(nullptr);
        // A scene that has been stopped while the line was open must not be started again by its
        // callback.
        if (scene && scene->GetState() != Timeline::State::Inactive) then(*scene);
    };
    if (!SpeechManager::Instance().Show(MakeParam(key), read)) return timeline.Play();  // nobody can say it, and nobody waits
    UICutsceneFrame::PointAt(speaker.Get());
    if (goesOn) reading = GetWorld().Start(*this, GoOnWhenRead(key));
}

SpeechParam ShowSpeechAction::MakeParam(const String& key) const {
    // A role on the speaker's own object goes before the item's raceType. Either number holds race
    // and costume together; costume 0 means none was asked for, and OwnLook chooses it.
    const CutsceneRaceTypeObject* role = speaker ? speaker->Get<CutsceneRaceTypeObject>() : nullptr;
    const auto who = RaceTypeUtil::SplitRaceAndCostumeType(role ? role->raceType : raceType);
    SpeechParam param;
    param.type = speechType;
    param.race = who.raceType;
    param.costume = who.costumeType != 0 ? who.costumeType : OwnLook::CostumeOf(who.raceType);
    param.localKey = key;
    param.duration = duration;
    param.waitForInput = waitForInput;
    param.animationStateName = animationStateName;
    param.facialName = facialName;
    param.customActorName = customName;
    param.isUnknownSpeaker = isUnknownSpeaker;
    param.clickToNext = clickToNext;
    param.dontUseAutoJump = dontUseAutoJump;
    return param;
}

// Takes the key by value: the routine sleeps while the caller's string may already be gone.
Routine ShowSpeechAction::GoOnWhenRead(String key) {
    const CutsceneSpeechDelayConfig* pace = CutsceneDescTool::CurSpeechDelay();
    const String words = Localizer::LT(key.View());
    // 40 characters at 20 per second take 2 seconds to appear. Without a configured pace, or with
    // 0 characters per second, 1 second is taken, which also avoids a division by zero.
    const float typing = pace && pace->charsPerSec > 0 ? float(words.Length16()) / float(pace->charsPerSec) : 1;
    // Whoever reads slowly, or looks at the figures, loses no line: a touch goes on at once, and who leads the company is there to touch.
    const bool isLookedOn = GameOptionManager::Instance().AutoBattleMode() == AutoBattleModeType::FullAuto;
    const float unhurried = isLookedOn ? 4 : 12;
    // Without a configured pace this is 1 + 4 * 2 = 9 seconds in full auto battle, and 1 + 12 * 2
    // = 25 seconds otherwise.
    co_await Seconds(typing + unhurried * (pace ? pace->CalcWaitDelay(words) : 2));
    SpeechManager::Instance().Hide();
}

void ShowNarrationEvent::Fire(Timeline&) {
    // The time is measured on the localized words, though Show is given msg itself. The result
    // stays in keepTime, so a later Fire takes it as it is.
    if (keepTime == 0) keepTime = SpeechConfig::GetNarrationDurationInCutscene(CutsceneDescTool::GetLocalizedMsg(msg));
    NarrationManager::Instance().Show(narrationType, nullptr, msg, fadeInTime, fadeOutTime, keepTime, nullptr);
}

void ShowSpeechBalloonEvent::Fire(Timeline&) {
    if (!target) return;
    SpeechBalloonParam param;
    param.bgType = bgType;
    param.followTransform = target;
    param.speaker = target->Get<IActor>();
    param.widthOffset = widthOffset;
    param.heightOffset = heightOffset;
    param.hideBg = hideBg;
    param.stayDuration = duration;
    // A picture has no words to measure, so this way ends before the reading time is worked out,
    // and a duration of 0 is passed on unchanged.
    if (!sprName.empty()) {
        param.atlas = UILoader::LoadAtlas("UI/Atlas/" + atlasName);
        param.sprName = sprName;
        param.sprScale = sprScale;
        SpeechBalloonManager::Instance().ShowSprite(param);
        return;
    }
    param.msg = CutsceneDescTool::GetLocalizedMsg(text);
    param.labelSize = labelSize;
    // Needs param.msg, so it has to follow the line that localizes the text. A duration other than
    // 0 is kept.
    if (duration == 0) param.stayDuration = SpeechConfig::GetBalloonDurationInCutscene(param.msg);
    SpeechBalloonManager::Instance().Show(param);
}

void ShowScrollingTextEvent::Fire(Timeline&) {
    // Without the scrolling text's UI the item is passed over. The values in braces go by
    // position, and fadeOutTime stands before fadeInTime.
    if (UIScrollingText* lines = UIScrollingText::Instance())
        lines->Play({range, scrollSpeed, fadeOutTime, fadeInTime, spawnDelay, Localizer::LT(text.View())});
}

void PlaySoundEvent::Fire(Timeline&) {
    const Ptr<SoundHandle> played = SoundManager::Instance().Play2D(clip, loop, volume);
    // Only a loop is remembered. A sound that plays once ends by itself, and stopping the scene
    // doesn't cut it off.
    if (loop) looping = played;
}
void PlaySoundEvent::FadeOut() {
    // Both Stopped and OnDestroy come here. Emptying the field first lets the second call find
    // nothing to do.
    const Ptr<SoundHandle> ends = std::exchange(looping, nullptr);
    if (!ends || !SoundManager::HasInstance()) return;
    // The tween belongs to the SoundManager, not to this item, which may be destroyed while the
    // sound still fades. The lambdas hold the handle by value for the same reason, and the
    // unscaled clock keeps the fade at a quarter of a second when the scene runs slowly.
    GetWorld().GetTweens().Run(&SoundManager::Instance(), ends->Volume(), 0,
                               {.seconds = 0.25f, .clock = TweenClock::Unscaled, .done = [ends] { ends->Stop(); }},
                               [ends](float now) { ends->SetVolume(now); });
}

void ShowEffectEvent::Fire(Timeline&) {
    shown = figure ? EffectLoader::SpawnPoolingEffectByPath(effect) : nullptr;
    if (!shown) return;
    // The figure's own position serves when no socket hangs on the named bone. If several do, the
    // last one in the list decides.
    Vec3 place = figure->Object().Position();
    if (const Model* model = figure->GetModel())
        for (const Socket& socket : model->sockets)  // what is held hangs on the bone that the action names
            if (socket.bone == model->FindBone(boneName.View())) place = figure->SocketPosition(socket.name.View());
    shown->SetForceLayer(figure->Object().Layer());
    shown->Object().SetPosition(place);
    shown->Object().SetRotation(figure->Object().Rotation());
}
void ShowEffectEvent::Stopped(Timeline&) {
    // The effect may have gone back to its pool before the scene stops; only one that is still out
    // is despawned.
    if (shown && EffectLoader::IsSpawned(&shown->Object())) shown->Despawn();
    shown = nullptr;
}

void TimeControlEvent::Fire(Timeline& timeline) {
    // Read before the new scale is set, for Reverse. If the scene ran at 0.5 and this item sets
    // 0.2, Reverse goes back to 0.5, while Stopped always goes to 1.
    previousTimescale = TimeController::Instance().GetTimeScale(TimeLayerType::Cutscene);
    Set(timeline, TimeScale);
}
/// The scene holds it, not the moment: a later one can bring back the usual speed.
void TimeControlEvent::Set(Timeline& timeline, float scale) {
    TimeController::Instance().SetTimeScaleFor(timeline, TimeLayerType::Cutscene, scale);
}

// ---- the company, and the camera ----

void HidePlayerTeamEvent::Show(bool isThere) {
    // Without a stage or a group that the player controls there is nobody to show or hide. Slots
    // of the group can be empty, too.
    const Stage* stage = Stage::Instance();
    if (!stage || !stage->ControlGroup()) return;
    for (const auto& hero : stage->ControlGroup()->Actors())
        if (hero) isThere ? hero->Show() : hero->Hide();
}

void AttachCutsceneCameraTarget::Fire(Timeline&) {
    if (!cutsceneTargetViewer || !cutsceneTargetViewer->target || !attachTo) return;
    CutsceneTarget& target = *cutsceneTargetViewer->target;
    const GameObject& eye = cutsceneTargetViewer->Object();
    // A viewer that is off hasn't been turning to its target, which may be anywhere. The target is
    // put straight ahead, as far away as attachTo, so that the view doesn't jump when the viewer
    // goes on. An unturned eye at the origin with attachTo at (3, 0, 4) gets its target at (0, 0,
    // -5).
    if (!cutsceneTargetViewer->Enabled()) {
        const Vec3 ahead = Rotate(eye.Rotation(), {0, 0, -1});
        target.Object().SetPosition(eye.Position() + ahead * Length(attachTo->Position() - eye.Position()));
        cutsceneTargetViewer->SetEnabled(true);
    }
    // Comes last, because StartFollow takes the target's present position as the start of its
    // glide.
    target.StartFollow(attachTo.Get(), interpolateTime);
}
void DetachCutsceneCameraTarget::Fire(Timeline&) {
    if (!cutsceneTargetViewer) return;
    if (cutsceneTargetViewer->target) cutsceneTargetViewer->target->StopFollow();
    // With the viewer off, the next attach sets its target ahead of the camera again and starts
    // from the view of that moment.
    cutsceneTargetViewer->SetEnabled(false);
}

void CameraShakeEvent::Fire(Timeline&) {
    if (!cutsceneCamera) return;
    // One CameraShake serves each camera, so a second event overwrites the settings of the first.
    // All of them are set before StartShake.
    CameraShake& shake = cutsceneCamera->Object().GetOrAdd<CameraShake>();
    shake.target = &cutsceneCamera->Object();
    shake.intensity = intensity;
    shake.increaseTime = increaseTime;
    shake.keepTime = keepTime;
    shake.decreaseTime = decreaseTime;
    shake.StartShake();
}

void ColorCorrectionAction::Process(Timeline&, float seconds) {
    const auto ramp = [](float passed, float whole) { return whole <= 0 ? 1 : std::clamp(passed / whole, 0.0f, 1.0f); };
    // The smaller ramp counts, so the colours swell at the start and fade at the end. With a
    // duration of 10, a fade-in of 2 and a fade-out of 4, the share is 0.5 at second 1, 1 at
    // second 5 and 0.5 again at second 8. A fade of 0 counts as full at once.
    const float share = std::min(ramp(seconds, fadeInDuration), ramp(duration - seconds, fadeOutDuration));
    // The camera is asked for at each call, since a cut may have brought another one. With
    // blendAmount 0.25 and a share of 0.5, the amount is 0.375.
    ShowOn(CutsceneCamera::LastEnabledCamera(), (1 - blendAmount) * share);
}
void ColorCorrectionAction::ShowOn(SceneCamera* camera, float amount) {
    // The camera that had the colours before loses them first, or they would stay on it after a
    // cut. End passes no camera, so this line is then all that takes effect.
    if (_prevCam && _prevCam.Get() != camera) _prevCam->effects.lookUp = {};
    _prevCam = lutTexture ? camera : nullptr;
    if (!_prevCam) return;
    camera->effects.lookUp = lutTexture->texture;
    camera->effects.lookUpShare = amount;
}

// ---- fighters that play ----

IActor* ActorItem::Who() const { return actor ? actor->GetInChildren<IActor>() : nullptr; }

void PlayActorDissolve::Fire(Timeline&) {
    if (IActor* who = actor ? actor->GetInChildren<IActor>() : nullptr) who->RenderingSystem().Dissolve(dissolveName);
}
void PlayActorDissolve::Process(Timeline&, float seconds) {
    // A fighter's own rendering system has had its order from Fire. Only a figure without an actor
    // is moved along here, step by step.
    if (!actor || actor->GetInChildren<IActor>()) return;
    const DissolveConfig* course = ShaderConfigTable::Instance().FindDissolove(dissolveName.View());
    Figure* figure = actor->GetInChildren<Figure>();
    // From 1 to 0 in 2 seconds, the value is 0.75 after half a second. A duration of 0 gives the
    // end value at once.
    if (course && figure) figure->look.dissolve = Lerp(course->from, course->to, duration > 0 ? Clamp01(seconds / duration) : 1);
}

void ChangeStateCharacterEvent::Fire(Timeline&) {
    IActor* who = Who();
    if (!who) return;
    // What holds for dying and for effects is set before the state changes, so that the new state
    // already begins under it.
    who->ActionSystem().SetDontDestroyAfterDie(!DestroyAfterDie);
    ActionSystem::Ignore(*who, EffectOff ? ActionSystem::IgnoreType::AllExceptChangeState : ActionSystem::IgnoreType::None);
    Enter(*who, Name, Speed, NormalizedAnimTime);
    if (Figure* figure = FacialName.empty() ? nullptr : who->Object().Get<Figure>()) figure->ChangeFacial(FacialName.View());
}
void ChangeStateCharacterEvent::Enter(IActor& actor, const String& state, float speed, float normalizedTime) {
    using Util = AnimationStateUtility;
    // The flags are worked out from the one state and set each time, so nothing is left over from
    // the state before: isDown, for one, is cleared by each state but Down1.
    const AnimationStateType type = Util::Parse(state);
    IAnimationSystem& animation = actor.AnimationSystem();
    animation.SetNormalState(Util::IsNormalState(type) ? AnimationNormalState::Normal : AnimationNormalState::Battle);
    animation.SetWalkingState(Util::IsWalkingState(type) ? AnimationWalkingState::Walking : AnimationWalkingState::Running);
    animation.SetBool("isDown", type == AnimationStateType::Down1);
    animation.SetSpeedMultiplier(speed);
    // The flags and the speed are set even when the animator can't play; only the change of state
    // is left out.
    if (!animation.IsAnimatorPlayable()) return;
    // Only a negative time means a change without a set position. 0 is a position of its own and
    // resets the state to its very beginning.
    if (normalizedTime < 0) animation.ForceChangeState(type);
    else animation.ResetState(type, normalizedTime);
}

void ChangeCharacterStatesInSeq::Process(Timeline&, float seconds) {
    IActor* who = actor ? actor->GetInChildren<IActor>() : nullptr;
    const Figure* figure = actor ? actor->GetInChildren<Figure>() : nullptr;
    const Model* model = figure ? figure->GetModel() : nullptr;
    if (!who || !model) return;
    int32_t order = -1;
    // Each state's length is taken off the time until it falls below 0. With lengths 2, 3 and 1,
    // second 2.5 leaves 0.5 after the first and -2.5 after the second, so the second is playing.
    for (const String& name : animationNames) {
        const int state = model->FindState(AnimationStateUtility::Str(AnimationStateUtility::Parse(name)));
        // A state that the model lacks takes neither time nor a place in the order.
        if (state < 0) continue;
        ++order;
        seconds -= model->states[size_t(state)].length;
        // Each state is entered once, though Process comes here again and again. After a long step
        // the states passed over are entered in turn, and the last one stays.
        if (order > _curOrder) {
            _curOrder = order;
            ChangeStateCharacterEvent::Enter(*who, name, 1, -1);
        }
        if (seconds < 0) return;
    }
}

void BreakFracturedObjectEvent::Fire(Timeline&) {
    if (!fracturedObjectRoot) return;
    std::vector<Prop*> things;
    fracturedObjectRoot->GetAllInChildren(things);
    for (Prop* thing : things) thing->Shatter(explosionPower);
    std::vector<Figure*> figures;
    // Figures are looked for only where there are no props; a prop breaks by its own Shatter.
    if (things.empty()) fracturedObjectRoot->GetAllInChildren(figures);
    for (Figure* figure : figures) {
        figure->SetEnabled(false);
        PoolingEffect* pieces = EffectLoader::SpawnPoolingEffectByPath("Effect/Stage/splinters");
        // Without splinters the figure is gone all the same, as it was switched off before.
        if (!pieces) continue;
        pieces->SetForceLayer(figure->Object().Layer());
        pieces->Object().SetPosition(figure->Object().Position());
    }
}

}  // namespace game
