/*
 * Applies an answer to a team in a fixed order: resources first, then records, then achievement
 * and season pass counts. Resources merges the deal's costs with what the answer gives, and
 * ApplyAnswer hands the sum on in one call. That call decides whether the rest happens at all.
 */
#include "account/economy/Deal.h"

#include "account/economy/AccountChanges.h"
#include "account/progress/SeasonPassUtil.h"
#include "data/AdventureRecords.h"
#include "data/EventRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/MissionRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"

namespace game {

GameResources AnswerParts::Resources(const Deal& deal) const {
    GameResourceDataSet all;
    all.Add(deal.costs).Add(rewards).Add(bonusRewards);
    return all.Add(gotchaRewardsList).Add(gotchaRewards).Add(chessActorGotchaRewardsList).ToList();
}

static void TakeRecords(TeamSchema& team, const AnswerParts& answer) {
    if (answer.mission) team.GetMission(answer.mission->type)->CopyFrom(*answer.mission);
    // Copies into the set the team already holds, so pointers to it stay valid.
    if (answer.missionSet) *team.GetMissionSet(answer.missionSet->setType) = *answer.missionSet;
    if (answer.point && team.adventure)
        if (const auto own = team.adventure->GetWorldPoint(answer.point->pointUid)) own->CopyFrom(*answer.point, false);
    team.SetShop(answer.newShop);
    if (answer.cashShopProduct) team.SetCashShopProduct(answer.cashShopProduct);
    team.AddNewMails(answer.newMails);
}

GameResourceApplyResult ApplyAnswer(TeamSchema& team, const AnswerParts& answer, const Deal& deal, int64_t now) {
    const GameResourceApplyParam* param = answer.applyParam.get();
    const GameResourceApplyResult applied = GameRequest::GameRequestUtil::ApplyGameResources(
        deal.cause, answer.Resources(deal), team, now, deal.actorIds, deal.itemIds, param, deal.showsHeroes, deal.showsHeroes);
    // Must stay ahead of TakeRecords: a refused payment then leaves the records and counts
    // untouched.
    if (!applied.isApplied) return applied;
    TakeRecords(team, answer);
    AccountChanges::Note(team, AccountPart::Records);

    List<AchievementUpdater> counts = AchievementProgressUpdater::FromSteps(applied.achievementSteps);
    // Steps that follow from the resources are joined with the deal's own, so achievements are
    // updated in one go.
    counts.insert(counts.end(), deal.counts.begin(), deal.counts.end());
    if (!counts.empty())
        AchievementProgressUpdater::UpdateCmds(team, counts, AchievementProgressUpdaterParamMaker::MakeLoginTeamParam(team, now));
    if (param && param->usedEnergy > 0) SeasonPassUtil::Count(team, SeasonPassDailyActionType::EnergyCost, param->usedEnergy, now);
    return applied;
}

}  // namespace game
