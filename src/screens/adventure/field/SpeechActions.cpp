/*
 * Plays the steps of an action list that are seen and heard: balloons, speeches, narration,
 * cutscenes, animations, fades and sounds. The talking ones take one line through Choose, which
 * remembers in `told` what has been said, and then work out who speaks and how the text reads. A
 * handler that has to wait answers `reply` from a callback, timer or routine; where there is
 * nothing to show it answers Ok at once, so that the list doesn't hang. The fades share
 * `_screenFade`, which FadeOut leaves in place for a later FadeIn to lift.
 */
#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/scene/CutsceneEvent.h"
#include "battle/show/speech/Narration.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "battle/show/speech/SpeechConfig.h"
#include "core/MersenneTwister.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISprite.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/field/AdventureEntityActionHandler.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/field/AdventureEntityObjectFactory.h"
#include "screens/adventure/field/AdventureEntitySound.h"
#include "screens/adventure/field/AdventureViewParam.h"
#include "sound/SoundManager.h"
#include "text/Localizer.h"
#include "ui/UIScreenFade.h"

// What people of the field say, and how it looks and sounds.

namespace game {
namespace {

using Target = EntityActionSpeechTargetData;

// Text keys of lines already used, shared by the actions of a world; only actions with several
// lines write to it.
PerWorld<std::vector<String>> told;

/// Where several sentences would do, none is heard again before all the others.
const EntityActionSpeechData* Choose(const EntityActionData& action) {
    const auto& lines = action.speechDatas;
    if (lines.size() < 2) return lines.empty() ? nullptr : &lines[0];
    const auto wasTold = [](const auto& line) { return std::ranges::find(*told, line.textKey) != told->end(); };
    // Once all have been told, only this action's keys are struck out, so the others stay
    // remembered, and there are fresh lines to pick from again.
    if (std::ranges::all_of(lines, wasTold))
        std::erase_if(
            *told, [&lines](const String& key) { return std::ranges::find(lines, key, &EntityActionSpeechData::textKey) != lines.end(); });
    const EntityActionSpeechData* next = nullptr;
    int32_t fresh = 0;
    // Picks in one pass: the first fresh line draws from 0 to 0 and is taken, a later one replaces
    // it when it draws 0. `fresh` counts only lines not yet told, as the test before it cuts the
    // others off.
    for (const auto& line : lines)
        if (!wasTold(line) && MersenneTwister::Range(0, fresh++) == 0) next = &line;
    told->push_back(next->textKey);
    return next;
}

int32_t EntityIdOf(int32_t refEntityId, const EntityActionHandlerContext& context) {
    return refEntityId ? refEntityId : context.owner->EntityId();
}

/// Over whom a balloon goes; null: he isn't here.
GameObject* Find(const Target& target, const EntityActionHandlerContext& context) {
    if (target.type == EntityActionSpeechTargetData_Type::ByEntity) {
        AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(EntityIdOf(target.refEntityId, context));
        return object ? &object->Object() : nullptr;
    }
    IActor* actor = target.type == EntityActionSpeechTargetData_Type::ControlActor
                        ? Stage::PlayerActor()
                        : ActorManager::Instance().FindActorByRaceType(RaceTypeUtil::GetRaceType(target.raceVar));
    return actor ? &actor->Object() : nullptr;
}

float HeightOf(const GameObject& speaker) {
    const auto* object = speaker.GetInParent<AdventureEntityObject>();
    return object ? object->Height() : AdventureEntityObject::GetActorHeight(speaker.GetInParent<IActor>());
}

bool IsOnScreen(const GameObject& speaker) {
    const SceneCamera* camera = speaker.GetWorld().Service<SceneSystem>().CameraFor("Battle");
    if (!camera) return false;
    // Three heights are tried and one in view is enough: with the feet just below the edge of the
    // screen, the point 1 higher may still be inside.
    for (const float height : {0.0f, 1.0f, 2.0f}) {
        float distance = 0;
        const Vec2 share = camera->FromWorld(speaker.Position() + Vec3{0, height, 0}, &distance);
        if (distance > 0 && share.x >= 0 && share.x <= 1 && share.y >= 0 && share.y <= 1) return true;
    }
    return false;
}

/// A race and its costume; 0: nobody with a face. Who stays at the camp speaks from afar, as people of the road do.
int32_t SpeakerOf(const Target& target, const EntityActionHandlerContext& context) {
    constexpr int32_t OwnCostume = 1000;
    const TeamSchema& team = Team();
    int32_t value = target.raceVar;
    if (target.type == EntityActionSpeechTargetData_Type::ByEntity) {
        const Ptr<Entity> entity = context.owner->Manager().GetEntityById(EntityIdOf(target.refEntityId, context));
        const EntityAppearanceData* look = entity ? entity->DesiredAppearanceData() : nullptr;
        value = look && look->type == EntityAppearanceData_Type::Character ? look->raceVar : 0;
    } else if (target.type == EntityActionSpeechTargetData_Type::ControlActor) {
        const IActor* leader = Stage::PlayerActor();
        return leader ? RaceTypeUtil::BuildRaceAndCostumeType(leader->Parameter().RaceType(), leader->Parameter().Schema()->costume) : 0;
    }
    const auto [race, costume] = RaceTypeUtil::SplitRaceAndCostumeType(value);
    // Costume 1000 stands for the one that the team's own actor of that race wears: if he wears 3,
    // the result has 3, and a race the team doesn't own gets 0. Other values pass unchanged.
    if (costume != OwnCostume) return value;
    const Ptr<ActorSchema> owned = team.FindActorByRaceType(race);
    return RaceTypeUtil::BuildRaceAndCostumeType(race, owned ? owned->costume : 0);
}

bool SpeaksIn(const EntityActionHandlerContext& context, int32_t from) {
    const auto& actions = context.Actions();
    // `from` may lie past the end; clamped to the size it gives an empty stretch and so false.
    return std::any_of(actions.begin() + std::min<ptrdiff_t>(from, ptrdiff_t(actions.size())), actions.end(),
                       [](const EntityActionData& action) { return action.type == EntityActionType::Speech; });
}
/// The next thing to be seen is another speech.
bool SpeaksOn(const EntityActionHandlerContext& context) {
    for (size_t i = size_t(context.curActionIdx) + 1; i < context.Actions().size(); ++i) {
        const EntityActionType type = context.Actions()[i].type;
        // Flag changes can't be seen, so they are passed over: speech, flag, speech still counts
        // as speech after speech. The test relies on the flag types lying side by side in the
        // enum.
        if (type < EntityActionType::SetEntityFlag || type > EntityActionType::UnsetEntityLocalFlag)
            return type == EntityActionType::Speech;
    }
    return false;
}

}  // namespace

void AdventureEntityActionHandler::ShowBalloons(const Context& context, const Reply& reply) {
    constexpr float LeastTime = 1;
    constexpr int LetterSize = 26;  // the field is seen from farther away than a battle
    const EntityActionSpeechData* line = Choose(*context.curAction);
    if (!line) return reply->Ok();
    // Over, once the last of them has gone: each holds the answer.
    const auto done = std::shared_ptr<void>(nullptr, [reply](void*) { reply->Ok(); });
    const bool isPicture = context.curAction->type == EntityActionType::BalloonSprite;
    // The balloons' callbacks are empty and hold `done` only to keep it alive. If no target can be
    // shown, it goes when this method ends and the answer comes at once, as a shared_ptr with its
    // own deleter runs it even for a null pointer.
    for (const Target& target : line->targets) {
        GameObject* speaker = Find(target, context);
        // Pictures need an actor but may be out of view; words need the speaker in view.
        if (!speaker || (isPicture ? !speaker->GetInParent<IActor>() : !IsOnScreen(*speaker))) continue;
        SpeechBalloonParam param;
        param.followTransform = speaker;
        param.widthOffset = line->posX;
        param.fixedHeight = HeightOf(*speaker) + line->posY;
        param.hideBg = line->hideBalloonBg;
        if (isPicture) {
            constexpr float Usual = 2, PictureBelow = 0.45f;
            param.atlas = *UISprite::defaultAtlas;
            param.sprName = line->sprName;
            param.sprScale = line->sprScale == 0 ? 1 : line->sprScale;
            // Pictures sit lower than words: at height 2 and `posY` 0 this one hangs at 1.55.
            param.fixedHeight -= PictureBelow;
            param.stayDuration = line->duration > 0 ? line->duration : Usual;
            SpeechBalloonManager::Instance().ShowSprite(param, [done](SpeechBalloon&) {});
            continue;
        }
        if (!line->textKey.empty())
            param.localKey = ActorDescTool::OwnKey(line->textKey, RaceTypeUtil::GetRaceType(SpeakerOf(target, context)));
        param.msg = line->textKey.empty() ? line->text : Localizer::LT(param.localKey);
        param.labelSize = LetterSize;
        // The least time applies only to a reckoned length: a reckoned 0.4 becomes 1, a given 0.4
        // stays.
        param.stayDuration =
            line->duration > 0 ? line->duration : std::max(LeastTime, SpeechConfig::GetBalloonDurationInAdventure(param.msg));
        SpeechBalloonManager::Instance().Show(std::move(param), [done](SpeechBalloon&) {});
    }
}

void AdventureEntityActionHandler::Speak(const Context& context, const Reply& reply) {
    const EntityActionSpeechData* line = Choose(*context.curAction);
    // Only the first target speaks, whereas ShowBalloons goes through all of them.
    const int32_t speaker = line && !line->targets.empty() ? SpeakerOf(line->targets[0], context) : 0;
    const bool needsNoFace = line && line->portraitType == EntityActionSpeechData_PortraitType::NoPortraitAndModel;
    // Without a speaker there is nothing to wait for, unless the line asks for neither portrait
    // nor model.
    if (!line || (speaker == 0 && !needsNoFace)) return reply->Ok();
    SpeechParam param;
    // A plain cast: both enums must keep the same numbering.
    param.type = SpeechType(line->portraitType);
    param.race = RaceTypeUtil::GetRaceType(speaker);
    param.costume = RaceTypeUtil::GetCostumeType(speaker);
    param.localKey = line->textKey.empty() ? line->text : ActorDescTool::OwnKey(line->textKey, param.race);
    param.waitForInput = true;
    param.animationStateName = line->animState;
    param.facialName = line->facialName;
    param.customActorName = line->nameKey;
    param.isUnknownSpeaker = line->isUnknownSpeaker;
    // Here only the very next visible step counts; the line below is content with a speech
    // anywhere later in the list.
    param.dontDespawn = param.type != SpeechType::Portrait && !needsNoFace && SpeaksOn(context);
    param.autoHideWhenPlayingVoice = context.curActionIdx + 1 < context.maxActionIdx && SpeaksIn(context, context.curActionIdx + 1);
    // If Show refuses, the answer is given here, since no speech will end and bring it.
    if (!SpeechManager::Instance().Show(param, [reply](Speech&) { reply->Ok(); })) reply->Ok();
}

void AdventureEntityActionHandler::Narrate(const Context& context, const Reply& reply) {
    constexpr float Fade = 0.5f, Least = 0.25f;
    const EntityActionSpeechData* line = Choose(*context.curAction);
    if (!line) return reply->Ok();
    const auto type = Narration::Type(line->narrationType);
    const String text = line->textKey.empty() ? line->text : Localizer::LT(line->textKey);
    const float seconds = line->duration > 0 ? line->duration : SpeechConfig::GetNarrationDurationInAdventure(text);
    // The fades count towards the whole time: 3 seconds are 0.5 in, 2 held and 0.5 out. At 1.1
    // only 0.1 would be left, so the least of 0.25 holds.
    NarrationManager::Instance().ShowEx(type, type == Narration::Type::Custom ? line->nameKey : String(Empty), text, Fade, Fade,
                                        std::max(Least, seconds - 2 * Fade), line->hideBalloonBg, [reply] { reply->Ok(); });
}

Ptr<BattleViewParam> AdventureEntityActionHandler::PrepareCutScene(const String& sceneName, const String& cutsceneName,
                                                                   int32_t completesQuest, bool withAreaTeleport) {
    // The field's view parameters keep a note of what is played; without them only the scene's own
    // parameters are made. The caller has to push the scene.
    if (auto* field = ViewLoader::Instance().GetViewParam<AdventureViewParam>(ViewType::AdventureView)) {
        field->playingCutsceneInfo = std::make_shared<AdventureViewParam::PlayingCutsceneInfo>(
            AdventureViewParam::PlayingCutsceneInfo{sceneName, cutsceneName, completesQuest, withAreaTeleport});
        if (AdventureSyncController* sync = AdventureSyncController::Instance())
            sync->OnEnterCustomSyncBlock(Format("ShowCutscene:{0}", cutsceneName));
    }
    return CutsceneOnly::MakeParam(cutsceneName, sceneName);
}

void AdventureEntityActionHandler::ShowCutscene(const Context& context, const Reply& reply) {
    const EntityActionData& action = *context.curAction;
    const auto& actions = context.Actions();
    const auto now = actions.begin() + context.curActionIdx;
    // What follows the way into a battle is seen when that battle is won.
    const bool isOfBattle =
        std::any_of(actions.begin(), now, [](const auto& before) { return before.type == EntityActionType::ShowAdventureEntryPopup; });
    if (isOfBattle || action.cutsceneSceneName.empty() || action.cutsceneName.empty()) return reply->Ok();
    // The first completion from here on travels with the scene, 0 if there is none; CompleteQuest
    // then leaves its quest alone, because a cutscene came before it.
    const auto completes =
        std::find_if(now, actions.end(), [](const auto& later) { return later.type == EntityActionType::CompleteQuest; });
    const bool leadsOn = context.isTeleportToDifferentArea && !context.indicesTeleport.empty();
    const Ptr<BattleViewParam> scene =
        PrepareCutScene(action.cutsceneSceneName, action.cutsceneName, completes == actions.end() ? 0 : completes->refQuestId, leadsOn);
    // Screen changes already waiting go first, and the member is emptied so that they don't run
    // twice.
    auto edits = std::exchange(_viewStackUpdaters, Empty);
    edits.push_back(ViewStackUpdaterCreator::Push(ViewType::BattleView, scene));
    // List and answer are parameters of the coroutine and not captures: the lambda is gone after
    // this statement while the routine still waits, and captures would go with it.
    GetWorld().Start(*this, [](List<ViewStackUpdater> way, Reply told) -> Routine {
        co_await Until([] { return !ViewLoader::Instance().IsLoading(); });
        ViewLoader::Instance().ProcessQueue(std::move(way));
        told->Ok();
    }(std::move(edits), reply));
}

void AdventureEntityActionHandler::ChangeAnimation(const Context& context, const Reply& reply) {
    const EntityActionData& action = *context.curAction;
    const auto play = [&action](IActor* actor) {
        if (!actor) return;
        AnimationStateType state = AnimationStateUtility::Parse(action.animState.View());
        if (!actor->HasState(state))
            state = actor->HasState(AnimationStateType::NStay1) ? AnimationStateType::NStay1 : AnimationStateType::Stay1;
        actor->AnimationSystem().ForceChangeState(state);
    };
    List<int32_t> ids = action.refEntityIds;
    // With both lists empty the owner is meant: EntityIdOf turns the 0 into his id. Members alone
    // leave him out.
    if (ids.empty() && action.memberRaceVars.empty()) ids.push_back(0);
    for (const int32_t id : ids)
        if (AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(EntityIdOf(id, context))) {
            play(object->GetActor());
            // The new pose may have another height, and HeightOf reads it for balloons.
            object->UpdateHeight();
        }
    if (const ActorGroup* party = Stage::PlayerGroup())
        for (const int32_t member : action.memberRaceVars)
            for (const auto& hero : party->Actors())
                if (hero && hero->Parameter().RaceType() == RaceTypeUtil::GetRaceType(member)) play(hero.Get());
    AdventureEntityObjectFactory::AcquireCameraTarget();
    reply->Ok();
}

void AdventureEntityActionHandler::Dissolve(const Context& context, const Reply& reply) {
    const EntityActionData& action = *context.curAction;
    AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(EntityIdOf(action.refEntityId, context));
    IActor* actor = object ? object->GetActor() : nullptr;
    if (!actor) return reply->Ok();
    actor->ActionSystem().Stop();
    const float seconds = actor->RenderingSystem().Dissolve("die");
    // Marked at once, not when the effect is over. `entityFlag` then decides whether the list
    // waits for that or goes on now.
    object->isDissolveDisappeared = true;
    if (!action.entityFlag) return reply->Ok();
    GetWorld().GetTweens().After(this, seconds, [reply] { reply->Ok(); });
}

void AdventureEntityActionHandler::FadeOut(const Context& context, const Reply& reply) {
    if (!_screenFade) _screenFade = UIScreenFade::Create(UIScreenFade::Type::Empty, false);
    if (!_screenFade) return reply->Ok();
    _faded = context.behavior;
    _screenFade->FadeOut([reply] { reply->Ok(); }, context.curAction->time);
}
void AdventureEntityActionHandler::FadeIn(const Context& context, const Reply& reply) {
    if (!_screenFade) {
        _screenFade = UIScreenFade::Create(UIScreenFade::Type::Empty, false);
        // Without an earlier FadeOut the screen is darkened in no time first, so that there is
        // something to fade in from.
        if (_screenFade) _screenFade->FadeOut(nullptr, 0);
    }
    _faded = nullptr;
    if (!_screenFade) return reply->Ok();
    // The member is let go before the fade starts, so a FadeOut in the meantime makes a new one.
    std::exchange(_screenFade, nullptr)->FadeIn([reply] { reply->Ok(); }, context.curAction->time);
}

void AdventureEntityActionHandler::FireSound(const Context& context, const Reply& reply) {
    const EntityActionData& action = *context.curAction;
    // Counts from the first of each enum: SoundEvent0 + 2 fires OnAction0 + 2, so both must run in
    // the same order.
    const int32_t number = int32_t(action.type) - int32_t(EntityActionType::SoundEvent0);
    if (const AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(EntityIdOf(action.refEntityId, context)))
        object->FireSoundEvent(AdventureEventForSound(int32_t(AdventureEventForSound::OnAction0) + number));
    reply->Ok();
}

void AdventureEntityActionHandler::PlaySound(const Context& context, const Reply& reply) {
    const EntityActionData& action = *context.curAction;
    const Ptr<SoundHandle> sound = SoundManager::Instance().Play2D(action.cutsceneName, false, action.amount);
    if (!sound || action.type == EntityActionType::PlaySound2DNoWait) return reply->Ok();
    GetWorld().Start(*this, [](Ptr<SoundHandle> playing, Reply told) -> Routine {
        // One frame passes before the first look, so that a sound just begun isn't taken for one
        // that has ended. A handle no longer valid ends the wait too.
        co_await NextFrame();
        co_await Until([playing] { return !playing->IsValid() || !playing->IsPlaying(); });
        told->Ok();
    }(sound, reply));
}

}  // namespace game
