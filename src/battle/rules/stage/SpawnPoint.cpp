/*
 * Creates the actors of one point of a stage and tells when they are gone. Activate begins, Spawn
 * takes one group off _remaining and places it at once or after a delay, and RegisterActor ties
 * each actor to the point, so that its end leads to Leave. Leave then sends the next group or
 * raises ClearEvent. Delayed groups are counted in _pending and run on the stage's tweens, which
 * Deactivate cancels. Where a BattleServer is found, Spawn places nobody and at most sends it a
 * wish.
 */
#include "battle/rules/stage/SpawnPoint.h"

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageDropManager.h"
#include "battle/rules/stage/StageUnits.h"
#include "data/CommonRecords.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/HeroRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(SpawnGrade, Normal, Elite)
RECORD_ENUM(HpBarType, None, Auto, Large, Small, Boss, BigBoss)
RECORD_IN(SpawnPoint, BuffInfo, abilityType, value)
RECORD_IN(SpawnPoint, ExtraSkillInfo, skillType, skillLevel)
MEMBERS(SpawnPoint, guid, pointName, id, groupId, tags, constraints, spawnCount, spawnMethod, spawnType, spawnGrade, spawnDelay,
        spawnInterval, range, useStartAngle, startAngle, useFixedPos, incfixedPosRange, incFixedPosAngle, keepRange, startState, dieState,
        useEliteRimEffect, hpBarType, chestType, useEnableAIEffect, enableAIEffect, enablAIEffectOffset, enablAIEffectScale, spawnAsMinion,
        teamFlag, aiLayer, aiActorKey, aiAggressionTactics, aiTargetTactics, maxTargeterCount, forbidTargetingTime, disableAI, buffDatas,
        extraSkillInfos)
MEMBERS(AIWaypointPath, index)

SpawnPoint::SpawnPoint() : aiAggressionTactics(AIAggressionTacticsType::Auto), aiTargetTactics(AITargetTacticsType::Auto) {}

List<Ptr<SpawnUnitData>> SpawnPoint::GetSpawnUnitDatas() const {
    const Stage* stage = Stage::Instance();
    const StageData* data = stage ? stage->GetStageData() : nullptr;
    return data ? StageUnits::GetSpawnUnitDatas(*data, spawnType, chestType, constraints) : List<Ptr<SpawnUnitData>>(Empty);
}

/// A layout serves many stages: where one has nobody for it, the point plays no part.
void SpawnPoint::Init() {
    const Stage* stage = Stage::Instance();
    const StageData* data = stage ? stage->GetStageData() : nullptr;
    _isExpired = !data || !StageUnits::HasUnits(*data, spawnType, constraints);
}
void SpawnPoint::ActivateOnStart() {
    if (spawnMethod == SpawnMethod::OnStart) Activate();
}

void SpawnPoint::Activate() {
    // Never means it has not been activated yet. The count is filled in just once, so a later
    // activation goes on with what is left.
    if (_remaining == Never) _remaining = spawnCount;
    if (_isActive || (_remaining != Unlimited && _remaining <= 0)) return;
    // Both flags are set before the event, so a listener that activates the point again gets
    // nowhere.
    _isActive = true;
    _isCleared = false;
    ActivatedEvent(*this);
    Stage::CurrentMode().OnSpawnPointActivated(*this);
    // Sends one group for all methods but OnInterval. With OnAllDead the following ones are sent
    // by Leave; with OnInterval a chain begins in SpawnAgain, by way of a tween and not within
    // this call.
    if (spawnMethod != SpawnMethod::OnInterval) Spawn(spawnDelay, nullptr);
    else if (Stage* stage = Stage::Instance()) stage->GetTweens().After(this, 0, [this] { SpawnAgain(spawnDelay); });
}
void SpawnPoint::SpawnAgain(float delay) {
    // The next group is asked for once this one has been placed, so a refused Spawn ends the
    // chain. A delay of 2, an interval of 5 and a count of 3 place groups at 2, 7 and 12 seconds.
    Spawn(delay, [this] {
        // Without a pause between them those without end would all come at once.
        if (spawnInterval > 0 || _remaining != Unlimited) SpawnAgain(spawnInterval);
        else if (Stage* stage = Stage::Instance()) stage->GetTweens().After(this, 0, [this] { SpawnAgain(0); });
    });
}

// Several paths lead here, some of them twice for the same group; the exchange lets the events out
// once for each activation. Actors already placed stay registered, and their end still reaches
// Leave.
void SpawnPoint::Deactivate() {
    if (!std::exchange(_isActive, false)) return;
    _isExpired = true;
    // Goes together with cancelling the tweens: the delayed groups that would have counted it down
    // no longer come.
    _pending = 0;
    Stage* stage = Stage::Instance();
    if (stage) stage->GetTweens().CancelAllOf(this);
    DeactivatedEvent(*this);
    if (!stage) return;
    stage->SpawnPointExpired();
    stage->Mode().OnSpawnPointDeactivated(*this);
}
// Quieter than Deactivate: no DeactivatedEvent is raised and no tween is cancelled, so a group
// already waiting for its delay still comes.
void SpawnPoint::Expires() {
    _isExpired = true;
    _remaining = 0;
    if (Stage* stage = Stage::Instance()) stage->SpawnPointExpired();
}

// Takes over the state without raising events. With a count of 5 and 2 already spawned, 3 remain.
void SpawnPoint::SyncWithServer(bool activated, bool cleared, int32_t spawnedCount) {
    _isActive = activated;
    _isCleared = cleared;
    _remaining = spawnCount - spawnedCount;
}

// Until the last group is placed: a delay of 2 and an interval of 5 with a count of 3 give 2 + 5 *
// 2 = 12.
float SpawnPoint::GetActivatingTimeLength() const {
    return spawnDelay + (spawnMethod == SpawnMethod::OnInterval ? spawnInterval * float(spawnCount - 1) : 0);
}

/// False: refused. `placed` is called once they stand there.
bool SpawnPoint::Spawn(float delay, Func<void()> placed) {
    if (BattleServer* server = BattleServer::Of(GetWorld())) {  // the others send by themselves there
        if (spawnMethod == SpawnMethod::OnManual) server->Ask(StageWish::Spawn, guid, true, 0);
        return false;
    }
    Stage* stage = Stage::Instance();
    if (!stage || stage->Mode().IsEnded()) return false;
    if (_isExpired) {
        if (spawnType != SpawnType::DefenseTarget) Deactivate();  // nobody waits for it
        return false;
    }
    if (_remaining != Unlimited) {
        if (_remaining <= 0) {
            // While groups still wait for their delay the point has to stay active, since
            // Deactivate would cancel them.
            if (_pending == 0) Deactivate();
            return false;
        }
        // Taken off when the group is ordered, not when it arrives, so a second call during the
        // delay can't order the same one. The value left is also the group's index: a count of 3
        // gives 2, 1, 0.
        --_remaining;
    }
    List<Ptr<SpawnUnitData>> units = GetSpawnUnitDatas();
    if (units.empty()) {
        if (spawnType != SpawnType::DefenseTarget) Deactivate();
        return false;
    }
    if (delay <= 0) {
        Place(_remaining, units);
        if (placed) placed();
        return true;
    }
    ++_pending;
    // Index and units are fixed now, because further calls may lower _remaining before the delay
    // is over.
    stage->GetTweens().After(this, delay, [this, index = _remaining, units = std::move(units), placed = std::move(placed)] {
        --_pending;
        Place(index, units);
        if (placed) placed();
    });
    return true;
}

void SpawnPoint::Place(int32_t spawnIdx, const List<Ptr<SpawnUnitData>>& units) {
    constexpr float FirstAngle = 90, Whole = 360;
    // Degrees run from +x toward -z: 0 lies at +x and 90 at -z.
    const auto onRing = [this](float radius, float degrees) {
        const float angle = degrees * Pi / 180;
        return Object().Position() + Vec3{exact::Cos(angle), 0, -exact::Sin(angle)} * radius;
    };
    // Fixed places fill one ring after another. With a range of 2, steps of 120 and a first angle
    // of 30, units stand at 30, 150 and 270; the next angle would be 390, so the fourth goes to a
    // ring of radius 4 with a new random start.
    float radius = incfixedPosRange, angle = BattleRandom::Range(0.0f, FirstAngle);
    int created = 0;
    for (const auto& unit : units) {
        GameCharacterCreateParam param = ParamOf(*unit);
        param.pos = PathFinder::GetRandomPosition(Object().Position(), range);
        if (useFixedPos) {
            param.pos = onRing(radius, angle);
            angle += incFixedPosAngle;
            if (angle >= Whole) {
                angle = BattleRandom::Range(0.0f, FirstAngle);
                radius += incfixedPosRange;
            }
        }
        if (useStartAngle) {
            // Counted differently from the ring's angles: 0 looks toward +z and 90 toward +x.
            const float degrees = startAngle * Pi / 180;
            param.lookPos = *param.pos + Vec3{exact::Sin(degrees), 0, exact::Cos(degrees)};
        }
        created += CreateActor(param, spawnIdx, *unit);
    }
    // Also ends the point when nobody could be created, or when nobody of them is left by now, as
    // no end of an actor would then lead to Leave. Coming after the loop, it lets the SpawnEvents
    // of the last group out before DeactivatedEvent.
    if (created == 0 || _actors.empty() || (_remaining != Unlimited && _remaining <= 0)) Deactivate();
}

GameCharacterCreateParam SpawnPoint::ParamOf(const SpawnUnitData& unit) const {
    GameCharacterCreateParam param;
    param.type = spawnType == SpawnType::Chest ? ActorType::Chest : ActorType::Npc;
    param.schema = GameCharacterMaker::MakeStranger(unit.raceType, unit.level ? unit.level->x : 1, unit.costumeType);
    param.extraBuffOps = unit.buffOps.IsNull() ? List<int32_t>(Empty) : unit.buffOps;
    for (const BuffInfo& buff : buffDatas) param.extraBuffOps.push_back(ExtraBuffOpUtil::MakeOpVal(buff.abilityType, float(buff.value)));
    // Type and level share one number, the type in the upper 32 bits and the level in the lower:
    // type 7 at level 3 becomes 7 * 2^32 + 3.
    for (const ExtraSkillInfo& skill : extraSkillInfos) param.extraSkills.push_back(int64_t(skill.skillType) << 32 | skill.skillLevel);
    param.startState = startState;
    param.teamFlag = teamFlag;
    param.aiAggressionTactics = int32_t(aiAggressionTactics);
    param.aiTargetTactics = int32_t(aiTargetTactics);
    param.aiMaxTargeterCount = maxTargeterCount;
    param.hpBarType = spawnType == SpawnType::Chest ? HpBarType::None : hpBarType;
    param.useEliteRimEffect = useEliteRimEffect;
    if (spawnGrade == SpawnGrade::Elite) param.tag |= EliteActor;
    // Who is to be defended blocks the way like a wall and stays after his death.
    if (spawnType == SpawnType::DefenseTarget) {
        param.tag |= DefenseTargetActor;
        param.isNavMeshObstacle = param.dontDestroyAfterDie = true;
    }
    return param;
}

bool SpawnPoint::CreateActor(const GameCharacterCreateParam& param, int32_t spawnIdx, const SpawnUnitData& unit) {
    constexpr int32_t MonsterSpawn = 2;  // the mark of conditions that one comes with
    Character* actor = GameCharacterMaker::Create(param);
    if (!actor) return false;
    ++_spawned;
    // Conditions name the actor himself as their source. The time is handed over in thousandths:
    // 1.5 becomes 1500.
    for (const auto& condition : unit.actorConditions)
        if (condition)
            actor->ConditionSystem().Add(ActorConditionType(condition->actorConditionType), actor, condition->value,
                                         ConditionKeepType::OnTime, int32_t(condition->keepTime * 1000), MonsterSpawn);
    StageDropManager* drops = Stage::Instance()->Object().Get<StageDropManager>();
    if (unit.dropPotionRange && drops) {
        const int32_t potions = BattleRandom::Range(unit.dropPotionRange->x, unit.dropPotionRange->y + 1);
        if (potions > 0) drops->AddPotionDropContext(*this, spawnIdx, potions);
    }
    // Registered before SpawnEvent, so that listeners find the actor with its point, group and
    // waypoints set.
    RegisterActor(*actor, true);
    SpawnEvent(*this, spawnIdx, unit, *actor);
    return true;
}

// Gives either nothing or at least two points: the place of the point itself, then the markers by
// rising index, whatever their order in the tree. Callers tell by the empty list that there is no
// way.
std::vector<Vec3> AIWaypointPathUtil::BuildWaypoints(const Component& point) {
    std::vector<AIWaypointPath*> markers;
    point.Object().GetAllInChildren(markers);
    if (markers.empty()) return {};
    engine::Sort(markers, [](const AIWaypointPath* a, const AIWaypointPath* b) { return a->index < b->index; });
    std::vector<Vec3> way = {point.Object().Position()};
    // Off the ground they would never be reached.
    for (const AIWaypointPath* marker : markers)
        way.push_back(PathFinder::SamplePosition(marker->Object().Position(), PathFinder::Anywhere));
    return way;
}

void SpawnPoint::RegisterActor(IActor& actor, bool onSpawn) {
    // Somebody already known is left alone; otherwise the handlers below would be added to him
    // twice.
    if (std::ranges::find(_actors, &actor, &Ref<IActor>::Get) != _actors.end()) return;
    actor.SpawnPoint = this;
    actor.SpawnGroup = groupId;
    if (dieState != AnimationStateType::None) actor.ActionSystem().SetDieAnimationStateType(dieState);
    // What belongs to an appearance is skipped for actors that are taken over and not newly
    // created.
    if (onSpawn) {
        if (spawnType != SpawnType::Chest && spawnType != SpawnType::DefenseTarget) actor.RenderingSystem().Dissolve("appear");
        if (disableAI || spawnType == SpawnType::Chest || spawnType == SpawnType::DefenseTarget) actor.AISystem().SetEnabled(false);
        if (forbidTargetingTime > 0) actor.AISystem().SetForbidTargeting(forbidTargetingTime);
    }
    if (!aiActorKey.empty()) actor.AIActorKey = aiActorKey;
    Stage* stage = Stage::Instance();
    if (aiLayer != -1 && stage) stage->GetAIGroup(aiLayer).Add(actor, false);
    _actors.push_back(&actor);
    // Death and destruction both lead to Leave, which ignores the second of them.
    actor.Events().Died.Add(this, [this](IActor& who, IActor*) { Leave(who); });
    actor.Events().Destroyed.Add(this, [this](IActor& who) { Leave(who); });
    actor.Events().HpChanged.Add(this, [this](IActor& who) { HpChangedEvent(who); });
    // Tag and waypoints come before OnSpawn, so that the mode gets a finished actor.
    if (spawnAsMinion) actor.SetTag(MinionActor);
    actor.AISystem().SetWayPoints(AIWaypointPathUtil::BuildWaypoints(*this), keepRange);
    Stage::CurrentMode().OnSpawn(actor);
}

void SpawnPoint::Leave(const IActor& actor) {
    const bool wasHere = std::erase_if(_actors, [&](const auto& known) { return !known || known.Get() == &actor; }) > 0;
    // Goes on when the last living one has just left, so the end of a group is handled once.
    if (!wasHere || !_actors.empty()) return;
    // The last group is off the count as soon as it is ordered. While it waits for its delay
    // nothing is cleared yet, although _remaining is 0.
    const bool isLastOnItsWay = _remaining == 0 && _pending > 0;
    // With OnAllDead this sends the next group, and a refusal means there is none. With a count of
    // 2 the first group's end brings the second, and the second's end finds nothing left and goes
    // on to ClearEvent.
    if (spawnMethod == SpawnMethod::OnAllDead ? Spawn(spawnDelay, nullptr) : _remaining > 0 || isLastOnItsWay) return;
    _isCleared = true;
    ClearEvent(*this);
}

void SpawnPoint::EnableAI() {
    for (const auto& actor : _actors) {
        if (!actor) continue;
        actor->AISystem().SetEnabled(true);
        GameObject* effect =
            useEnableAIEffect && !enableAIEffect.empty() ? actor->EffectSystem().PlayEffect(enableAIEffect, false) : nullptr;
        // Offset and scale need an effect that was really made; without one the AI is switched on
        // all the same.
        if (!effect) continue;
        effect->SetLocalPosition(enablAIEffectOffset);
        effect->SetLocalScale(enablAIEffectScale);
    }
}
void SpawnPoint::DisableAI() {
    for (const auto& actor : _actors)
        if (actor) actor->AISystem().SetEnabled(false);
}
void SpawnPoint::SetCantBeTarget(bool cant) {
    for (const auto& actor : _actors)
        if (actor) actor->CantBeTarget = cant;
}
void SpawnPoint::SelfDestruct() {
    // Works on a copy, because a death leads to Leave, which erases from _actors while this loop
    // runs. A group that Leave sends in return isn't in the copy and lives.
    for (const auto& actor : std::vector(_actors))
        if (actor) actor->Dead(nullptr);
}

}  // namespace game
