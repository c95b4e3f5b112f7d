// Whom heroes go for in the league, where each has orders of his own: to fight whoever comes, to stop the enemy's hunters, or to hunt one
// kind of enemy himself. See Brain.h.
#include <algorithm>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/Brain.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"

namespace game {
namespace {

const String HighestEnemyAttack = "AIHighestEnemyAttack";  // on the board of whoever chooses

bool IsHunt(AITargetTacticsType tactics) {
    return tactics >= AITargetTacticsType::FlagPvpMeleeDealerAssasination && tactics <= AITargetTacticsType::FlagPvpRangeDealerAssasination;
}
bool IsHunter(const IActor& actor) { return IsHunt(AITargetTacticsType(actor.AITargetTactics)); }

int32_t AttackOf(const IActor& actor) {
    return BalanceManager::GetBattleBalanceData()->CalcAttackStatic(actor.Parameter(), actor.Parameter().DamageType());
}
int CompareAttack(const IActor& a, const IActor& b) {
    const int32_t first = AttackOf(a), second = AttackOf(b);
    return first == second ? 0 : first > second ? -1 : 1;
}
/// Those who strike nearly as hard as the hardest are alike.
int CompareThreat(const IActor& body, const IActor& a, const IActor& b) {
    constexpr float Nearly = 0.85f;
    const float highest = float(body.Blackboard().Get<int32_t>(HighestEnemyAttack));
    return float(std::min(AttackOf(a), AttackOf(b))) >= highest * Nearly ? 0 : CompareAttack(a, b);
}

bool Stands(const IActor& actor, std::initializer_list<ActorPositionType> places) {
    const RaceData* race = actor.Parameter().CachedRaceData();
    return race && std::ranges::find(places, ActorPositionType(race->positionType)) != places.end();
}
int CompareKind(const IActor& body, const IActor& a, const IActor& b, std::initializer_list<ActorPositionType> wanted) {
    const int kind = int(Stands(b, wanted)) - int(Stands(a, wanted));
    return kind ? kind : CompareThreat(body, a, b);
}

}  // namespace

int Brain::SorterDistEnd(const IActor& body, const IActor& a, const IActor& b) {
    constexpr float Same = 0.001f;
    const float difference = MathHelper::Distance2D(body.Position(), a.Position()) - MathHelper::Distance2D(body.Position(), b.Position());
    if (std::abs(difference) > Same) return difference < 0 ? -1 : 1;
    const int attack = CompareAttack(a, b);
    return attack ? attack : a.Parameter().RaceType() > b.Parameter().RaceType() ? -1 : 1;
}
/// First those who are after him already.
int Brain::SorterFlagPvpFreeRole(const IActor& body, const IActor& a, const IActor& b) {
    const bool first = a.AISystem().GetTarget(true) == &body, second = b.AISystem().GetTarget(true) == &body;
    if (first != second) return first ? -1 : 1;
    if (!first) return SorterDistEnd(body, a, b);
    const int attack = CompareAttack(a, b);
    return attack ? attack : a.Parameter().RaceType() > b.Parameter().RaceType() ? -1 : 1;
}
int Brain::SorterFlagPvpInterception(const IActor& body, const IActor& a, const IActor& b) {
    const int hunts = int(IsHunter(b)) - int(IsHunter(a));
    return hunts || !IsHunter(a) ? hunts : CompareThreat(body, a, b);
}
int Brain::SorterFlagPvpMeleeDealerAssasination(const IActor& body, const IActor& a, const IActor& b) {
    using enum ActorPositionType;
    return CompareKind(body, a, b, {OffensiveTanker, MeleeAttacker});
}
int Brain::SorterFlagPvpRangeDealerAssasination(const IActor& body, const IActor& a, const IActor& b) {
    using enum ActorPositionType;
    return CompareKind(body, a, b, {RangedAttacker, HybridAttacker, AttackSupport});
}
int Brain::SorterFlagPvpSupportAssasination(const IActor& body, const IActor& a, const IActor& b) {
    const auto heals = [](const IActor& actor) {
        return actor.SkillSystem().CountSkillTag(int32_t(SkillTagType::Heal), true, false, false);
    };
    const auto rank = [](const IActor& actor) {
        using enum ActorPositionType;
        return Stands(actor, {PureSuport}) ? 2 : Stands(actor, {AttackSupport}) ? 1 : 0;
    };
    const int more = heals(b) - heals(a), place = rank(b) - rank(a);
    return more ? more : place ? place : CompareThreat(body, a, b);
}

IActor* Brain::GetLeagueTarget(AITargetTacticsType tactics) const {
    int32_t highest = -1;
    bool hasFirst = _firstAutoTargetId.empty();
    for (const IActor* enemy : ActorFinder::FindActorsInRange({.actor = _body}, _body.Position(), Sight())) {
        highest = std::max(highest, AttackOf(*enemy));
        hasFirst |= enemy->Parameter().ActorId() == _firstAutoTargetId;
    }
    _body.Blackboard().Set(HighestEnemyAttack, highest);
    if (IsHunt(tactics) && !hasFirst) return First({SorterDistEnd});  // his work is done
    switch (tactics) {
        case AITargetTacticsType::FlagPvpInterception:
            return First({SorterFlagPvpInterception, SorterDistEnd});
        case AITargetTacticsType::FlagPvpMeleeDealerAssasination:
            return First({SorterFlagPvpMeleeDealerAssasination, SorterDistEnd});
        case AITargetTacticsType::FlagPvpSupportAssasination:
            return First({SorterFlagPvpSupportAssasination, SorterDistEnd});
        case AITargetTacticsType::FlagPvpRangeDealerAssasination:
            return First({SorterFlagPvpRangeDealerAssasination, SorterDistEnd});
        default:
            return First({SorterFlagPvpFreeRole});
    }
}

/// Who stops hunters stays with the one whom he has taken on; so does a hunter when his first prey is gone.
bool HeroBrain::StaysWithTarget() const {
    const auto tactics = AITargetTacticsType(_body.AITargetTactics);
    if (!GetAutoTarget()) return false;
    return tactics == AITargetTacticsType::FlagPvpInterception ||
           (IsHunt(tactics) && !Recognized(ActorManager::Instance().FindActorByActorId(_firstAutoTargetId.View())));
}

}  // namespace game
