/*
 * Takes a guest of the inn from arrival to joining: Create seats him, Interact raises his
 * closeness, and Scout names a price that falls as closeness rises. The questions beginning with
 * To change nothing and return the key of a refusal, or null. The steps look up relation and data
 * rows without testing them again, so the matching question has to be asked first with the same
 * arguments. Create, Interact and Scout hand back the costs in a Deal and take nothing from the
 * team themselves. Scout leaves the guest in his chair; removing him is Destroy's part.
 */
#include "account/inn/InnDeals.h"

#include <algorithm>

#include "account/adventure/AdventureQuests.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/GotchaSelector.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/InnRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

// A team has no inn until its first guest is created, so a missing inn reads as a missing
// relation.
Ptr<InnRelationSchema> Relation(const TeamSchema& team, int32_t race) { return team.inn ? team.inn->FindRelation(race) : nullptr; }

}  // namespace

bool InnDeals::IsSatisfied(const InnRelationCondData& condition, const TeamSchema& team) {
    switch (InnRelationCondType(condition.type)) {
        case InnRelationCondType::ClearWorldPoint:
            return team.adventure && team.adventure->IsOrderCleared(condition.areaId, condition.openOrder);
        case InnRelationCondType::CompleteQuest:
            return AdventureQuests::Of(team).IsQuestCompleted(condition.questName);
        case InnRelationCondType::TeamLevel:
            return team.level >= condition.teamLevel;
        case InnRelationCondType::HasActor:
            return team.FindActorByRaceType(condition.race) != nullptr;
        case InnRelationCondType::TeamActionPoint:
            break;
    }
    return false;
}
bool InnDeals::WouldCome(const InnRelationData& guest, const TeamSchema& team) {
    // A guest without conditions may come at once, since all_of holds for an empty list.
    return std::ranges::all_of(guest.conds, [&](const auto& condition) { return IsSatisfied(*condition, team); });
}
const InnInteractionData* InnDeals::FindInteraction(int32_t race, int32_t interType) {
    const InnRelationData* guest = InnRows().FindRelationData(race);
    // The pointer is borrowed from the data row, so it is good only as long as that row keeps the
    // record.
    return guest ? FindRecord(guest->interactionDatas, &InnInteractionData::type, interType).get() : nullptr;
}
/// How many parts of his price are left.
static int32_t StepsLeft(const InnRelationData& guest, int32_t closeness) {
    if (!guest.scoutCostData) return 0;
    // Without a usable percent the price is one single part, due until he is at full closeness.
    // This also keeps the division below from dividing by zero.
    const int32_t step = guest.scoutCostData->percent > 0 ? guest.scoutCostData->percent : 100;
    const float whole = float(std::max(1, guest.targetCloseness));
    const int32_t missing = 100 - std::clamp(FloatUtil::ToInt(float(closeness) / whole * 100), 0, 100);
    // Rounds up, so a part that is only begun is paid in full. With 30 percent a part, a target of
    // 100 and a closeness of 25, 75 percent are missing, and (75 + 29) / 30 gives 3 parts.
    return (missing + step - 1) / step;
}
GameResources InnDeals::CalcScoutCosts(const InnRelationData& guest, int32_t closeness) {
    if (!guest.scoutCostData) return Empty;
    // The costs in the data are those of one part, not of the whole price. At 30 percent a part, a
    // guest with closeness 0 costs them 4 times.
    return GameResourceDataUtil::GetMultipliedResources(guest.scoutCostData->costs, StepsLeft(guest, closeness));
}
// Tries one closeness after the other until the number of parts changes, so it follows the
// rounding in StepsLeft by itself. With a target of 100 and 30 percent a part, 25 leads to 40,
// where 3 parts become 2. The search ends at the target at the latest.
int32_t InnDeals::GetNextCheaperCloseness(const InnRelationData& guest, int32_t closeness) {
    const int32_t now = StepsLeft(guest, closeness);
    int32_t next = std::max(0, closeness);
    while (now > 0 && next < guest.targetCloseness && StepsLeft(guest, next) == now) ++next;
    return now > 0 ? next : 0;
}

int32_t InnDeals::DrawCloseness(const InnInteractionData& way, MersenneTwister& random) {
    List<int32_t> chances = Empty;
    // One chance for each range in the same order, so that the drawn index also fits
    // closenessChances.
    for (const auto& range : way.closenessChances) chances.push_back(range->chance);
    const int32_t drawn = GotchaSelector::SelectIndex(random, chances);
    const Ptr<Tuple2> change = drawn >= 0 ? way.closenessChances[size_t(drawn)]->deltaRange : nullptr;
    // A negative index or a range without bounds brings no closeness.
    return change ? random.Next(change->x, change->y) : 0;
}

InnDeals::Obstacle InnDeals::ToCreate(const TeamSchema& team, int32_t race) {
    const InnRelationData* guest = InnRows().FindRelationData(race);
    if (Relation(team, race)) return "code.createinnrelationsequence.1";
    if (!guest || !WouldCome(*guest, team)) return "code.createinnrelationsequence.2";
    // Whom the house doesn't have any more keeps no chair.
    const auto isHere = [](const auto& relation) { return relation->IsOpen(); };
    // Relations whose race has no data row any more stay in the list but aren't counted, so the
    // list may be longer than maxRelationNum.
    if (team.inn && std::ranges::count_if(team.inn->relations, isHere) >= InnRows().maxRelationNum)
        return "code.createinnrelationsequence.4";
    return team.FindActorByRaceType(race) ? "code.createinnrelationsequence.6" : nullptr;
}
Deal InnDeals::Create(TeamSchema& team, int32_t race) {
    // The first guest brings the inn itself into being, with the team's id on it.
    if (!team.inn) {
        team.inn = std::make_shared<InnSchema>();
        team.inn->teamId = team._id;
    }
    const auto relation = std::make_shared<InnRelationSchema>();
    relation->race = race;
    team.inn->relations.push_back(relation);
    return {AnalyticsActionType::CreateInnRelation, InnRows().FindRelationData(race)->costs};
}

InnDeals::Obstacle InnDeals::ToDestroy(const TeamSchema& team, int32_t race) {
    return Relation(team, race) ? nullptr : "code.destroyinnrelationsequence.1";
}
void InnDeals::Destroy(TeamSchema& team, int32_t race) {
    if (team.inn) RemoveRecord(team.inn->relations, &InnRelationSchema::race, race);
}

InnDeals::Obstacle InnDeals::ToInteract(const TeamSchema& team, int32_t race, int32_t interType, int64_t now) {
    const Ptr<InnRelationSchema> relation = Relation(team, race);
    if (!relation || !FindInteraction(race, interType)) return "code.interactionwithinnactorsequence.1";
    if (relation->IsInteractionCntMax(interType, now)) return "code.interactionwithinnactorsequence.2";
    return relation->IsInteractionInWaitTime(interType, now) ? "code.interactionwithinnactorsequence.3" : nullptr;
}
Deal InnDeals::Interact(TeamSchema& team, int32_t race, int32_t interType, int32_t closeness, int64_t now) {
    const Ptr<InnRelationSchema> relation = Relation(team, race);
    // The new total replaces the old one. It must not be the mere gain that DrawCloseness gives.
    relation->closeness = closeness;
    relation->CountInteraction(interType, now);
    Deal deal{AnalyticsActionType::InteractionWithInnActor, FindInteraction(race, interType)->costs};
    deal.showsHeroes = true;
    return deal;
}

InnDeals::Obstacle InnDeals::ToScout(const TeamSchema& team, int32_t race) {
    // Someone already won over is refused with the key that ToCreate uses for the same case.
    if (team.FindOwnActorByRaceType(race)) return "code.createinnrelationsequence.6";
    return Relation(team, race) && InnRows().FindRelationData(race) ? nullptr : "code.scoutinnactorsequence.1";
}
Deal InnDeals::Scout(const TeamSchema& team, int32_t race) {
    // The price follows the closeness stored now, so it has to be asked before Destroy removes the
    // relation.
    Deal deal{AnalyticsActionType::ScoutInnActor, CalcScoutCosts(*InnRows().FindRelationData(race), Relation(team, race)->closeness)};
    deal.showsHeroes = true;
    return deal;
}

int32_t InnDeals::GetClosenessRate(int32_t race, int32_t closeness) {
    const InnRelationData* guest = InnRows().FindRelationData(race);
    // Cuts off the fraction and has no upper limit: 3 of 8 gives 37, and 250 of 200 gives 125.
    // StepsLeft does limit its own share to 100.
    return guest && guest->targetCloseness > 0 ? int32_t(float(closeness) / float(guest->targetCloseness) * 100) : 0;
}

}  // namespace game
