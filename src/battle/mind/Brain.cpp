/*
 * Decides whom an actor fights. A brain holds two targets, one locked on from outside and one it
 * chose itself, and GetTarget weighs them against taunts and the group's wishes. UpdateByTime runs
 * the timers down, drops targets that no longer qualify and, about once a second, asks the
 * subclass through Choose for a new one. Mean then enters this body in the targeter list of
 * whoever is meant, and those counts flow back into the choices of heroes and NPCs, which is how
 * attackers spread out.
 */
#include "battle/mind/Brain.h"

#include <algorithm>
#include <limits>

#include "battle/MathHelper.h"
#include "battle/actor/ActorFinder.h"
#include "battle/actor/ActorGroup.h"
#include "battle/actor/ActorManager.h"
#include "battle/mind/BehaviorTree.h"
#include "battle/skill/HitType.h"
#include "battle/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Sort.h"
#include "team/GameOptionManager.h"

namespace game {

constexpr int MaxAggro = 1000;
constexpr float AggroResetTime = 2;

// Each handler captures `this`, so it must test its weak copy of _lives before it touches a
// member.
Brain::Brain(IActor& body) : _body(body) {
    const std::weak_ptr<void> lives = _lives;
    body.Events().Damaged.Add([this, lives](IActor&, const DamageInfo& info) {
        constexpr int32_t Lingering = HitTypeDefine::Bleeding | HitTypeDefine::Poisoning | HitTypeDefine::Reflect | HitTypeDefine::Burning;
        if (lives.expired() || !info.attacker || info.amount <= 0 || (info.hitType & Lingering)) return;
        // Points are the share of full life that was taken: 50 of 200 gives 250.
        if (_body.CurHp() > 0 && info.attacker->IsEnemyOf(_body))
            AddAggroPoint(*info.attacker, exact::ToInt(float(info.amount) / _body.MaxHp() * MaxAggro));
    });
    const auto forget = [this, lives] {
        if (lives.expired()) return;
        // This also takes the body off its target's list of targeters.
        ResetTarget(true);
        _targeters.clear();
        _aggros.clear();
    };
    body.Events().Died.Add([forget](IActor&, IActor*) { forget(); });
    body.Events().Destroyed.Add([forget](IActor&) { forget(); });
}

// Stored targets are tested anew at each read, so one that can't be recognized for now reads as
// null although the reference is still there.
IActor* Brain::Recognized(IActor* actor) const {
    return actor && ActorExtensions::CanBeRecognizedForTargetBy(*actor, _body, false) ? actor : nullptr;
}

// The order of the tests is the ranking. A taunter beats everything, even stealth; a controlled
// body in stealth has no other target; then come the lock-on, the group's common target, the
// anchor's target and last its own choice.
IActor* Brain::GetTarget(bool includeLockOnTarget) const {
    if (IActor* taunter = Recognized(_body.ConditionSystem().GetInvoker(ActorConditionType::Taunt))) return taunter;
    if (_body.IsControlled() && _body.ConditionSystem().Has(ActorConditionType::Stealth)) return nullptr;
    if (IActor* locked = includeLockOnTarget ? GetLockOnTarget() : nullptr) return locked;
    if (_body.HasGroup() && _body.Group().HasGroupAI(ActorGroup::AIType::Attack_Concentrate) && _body.ActorType == ActorType::Hero) {
        if (IActor* common = Recognized(_body.Group().ConcentratedTarget())) return common;
        const IActor* anchor = _body.Group().Anchor();
        // The anchor himself is left out, as he would be asked for the very target that is being
        // looked up here.
        if (IActor* his = anchor && anchor != &_body ? anchor->AISystem().GetTarget(true) : nullptr) return his;
    }
    return GetAutoTarget();
}

// A target that can't be recognized changes nothing. Otherwise both sides of the old pair hear of
// the end before both sides of the new pair hear of the start, so listeners never see two locks at
// once.
bool Brain::SetLockOnTarget(IActor* target) {
    if (target && !Recognized(target)) return false;
    if (_lockOnTarget) {
        _body.Events().LockOn(_body, nullptr);
        _lockOnTarget->Events().LockedOn(*_lockOnTarget, nullptr);
    }
    _lockOnTarget = target;
    if (!target) return true;
    _body.Events().LockOn(_body, target);
    target->Events().LockedOn(*target, &_body);
    return true;
}

// Changes of _target go through here, so that the targeter lists of the old and the new target
// follow.
void Brain::Mean(IActor* target) {
    if (_target.Get() == target) return;
    if (_target) _target->AISystem().RemoveTargeter(_body);
    _target = target;
    if (target) target->AISystem().AddTargeter(_body);
}
// With the delay at zero, the next update may choose again at once.
void Brain::ResetTarget(bool includeLockOnTarget) {
    if (includeLockOnTarget) SetLockOnTarget(nullptr);
    Mean(nullptr);
    _switchDelay = 0;
}

std::vector<IActor*> Brain::Enemies() const {
    std::vector<IActor*> enemies = ActorFinder::FindActorsInRange({.actor = _body}, _body.Position(), std::numeric_limits<float>::max());
    return enemies;
}
IActor* Brain::GetNearestTarget(Vec3 from) const {
    return ActorFinder::FindNearestActorInRange({.actor = _body}, from, std::numeric_limits<float>::max());
}

void Brain::UpdateByTime(float seconds) {
    constexpr float BetweenChoices = 1;
    for (float* delay : {&_fallbackDelayTime, &_forbidTargetingTime}) *delay = std::max(0.0f, *delay - seconds);
    std::erase_if(_aggros, [](const Aggro& aggro) { return !aggro.actor || aggro.actor->IsDead(); });
    // Points don't fade: they stay whole until the time is up and then drop to 0 together. The
    // entry itself remains until its actor is dead or gone.
    for (Aggro& aggro : _aggros)
        if ((aggro.validTime = std::max(0.0f, aggro.validTime - seconds)) == 0) aggro.point = 0;
    // The getters also return null while TargetFlag forbids that kind of target, so setting a flag
    // drops the stored one at the next update, and clearing the flag doesn't bring it back.
    if (_lockOnTarget && !GetLockOnTarget()) SetLockOnTarget(nullptr);
    if (_target && !GetAutoTarget()) ResetTarget(false);
    // The delay stands still while targeting is forbidden, because the first test cuts off the
    // second. Without a target the delay is ignored and a choice is made at every update.
    if (ForbidTargeting() || ((_switchDelay -= seconds) > 0 && GetTarget(true))) return;
    _switchDelay = BetweenChoices;
    IActor* next = Choose();
    // Whoever can strike the present one goes on with him.
    const IActor* present = GetAutoTarget();
    // An attack range of 1.5 gives a reach of 2, one of 10 is held to 5.5: even an archer keeps to
    // his target only when it is fairly close.
    const float reach = std::min(5.5f, _body.ActionSystem().DefaultAttackRange() + 0.5f);
    // When nothing was chosen this is skipped, and Mean lets go of the present target.
    if (next && present && MathHelper::ActorDistanceWithRadius(_body.Position(), *present) <= reach) return;
    Mean(next);
}

// Removing first keeps each actor in the list once and sweeps out empty references.
void Brain::AddTargeter(IActor& actor) {
    RemoveTargeter(actor);
    _targeters.push_back(&actor);
}
void Brain::RemoveTargeter(IActor& actor) {
    std::erase_if(_targeters, [&](const auto& known) { return !known || known.Get() == &actor; });
}

int Brain::GetAggroPoint(const IActor& actor) const {
    for (const Aggro& aggro : _aggros)
        if (aggro.actor.Get() == &actor) return aggro.point;
    return 0;
}
void Brain::AddAggroPoint(IActor& actor, int points) {
    for (Aggro& aggro : _aggros)
        if (aggro.actor.Get() == &actor) {
            // A new blow renews the time for the old points too: 250 and then 300 within two
            // seconds make 550, good for two more.
            aggro.point = std::min(aggro.point + points, MaxAggro);
            aggro.validTime = AggroResetTime;
            return;
        }
    _aggros.push_back({&actor, points, AggroResetTime});
}

int Brain::GetFriendCount() const {
    int count = 0;
    for (const auto& other : ActorManager::Instance().Actors())
        count += other && other.Get() != &_body && !other->IsDead() && !other->HasTag(ModelViewerActor) && !other->IsEnemyOf(_body) &&
                 !ActorTypeUtil::IsNonCharacterType(other->ActorType);
    return count;
}
void Brain::SetFallbackDelay() {
    constexpr float Delay = 8;
    _fallbackDelayTime = Delay;
}
bool Brain::CanFallback() const {
    const ActorBalanceData* data = BalanceManager::GetActorBalanceData();
    if (_fallbackDelayTime > 0 || !data || _body.IsControlled() || GetFriendCount() == 0) return false;
    // The tactics type sets the share of life below which he steps back.
    return _body.CurHpRatio() < data->GetHpRatioToFallbackByAggressionTacticsType(AIAggressionTacticsType(_body.AIAggressionTactics));
}

/// The nearest. Of those about as near, one who fights hand to hand leaves the first to the others.
IActor* HeroBrain::Best() const {
    std::vector<IActor*> enemies = Enemies();
    const bool isMelee = _body.ActionSystem().DefaultAttackRange() < 3;
    const auto measure = [&](const IActor& enemy) {
        const float distance = MathHelper::ActorDistanceWithRadius(_body.Position(), enemy);
        // For melee each band of 2 in distance weighs 10 and each targeter 1. An enemy at 3.5 with
        // three on him measures 13, one at 2.5 with none 10, one at 4.1 with none 20.
        return isMelee ? std::floor(distance / 2) * 10 + float(enemy.AISystem().TargeterCount()) : distance;
    };
    Sort(enemies, [&](const IActor* a, const IActor* b) { return measure(*a) < measure(*b); });
    return enemies.empty() ? nullptr : enemies.front();
}

// The cases run from the most bound to the freest: a hero steered by hand looks only close by, one
// without a controllable group takes the best, and the rest heed leader, options and anchor in
// that order.
IActor* HeroBrain::Choose() {
    constexpr float CloseBy = 2.5f, Around = 5;
    const auto within = [this](float range) {
        // The attack range widens the search: asked for 2.5 with a range of 8, it looks as far as
        // 8.
        return ActorFinder::FindNearestActorInRange({.actor = _body}, _body.Position(),
                                                    std::max(range, _body.ActionSystem().DefaultAttackRange()));
    };
    const bool isManual = Stage::CurrentMode().GetAutoBattleModeOfActor(_body) == AutoBattleModeType::Manual;
    if (_body.IsControlled() && isManual) return within(CloseBy);
    if (!_body.HasGroup() || !_body.Group().IsControllable()) return Best();
    const GameOptionManager& options = GameOptionManager::Instance();
    const IActor* leader = _body.Group().ControlActor();
    if (IActor* meant = leader && leader != &_body && options.AiConcentrate() ? leader->AISystem().GetLockOnTarget() : nullptr)
        return meant;
    if (isManual) return options.AiAutoAttack() ? Best() : within(Around);
    // In a battle that plays itself the first one chooses, and the others join in.
    const IActor* anchor = _body.Group().Anchor();
    // While the anchor has no target the others keep what they have. If his flag rules out
    // automatic targets they don't wait for him, as he may never choose one.
    if (anchor && anchor != &_body && !anchor->AISystem().GetTarget(true) && !(anchor->AISystem().TargetFlag() & DontUseAutoTarget))
        return GetAutoTarget();
    return Best();
}

/// How long his kind strikes, circles and rests: its mind reads these.
void NpcBrain::WriteHabits(TreeVariables& variables) const {
    const RaceData* race = _body.Parameter().CachedRaceData();
    const RaceData_AICommonData* habits = race ? race->aiCommonData.get() : nullptr;
    // Without habits for the race nothing is written, and the variables keep what they had.
    if (!habits || !habits->isSet) return;
    const auto write = [&](const char* least, const char* most, const Ptr<Tuple2f>& range) {
        if (!range) return;
        variables.numbers[least] = range->x;
        variables.numbers[most] = range->y;
    };
    write("minDefaultAttackTime", "maxDefaultAttackTime", habits->defaultAttackTime);
    write("minMoveAroundTime", "maxMoveAroundTime", habits->moveAroundTime);
    write("minIdleTime", "maxIdleTime", habits->idleTime);
}

/// How near somebody counts: who leads and who stands ahead draws his enemies, one with a thin coat less than one in mail.
float NpcBrain::CalcDist(IActor& enemy) const {
    // These are added to the distance, so negative means more tempting: at 10 away a leader counts
    // as 4 and a warrior as 8.
    constexpr float LeaderCounts = -6, WarriorCounts = -2;
    // Least share of the leader's defence, and the part of the leader's bonus it earns. The
    // highest must come first, since the loop stops at the first that fits: a share of 0.82 earns
    // 0.7 of -6, which is -4.2. Below 0.7 the earlier bonus stays.
    constexpr std::pair<float, float> Shares[] = {{0.9f, 1.0f}, {0.85f, 0.8f}, {0.8f, 0.7f}, {0.75f, 0.6f}, {0.7f, 0.5f}};
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    const auto defence = [rules](const IActor& actor) {
        return rules ? float(rules->CalcDefenseStatic(actor.Parameter(), int32_t(DamageType::Physical)) +
                             rules->CalcDefenseStatic(actor.Parameter(), int32_t(DamageType::Magic)))
                     : 0;
    };
    const auto isAhead = [](const IActor& actor) {
        const RaceData* race = actor.Parameter().CachedRaceData();
        return race && (int32_t(race->roleType) == int32_t(ActorRoleType::Warrior) ||
                        int32_t(race->positionType) == int32_t(ActorPositionType::OffensiveTanker));
    };
    const IActor* leader = enemy.HasGroup() ? enemy.Group().DefaultAnchor() : nullptr;
    float bonus = &enemy == leader ? LeaderCounts : isAhead(enemy) ? WarriorCounts : 0;
    const float toughest = leader ? defence(*leader) : 0;
    // If the leader stands ahead himself, only others who stand ahead are measured against him.
    // The leader has a share of 1 and so keeps his full -6. A defence of 0 is skipped, as it can't
    // be divided by.
    if (toughest > 0 && (!isAhead(*leader) || isAhead(enemy))) {
        const float share = defence(enemy) / toughest;
        for (const auto& [least, of] : Shares)
            if (share >= least) {
                bonus = LeaderCounts * of;
                break;
            }
    }
    return MathHelper::ActorDistanceWithRadius(_body.Position(), enemy) + bonus;
}

IActor* NpcBrain::Choose() {
    const RaceData* race = _body.Parameter().CachedRaceData();
    // No race data or a range of 0 means sight without limit.
    const float sight = race && race->sensorbleRange > 0 ? race->sensorbleRange : std::numeric_limits<float>::max();
    constexpr float Same = 0.1f;
    IActor* best = nullptr;
    float nearest = std::numeric_limits<float>::max();
    for (IActor* enemy : Enemies()) {
        // Sight goes by the true distance; the bonuses of CalcDist only rank those who are seen.
        if (MathHelper::ActorDistanceWithRadius(_body.Position(), *enemy) > sight) continue;
        const float distance = CalcDist(*enemy);
        // Distances less than 0.1 apart count as equal, and then fewer targeters win. If those are
        // equal too, the later one in the list replaces the earlier.
        const bool asNear = best && std::abs(distance - nearest) < Same;
        if (asNear ? enemy->AISystem().TargeterCount() > best->AISystem().TargeterCount() : distance >= nearest) continue;
        best = enemy;
        nearest = distance;
    }
    return best;
}

}  // namespace game
