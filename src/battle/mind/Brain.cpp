#include "battle/mind/Brain.h"

#include <algorithm>
#include <limits>

#include "battle/MathHelper.h"
#include "battle/actor/ActorFinder.h"
#include "battle/actor/ActorGroup.h"
#include "battle/stage/Stage.h"
#include "data/HeroRecords.h"
#include "engine/base/Sort.h"

namespace game {

Brain::Brain(IActor& body) : _body(body) {
    body.Events().Damaged.Add([this](IActor&, const DamageInfo& info) {
        if (info.attacker) AddAggroPoint(*info.attacker, std::max(1, info.amount));
    });
    const auto forget = [this] {
        ResetTarget(true);
        _targeters.clear();
        _aggro.clear();
    };
    body.Events().Died.Add([forget](IActor&, IActor*) { forget(); });
    body.Events().Destroyed.Add([forget](IActor&) { forget(); });
}

IActor* Brain::Recognized(IActor* actor) const {
    return actor && ActorExtensions::CanBeRecognizedForTargetBy(*actor, _body, false) ? actor : nullptr;
}

IActor* Brain::GetTarget(bool includeLockOnTarget) const {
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

void Brain::Mean(IActor* target) {
    if (_target.Get() == target) return;
    if (_target) _target->AISystem().RemoveTargeter(_body);
    _target = target;
    if (target) target->AISystem().AddTargeter(_body);
}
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
    if (_lockOnTarget && !GetLockOnTarget()) SetLockOnTarget(nullptr);
    if (_target && !GetAutoTarget()) ResetTarget(false);
    if ((_switchDelay -= seconds) > 0 && GetTarget(true)) return;
    _switchDelay = BetweenChoices;
    IActor* next = Choose();
    // Whoever can strike the present one goes on with him.
    const IActor* present = GetAutoTarget();
    const float reach = std::min(5.5f, _body.ActionSystem().DefaultAttackRange() + 0.5f);
    if (next && present && MathHelper::ActorDistanceWithRadius(_body.Position(), *present) <= reach) return;
    Mean(next);
}

void Brain::AddTargeter(IActor& actor) {
    RemoveTargeter(actor);
    _targeters.push_back(&actor);
}
void Brain::RemoveTargeter(IActor& actor) {
    std::erase_if(_targeters, [&](const auto& known) { return !known || known.Get() == &actor; });
}

int Brain::GetAggroPoint(const IActor& actor) const {
    for (const auto& [who, points] : _aggro)
        if (who.Get() == &actor) return points;
    return 0;
}
void Brain::AddAggroPoint(IActor& actor, int points) {
    for (auto& [who, sum] : _aggro)
        if (who.Get() == &actor) {
            sum += points;
            return;
        }
    _aggro.emplace_back(&actor, points);
}

IActor* HeroBrain::Choose() {
    constexpr float CloseBy = 2.5f;
    if (_body.IsControlled() && Stage::CurrentMode().GetAutoBattleModeOfActor(_body) == AutoBattleModeType::Manual)
        return ActorFinder::FindNearestActorInRange({.actor = _body}, _body.Position(), std::max(CloseBy, _body.ActionSystem().DefaultAttackRange()));
    std::vector<IActor*> enemies = Enemies();
    const bool isMelee = _body.ActionSystem().DefaultAttackRange() < 3;
    // Those who fight hand to hand leave one to the others when two are about as near.
    const auto measure = [&](const IActor& enemy) {
        const float distance = MathHelper::ActorDistanceWithRadius(_body.Position(), enemy);
        return isMelee ? std::floor(distance / 2) * 10 + float(enemy.AISystem().TargeterCount()) : distance;
    };
    Sort(enemies, [&](const IActor* a, const IActor* b) { return measure(*a) < measure(*b); });
    return enemies.empty() ? nullptr : enemies.front();
}

IActor* NpcBrain::Choose() {
    const RaceData* race = _body.Parameter().CachedRaceData();
    const float sight = race && race->sensorbleRange > 0 ? race->sensorbleRange : std::numeric_limits<float>::max();
    IActor* best = nullptr;
    int most = 0;
    for (IActor* enemy : Enemies())
        if (const int points = GetAggroPoint(*enemy); points > most) {
            most = points;
            best = enemy;
        }
    return best ? best : ActorFinder::FindNearestActorInRange({.actor = _body}, _body.Position(), sight);
}

}  // namespace game
