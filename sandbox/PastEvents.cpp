/*
 * Closes a company's events, seasons and lists that have run out. SettlePastEvents goes through
 * them kind by kind: most helpers gather what was earned and not taken into a list of gifts, which
 * Send turns into one letter, and then erase the record or mark it as taken, so that the next call
 * doesn't give the same again. Attendance weeks are only erased. All of them change the caller's
 * team in place, and BegunEvents later reads the records left there to decide what may begin.
 */
#include "sandbox/PastEvents.h"

#include <algorithm>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/progress/SpecialDailyRewardUtil.h"
#include "account/progress/SpecialGrowRewardUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "sandbox/Letters.h"
#include "sandbox/Payment.h"
#include "sandbox/Sandbox.h"

namespace game {
namespace {

using Gifts = List<Ptr<RewardGenData>>;

/// The row's days have ended since then. When the next ones are known, it has those.
bool IsPast(const Ptr<PlanSchema>& plan, int64_t begun, int64_t now) { return plan && (begun < plan->startDate || now >= plan->endDate); }

/// `event`: the key of its name.
void Send(TeamSchema& team, const String& event, const Gifts& gifts) {
    // Callers needn't ask whether anything was left: without gifts no letter is written.
    if (gifts.empty()) return;
    const auto letter = std::make_shared<MailSchema>();
    letter->title = "$EventReward";
    // Doubled braces stand for single ones, so SeasonPassName_3 gives
    // {"event":"SeasonPassName_3"}.
    letter->msg = Format(R"({{"event":"{0}"}})", event);
    AddGifts(letter->rewardGens, gifts);
    PutIntoBox(team, letter);
}

/// Its paid row may have been bought in the last minutes, and nobody has handed in the receipt.
void HandInReceipt(Caller& caller, const Dict<String, String>& receipts, const SeasonPassData& season, SeasonPassSchema& pass) {
    // Without a receipt, without a row for the product, or when HandOver returns false, the pass
    // stays as it is and the receipt unspent. Spend comes last for that reason: a receipt is used
    // up only after its goods were handed over.
    const String* paid = receipts.Find(season.cashShopProductId);
    const CashShopProductData* product = paid ? ItemRows().FindCashShopProductData(season.cashShopProductId.View()) : nullptr;
    if (!product || !HandOver(caller, *product, 0)) return;
    pass.isUnlocked = true;
    caller.GetAccounts().Spend(caller.Team()._id, *paid);
}

// Passes are first begun for those who have paid without having one, then each pass is looked at
// and goes once its letter is written.
void EndSeasons(Caller& caller, int64_t now) {
    TeamSchema& team = caller.Team();
    const SeasonPassBalanceData* seasons = BalanceManager::GetSeasonPassBalanceData();
    if (!seasons) return;
    // A copy of its own: HandInReceipt keeps a pointer into it while Spend changes the accounts.
    const Dict<String, String> receipts = caller.GetAccounts().Receipts(team._id);
    for (const Ptr<SeasonPassData>& season : seasons->seasonPassDatas)  // somebody has paid whom it hadn't reached: it ends for him, too
        if (!season->IsInTimeRange(now) && receipts.Find(season->cashShopProductId) && !team.FindSeasonPass(season->type))
            SeasonPassUtil::Begin(team, season->type, now);
    std::erase_if(team.seasonPasses, [&](const Ptr<SeasonPassSchema>& pass) {
        const SeasonPassData* season = seasons->FindSeasonPassData(pass->type);
        // A time of 0 would lie before the season's startDate, and IsPast would end the pass at
        // once.
        if (pass->lastDailyActResetTime == 0) pass->lastDailyActResetTime = team.lastActiveTime;  // those of old accounts say no time
        // A pass from an earlier run is told by its time: with 100 on the pass, a plan from 500 to
        // 600 and now at 550, 100 < 500 makes it past though the season is on again. A pass whose
        // row or plan is gone stays.
        if (!season || !IsPast(season->plan, pass->lastDailyActResetTime, now)) return false;
        if (!season->IsInTimeRange(now)) HandInReceipt(caller, receipts, *season, *pass);  // else it is this year's
        // The receipt comes before this, since WaitingRewards reads the pass that HandInReceipt
        // may just have unlocked.
        Send(team, Format("SeasonPassName_{0}", pass->type), SeasonPassUtil::WaitingRewards(*pass, *season));
        return true;
    });
}

/// Its list begins anew by itself; until then it stands as it was, with nothing more to take.
void EndList(TeamSchema& team, const AchievementSetData& set) {
    using Util = AchievementContSchemaUtil;
    Gifts gifts = Empty;
    // This looks for deeds that are reached and not yet completed, so it must run before the loop
    // below marks them as Completed.
    AddGiftsForSeveral(team, set, gifts);
    const auto own = FindRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, set.type);
    // The numbers stand in pairs: set and deed packed into the first, progress in the second. With
    // i + 2 <= size an empty list or a lone last number is passed over.
    for (const Ptr<AchievementContSchema>& cont : team.achievementConts)
        for (size_t i = 0; i + 2 <= cont->achieves.size(); i += 2) {
            if (Util::GetSetTypeFromHighInt(cont->achieves[i]) != set.type) continue;
            const auto deed = FindRecord(set.achievementDatas, &AchievementData::aid, Util::GetAidFromHighInt(cont->achieves[i]));
            // Progress equal to the target means reached and not taken. LowerToTargets brings what
            // stands above a lowered target to this same number.
            if (!deed || cont->achieves[i + 1] != deed->GetTargetProgress()) continue;
            AddGifts(gifts, deed->rewardGens);
            cont->achieves[i + 1] = Util::Completed;
            if (own) ++own->completedCnt;
        }
    // The deeds just given count for the steps, too: with 4 completed before and 2 added, a step
    // at 5 is given now, one at 3 only if it wasn't gained, and one at 7 not at all.
    if (own) {
        for (const auto& step : set.dailyEventRewardDatas)
            if (own->completedCnt >= step->completedCount && !own->gainedRewards.Contains(step->completedCount))
                AddGifts(gifts, {step->rewardGen});
        // BegunEvents begins a daily list only for a team without this record.
        RemoveRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, set.type);
    }
    Send(team, Format("AchievementSetName_{0}", AchievementSetType(set.type)), gifts);
}

// Unlike a season's pass the record stays, for BegunEvents would begin the event anew if it were
// missing. Its steps are all noted as rewarded instead.
void EndGrowth(TeamSchema& team, int64_t now) {
    const SpecialDailyRewardBalanceData* rows = BalanceManager::GetSpecialDailyRewardBalanceData();
    for (const Ptr<SpecialGrowRewardSchema>& own : team.spGrowRewards) {
        const SpecialGrowRewardData* data = rows ? rows->FindSpecialGrowRewardData(own->type) : nullptr;
        if (!data || !data->IsExpired(own->startTime, now) || SpecialGrowRewardUtil::IsCompleteAllUnit(*own)) continue;
        Gifts gifts = Empty;
        for (const Ptr<SpecialGrowRewardUnitData>& step : data->growRewardUnits) {
            // Asked before the step is noted below, as afterwards it would count as taken.
            if (SpecialGrowRewardUtil::CanReceiveReward(team, *own, step->idx)) AddGifts(gifts, step->rewardGens);
            if (!own->growRewarded.Contains(step->idx)) own->growRewarded.push_back(step->idx);  // what it grows from now on is for itself
        }
        Send(team, Format("SpecialGrowRewardName_{0}", own->type), gifts);
    }
}

/// A new company's weeks of gifts come once.
void EndWeeks(TeamSchema& team, int64_t now) {
    const SpecialDailyRewardBalanceData* rows = BalanceManager::GetSpecialDailyRewardBalanceData();
    std::erase_if(team.spDailyRewards, [&](const Ptr<SpecialDailyRewardSchema>& week) {
        const SpecialDailyRewardData* data = rows ? rows->FindSpecialDailyRewardData(week->type) : nullptr;
        // A welcome goes as soon as it expires. Any other week stays until its period is over too,
        // since BegunEvents hands the types still here to the choice of new ones; without a
        // periodPlan it stays for good.
        return data && SpecialDailyRewardUtil::IsExpired(*week, now) &&
               (SpecialDailyRewardUtil::IsWelcome(*data) || IsPast(data->periodPlan, week->startTime, now));
    });
}

}  // namespace

void AddGiftsForSeveral(const TeamSchema& team, const AchievementSetData& list, List<Ptr<RewardGenData>>& gifts) {
    using Util = AchievementContSchemaUtil;
    const auto isReached = [&team](int32_t aid) { return Util::IsReached(team, aid); };
    const auto isLeft = [&](int32_t aid) { return isReached(aid) && !team.IsCompletedAchievement(aid); };
    for (const Ptr<AchievementData>& deed : list.achievementDatas) {
        // Where the count was reached by itself, the callers' own loops deal with the deed.
        if (deed->type != int32_t(AchievementType::CompletedAchievementCount) || isReached(deed->aid)) continue;
        const List<int32_t>& several = deed->cond->completedAchievementIds;
        // With a target of 3, two deeds taken and a third reached but not taken, the gift is due.
        // If none is left to take there is nothing to add, which also keeps it from coming twice.
        if (std::ranges::any_of(several, isLeft) && std::ranges::count_if(several, isReached) >= deed->GetTargetProgress())
            AddGifts(gifts, deed->rewardGens);
    }
}

void SettlePastEvents(Caller& caller, int64_t now) {
    TeamSchema& team = caller.Team();
    // What is left behind must be read before Renew changes the event.
    if (team.cashShopAccumEvent)
        Send(team, Format("CashShopAccumEventName_{0}", team.cashShopAccumEvent->type),
             CashShopAccumEventSchemaUtil::LeftBehind(team, now));
    CashShopAccumEventSchemaUtil::Renew(team, now);
    EndSeasons(caller, now);  // after the month: a late receipt counts for the new one
    if (const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData())
        for (const Ptr<AchievementSetData>& set : rules->achievementSetDatas)
            if (set->target == int32_t(AchievementTargetType::Team) && set->IsOutOfDate(team.achievementSets, now)) EndList(team, *set);
    EndGrowth(team, now);
    EndWeeks(team, now);
}

}  // namespace game
