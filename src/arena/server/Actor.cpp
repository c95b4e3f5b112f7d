/*
 * Keeps the server's account of one combatant and broadcasts what the server itself decides about
 * him. A blow takes two steps: PreDecreaseHp lowers health and notes the attacker, then, once the
 * blow has been told, PostDecreaseHp lets him die if nothing is left. Death ends his effects,
 * gathers who assisted and informs spawn point and world; StandUp undoes it and sends a full
 * picture made by FillInfo. The flag _dead guards healing, harm and leaving, so it must be set
 * before others are called. Times are milliseconds of World::Now, except in MayDeal, which counts
 * seconds of World::Elapsed.
 */
#include "arena/server/Actor.h"

#include <algorithm>
#include <cmath>

#include "account/modes/ArenaRule.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "arena/server/Messages.h"
#include "arena/server/SpawnPoint.h"
#include "arena/server/World.h"
#include "battle/rules/actor/ActorParameter.h"
#include "battle/rules/actor/HitType.h"
#include "data/BalanceManager.h"
#include "data/Enums.h"
#include "data/HeroRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"

namespace game::Arena::Virtual {
namespace {

// Serves both to forget old attackers and to choose assistants at a death, so the pruning never
// drops somebody who would still count.
constexpr int64_t AssistWindow = 10000;  // ms

/// To two decimals, as rows are written.
void CutDecimals(List<float>& shares) {
    // Cuts toward zero and doesn't round: 0.756 becomes 75, then 0.75.
    for (float& share : shares) share = float(int32_t(share * 100)) / 100;
}

}  // namespace

// Position and angle are read from traits, not from the moved-from argument. That works because
// the class declares traits before them, and members are initialised in order of declaration.
Actor::Actor(World& world, ActorTraits given, Ptr<ActorSchema> schema, int32_t maxHp)
    : _world(world), traits(std::move(given)), _schema(std::move(schema)), _pos(traits.startPos), _goal(_pos), _angle(traits.angle) {
    CutDecimals(traits.cantBeTargetPatterns);
    CutDecimals(traits.spawnPhases);
    _hp = _maxHp = float(maxHp > 0 ? maxHp : CalcMaxHp());
    // Without race data he has no lives, and blows then take health by their amount.
    const RaceData* race = _schema->CachedRaceData();
    _life = _maxLife = race ? race->maxLife : 0;
}

// Reads the schema, the extra buffs and _additionalHpRate as they are now, so whoever changes one
// of them must do it before calling.
int32_t Actor::CalcMaxHp() const {
    return BalanceManager::GetArenaBalanceData()
        ->CalcMaxHpMp(_world.Rule().gameType, _schema, Empty, traits.extraBuffOps, _additionalHpRate)
        .x;
}
// Works on a parameter set of its own and changes no actor, so it can be asked about a hero who
// isn't in a world. MayDeal keeps the result because the whole set is built anew each time.
float Actor::AttackOf(int32_t gameType, const Ptr<ActorSchema>& schema, const List<int32_t>& extraBuffOps) {
    ActorParameterBase::SetupParam setup;
    setup.extraBuffOps = extraBuffOps;
    setup.parameterTable = ArenaRows().GetActorParameterTable(gameType);
    ActorParameterBase parameter;
    parameter.Setup(schema, setup);
    const BattleBalanceData& rules = BattleRows();
    return float(rules.CalcAttack(parameter, int32_t(DamageType::All), false, true, true, HitTypeDefine::Skill, nullptr));
}
const String& Actor::TeamId() const { return _schema->teamId; }
int32_t Actor::RaceType() const { return _schema->race; }
int32_t Actor::Level() const { return _schema->level; }
bool Actor::IsNpc() const {
    return traits.type == NetActorType::Npc || traits.type == NetActorType::Boss || traits.type == NetActorType::FakeBoss;
}

static constexpr float Fastest = 20;  // metres a second, with all that makes heroes fast
static constexpr float Leap = 20;

void Actor::SetPos(Vec2 pos, Vec2 goal) {
    const int64_t now = _world.Now();
    const bool isInBattle = _world.HasBattle() && _movedAt != 0;
    // Half a second after the last accepted report he may be 20 + 20 * 0.5 = 30 metres away. The
    // negated comparison also turns down a distance that is not a number. A refused report leaves
    // _movedAt alone, so the allowance goes on growing. While _movedAt is 0, before the first
    // report or after StandUp, there is no limit.
    if (isInBattle && !(Length(pos - _pos) <= Leap + Fastest * float(now - _movedAt) / 1000)) return;
    _pos = pos;
    _goal = goal;
    _movedAt = now;
    Turn(goal - pos);
}
void Actor::Turn(Vec2 way) {
    // Degrees from the z axis toward x: (0, 1) gives 0 and (1, 0) gives 90. A way of no length or
    // one that isn't finite keeps the old angle.
    if (const float angle = std::atan2(way.x, way.y); Dot(way, way) > 0 && std::isfinite(angle)) _angle = angle * 180 / Pi;
}
bool Actor::CanBeAt(Vec2 place, float range) const {
    const Vec2 way = _goal - _pos;
    const float whole = Dot(way, way);
    // The point of his walk nearest to the place, held between start and goal. Walking from (0, 0)
    // to (10, 0), a place at (4, 3) gives (4, 0), 3 metres off. If he stands still it is his
    // position, which also avoids dividing by zero.
    const Vec2 near = _pos + way * (whole > 0 ? std::clamp(Dot(place - _pos, way) / whole, 0.0f, 1.0f) : 0.0f);
    return Length(place - near) <= range && Length(near - _pos) <= Leap + Fastest * float(_world.Now() - _movedAt) / 1000;
}

void Actor::FillInfo(Protocol::ActorInfo& info) const {
    info.set_id(_id);
    info.set_type(int32_t(traits.type));
    info.set_name(traits.name);
    info.set_guildname(traits.guildName);
    ArenaProtocolConverter::ConvertToPb(*_schema, *info.mutable_schema());
    info.mutable_schema()->set_petrace(traits.petRace);
    info.set_teamflag(traits.teamFlag);
    info.set_x(_goal.x);  // whoever comes back sees him where his last walk ends, as all others do
    info.set_z(_goal.y);
    info.set_sx(traits.startPos.x);
    info.set_sz(traits.startPos.y);
    info.set_angle(_angle);
    info.set_hp(_hp);
    info.set_maxhp(_maxHp);
    info.set_life(_life);
    info.set_maxlife(_maxLife);
    info.set_death(_totalDeath);
    info.set_lastdeadtime(_lastDeadTime);
    info.set_master(traits.masterId);
    info.set_aitargettactics(traits.aiTargetTactics);
    info.set_aiaggressiontactics(traits.aiAggressionTactics);
    info.set_keeprange(traits.keepRange);
    info.set_spawnpointid(traits.spawnPoint ? traits.spawnPoint->Id() : 0);
    info.set_enableai(traits.enableAI);
    info.set_cantbetarget(CantBeTarget());
    info.set_additionalhprate(_additionalHpRate);
    info.set_racetag(traits.raceTag);
    if (traits.reward) ArenaProtocolConverter::ConvertToPb(*traits.reward, *info.add_rewards());
    info.mutable_extraskills()->Add(traits.extraSkills.begin(), traits.extraSkills.end());
    info.mutable_extrabuffops()->Add(traits.extraBuffOps.begin(), traits.extraBuffOps.end());
    for (const World::GlobalBuff& buff : _world.GetGlobalBuffs(traits.teamFlag)) info.add_globalbuffops(buff.value);
    const int64_t now = _world.Now();
    // Expired buffs and areas are passed over, not erased, as this method is const. A buff's end
    // of -1 means for good and is sent as it is.
    for (const Buff& buff : _buffs) {
        if (buff.endTime >= 0 && buff.endTime <= now) continue;
        auto& one = *info.add_buffs();
        one.set_type(buff.type);
        one.set_val(buff.value);
        one.set_endtime(buff.endTime);
        one.set_target(buff.isTeams);
        one.set_uniquebuffid(buff.uniqueBuffId);
    }
    for (const Area& area : areas) {
        if (area.endTime <= now) continue;
        auto& one = *info.add_aoes();
        one.set_id(area.id);
        one.set_x(area.pos.x);
        one.set_z(area.pos.y);
        one.set_attachtarget(area.attachTarget);
        one.set_argkey(area.argKey);
        one.set_endtime(area.endTime);
    }
}

// ---- health ----

bool Actor::IncreaseHp(float amount) {
    if (_dead || _hp >= _maxHp) return false;
    _hp = std::min(_hp + amount, _maxHp);
    return true;
}

bool Actor::PreDecreaseHp(float amount, Actor* attacker) {
    // The cases below go by precedence: immortality, then counted lives, then calls for help, then
    // shares at which he can't be hit, then plain loss. An immortal still returns true, so the
    // blow counts as battle and its attacker is remembered.
    if (_dead || CantBeTarget()) return false;
    // One blow takes him no further than the next share of his health at which something happens.
    const auto stopsAt = [&](List<float>& shares) {
        // With 1000 at most, a last share of 0.5 and 600 left, a blow of 300 would pass 500: he
        // stops at 500, the rest of the blow is lost and the share is used up. The min keeps him
        // from gaining health if he is already below. The list must not be empty.
        const float threshold = shares.back() * _maxHp;
        if (_hp - amount > threshold) return false;
        _hp = std::min(_hp, threshold);
        shares.pop_back();
        return true;
    };
    if (traits.isImmortal) {
        // He feels it, that's all.
    } else if (HasLife()) {
        // The amount doesn't matter here. Health stays as it was until the last life goes, then
        // drops to 0 so that PostDecreaseHp finds him fallen.
        if (--_life <= 0) _life = 0, _hp = 0;
    } else if (!traits.spawnPhases.empty()) {
        if (!stopsAt(traits.spawnPhases)) _hp = std::max(0.0f, _hp - amount);
        else if (_world.SpawnSlave(*this)) {
            // Counted once however many phases begin meanwhile, since ProcessAfterSlaveDied takes
            // it back only once. If no help came, he stays open to blows and the share is spent
            // all the same.
            if (!_isInSpawnPhase) EnableCantBeTarget(true);
            _isInSpawnPhase = true;
        }
    } else if (!traits.cantBeTargetPatterns.empty()) {
        if (!stopsAt(traits.cantBeTargetPatterns)) _hp = std::max(0.0f, _hp - amount);
        else EnableCantBeTarget(true);
    } else {
        _hp = std::max(0.0f, _hp - amount);
    }

    _lastBattleTime = _world.Now();
    if (!attacker) return true;
    for (AttackerInfo& known : _attackers)
        if (known.id == attacker->Id()) {
            known.time = _lastBattleTime;
            return true;
        }
    // Runs only when a new attacker is added, which keeps the list short. One exactly 10000 ms old
    // stays, matching the >= in GetAttackersSince.
    std::erase_if(_attackers, [this](const AttackerInfo& one) { return one.time < _lastBattleTime - AssistWindow; });
    _attackers.push_back({attacker->Id(), _lastBattleTime});
    return true;
}

// In honest battles the hardest blow is worth 9, and ten seconds of them 20.
double Actor::MostDealtIn(double seconds) { return 20 + 4 * seconds; }
float Actor::MayDeal(float damage) {
    constexpr double MostAtOnce = 200, MostASecond = 20;
    const double now = _world.Elapsed();
    // An allowance that refills by 20 attacks a second up to 200 and is used up by what he deals.
    // With an attack of 50 and a full store, 12000 is cut to 10000 and leaves nothing; three
    // seconds later 60 * 50 = 3000 is possible. The far past in struckAt makes the first store
    // full.
    strength = std::min(MostAtOnce, strength + (now - std::exchange(struckAt, now)) * MostASecond);
    if (attack <= 0) attack = AttackOf(_world.Rule().gameType, _schema, traits.extraBuffOps);
    const float dealt = std::min(damage, float(strength) * attack);
    strength -= double(dealt / attack);
    return dealt;
}
void Actor::PostDecreaseHp(Actor* attacker) {
    if (!_dead && _hp <= 0) _Die(attacker);
}

void Actor::Recovery(float hpAmount) {
    // Dead or already whole: nothing is tallied or told. Otherwise the message carries the capped
    // health beside the amount asked for.
    if (!IncreaseHp(hpAmount)) return;
    tally.healed += hpAmount;
    Protocol::RecoveryNotifyMsg message;  // without mana, which clients then leave alone
    message.set_id(_id);
    message.set_hp(_hp);
    message.set_hpamount(hpAmount);
    _world.Broadcast(ArenaPacketId::NET_ACTOR_RECOVERY_NOTIFY, message);
}

void Actor::Suffer(float hpAmount) {
    // No attacker is noted and none becomes the killer, though earlier attackers can still assist.
    // The loss is broadcast before PostDecreaseHp, so clients hear of it before his death.
    if (!PreDecreaseHp(hpAmount, nullptr)) return;
    Protocol::DecHpNotifyMsg message;
    message.set_id(_id);
    message.set_hp(_hp);
    message.set_amount(hpAmount);
    _world.Broadcast(ArenaPacketId::NET_ACTOR_DEC_HP_NOTIFY, message);
    PostDecreaseHp(nullptr);
}

void Actor::SetAdditionalHpRate(float rate) {
    // The rate must be stored first, because CalcMaxHp reads it. Nothing is broadcast here.
    _additionalHpRate = rate;
    _hp = _maxHp = float(CalcMaxHp());
}

// ---- who can be hit ----

void Actor::EnableCantBeTarget(bool value) {
    const bool before = CantBeTarget();
    // Never below 0, so an off too many doesn't swallow the next on. Only a step between 0 and 1
    // is told: after two on, the first off is silent.
    _cantBeTarget = std::max(0, _cantBeTarget + (value ? 1 : -1));
    if (CantBeTarget() == before) return;
    Protocol::ChangCantBeTargetNotifyMsg message;
    message.set_actorid(_id);
    message.set_state(!before);
    _world.Broadcast(ArenaPacketId::NET_ACTOR_CHANGE_CANTBETARGET_NOTIFY, message);
}

void Actor::ChangeImmortal(bool value) {
    if (traits.isImmortal == value) return;
    traits.isImmortal = value;
    Protocol::ActorChangeImmortalNotifyMsg message;
    message.set_id(_id);
    message.set_val(value);
    _world.Broadcast(ArenaPacketId::NET_ACTOR_CHANGE_IMMORTAL_NOTIFY, message);
}

void Actor::EnableAi(bool value, bool notify) {
    traits.enableAI = value;
    if (!notify) return;
    Protocol::ChangeAIEnableStateNotifyMsg message;
    message.set_actorid(_id);
    message.set_state(value);
    _world.Broadcast(ArenaPacketId::NET_ARENA_CHANGE_AI_ENABLE_STATE_NOTIFY, message);
}

bool Actor::ApplyEvade(const Actor& attacker, int32_t evadeChance) {
    const float delay = BattleRows().evadeDelay;
    const int64_t now = _world.Now();
    // The delay is in seconds and counts from his last successful evasion; a failed draw doesn't
    // start it. Against a blind attacker it doesn't hold him back.
    if (delay > 0 && !attacker.HasCondition(ActorConditionType::Blind) && float(now - _lastEvadeTime) / 1000 < delay) return false;
    // The chance is in thousandths: 250 succeeds about one time in four, 0 never.
    if (_world.Luck().Next(0, 999) >= evadeChance) return false;
    _lastEvadeTime = now;
    return true;
}

bool Actor::HasCondition(ActorConditionType type) const {
    // Looking at the first match is enough, because AddCondition removes the older one of the same
    // type.
    for (const MockActorConditionInfo& condition : _conditions)
        if (condition.type == type) return condition.endTime <= 0 || condition.endTime >= _world.Now();
    return false;
}
bool Actor::IsDamageImmune(int32_t damageType) const {
    // The type is tested as bits, so a blow that is both physical and magic is kept off by either
    // immunity.
    return HasCondition(ActorConditionType::Invulnerable) ||
           ((damageType & int32_t(DamageType::Physical)) && HasCondition(ActorConditionType::PhyDmgImmune)) ||
           ((damageType & int32_t(DamageType::Magic)) && HasCondition(ActorConditionType::MagDmgImmune));
}
void Actor::AddCondition(ActorConditionType type, ConditionKeepType keepType, float keepTime) {
    const bool isTimed = keepType == ConditionKeepType::OnTime && keepTime >= 0;
    // 2.5 seconds end at now + 2500. A negative time or another way of keeping gives 0, which
    // HasCondition reads as not ended by time. The cap keeps huge values within what int64_t can
    // hold.
    const int64_t endTime = isTimed ? _world.Now() + int64_t(double(std::min(keepTime, 1e9f)) * 1000) : 0;
    using enum ActorConditionType;
    if (type != Blind && type != Invulnerable && type != PhyDmgImmune && type != MagDmgImmune) return;  // clients keep the rest
    // The newest wins, even if it ends sooner than the one it replaces.
    RemoveCondition(type);
    _conditions.push_back({type, endTime});
}
bool Actor::RemoveCondition(ActorConditionType type) {
    return std::erase_if(_conditions, [type](const MockActorConditionInfo& one) { return one.type == type; }) > 0;
}

// ---- death and after ----

std::vector<Actor*> Actor::GetAttackersSince(int64_t time, const Actor* except) const {
    // Attackers are kept by id and looked up now, so those who have left the world drop out. With
    // no one to except, all recent ones are returned.
    std::vector<Actor*> found;
    for (const AttackerInfo& attacker : _attackers)
        if (attacker.time >= time)
            if (Actor* actor = _world.FindActor(attacker.id); actor && actor != except) found.push_back(actor);
    return found;
}

// Leaves his own _buffs alone: they outlast death and are sent again when he stands up.
void Actor::EndDeeds() {
    areas.clear();
    _conditions.clear();
    _world.EndGlobalBuffs(*this);
}
void Actor::_Die(Actor* killer) {
    // Comes first, so that spawn point and world find him dead and can't heal, hurt or kill him
    // again from within their calls. The time of death must also be set before the assistants are
    // chosen by it.
    _dead = true;
    EndDeeds();
    ++_totalDeath;
    ++tally.death;
    _lastDeadTime = _world.Now();
    const std::vector<Actor*> assistors = GetAttackersSince(_lastDeadTime - AssistWindow, killer);
    if (traits.spawnPoint) traits.spawnPoint->OnActorDie(*this, killer, assistors);
    _world.ProcessDead(*this, killer, assistors);
}

bool Actor::SelfDestruct() {
    if (_dead) return false;
    _hp = 0;
    _Die(nullptr);
    return true;
}

void Actor::Despawn() {
    if (_dead) return;
    // Marked dead and taken out before EndSlavery, so that his master, looking for living helpers,
    // doesn't find him. No death is counted, and the spawn point isn't told of one.
    _dead = true;
    _world.RemoveActor(*this, false);
    Protocol::DespawnNotifyMsg message;
    message.set_id(_id);
    _world.Broadcast(ArenaPacketId::NET_ACTOR_DESPAWN_NOTIFY, message);
    EndSlavery();
}

/// A master who has called for help waits until the last of it has fallen, or gone.
void Actor::EndSlavery() {
    _world.Cancel(farewell);  // whoever has gone waits for nothing
    if (Actor* master = _world.FindActor(traits.masterId)) master->ProcessAfterSlaveDied();
}
void Actor::ProcessAfterSlaveDied() {
    // Goes on only when the last helper is gone, and then takes back the single count that
    // PreDecreaseHp added.
    if (!_isInSpawnPhase || !_world.GetAliveSlaveActors(_id).empty()) return;
    _isInSpawnPhase = false;
    EnableCantBeTarget(false);
}

bool Actor::CanRevive(bool isFree) const {
    if (_isRetired) return false;
    const int32_t most = _world.Rule().maxReviveCount;
    if (most < 1) return true;
    // _Die has already counted the present death, hence the 1 taken off. With 3 revivals allowed,
    // the third death gives 2 < 3 and the fourth 3 < 3, which ends it. A rule below 1 sets no
    // limit, for free revivals too.
    return _totalDeath - 1 < (isFree ? ArenaRows().GetFreeReviveCount(_world.Rule().gameType) : most);
}

void Actor::Revive() {
    if (_dead) StandUp();
}
void Actor::BeginAnew() { _begunAt = _world.Now(); }
void Actor::StandUp() {
    EndDeeds();
    // Otherwise the wait begun at his death would still run out after he is back.
    _world.Cancel(revivalWait);
    revivalWait = 0;
    _dead = false;
    _hp = _maxHp;
    _world.LeaveGround(*this);  // on which he fell: clients tell anew where he stands now
    _pos = _goal = _world.GetRevivePosition(*this);
    _angle = traits.angle;
    // Lifts the distance limit for his next report, which SetPos would otherwise measure from
    // before the revival.
    _movedAt = 0;
    Protocol::ReviveNotifyMsg message;
    message.set_id(_id);
    FillInfo(*message.mutable_info());
    _world.Broadcast(ArenaPacketId::NET_ACTOR_REVIVE_NOTIFY, message);
}

// ---- what he gains ----

void Actor::IncExp(int32_t gain) {
    const List<int32_t>& table = _world.Rule().levelUpExpTable;  // from the first level on
    const auto need = [&] { return table.ValueAt(int64_t(_schema->level) - 1); };
    if (gain < 1 || need() < 1) return;
    const int32_t before = _schema->level;
    _schema->exp += gain;
    // Several levels can come at once. With needs of 100, 250 and 400, level 1 and 80 points, a
    // gain of 300 makes 380, then 280 at level 2, then 30 at level 3. A need below 1 ends the
    // climb.
    while (need() >= 1 && _schema->exp >= need()) {
        _schema->exp -= need();
        ++_schema->level;
    }
    if (_schema->level == before) {
        Protocol::ActorGainExpNotifyMsg message;
        message.set_id(_id);
        message.set_curexp(_schema->exp);
        message.set_incexp(gain);
        return _world.Broadcast(ArenaPacketId::NET_ACTOR_GAIN_EXP_NOTIFY, message);
    }
    // Makes MayDeal work out his attack again for the new level.
    attack = 0;
    // New maximum less the old one, which exchange hands back while storing the new. From 1000 to
    // 1100 with 400 left and a ratio of 0.1, he gets 400 + 100 + 110 = 610. The dead get a higher
    // maximum but no health.
    const float grown = float(CalcMaxHp()) - std::exchange(_maxHp, float(CalcMaxHp()));
    if (!_dead) _hp = std::min(_hp + grown + _maxHp * _world.Rule().levelUpRecoveryHpRatio, _maxHp);
    Protocol::ActorLevelUpNotifyMsg message;
    message.set_id(_id);
    message.set_level(_schema->level);
    message.set_maxhp(_maxHp);
    message.set_hp(_hp);
    message.set_curexp(_schema->exp);
    message.set_incexp(gain);
    _world.Broadcast(ArenaPacketId::NET_ACTOR_LEVELUP_NOTIFY, message);
}

void Actor::AddBuff(int32_t uniqueBuffId, int32_t type, int32_t value, int32_t keepTime, bool isTeams) {
    const int64_t endTime = keepTime >= 1 ? _world.Now() + keepTime : -1;
    // A buff with an id replaces its predecessor; those with id 0 pile up.
    if (uniqueBuffId != 0) std::erase_if(_buffs, [uniqueBuffId](const Buff& one) { return one.uniqueBuffId == uniqueBuffId; });
    _buffs.push_back({uniqueBuffId, type, value, endTime, isTeams});
    Protocol::AddBuffNotifyMsg message;
    message.set_id(_id);
    auto& buff = *message.mutable_buff();
    buff.set_uniquebuffid(uniqueBuffId);
    buff.set_type(type);
    buff.set_val(value);
    buff.set_endtime(endTime);
    buff.set_target(isTeams);
    _world.Broadcast(ArenaPacketId::NET_ACTOR_ADD_BUFF_NOTIFY, message);
}
void Actor::AddBuffOnSpawn(int32_t type, int32_t value, int64_t keepTime) {
    // Not broadcast: clients learn of it from the list that FillInfo writes.
    _buffs.push_back({0, type, value, keepTime > 0 ? _world.Now() + keepTime : -1, false});
}

}  // namespace game::Arena::Virtual
