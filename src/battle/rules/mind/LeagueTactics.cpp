/*
 * Picks the enemy whom a hero of the league goes for, according to his tactics. In battle,
 * GetLeagueTarget turns the enemies in sight into a list of LeagueFoe; the tactics then select a
 * sorter, and First scans the list once with it and gives back an index, which GetLeagueTarget
 * maps to an actor. Sorters return below 0 when `a` goes first, and where one returns 0, distance,
 * attack and race decide. The choice itself needs only that list and a place, no running battle.
 */
#include "battle/rules/mind/LeagueTactics.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/Brain.h"
#include "battle/rules/skill/Skill.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"

namespace game {
namespace {

struct Chooser {
    Vec3 place;
    int32_t highest;  // attack among the enemies
};
/// Below 0: `a` goes first.
using Sorter = int (*)(const Chooser& body, const LeagueFoe& a, const LeagueFoe& b);

int CompareAttack(const LeagueFoe& a, const LeagueFoe& b) { return a.attack == b.attack ? 0 : a.attack > b.attack ? -1 : 1; }
// Never returns 0: two who are alike in both give 1, whichever is `a`. That suits the single scan
// in First, where the earlier one then stays, but it is no strict order to hand to std::sort.
int CompareAttackAndRace(const LeagueFoe& a, const LeagueFoe& b) {
    const int attack = CompareAttack(a, b);
    return attack ? attack : a.who->RaceType() > b.who->RaceType() ? -1 : 1;
}
/// Those who strike nearly as hard as the hardest are alike.
int CompareThreat(const Chooser& body, const LeagueFoe& a, const LeagueFoe& b) {
    // With a highest attack of 1000 the limit is about 850: 900 and 1000 are alike and the next
    // sorter decides, while 840 loses to 900 by plain attack.
    constexpr float Nearly = 0.85f;
    return float(std::min(a.attack, b.attack)) >= float(body.highest) * Nearly ? 0 : CompareAttack(a, b);
}

bool Stands(const LeagueFoe& foe, std::initializer_list<ActorPositionType> places) {
    // Without race data he stands nowhere, and so is never of a wanted kind.
    const RaceData* race = foe.who->CachedRaceData();
    return race && std::ranges::find(places, ActorPositionType(race->positionType)) != places.end();
}
int CompareKind(const Chooser& body, const LeagueFoe& a, const LeagueFoe& b, std::initializer_list<ActorPositionType> wanted) {
    // If only `a` is wanted this is 0 - 1 = -1, and he goes first. If both or neither are, threat
    // decides, so a hunter still gets a target when his kind of prey is absent.
    const int kind = int(Stands(b, wanted)) - int(Stands(a, wanted));
    return kind ? kind : CompareThreat(body, a, b);
}
int HealsOf(const LeagueFoe& foe) {
    const SkillBalanceData* skills = BalanceManager::GetSkillBalanceData();
    return int(std::ranges::count_if(foe.who->SkillList(), [skills](int64_t known) {
        // The skill's id is the high half of the number; ids without a row are not counted.
        const SkillData* skill = skills->FindSkillData(Global::GetHighInt(known));
        return skill && skill->HasTag(int32_t(SkillTagType::Heal)) && ActorExtensions::IsFriendType(Skill::TargetTypeOf(*skill));
    }));
}

int SorterDistEnd(const Chooser& body, const LeagueFoe& a, const LeagueFoe& b) {
    // Distances this close count as equal, so that rounding doesn't decide before attack and race
    // do.
    constexpr float Same = 0.001f;
    const float difference = MathHelper::Distance2D(body.place, a.place) - MathHelper::Distance2D(body.place, b.place);
    if (std::abs(difference) > Same) return difference < 0 ? -1 : 1;
    return CompareAttackAndRace(a, b);
}
/// First those who are after him already.
int SorterFlagPvpFreeRole(const Chooser& body, const LeagueFoe& a, const LeagueFoe& b) {
    if (a.isAfterHim != b.isAfterHim) return a.isAfterHim ? -1 : 1;
    // Among those who are after him distance plays no part.
    return a.isAfterHim ? CompareAttackAndRace(a, b) : SorterDistEnd(body, a, b);
}
int SorterFlagPvpInterception(const Chooser& body, const LeagueFoe& a, const LeagueFoe& b) {
    const bool first = LeagueTactics::IsHunt(a.tactics), second = LeagueTactics::IsHunt(b.tactics);
    // Two hunters are compared by threat; for two others the 0 leaves it to distance in First.
    return first != second ? int(second) - int(first) : first ? CompareThreat(body, a, b) : 0;
}
int SorterFlagPvpMeleeDealerAssasination(const Chooser& body, const LeagueFoe& a, const LeagueFoe& b) {
    using enum ActorPositionType;
    return CompareKind(body, a, b, {OffensiveTanker, MeleeAttacker});
}
int SorterFlagPvpRangeDealerAssasination(const Chooser& body, const LeagueFoe& a, const LeagueFoe& b) {
    using enum ActorPositionType;
    return CompareKind(body, a, b, {RangedAttacker, HybridAttacker, AttackSupport});
}
int SorterFlagPvpSupportAssasination(const Chooser& body, const LeagueFoe& a, const LeagueFoe& b) {
    const auto rank = [](const LeagueFoe& foe) {
        using enum ActorPositionType;
        return Stands(foe, {PureSuport}) ? 2 : Stands(foe, {AttackSupport}) ? 1 : 0;
    };
    // The number of healing skills outweighs the position: somebody with two heals goes before a
    // PureSuport with one.
    const int more = HealsOf(b) - HealsOf(a), place = rank(b) - rank(a);
    return more ? more : place ? place : CompareThreat(body, a, b);
}

int32_t First(Sorter first, Vec3 from, const std::vector<LeagueFoe>& foes) {
    Chooser body{from, -1};
    // Must be complete before the first comparison, since CompareThreat measures against it. It is
    // taken over all foes, not just the wanted kind.
    for (const LeagueFoe& foe : foes) body.highest = std::max(body.highest, foe.attack);
    const auto before = [&](const LeagueFoe& a, const LeagueFoe& b) {
        const int order = first(body, a, b);
        return (order ? order : SorterDistEnd(body, a, b)) < 0;
    };
    int32_t best = foes.empty() ? -1 : 0;
    // Only a strictly better foe replaces the best, so of equal ones the first in the list stays.
    for (size_t i = 1; i < foes.size(); ++i)
        if (before(foes[i], foes[size_t(best)])) best = int32_t(i);
    return best;
}

}  // namespace

// Keeps a pointer to `who`, who must outlive this entry. Attack is worked out once here, so later
// changes to him don't show.
LeagueFoe::LeagueFoe(const ActorParameterBase& who, Vec3 place, AITargetTacticsType tactics, bool isAfterHim)
    : who(&who), place(place), tactics(tactics), isAfterHim(isAfterHim), attack(BattleRows().CalcAttackStatic(who, who.DamageType())) {}

bool LeagueTactics::IsHunt(AITargetTacticsType tactics) {
    // Depends on the order of the enum: a value inserted between these two would count as a hunt.
    return tactics >= AITargetTacticsType::FlagPvpMeleeDealerAssasination && tactics <= AITargetTacticsType::FlagPvpRangeDealerAssasination;
}
int32_t LeagueTactics::Choose(AITargetTacticsType tactics, Vec3 from, const std::vector<LeagueFoe>& foes) {
    switch (tactics) {
        case AITargetTacticsType::FlagPvpInterception:
            return First(SorterFlagPvpInterception, from, foes);
        case AITargetTacticsType::FlagPvpMeleeDealerAssasination:
            return First(SorterFlagPvpMeleeDealerAssasination, from, foes);
        case AITargetTacticsType::FlagPvpSupportAssasination:
            return First(SorterFlagPvpSupportAssasination, from, foes);
        case AITargetTacticsType::FlagPvpRangeDealerAssasination:
            return First(SorterFlagPvpRangeDealerAssasination, from, foes);
        default:
            // Any tactics without a case of their own end here as well.
            return First(SorterFlagPvpFreeRole, from, foes);
    }
}
int32_t LeagueTactics::ChooseNearest(Vec3 from, const std::vector<LeagueFoe>& foes) { return First(SorterDistEnd, from, foes); }

// ---- in battle ----

IActor* Brain::GetLeagueTarget(AITargetTacticsType tactics) const {
    // Both lists are filled in step, so an index into `foes` is valid for `actors`. They are
    // shared by all brains on the thread and must be cleared on each call.
    thread_local std::vector<LeagueFoe> foes;  // keep their memory
    thread_local std::vector<IActor*> actors;
    foes.clear();
    actors.clear();
    // With no first prey noted this starts true, and a hunter follows his orders as usual.
    bool hasFirst = _firstAutoTargetId.empty();
    for (IActor* enemy : ActorFinder::FindActorsInRange({.actor = _body}, _body.Position(), Sight())) {
        const bool isAfterHim = enemy->AISystem().GetTarget(true) == &_body;
        foes.emplace_back(enemy->Parameter(), enemy->Position(), AITargetTacticsType(enemy->AITargetTactics), isAfterHim);
        actors.push_back(enemy);
        hasFirst |= enemy->Parameter().ActorId() == _firstAutoTargetId;
    }
    // A hunter whose first prey is no longer among the enemies found takes the nearest instead,
    // whatever his kind.
    const bool isDone = LeagueTactics::IsHunt(tactics) && !hasFirst;
    const int32_t chosen =
        isDone ? LeagueTactics::ChooseNearest(_body.Position(), foes) : LeagueTactics::Choose(tactics, _body.Position(), foes);
    return chosen < 0 ? nullptr : actors[size_t(chosen)];
}

/// Who stops hunters stays with the one whom he has taken on; so does a hunter when his first prey is gone.
bool HeroBrain::StaysWithTarget() const {
    const auto tactics = AITargetTacticsType(_body.AITargetTactics);
    // Looks the prey up among all actors, not just those in sight as GetLeagueTarget does.
    const auto isFirstGone = [this] { return !Recognized(ActorManager::Instance().FindActorByActorId(_firstAutoTargetId.View())); };
    // The prey is looked up only for hunters. Without a current target the answer is false, as
    // there is nobody to stay with.
    return (tactics == AITargetTacticsType::FlagPvpInterception || (LeagueTactics::IsHunt(tactics) && isFirstGone())) && GetAutoTarget();
}

}  // namespace game
