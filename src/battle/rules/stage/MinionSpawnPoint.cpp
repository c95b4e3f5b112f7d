/*
 * Sends minions out wave by wave and takes them off at the far end. When the stage starts a wave,
 * the point queues that wave's actions as countdowns; stage steps lower them and run what is due,
 * which creates characters, lets the wave be skipped or starts the next one. Minions walk the
 * waypoints built in Init, which must have run before the first wave since it also subscribes to
 * the stage. The target point knows nothing of the spawn point: it finds arrivals by the
 * MinionActor tag and charges the DecLifeAmt they were given at their creation.
 */
#include "battle/rules/stage/MinionSpawnPoint.h"

#include <algorithm>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StagePart.h"
#include "battle/rules/stage/StageUnits.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"

namespace game {

RECORD_ENUM_NAMED(MinionSpawnPoint::ActionType, "MinionSpawnPoint.ActionType", Spawn, ChangeWaveToBeSkippable, EndWave)
RECORD_IN(MinionSpawnPoint, ActionInfo, type, wave, time, setName, grade, hpBarType, aiLayer, aiActorKey, activityRadius, enemyCountToCheck)
MEMBERS(MinionSpawnPoint, actions)
MEMBERS(MinionTargetPoint, decLife)

// ---- where they come from ----

void MinionSpawnPoint::Init() {
    _way = AIWaypointPathUtil::BuildWaypoints(*this);
    // BuildWaypoints returns nothing when no markers stand below the point. Its own position then
    // fills in, so _way has at least one entry after this, and a size of 1 means there is no
    // direction to walk in.
    if (_way.empty()) _way = {Object().Position()};
    Stage& stage = *Stage::Instance();
    stage.WaveStartedEvent.Add(this, [this](int wave) { Begin(wave); });
    stage.Stepped.Add(this, [this](float seconds) { Step(seconds); });
    StagePart<MinionSpawnPoint>::AddAll(*this);
}

int32_t MinionSpawnPoint::MaxWave() const {
    int32_t last = -1;
    for (const ActionInfo& action : actions) last = std::max(last, action.wave);
    return last;
}
// An EndWave decides at once, whatever else the wave holds. Spawns at 0 and 12 with an EndWave at
// 20 give 20; without the EndWave they give 12.
float MinionSpawnPoint::GetWaveLength(int32_t wave) const {
    float last = -1;
    for (const ActionInfo& action : actions) {
        if (action.wave != wave) continue;
        if (action.type == ActionType::EndWave) return action.time;
        last = std::max(last, action.time);
    }
    return last;
}
// A queued group counts as one, whatever its size: two groups to come and five minions alive give
// 7.
int32_t MinionSpawnPoint::TotalMinionCount() const {
    const auto coming = std::ranges::count_if(_tasks, [](const Task& task) { return task.action->type == ActionType::Spawn; });
    return int32_t(coming) + int32_t(_actors.size());
}
bool MinionSpawnPoint::ShowsWay() const {
    if (!Stage::CurrentMode().IsPlayed()) return !actions.empty();  // one sees them while one plans, and before the first wave
    // With nobody alive the front task decides, so the way is hidden while an EndWave or
    // ChangeWaveToBeSkippable is due before the next group.
    return !_actors.empty() || (!_tasks.empty() && _tasks.front().action->type == ActionType::Spawn);
}
List<Ptr<SpawnUnitData>> MinionSpawnPoint::GetSpawnUnitDatas(const ActionInfo& action) const {
    const StageData* data = Stage::Instance() ? Stage::Instance()->GetStageData() : nullptr;
    if (!data || action.type != ActionType::Spawn) return Empty;
    ConstraintInfo byName;
    byName.type = SpawnSetConstraintType::SpawnSetName;
    byName.strValue = action.setName;
    return StageUnits::GetSpawnUnitDatas(*data, SpawnType::Normal, ChestType::Normal, {byName});
}

// Adds to the queue instead of replacing it: what an earlier wave has left over stays and is
// merged by time, so a leftover with 3 seconds to go runs before a new action at 5. The tasks
// point into actions, which therefore must not be resized while any of them wait.
void MinionSpawnPoint::Begin(int32_t wave) {
    for (const ActionInfo& action : actions)
        if (action.wave == wave) _tasks.push_back({&action, action.time});
    Sort(_tasks, [](const Task& a, const Task& b) { return a.left < b.left; });
}

void MinionSpawnPoint::Step(float seconds) {
    const GameMode& mode = Stage::CurrentMode();
    if (!mode.IsPlayed() || mode.IsEnded()) return;
    for (Task& task : _tasks) task.left -= seconds;
    // After a long step several tasks can be due; they run one by one in the order of their times.
    while (!_tasks.empty() && _tasks.front().left <= 0) {
        const ActionInfo& next = *_tasks.front().action;
        // Taken out before it runs, because an EndWave starts the next wave, and Begin may then
        // add to this queue and sort it anew. The reference stays good, as it leads into actions
        // and not into the queue.
        _tasks.erase(_tasks.begin());
        Run(next);
    }
}

void MinionSpawnPoint::Run(const ActionInfo& action) {
    Stage& stage = *Stage::Instance();
    if (action.type == ActionType::Spawn) {
        size_t place = 0;
        for (const auto& unit : GetSpawnUnitDatas(action)) Spawn(*unit, action, place++);
    } else if (stage.CurWave() == action.wave) {
        if (action.type == ActionType::EndWave) stage.StartWave(action.wave + 1);
        else stage.Mode().SetSkippableWave(action.wave, action.enemyCountToCheck);
    }
}

void MinionSpawnPoint::Spawn(const SpawnUnitData& unit, const ActionInfo& action, size_t place) {
    // They walk beside each other, and only meet at the end.
    static constexpr Vec3 Places[] = {{0, 0, 0},        {-0.9f, 0, 0.5f}, {-0.8f, 0, -0.6f},
                                      {-1.7f, 0, 0.1f}, {-2.4f, 0, 0.6f}, {-2.4f, 0, -0.5f}};
    // Six places are shared out in turn: the seventh of a group, with place 6, gets the first one
    // again.
    const Vec3 aside = Places[place % std::size(Places)];
    GameCharacterCreateParam param;
    param.type = ActorType::Npc;
    param.schema = GameCharacterMaker::MakeStranger(unit.raceType, unit.level ? unit.level->x : 1, unit.costumeType);
    param.extraBuffOps = unit.buffOps.IsNull() ? List<int32_t>(Empty) : unit.buffOps;
    // The number is found by pointer distance, so action has to be an element of actions and not a
    // copy. The third action of a point called A gives "A(3)".
    param.name = Format("{0}({1})", Object().Name(), int32_t(&action - actions.data()) + 1);
    param.pos = Object().Position() + aside;
    // The first leg's direction is added to the minion's own place, so the whole group faces the
    // same way instead of turning toward one spot.
    if (_way.size() > 1) param.lookPos = *param.pos + (_way[1] - _way[0]);
    param.teamFlag = TeamFlagType::Blue;
    param.tag = MinionActor | (action.grade == SpawnGrade::Elite ? int32_t(EliteActor) : 0);
    param.aiTargetTactics = int32_t(AITargetTacticsType::Auto);
    param.hpBarType = action.hpBarType;
    Character* minion = GameCharacterMaker::Create(param);
    if (!minion) return;
    minion->BattlePoint = unit.battlePoint;
    minion->DecLifeAmt = unit.decLifeAmt;
    std::vector<Vec3> way = _way;
    // The z part of the offset alone is carried along the way: place 1 shifts its points by 0.5.
    // The last point is left as it is.
    for (size_t i = 0; i + 1 < way.size(); ++i) way[i] += aside * Vec3{0, 0, 1};
    minion->AISystem().SetWayPoints(way, action.activityRadius);
    minion->AISystem().ChangeBehaviorTree("Minion");
    minion->EffectSystem().PlayEffect("Effect/Common/Effect_Common_MonsterSpawn_01", false);
    if (!action.aiActorKey.empty()) minion->AIActorKey = action.aiActorKey;
    Stage& stage = *Stage::Instance();
    if (action.aiLayer != -1) stage.GetAIGroup(action.aiLayer).Add(*minion, false);
    _actors.push_back(minion);
    // Used for death and for destruction. Whichever comes second finds nothing to remove, and
    // references that have become empty go along with it.
    const auto leave = [this](const IActor& who) {
        std::erase_if(_actors, [&who](const auto& known) { return !known || known.Get() == &who; });
    };
    minion->Events().Died.Add(this, [leave](IActor& who, IActor*) { leave(who); });
    minion->Events().Destroyed.Add(this, [leave](IActor& who) { leave(who); });
    // Comes last, so that the mode gets a minion which already has its way and group and is
    // counted in _actors.
    stage.Mode().OnSpawn(*minion);
}

// ---- where they want to go ----

void MinionTargetPoint::OnStart() {
    constexpr float Near = 0.2f;
    Stage* stage = Stage::Instance();
    // Looked at once: with decLife off nothing is subscribed, and turning it on later changes
    // nothing.
    if (!stage || !decLife) return;
    stage->Stepped.Add(this, [this](float) {
        GameMode& mode = Stage::CurrentMode();
        if (mode.IsEnded()) return;
        const auto& actors = ActorManager::Instance().Actors();
        for (size_t i = 0; i < actors.size(); ++i) {  // whoever goes at once leaves the list, and the next one has his turn a step later
            const Ref<IActor> actor = actors[i];
            // CantBeTarget also marks those who have arrived. They can stay in the list while they
            // dissolve, and without this check they would cost lives at each further step.
            if (!actor || !actor->HasTag(MinionActor) || actor->CantBeTarget || actor->IsDead()) continue;
            // A minion with a radius of 0.5 has arrived when its middle is within 0.7 on the
            // level.
            if (MathHelper::Distance2D(actor->Position(), Object().Position()) > Near + actor->Radius()) continue;
            // It isn't beaten: nobody earns anything by it.
            actor->CantBeTarget = true;
            actor->BattlePoint = 0;
            actor->AISystem().SetEnabled(false);
            actor->EffectSystem().PlayEffect("Effect/Common/Effect_Common_Playerteleport_01", false);
            mode.DecLife(actor->DecLifeAmt);
            Reached(*actor);
            actor->DestroyActor(actor->RenderingSystem().Dissolve("die"));
        }
    });
}

}  // namespace game
