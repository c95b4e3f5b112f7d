/*
 * Judges tower layouts and battle starts, keeps the count of battles and puts a price on what is
 * done, each step as a static function over records that the caller passes in. A battle goes
 * through ToStart, which names what stands in the way, then Start, which uses up a try, and at
 * last EndBattle, which raises the reachable degree and returns a Deal with costs and counts.
 * Follow copies the counted state of one account record into another. The functions that return a
 * Deal leave its costs to the caller: nothing is taken from the team here.
 */
#include "account/modes/ManorDeals.h"

#include <algorithm>
#include <cmath>

#include "account/economy/GameResourceDataUtil.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/team/SquadSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/ManorDataUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"

namespace game {

// ---- towers ----

ManorDeals::LayoutFault ManorDeals::FindFault(const ManorData& manor, const ManorLayoutSchema& layout) {
    constexpr float Far = 100;
    const ManorDegreeData* row = manor.GetDegreeData(layout.degree);
    if (!row) return LayoutFault::Unknown;
    List<int32_t> seen = Empty;
    for (const auto& tower : layout.towers) {
        // The type has to be known twice: in the general tower table and in the list of this
        // manor's degree. A tower that exists but isn't offered at this degree is Unknown too.
        if (!tower || !ManorDefenseRows().FindTower(tower->type) || !FindRow(row->towers, &Tuple2::x, tower->type))
            return LayoutFault::Unknown;
        if (seen.Contains(tower->type)) return LayoutFault::TwoOfAKind;
        seen.push_back(tower->type);
        // The angle shares the limit of the coordinates after division by 10, so it may run from
        // -1000 to 1000: 900 is tested as 90 and passes, 1010 as 101 and fails.
        for (const float number : {tower->x, tower->z, tower->angle / 10})
            if (!(std::abs(number) <= Far)) return LayoutFault::OffTheGround;  // nor is it no number
    }
    // A layout that costs exactly maxCost is still allowed. The sum comes last, when every tower
    // is known to have a row with a price.
    return layout.GetCurrentCost() > row->maxCost ? LayoutFault::TooDear : LayoutFault::None;
}
void ManorDeals::SaveLayout(ManorSchema& own, const ManorLayoutSchema& layout) {
    // Layouts are kept by degree, and a clone goes in, so the record and the caller's layout stay
    // separate objects. Nothing is tested here; FindFault has to be asked before.
    PutRecord(own.layouts, &ManorLayoutSchema::degree, Clone(layout));
}

// ---- a battle ----

List<String> ManorDeals::HeroesOf(const TeamSchema& team, int32_t squadIdx) {
    List<String> heroes = Empty;
    const Ptr<SquadSchema> squad = team.GetSquad(squadIdx);
    // Without a squad the loop runs over an empty list. Slots whose actor the team doesn't have
    // are left out, so a squad can have slots and still yield no heroes.
    for (const auto& slot : squad ? squad->slots : List<Ptr<SquadSlotSchema>>(Empty))
        if (slot && team.FindActor(slot->actorId)) heroes.push_back(slot->actorId);
    return heroes;
}

ManorDeals::Obstacle ManorDeals::ToStart(TeamSchema& team, const ManorData& manor, int32_t degree, int32_t squadIdx, int64_t now) {
    const Ptr<ManorDefenseSchema> own = team.GetManorDefense();
    // GetManor adds a record when the team has none for this manor, so even a refused start can
    // change the team. That is why it isn't const.
    const Ptr<ManorSchema> record = own->GetManor(manor.type);
    if (!ManorDataUtil::IsOpen(manor, now)) return Obstacle::Closed;
    // The record's degree is the highest one that may be tried: with 2 there, degrees 0 to 2 are
    // open and 3 is StepLocked.
    if (!ManorDataUtil::IsUnlockAllDegree(manor) && record->degree < degree) return Obstacle::StepLocked;
    const List<String> heroes = HeroesOf(team, squadIdx);
    if (heroes.empty()) return Obstacle::NoHeroes;
    // This has to stand before the tests of energy and rest, which concern counted tries alone.
    if (own->GetRemainedBattleCount(now) < 1) return Obstacle::None;
    if (team.GetCurEnergy(now) < ManorDefenseRows().energyCost) return Obstacle::NoEnergy;
    const List<String> used = record->GetUsedActorIds(now);
    // One hero who has already fought in this period is enough to refuse the whole squad.
    return std::ranges::any_of(heroes, [&used](const String& id) { return used.Contains(id); }) ? Obstacle::Rested : Obstacle::None;
}

bool ManorDeals::Start(ManorDefenseSchema& own, int64_t now) {
    if (own.GetRemainedBattleCount(now) < 1) return false;
    // To be asked before battleCntResetTime is overwritten below. A count of 3 from an earlier
    // period becomes 1, not 4, just as GetRemainedBattleCount reads an old count as 0.
    const bool isNewPeriod = own.battleCntResetTime < PlanSchemaUtil::GetPeriodStart(ManorDefenseRows().resetPlan, now);
    own.battleCnt = isNewPeriod ? 1 : own.battleCnt + 1;
    own.battleCntResetTime = now;
    return true;
}

void ManorDeals::Follow(ManorDefenseSchema& own, int32_t manorType, const ManorDefenseSchema& counted, const ManorSchema& manor) {
    own.battleCnt = counted.battleCnt;
    own.battleCntResetTime = counted.battleCntResetTime;
    // The reference outlives the returned Ptr because the list of manors holds the record as well.
    // Its degree and layouts are left as they are.
    ManorSchema& record = *own.GetManor(manorType);
    record.resetTime = manor.resetTime;
    record.usedActorIds = manor.usedActorIds;
}

Deal ManorDeals::EndBattle(TeamSchema& team, const ManorData& manor, int32_t degree, bool paid, bool isCleared, bool isPerfectCleared,
                           int64_t now) {
    Deal deal{.cause = AnalyticsActionType::EndManorDefenseBattle, .showsHeroes = true};
    if (isCleared) {
        int32_t& reached = team.GetManorDefense()->GetManor(manor.type)->degree;
        // A win opens the next degree, even in a battle for the score alone. With 3 reached,
        // winning degree 3 gives 4, while winning degree 1 again leaves 3.
        reached = std::max(reached, degree + 1);
    }
    if (!paid) return deal;
    const int32_t energy =
        std::min(ManorDefenseRows().energyCost, team.GetCurEnergy(now));  // who has spent it meanwhile pays with what is left
    if (energy > 0) deal.costs.push_back(GameResourceDataUtil::MakePointCost(GameResourceType::Energy, energy));
    // A perfect clear counts only in a paid battle, since unpaid ones have returned above.
    if (isPerfectCleared) deal.counts.push_back(AchievementProgressUpdater::CreateManorDefensePerfectClearCount(manor.type, degree));
    return deal;
}

// ---- hired hands ----

bool ManorDeals::CanPost(const TeamSchema& team, const ManorDefenseSchema& own, const List<int32_t>& slots) {
    List<int32_t> posted = Empty;
    for (size_t i = 0; i < slots.size(); ++i) {
        // The index is the slot and the value the type of the hired hand, 0 for an empty slot.
        // Empty ones are skipped before the slot itself is tested, so a list may have zeros in
        // slots that are still locked.
        if (slots[i] == 0) continue;
        if (int32_t(i) >= ManorDefenseRows().mercenarySlotCount ||
            !ManorDefenseRows().IsUnlockedMercenarySlot(int32_t(i), team.level, own.mercs))
            return false;
        // Each hand must belong to the account and can stand in one slot only: {5, 0, 5} is
        // refused at its third entry.
        if (!own.FindMercenary(slots[i]) || posted.Contains(slots[i])) return false;
        posted.push_back(slots[i]);
    }
    return true;
}
Deal ManorDeals::Buy(const MercenaryData& hand) { return {.cause = AnalyticsActionType::BuyManorDefenseMercenary, .costs = hand.buyCosts}; }
Deal ManorDeals::Teach(const MercenaryData& hand, int32_t upgradeCnt) {
    // An upgrade count without a price gives a deal with an empty list of costs.
    const auto* costs = ManorDataUtil::GetUpgradeCost(hand, upgradeCnt);
    return {.cause = AnalyticsActionType::UpgradeManorDefenseMercenary, .costs = costs ? *costs : GameResources(Empty)};
}

}  // namespace game
