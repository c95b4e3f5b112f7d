/*
 * Components placed in a stage create actors, change the behaviour of those already there, notice
 * arrivals and keep count of survivors. CreateActorPoint announces its actor through SpawnEvent
 * and his end through ClearEvent, and StageSubGoalGroup listens to the former to watch for deaths.
 * SetActorAIPoint reaches actors by key or by layer, and writes to each actor as well as to his
 * group. EscortPoint and StageSubGoalGroup do nothing until Init has hooked them up.
 */
#include "battle/rules/stage/ActorPoints.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

#include "account/hero/SkillSchemaUtil.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/skill/HealCmd.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "engine/object/Members.h"
#include "engine/physics/Collider.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(StageSubGoalType, SaveActorOfSpawnPoint, SaveActorOfCreateActorPoint)
RECORD_IN(CreateActorPoint, BuffData, abilityType, value)
RECORD_IN(SetActorAIPoint, SelfDestroyInfo, destroy, withDeadMotion)
RECORD_IN(StageSubGoalGroup, SubGoal, type, objParameter)
MEMBERS(CreateActorPoint, aiLayer, aiActorKey, actorType, teamFlagType, raceType, costumeType, spawnGrade, levelWeight, buffDatas, useSkill,
        hpBarType)
RECORD_IN(SetActorAIPoint, SpeechInfo, clearSpeech, speechMsgSelectRand, speechMsgs, speechStartDelay, speechDuration, speechRepeatDelay,
          speechMaxCount)
RECORD_IN(SetActorAIPoint, Option, key, value)
MEMBERS(SetActorAIPoint, guid, actorKeys, layer, clearPrevAITypes, aiTypes, options, speechInfo, destroyInfo, forbidTargetingTime)
MEMBERS(EscortPoint)
MEMBERS(StageSubGoalGroup, groupId, subGoals)

// ---- one particular actor ----

int32_t CreateActorPoint::GetActorLevel() const {
    // The base is the y of the first enemy entry's level, or 1 where the stage gives none. The
    // product is cut, not rounded: 25 with a weight of 1.5 gives 37.
    const Stage* stage = Stage::Instance();
    const StageData* data = stage ? stage->GetStageData() : nullptr;
    const bool knowsLevel = data && !data->enemies.empty() && data->enemies.front() && data->enemies.front()->level;
    return int32_t(float(knowsLevel ? data->enemies.front()->level->y : 1) * levelWeight);
}

void CreateActorPoint::Spawn() {
    Stage* stage = Stage::Instance();
    // Once the mode has ended nobody is created, and the point doesn't become expired either.
    if (Stage::CurrentMode().IsEnded()) return;
    GameCharacterCreateParam param;
    param.type = actorType;
    param.schema = std::make_shared<ActorSchema>();
    param.schema->_id = Global::CreateObjectId();
    param.schema->race = raceType;
    param.schema->costume = costumeType;
    param.schema->level = GetActorLevel();
    const RaceData* race = RowOf::Race(raceType);
    // The grade is at least 1, even when the race has no row.
    param.schema->grade = race ? std::max(1, race->grade) : 1;
    // Only heroes get skills here, and of those only skills that can rise above level 1.
    if (race && race->IsHero())
        for (const auto& row : race->actorSkillList) {
            const SkillData* data = row ? RowOf::Skill(row->skillType) : nullptr;
            if (data && data->maxLevel > 1) param.schema->skills.push_back(SkillSchemaUtil::CreateSkillSchema(data->skillId, useSkill));
        }
    param.extraBuffOps = Empty;
    for (const BuffData& buff : buffDatas) param.extraBuffOps.push_back(ExtraBuffOpUtil::MakeOpVal(buff.abilityType, buff.value));
    const TeamFlagType usual = actorType == ActorType::Hero ? TeamFlagType::Red : TeamFlagType::Blue;
    param.teamFlag = teamFlagType != TeamFlagType::None ? teamFlagType : usual;
    param.pos = Object().Position();
    param.hpBarType = hpBarType;
    if (spawnGrade == SpawnGrade::Elite) param.tag |= EliteActor;
    Character* actor = GameCharacterMaker::Create(param);
    if (!actor) return;
    actor->SetAngle(Object().LocalAngles().y);
    // Death and destruction both lead to Leave. Whichever comes first clears _actor, so ClearEvent
    // fires once for an actor.
    actor->Events().Destroyed.Add(this, [this](IActor& who) { Leave(who); });
    actor->Events().Died.Add(this, [this](IActor& who, IActor*) { Leave(who); });
    actor->Events().HpChanged.Add(this, [this](IActor& who) { HpChangedEvent(who); });
    _actor = actor;
    actor->AIActorKey = aiActorKey;
    if (aiLayer != -1 && stage) stage->GetAIGroup(aiLayer).Add(*actor, false);
    // This is set before SpawnEvent, so that a listener who asks IsExpired already gets true. The
    // mode hears of the actor last, after his group and the listeners.
    _expired = true;
    SpawnEvent(*this, *actor);
    Stage::CurrentMode().OnSpawn(*actor);
}
void CreateActorPoint::Despawn() {
    // _actor isn't cleared here; that is left to Leave, which hangs on Destroyed.
    if (_actor) _actor->DestroyActor(0);
}
void CreateActorPoint::Leave(const IActor& actor) {
    // If Spawn ran again, _actor holds the newer one, and the end of an earlier actor is passed
    // over in silence.
    if (_actor.Get() != &actor) return;
    _actor = nullptr;
    ClearEvent(*this);
}

// ---- other minds ----

bool EqualsAnyCase(std::string_view a, std::string_view b) {
    // The cast to uint8_t is needed because tolower is undefined for negative values, which a
    // plain char can hold. Texts of different length are never equal.
    return std::ranges::equal(a, b, [](char one, char other) { return std::tolower(uint8_t(one)) == std::tolower(uint8_t(other)); });
}

IActor* SetActorAIPoint::FindActor(const String& aiActorKey) {
    // This one key doesn't name an actor's AIActorKey but stands for the anchor of the player's
    // group, and gives null when there is no group.
    if (EqualsAnyCase(aiActorKey.View(), "#PlayerControllerAnchor")) {
        const ActorGroup* heroes = Stage::PlayerGroup();
        return heroes ? heroes->Anchor() : nullptr;
    }
    return ActorManager::Instance().FindActorByFilter([&](const IActor& actor) {
        return !actor.HasTag(ModelViewerActor) && ActorTypeUtil::IsCharacterType(actor.ActorType) && !actor.IsDead() &&
               EqualsAnyCase(actor.AIActorKey.View(), aiActorKey.View());
    });
}

/// False: he is gone by it.
bool SetActorAIPoint::Apply(IActor& actor, bool onlyPersistent) const {
    // Destruction comes before all else: options and speech are then not applied, and false keeps
    // Spawn from going on to a named actor's group.
    if (destroyInfo.destroy) {
        // On a battle server the end goes through a command, whose flag is the reverse of
        // withDeadMotion.
        if (BattleServer::Of(actor)) actor.Exec(&SelfDestructCmd::Create(actor, !destroyInfo.withDeadMotion));
        else if (destroyInfo.withDeadMotion) actor.Dead(nullptr);
        else actor.DestroyActor(0);
        return false;
    }
    actor.SetAIOptions(BuildAiOptions());
    // The options above are set in either case; the ban on targeting and the speech are skipped
    // when only lasting changes are wanted.
    if (onlyPersistent) return true;
    if (forbidTargetingTime > 0) actor.AISystem().SetForbidTargeting(forbidTargetingTime);
    const SpeechInfo& speech = speechInfo;
    // Clearing wins: with clearSpeech set, new messages are not given even if there are some.
    if (speech.clearSpeech) actor.AISystem().ClearSpeech();
    else if (!speech.speechMsgs.empty())
        actor.AISystem().SetSpeech({speech.speechMsgSelectRand, speech.speechMsgs, speech.speechStartDelay, speech.speechDuration,
                                    speech.speechRepeatDelay, speech.speechMaxCount});
    return true;
}
std::vector<AIOption> SetActorAIPoint::BuildAiOptions() const {
    std::vector<AIOption> built;
    for (const Option& option : options) {
        // A range to keep needs a centre, so this point's position, with its height set to zero,
        // goes in just ahead of the range.
        if (option.key == AIOptionType::Group_KeepPoint_Range)
            built.push_back({AIOptionType::Group_KeepPoint_CenterPos, Object().Position() * Vec3{1, 0, 1}});
        built.push_back(AIOption::Read(option.key, option.value.View()));
    }
    return built;
}
void SetActorAIPoint::ApplyTo(ActorGroup& group) const {
    // Clearing must come first, or it would wipe what is added below. Without it, the new options
    // and types join those the group has.
    if (clearPrevAITypes) {
        group.ClearGroupAI();
        group.ClearGroupAIOption();
    }
    for (const AIOption& option : BuildAiOptions()) group.AddGroupAIOption(option);
    for (const int32_t type : aiTypes) group.AddGroupAI(ActorGroup::AIType(type));
}

void SetActorAIPoint::Spawn(bool onlyPersistent) {
    Stage* stage = Stage::Instance();
    if (!stage) return;
    // A layer of -1 means that actors are picked by key, and the whole group of each one found
    // takes the group settings. Keys that match nobody are skipped.
    if (layer == -1) {
        for (const String& key : actorKeys)
            if (IActor* actor = FindActor(key); actor && Apply(*actor, onlyPersistent)) ApplyTo(actor->Group());
    } else if (ActorGroup* group = stage->FindAIGroup(layer)) {
        // The loop runs over a copy, because Apply may destroy an actor and so change the group's
        // list meanwhile.
        for (const auto& actor : std::vector(group->Actors()))
            if (actor) Apply(*actor, onlyPersistent);
        ApplyTo(*group);
    }
}

// ---- arrivals, and those to keep alive ----

void EscortPoint::Init() {
    Stage* stage = Stage::Instance();
    if (!stage) return;
    stage->Stepped.Add(this, [this](float) {
        // The volume is updated only while the point is active, has a collider and somebody
        // listens.
        const Collider* box = Object().IsActive() && !TriggerEntered.IsEmpty() ? Object().Get<Collider>() : nullptr;
        if (!box) return;
        _volume.Update(*box);
        // Entered is copied so that a listener can't disturb the loop by changing it.
        for (const auto& actor : std::vector(_volume.Entered()))
            if (actor) TriggerEntered(*actor);
    });
}

void StageSubGoalGroup::Init() {
    for (SubGoal& goal : subGoals) {
        // The handlers keep a reference to the goal inside subGoals, so the list must not grow,
        // shrink or be replaced after Init. Init also has to run before the points spawn, as
        // actors who came earlier are not watched.
        const auto guard = [this, &goal](IActor& actor) {
            actor.Events().Died.Add(this, [&goal](IActor&, IActor*) { goal.success = false; });
        };
        auto* point = goal.objParameter ? goal.objParameter->Get<SpawnPoint>() : nullptr;
        auto* creator = goal.objParameter ? goal.objParameter->Get<CreateActorPoint>() : nullptr;
        // The type and the component on the object must agree; otherwise nothing is hooked up and
        // the goal keeps its success.
        if (goal.type == StageSubGoalType::SaveActorOfSpawnPoint && point)
            point->SpawnEvent.Add(this, [guard](SpawnPoint&, int32_t, const SpawnUnitData&, IActor& actor) { guard(actor); });
        if (goal.type == StageSubGoalType::SaveActorOfCreateActorPoint && creator)
            creator->SpawnEvent.Add(this, [guard](CreateActorPoint&, IActor& actor) { guard(actor); });
    }
}
// Goals start as successes and only a death takes that away, so one for whom nobody has come yet
// counts too: of three goals with one death, 2 remain.
int StageSubGoalGroup::CurSuccessCount() const { return int(std::ranges::count_if(subGoals, &SubGoal::success)); }

}  // namespace game
