#include "battle/rules/mind/Brain.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "account/team/GameOptionManager.h"
#include "battle/rules/MathHelper.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/mind/BehaviorTree.h"
#include "battle/rules/skill/HitType.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Sort.h"

namespace game {

constexpr int MaxAggro = 1000;
constexpr float AggroResetTime = 2;

Brain::Brain(IActor& body) : _body(body) {
    const std::weak_ptr<void> lives = _lives;
    body.Events().Damaged.Add([this, lives](IActor&, const DamageInfo& info) {
        constexpr int32_t Lingering = HitTypeDefine::Bleeding | HitTypeDefine::Poisoning | HitTypeDefine::Reflect | HitTypeDefine::Burning;
        if (lives.expired() || !info.attacker || info.amount <= 0 || (info.hitType & Lingering)) return;
        if (_body.CurHp() > 0 && info.attacker->IsEnemyOf(_body))
            AddAggroPoint(*info.attacker, exact::ToInt(float(info.amount) / _body.MaxHp() * MaxAggro));
    });
    const auto forget = [this, lives] {
        if (lives.expired()) return;
        ResetTarget(true);
        _targeters.clear();
        _aggros.clear();
    };
    body.Events().Died.Add([forget](IActor&, IActor*) { forget(); });
    body.Events().Destroyed.Add([forget](IActor&) { forget(); });
}

IActor* Brain::Recognized(IActor* actor) const {
    return actor && ActorExtensions::CanBeRecognizedForTargetBy(*actor, _body, false) ? actor : nullptr;
}

IActor* Brain::GetTarget(bool includeLockOnTarget) const {
    if (IActor* taunter = Recognized(_body.ConditionSystem().GetInvoker(ActorConditionType::Taunt))) return taunter;
    if (_body.IsControlled() && _body.ConditionSystem().Has(ActorConditionType::Stealth)) return nullptr;
    if (IActor* locked = includeLockOnTarget ? GetLockOnTarget() : nullptr) return locked;
    if (_body.HasGroup() && _body.Group().HasGroupAI(ActorGroup::AIType::Attack_Concentrate) && _body.ActorType == ActorType::Hero) {
        if (IActor* common = Recognized(_body.Group().ConcentratedTarget())) return common;
        const IActor* anchor = _body.Group().Anchor();
        if (IActor* his = anchor && anchor != &_body ? anchor->AISystem().GetTarget(true) : nullptr) return his;
    }
    return GetAutoTarget();
}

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

void Brain::UpdateTargeter(IActor* target) {
    if (_prevTarget.Get() == target) return;
    if (_prevTarget) _prevTarget->AISystem().RemoveTargeter(_body);
    _prevTarget = target;
    if (target) target->AISystem().AddTargeter(_body);
}
void Brain::SetAutoTarget(IActor* target) {
    _autoTarget = target;
    UpdateTargeter(GetTarget(true));
}
void Brain::ResetTarget(bool includeLockOnTarget) {
    if (includeLockOnTarget) SetLockOnTarget(nullptr);
    _autoTarget = nullptr;
    UpdateTargeter(nullptr);
    ClearAllAggros();
    _targetSwitchDelayTime = 0;
}

IActor* Brain::GetNearestTarget(Vec3 from) const {
    return ActorFinder::FindNearestActorInRange({.actor = _body}, from, std::numeric_limits<float>::max());
}

void Brain::UpdateByTime(float seconds) {
    for (float* delay : {&_fallbackDelayTime, &_forbidTargetingTime}) *delay = std::max(0.0f, *delay - seconds);
    std::erase_if(_targeters, [](const auto& targeter) { return !targeter || targeter->IsDead(); });
    std::erase_if(_aggros, [](const Aggro& aggro) { return !aggro.actor || aggro.actor->IsDead(); });
    for (Aggro& aggro : _aggros)
        if ((aggro.validTime = std::max(0.0f, aggro.validTime - seconds)) == 0) aggro.point = 0;
    UpdateTargeter(GetTarget(true));
    if (_lockOnTarget && !GetLockOnTarget()) SetLockOnTarget(nullptr);
    if (_autoTarget && !Recognized(_autoTarget.Get())) _autoTarget = nullptr;
    if (!ForbidTargeting()) UpdateAutoTarget(seconds);
}

void Brain::AddTargeter(IActor& actor) {
    RemoveTargeter(actor);
    _targeters.push_back(&actor);
}
void Brain::RemoveTargeter(IActor& actor) {
    std::erase_if(_targeters, [&](const auto& known) { return !known || known.Get() == &actor; });
}

int Brain::MeleeTargeterCount() const {
    constexpr float Arm = 3;
    return int(std::count_if(_targeters.begin(), _targeters.end(), [this](const auto& targeter) {
        return Recognized(targeter.Get()) && targeter->ActionSystem().DefaultAttackRange() <= Arm;
    }));
}

int Brain::GetAggroPoint(const IActor& actor) const {
    for (const Aggro& aggro : _aggros)
        if (aggro.actor.Get() == &actor) return aggro.point;
    return 0;
}
void Brain::AddAggroPoint(IActor& actor, int points) {
    for (Aggro& aggro : _aggros)
        if (aggro.actor.Get() == &actor) {
            aggro.point = std::min(aggro.point + points, MaxAggro);
            aggro.validTime = AggroResetTime;
            return;
        }
    _aggros.push_back({&actor, points, AggroResetTime});
}

IActor* Brain::GetAggroTarget() const {
    IActor* worst = nullptr;
    int most = 0;
    float nearest = 0;
    for (const Aggro& aggro : _aggros) {
        IActor* actor = aggro.point > 0 ? aggro.actor.Get() : nullptr;
        if (!actor || actor->ConditionSystem().Has(ActorConditionType::Stealth) || actor->ConditionSystem().Has(ActorConditionType::Hide))
            continue;
        const float distance = MathHelper::ActorDistanceWithRadius(_body.Position(), *actor);
        if (worst && (aggro.point < most || (aggro.point == most && distance >= nearest))) continue;
        worst = actor;
        most = aggro.point;
        nearest = distance;
    }
    return worst;
}

// ---- who comes first ----

static int CompareDist(const IActor& body, const IActor& a, const IActor& b, float same) {
    const float difference =
        MathHelper::ActorDistanceWithRadius(body.Position(), a) - MathHelper::ActorDistanceWithRadius(body.Position(), b);
    return std::abs(difference) <= same ? 0 : difference < 0 ? -1 : 1;
}
int Brain::SorterDist(const IActor& body, const IActor& a, const IActor& b) { return CompareDist(body, a, b, 0.05f); }
int Brain::SorterNearDist(const IActor& body, const IActor& a, const IActor& b) { return CompareDist(body, a, b, 1); }

int Brain::SorterTargeter(const IActor&, const IActor& a, const IActor& b) {
    const int difference = a.AISystem().TargeterCount() - b.AISystem().TargeterCount();
    return difference ? difference : a.AISystem().MeleeTargeterCount() - b.AISystem().MeleeTargeterCount();
}

/// The place of its role in that order; who has none comes last.
static int RolePriority(const IActor& actor, std::initializer_list<ActorRoleType> order) {
    constexpr int Last = 99;
    const RaceData* race = actor.Parameter().CachedRaceData();
    const auto* place = std::find(order.begin(), order.end(), race ? ActorRoleType(race->roleType) : ActorRoleType::None);
    return place == order.end() ? Last : int(place - order.begin());
}
int Brain::SorterTanker(const IActor&, const IActor& a, const IActor& b) {
    const auto priority = [](const IActor& actor) {
        using enum ActorRoleType;
        const bool leads = actor.HasGroup() && const_cast<IActor&>(actor).Group().DefaultAnchor() == &actor;
        return leads ? 0 : RolePriority(actor, {Warrior, Supporter, Specialist, Assassin});
    };
    return priority(a) - priority(b);
}
int Brain::SorterDealer(const IActor&, const IActor& a, const IActor& b) {
    using enum ActorRoleType;
    const auto order = {Assassin, Specialist, Supporter, Warrior};
    return RolePriority(a, order) - RolePriority(b, order);
}
int Brain::SorterHealer(const IActor&, const IActor& a, const IActor& b) {
    const auto priority = [](const IActor& actor) {
        using enum ActorRoleType;
        return actor.SkillSystem().HasHealOpSkill() ? 0 : 1 + RolePriority(actor, {Supporter, Specialist, Warrior, Assassin});
    };
    return priority(a) - priority(b);
}

void Brain::Sort(std::vector<IActor*>& actors, std::initializer_list<Sorter> sorters) const {
    engine::Sort(actors, [&](const IActor* a, const IActor* b) {
        for (const Sorter sorter : sorters)
            if (const int order = sorter(_body, *a, *b)) return order < 0;
        return false;
    });
}
std::vector<IActor*> Brain::SortEnemies(std::initializer_list<Sorter> sorters) const {
    std::vector<IActor*> enemies = ActorFinder::FindActorsInRange({.actor = _body}, _body.Position(), Sight());
    Sort(enemies, sorters);
    return enemies;
}

IActor* Brain::GetEnemyByAITargetTactics(AITargetTacticsType tactics) const {
    const auto first = [this](std::initializer_list<Sorter> sorters) {
        const std::vector<IActor*> enemies = SortEnemies(sorters);
        return enemies.empty() ? nullptr : enemies.front();
    };
    switch (tactics) {
        case AITargetTacticsType::Protection: {
            std::vector<IActor*> friends = Friends();
            Sort(friends, {SorterDealer});
            for (const IActor* actor : friends)
                if (IActor* attacker = Recognized(actor->AISystem().GetAggroTarget())) return attacker;
            return first({SorterDist, SorterTargeter});
        }
        case AITargetTacticsType::FreeRoll:
            return first({SorterDist, SorterTargeter});
        case AITargetTacticsType::Destruction:
            return first({SorterTanker, SorterDist});
        case AITargetTacticsType::Assassination:
            return first({SorterDealer, SorterDist});
        case AITargetTacticsType::Interception:
            return first({SorterHealer, SorterDist});
        case AITargetTacticsType::Auto:
            return first({SorterTargeter, SorterDist});
        default:
            throw std::logic_error("no battle has these target tactics yet: " + std::to_string(int32_t(tactics)));
    }
}

// ---- friends ----

std::vector<IActor*> Brain::Friends() const {
    std::vector<IActor*> friends;
    for (const auto& other : ActorManager::Instance().Actors())
        if (other && other.Get() != &_body && !other->IsDead() && !other->HasTag(ModelViewerActor) && !other->IsEnemyOf(_body) &&
            !ActorTypeUtil::IsNonCharacterType(other->ActorType))
            friends.push_back(other.Get());
    return friends;
}
int Brain::GetFriendCount() const { return int(Friends().size()); }
void Brain::SetFallbackDelay() {
    constexpr float Delay = 8;
    _fallbackDelayTime = Delay;
}
bool Brain::CanFallback() const {
    const ActorBalanceData* data = BalanceManager::GetActorBalanceData();
    if (_fallbackDelayTime > 0 || !data || _body.IsControlled() || GetFriendCount() == 0) return false;
    return _body.CurHpRatio() < data->GetHpRatioToFallbackByAggressionTacticsType(AIAggressionTacticsType(_body.AIAggressionTactics));
}

void HeroBrain::UpdateAutoTarget(float seconds) {
    _targetSwitchDelayTime = std::max(0.0f, _targetSwitchDelayTime - seconds);
    if (_targetSwitchDelayTime > 0 && GetTarget(true)) return;
    _targetSwitchDelayTime = TargetSwitchDelay;
    IActor* next = Choose();
    // Whoever can strike the present one goes on with him.
    const IActor* present = GetAutoTarget();
    const float reach = std::min(5.5f, _body.ActionSystem().DefaultAttackRange() + 0.5f);
    if (next && present && MathHelper::ActorDistanceWithRadius(_body.Position(), *present) <= reach) return;
    SetAutoTarget(next);
}

IActor* HeroBrain::Choose() {
    constexpr float CloseBy = 2.5f, Around = 5, Arm = 3;
    const float ownRange = _body.ActionSystem().DefaultAttackRange();
    const auto first = [this](std::initializer_list<Sorter> sorters, float range = std::numeric_limits<float>::max()) -> IActor* {
        for (IActor* enemy : SortEnemies(sorters))
            if (MathHelper::ActorDistanceWithRadius(_body.Position(), *enemy) <= range) return enemy;
        return nullptr;
    };
    if (_body.TeamFlag != TeamFlagType::Red) return first({SorterDist, SorterTargeter});
    const AutoBattleModeType mode = Stage::CurrentMode().GetAutoBattleModeOfActor(_body);
    if (_body.IsControlled())
        return mode == AutoBattleModeType::SemiAuto ? first({SorterDist, SorterTargeter})
                                                    : first({SorterDist, SorterTargeter}, std::max(CloseBy, ownRange));

    ActorGroup& group = _body.Group();
    const GameOptionManager& options = GameOptionManager::Instance();
    const IActor* leader = group.ControlActor();
    if (IActor* meant = leader && leader != &_body && options.AiConcentrate() ? leader->AISystem().GetLockOnTarget() : nullptr) {
        SetAutoTarget(nullptr);  // also from one whom he could strike
        return meant;
    }
    if (!group.IsControllable() || mode != AutoBattleModeType::Manual) {
        // In a battle that plays itself the first one chooses, and the others join in.
        const IActor* anchor = group.Anchor();
        if (anchor && anchor != &_body && !anchor->AISystem().GetTarget(true) && !(anchor->AISystem().TargetFlag() & DontUseAutoTarget))
            return GetAutoTarget();
    } else if (!options.AiAutoAttack()) {
        return first({SorterDist}, std::max(Around, ownRange));
    }
    // Of those about as near, one who fights hand to hand leaves the first to the others.
    return ownRange < Arm ? first({SorterNearDist, SorterTargeter}) : first({SorterDist});
}

/// How long his kind strikes, circles and rests: its mind reads these.
void NpcBrain::WriteHabits(TreeVariables& variables) const {
    const RaceData* race = _body.Parameter().CachedRaceData();
    const RaceData_AICommonData* habits = race ? race->aiCommonData.get() : nullptr;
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
    constexpr float LeaderCounts = -6, WarriorCounts = -2;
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

void NpcBrain::UpdateAutoTarget(float seconds) {
    _targetSwitchDelayTime = std::max(0.0f, _targetSwitchDelayTime - seconds);
    if (_targetSwitchDelayTime > 0) return;
    IActor* next = Choose();
    if (!next) return;
    _targetSwitchDelayTime = TargetSwitchDelay;
    SetAutoTarget(next);
}

float NpcBrain::Sight() const {
    const RaceData* race = _body.Parameter().CachedRaceData();
    return race && race->sensorbleRange > 0 ? race->sensorbleRange : Brain::Sight();
}

IActor* NpcBrain::Choose() const {
    const auto tactics = AITargetTacticsType(_body.AITargetTactics);
    if (tactics != AITargetTacticsType::Auto) return GetEnemyByAITargetTactics(tactics);
    constexpr float Same = 0.1f;
    IActor* best = nullptr;
    float nearest = std::numeric_limits<float>::max();
    for (IActor* enemy : SortEnemies({})) {
        const float distance = CalcDist(*enemy);
        const bool asNear = best && std::abs(distance - nearest) < Same;
        if (asNear ? enemy->AISystem().TargeterCount() > best->AISystem().TargeterCount() : distance >= nearest) continue;
        best = enemy;
        nearest = distance;
    }
    return best;
}

}  // namespace game
