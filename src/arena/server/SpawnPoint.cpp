/*
 * Sends actors into the battle in waves and pays for their deaths. Activation leads through
 * _TrySpawn to _Spawn, which makes the wave; manual and slave points go to _Spawn directly.
 * Further waves depend on the row's spawnMethod: by interval, or when OnActorDie finds nobody
 * left. _activated and _cleared gate the path and are looked at again when a wave's delay is up.
 * The World owns the actors; _actors holds bare pointers, which OnActorGone must take out before
 * the actors are freed.
 */
#include "arena/server/SpawnPoint.h"

#include <algorithm>

#include "account/modes/ArenaRule.h"
#include "arena/server/Actor.h"
#include "arena/server/Messages.h"
#include "arena/server/World.h"
#include "data/BalanceManager.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/LayoutRecords.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "data/StageRecords.h"

namespace game::Arena::Virtual {
namespace {

constexpr int64_t Peace = 10000;           // ms without a blow
constexpr float RecoveryInterval = 0.5f;   // seconds between notices
constexpr float RecoveriesPerSecond = 60;  // rows say what comes back in a sixtieth

NetActorType TypeOf(int32_t spawnType) {
    return spawnType == int32_t(SpawnType::Boss)       ? NetActorType::Boss
           : spawnType == int32_t(SpawnType::FakeBoss) ? NetActorType::FakeBoss
                                                       : NetActorType::Npc;
}

/// Nobody's.
Ptr<ActorSchema> SchemaOf(const SpawnUnitData& unit) {
    // A fresh one for each call, so _SpawnUnit may give its own an id. A unit without a level
    // counts as level 0.
    const auto schema = std::make_shared<ActorSchema>();
    schema->teamId = Empty;
    schema->race = unit.raceType;
    schema->costume = unit.costumeType;
    schema->level = unit.level ? unit.level->x : 0;
    schema->grade = 1;
    return schema;
}
bool Lends(const SpawnBuffData& buff, ActorAbilityType type) { return buff.type == int32_t(type); }

}  // namespace

/// What the point lends of health counts from the start; all else it lends is told, and clients add it.
int32_t SpawnPoint::HealthOf(int32_t gameType, const SpawnPointData& point, const SpawnUnitData& unit) {
    List<int32_t> ops(unit.buffOps.begin(), unit.buffOps.end());
    for (const auto& buff : point.buffs)
        if (buff && Lends(*buff, ActorAbilityType::HpRate))
            if (const int32_t op = ExtraBuffOpUtil::MakeOpVal(buff->type, float(buff->val)); op > 0) ops.push_back(op);
    return ArenaRows().CalcMaxHpMp(gameType, SchemaOf(unit), Empty, ops, 0).x;
}

SpawnPoint::SpawnPoint(World& world, Ptr<const SpawnPointData> data)
    : actorType(TypeOf(data->spawnType)), _world(world), _data(std::move(data)) {}

int32_t SpawnPoint::Id() const { return _data->guid; }
const String& SpawnPoint::Name() const { return _data->name; }

void SpawnPoint::After(float delay, Func<void()> then) {
    // No delay means now, inside the caller's own call, and not in the World's next step. This way
    // skips the check of IsActive, so _Spawn makes it itself.
    if (delay <= 0) return then();
    _world.After(delay, [this, then] {
        if (_world.IsActive()) then();
    });
}

// ---- when ----

void SpawnPoint::Init() {
    // A point with activeOnStart is held back for Start; the others of this method may send their
    // first wave here already.
    if (_data->spawnMethod == int32_t(SpawnMethod::OnStart) && !_data->activeOnStart) Activate(0, true);
}
void SpawnPoint::Start() {
    if (_data->activeOnStart) Activate(0, true);
}

void SpawnPoint::Activate(float delay, bool notify) {
    // The hunt score is compared once, at the call: a request that comes too early is dropped, not
    // kept for later.
    if (_activated || _data->reqHuntScore > _world.HuntScore()) return;
    After(delay, [this, notify] {
        // Two requests may be waiting at the same time; the second to come due must not start
        // another chain of waves.
        if (!_activated) _Activate(notify);
    });
}
void SpawnPoint::_Activate(bool notify) {
    _activated = true;
    if (_data->spawnMethod != int32_t(SpawnMethod::OnManual)) After(float(_data->spawnDelay) / 1000, [this] { _TrySpawn(); });
    if (!notify) return;
    Protocol::ActivateSpawnPointNotifyMsg message;
    message.set_pointid(Id());
    _world.Broadcast(ArenaPacketId::NET_ARENA_ACTIVATE_SPAWNPOINT_NOTIFY, message);
}
void SpawnPoint::Deactivate(bool notify) {
    if (!_activated) return;
    // Whoever is already out stays. A wave still waiting finds the point off in _Spawn and sends
    // nobody, unless it has been activated again.
    _activated = false;
    if (!notify) return;
    Protocol::DeactivateSpawnPointNotifyMsg message;
    message.set_pointid(Id());
    _world.Broadcast(ArenaPacketId::NET_ARENA_DEACTIVATE_SPAWNPOINT_NOTIFY, message);
}

/// The first wave at once, each later one after the interval. Without an interval there is only one.
void SpawnPoint::_TrySpawn() {
    if (_cleared || !_activated) return;
    if (_spawnedCount == 0) _Spawn({}, {}, nullptr);
    else if (_data->spawnInterval >= 1) After(float(_data->spawnInterval) / 1000, [this] { _Spawn({}, {}, nullptr); });
}

bool SpawnPoint::SpawnManually(float delay, std::optional<Vec2> pos, std::optional<float> angle) {
    if (_data->spawnMethod != int32_t(SpawnMethod::OnManual)) return false;
    _activated = true;
    // The request's seconds and the row's milliseconds add up, and negative ones count as 0: 1.5
    // and 500 give 2 seconds. The true below means that the point takes requests; once it is
    // cleared, _Spawn still sends nobody.
    After(std::max(0.0f, delay) + float(std::max(0, _data->spawnDelay)) / 1000, [this, pos, angle] { _Spawn(pos, angle, nullptr); });
    return true;
}
bool SpawnPoint::SpawnSlave(Actor& master) {
    if (_data->spawnType != int32_t(SpawnType::Slave) || _data->spawnMethod != int32_t(SpawnMethod::OnManual)) return false;
    _activated = true;
    return _Spawn({}, {}, &master) > 0;
}

// ---- who ----

int32_t SpawnPoint::_Spawn(std::optional<Vec2> pos, std::optional<float> angle, Actor* master) {
    if (_cleared || !_activated || !_world.IsActive()) return 0;
    // Waves beyond the list reuse its last reward: with three rewards the fifth wave takes min(4,
    // 2), the third. The signed cast makes the index of an empty list -1 and not a huge number.
    if (const Ptr<KillRewardData>* reward = _data->rewards.At(std::min<int64_t>(_spawnedCount, int64_t(_data->rewards.size()) - 1)))
        _curReward = *reward;

    int32_t count = 0;
    if (_data->spawnType == int32_t(SpawnType::Slave)) {
        // One row per call, repeated spawnCount times. Once the rows are used up the count stays
        // 0, and SpawnSlave answers false.
        if (const SpawnUnitData* unit = RowAt(_data->spawnUnits, int64_t(usedUnits))) {
            ++usedUnits;
            for (; count < unit->spawnCount; ++count) _SpawnUnit(*unit, pos, angle, master);
        }
    } else {
        // Here a row stands for one actor and the unit's spawnCount is not read: three rows send
        // three.
        for (const auto& unit : _data->spawnUnits) _SpawnUnit(*unit, pos, angle, master), ++count;
    }

    ++_spawnedCount;
    // A spawnCount below 1 sets no limit. With 3, the third wave sets _cleared, which is never
    // taken back, so no later activation can wake the point.
    if (_data->spawnCount >= 1 && _spawnedCount >= _data->spawnCount) _cleared = true;
    else if (_data->spawnMethod == int32_t(SpawnMethod::OnInterval) && _data->spawnInterval >= 1)
        After(float(_data->spawnInterval) / 1000, [this] { _TrySpawn(); });
    return count;
}

void SpawnPoint::_SpawnUnit(const SpawnUnitData& unit, std::optional<Vec2> pos, std::optional<float> angle, Actor* master) {
    ActorTraits traits;
    traits.type = actorType;
    traits.teamFlag = _data->teamFlag;
    traits.startPos = pos.value_or(Vec2{_data->x, _data->z});
    traits.angle = angle.value_or(_data->startAngle);
    traits.isAi = true;
    traits.enableAI = !_data->disableAI;
    traits.keepRange = _data->keepRange;
    traits.aiTargetTactics = _data->aiTargetTactics;
    traits.aiAggressionTactics = _data->aiAggressionTactics;
    traits.masterId = master ? master->Id() : 0;
    traits.spawnPoint = this;
    traits.reward = _curReward;
    traits.extraSkills = _data->extraSkillList;
    traits.extraBuffOps = unit.buffOps;
    traits.cantBeTargetPatterns = _data->cantBeTargetPatterns;
    traits.spawnPhases = _data->spawnPhases;
    // Taken from the point and not from the row, so guardians that come after ChangeToMortal can
    // be hurt.
    traits.isImmortal = isImmortal;

    const Ptr<ActorSchema> schema = SchemaOf(unit);
    schema->_id = _world.CreateObjectId();
    const int32_t maxHp = HealthOf(_world.Rule().gameType, *_data, unit);
    const auto actor = std::make_shared<Actor>(_world, std::move(traits), schema, maxHp);
    // HpRate is left out because HealthOf has already worked it into maxHp. The buffs go on before
    // AddActor, so before the actor has its id in the World and clients hear of it.
    for (const auto& buff : _data->buffs)
        if (buff && !Lends(*buff, ActorAbilityType::Hp) && !Lends(*buff, ActorAbilityType::HpRate))
            actor->AddBuffOnSpawn(buff->type, buff->val, buff->keepTime);
    _actors.push_back(&_world.AddActor(actor, true, _data->startState));
    // Comes after AddActor, since the hook of StrongPoint stores the id given there.
    for (const auto& spawned : actorSpawned) spawned(*actor);
}

// ---- what is done to them ----

std::vector<Actor*> SpawnPoint::Living() const {
    // A copy, because what callers do to the actors may end in OnActorGone, which would change
    // _actors under their loop.
    std::vector<Actor*> living(_actors);
    std::erase_if(living, [](const Actor* actor) { return actor->IsDead(); });
    return living;
}
void SpawnPoint::EnableAi(float delay, bool state) {
    After(delay, [this, state] {
        for (Actor* actor : Living()) actor->EnableAi(state, false);
        Protocol::ChangeSpawnPointAIEnableStateNotifyMsg message;
        message.set_pointid(Id());
        message.set_state(state);
        _world.Broadcast(ArenaPacketId::NET_ARENA_CHANGE_SPAWNPOINT_AI_ENABLE_STATE_NOTIFY, message);
    });
}
void SpawnPoint::EnableCantBeTarget(float delay, bool state) {
    After(delay, [this, state] {
        for (Actor* actor : Living()) actor->EnableCantBeTarget(state);
    });
}
void SpawnPoint::SelfDestruct(float delay) {
    After(delay, [this] {
        for (Actor* actor : Living()) actor->SelfDestruct();
    });
}

void SpawnPoint::Recovery(float seconds) {
    if (_data->hpRecoveryRate <= 0) return;
    sinceRecovery += seconds;
    if (sinceRecovery < RecoveryInterval) return;
    // The share of full health for the time gathered: a rate of 0.001 over 0.5 seconds is 0.001 *
    // 60 * 0.5 = 0.03, so 30 of 1000.
    const float share = _data->hpRecoveryRate * RecoveriesPerSecond * sinceRecovery;
    sinceRecovery = 0;
    for (Actor* actor : Living()) {
        // A blow exactly 10000 ms ago still counts as battle. Clearing the flag lets the next
        // quiet spell send its reset notice, which goes out once per spell.
        if (_world.Now() - actor->LastBattleTime() <= Peace) {
            actor->recovering = false;
            continue;
        }
        if (!actor->recovering) {
            Protocol::ResetTargetNotifyMsg message;
            message.set_id(actor->Id());
            _world.Broadcast(ArenaPacketId::NET_ACTOR_RESET_TARGET, message);
        }
        actor->recovering = true;
        actor->Recovery(actor->MaxHp() * share);
    }
}

// ---- their deaths ----

void SpawnPoint::OnActorGone(Actor& actor) { std::erase(_actors, &actor); }

void SpawnPoint::OnActorDie(Actor& actor, Actor* killer, const std::vector<Actor*>& assistors) {
    for (const auto& died : actorDied) died(actor);
    if (killer) ProcessReward(*killer, assistors, actor.Pos());
    OnActorGone(actor);
    // Must follow OnActorGone, or the last one to die would still be in the list and no wave would
    // follow.
    if (_actors.empty() && _data->spawnMethod == int32_t(SpawnMethod::OnAllDead)) _TrySpawn();
}

void SpawnPoint::ProcessReward(Actor& killer, const std::vector<Actor*>& assistors, Vec2 at) {
    if (!_curReward) return;
    // Holds its own reference, so the row stays the same should _curReward change while the
    // rewards are handed out.
    const Ptr<const KillRewardData> reward = _curReward;
    std::vector<Actor*> friends;
    for (const auto& actor : _world.Actors())
        if (actor->TeamFlag() == killer.TeamFlag()) friends.push_back(actor.get());

    for (const auto& buff : reward->buffs) {
        if (!buff) continue;
        const bool isTeams = buff->applyTarget == int32_t(Arena_ActorBuffTargetType::Team);
        for (Actor* actor : friends)
            if (isTeams ? actor->IsHero() : actor == &killer)
                actor->AddBuff(buff->uniqueBuffId, buff->type, buff->val, buff->keepTime, isTeams);
    }
    for (const auto& score : reward->scores)
        if (score && score->type == int32_t(Arena_ScoreRewardType::OurTeam)) _world.IncScore(killer.TeamFlag(), score->val);
    for (const auto& hp : reward->hps) {
        if (!hp) continue;
        // Target 0 is the killer, 1 the living of his side, and other values reach nobody. With
        // type 0 the amount is a share of full health, so 0.2 of 1000 gives 200; otherwise it is
        // plain health.
        for (Actor* actor : friends)
            if (hp->target == 0 ? actor == &killer : hp->target == 1 && !actor->IsDead())
                actor->Recovery(hp->type == 0 ? actor->MaxHp() * hp->amt : hp->amt);
    }
    for (const auto& exp : reward->exps) {
        if (!exp) continue;
        killer.IncExp(exp->killAmt);
        for (Actor* assistor : assistors) assistor->IncExp(exp->assistAmt);
    }
    for (const auto& potion : reward->potions)
        if (potion) _world.DropPotion(at, potion->val);
}

}  // namespace game::Arena::Virtual
