/*
 * Decides whether the support chosen last still works, and applies it to battles and rewards.
 * Running checks its battles and hours, Applicable also the place, and nearly all the rest builds
 * on these two. Nothing is switched off when a support ends; it is judged anew from the saved
 * count and times at each call. For one battle, the bonus of GetAccumBonusRewards has to be
 * fetched before CheckAndIncBuffApplyCountAndRecordHistory raises the count it starts from.
 */
#include "account/inn/RozoSupportBuffUtil.h"

#include "account/economy/RewardMaker.h"
#include "account/economy/RewardSources.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/PlanSchemaUtil.h"

namespace game {

namespace {

// Events and ordinary supports keep separate times, so using one kind doesn't touch the period of
// the other.
int64_t LastUse(const RozoSupportSchema& support, bool isEvent) { return isEvent ? support.lastEventUsedTime : support.lastUsedTime; }

/// Null when it has ended.
const RozoSupportData* Running(const RozoSupportSchema& support, int64_t now) {
    const RozoSupportData* data = RozoSupportRows().FindRozoSupportData(support.lastSupportType);
    // -1 means no limit of battles; then only the hours can end it.
    if (!data || (data->maxBuffApplyCount != -1 && support.applyCnt >= data->maxBuffApplyCount)) return nullptr;
    const PlanSchema* hours = data->applicableTimePlan.get();
    if (!hours) return data;
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(hours, now);
    // The end itself no longer belongs to the hours.
    if (now < range.start || now >= range.end) return nullptr;
    // The last use must lie in the same stretch of hours as now. With hours from 18 to 20 each
    // day, a support used today at 19 still runs at 19:30, but not tomorrow at 18:30, because that
    // stretch has another start.
    return PlanSchemaUtil::GetLastTimeRangeOfPlan(hours, LastUse(support, data->isEvent)).start == range.start ? data : nullptr;
}
const RozoSupportData* Applicable(const RozoSupportSchema& support, int32_t contType, int64_t now) {
    const RozoSupportData* data = Running(support, now);
    return data && data->contTypes.Contains(contType) ? data : nullptr;
}
constexpr int32_t Nowhere = int32_t(RozoSupportBuffContentsType::None);

/// `boost(pointType, percent)` for each; two of one kind add up by multiplying.
template <class Boost>
void ForEachPointBoost(const RozoSupportData* data, Boost boost) {
    // Callers hand over what Applicable returns without a test, so null simply means no boost.
    if (!data) return;
    for (const Ptr<RozoSupportBuffData>& buff : data->buffDatas)
        if (buff && buff->buffType == int32_t(RozoSupportBuffType::PointRewardBoost)) boost(buff->pointType, buff->incValue);
}

}  // namespace

RozoSupportBuffContentsType RozoSupportBuffUtil::GetBuffContentsTypeByWorldPoint(const WorldPointData& point) {
    using enum RozoSupportBuffContentsType;
    if (point.pointType == WorldPointType::SubQuest) return AdventureSubQuest;
    if (point.pointType != WorldPointType::Field) return None;
    // The order matters: a sub point counts as one even if its battles per day are limited. Among
    // the others, a limit of 1 or more makes a hidden stage.
    return point.isSubPoint ? AdventureSubPoint : point.maxDailyBattleCnt < 1 ? AdventureChapter : AdventureHiddenStage;
}

bool RozoSupportBuffUtil::IsInProgressSupport(const RozoSupportSchema& support, int64_t now) { return Running(support, now) != nullptr; }
bool RozoSupportBuffUtil::IsApplicableSupport(const RozoSupportSchema& support, int32_t contType, int64_t now) {
    return Applicable(support, contType, now) != nullptr;
}

int32_t RozoSupportBuffUtil::CalcUseCnt(const RozoSupportSchema& support, bool isEvent, int64_t now) {
    // Must come before the rows are used, and counts as no use at all when there is no balance
    // data.
    if (!BalanceManager::GetRozoSupportBalanceData()) return 0;
    const Ptr<PlanSchema>& periods = RozoSupportRows().useCntResetPlan;
    const bool isOver = PlanSchemaUtil::GetPeriodStart(periods, LastUse(support, isEvent)) < PlanSchemaUtil::GetPeriodStart(periods, now);
    // The saved count is left as it is when its period is over; Use replaces it the next time.
    return isOver ? 0 : isEvent ? support.eventDailyUsedCnt : support.dailyUsedCnt;
}
RozoSupportBuffUtil::CanUseSupportResult RozoSupportBuffUtil::CanUseSupport(const RozoSupportSchema& support, int32_t targetSupportType,
                                                                            int64_t now) {
    using enum CanUseSupportResult;
    const RozoSupportData* target = RozoSupportRows().FindRozoSupportData(targetSupportType);
    if (!target) return NoData;
    // Compares with the limit of the target's own kind, event or not. As this comes first, a
    // used-up limit is reported even while a support runs.
    if (CalcUseCnt(support, target->isEvent, now) >= RozoSupportRows().GetMaxUseCnt(target->isEvent)) return MaxDailyUseCnt;
    return IsInProgressSupport(support, now) ? AlreadyInProgress : Ok;
}
// Doesn't ask whether it may; CanUseSupport has to come before. The count must be set ahead of the
// time, since CalcUseCnt reads the old time to see whether a new period has begun. The other way
// round, the count of a past period would go on.
void RozoSupportBuffUtil::Use(RozoSupportSchema& support, const RozoSupportData& data, int64_t now) {
    (data.isEvent ? support.eventDailyUsedCnt : support.dailyUsedCnt) = CalcUseCnt(support, data.isEvent, now) + 1;
    (data.isEvent ? support.lastEventUsedTime : support.lastUsedTime) = now;
    support.lastSupportType = data.supportType;
    // Battles and histories belong to the support in use, so a new one starts with neither.
    support.applyCnt = 0;
    support.histories = Empty;
}

List<int32_t> RozoSupportBuffUtil::GetApplicableActorBuffOps(const RozoSupportSchema& support, int32_t contType, int64_t now) {
    List<int32_t> ops = Empty;
    // For a place outside the supported contents, the data isn't even asked.
    const RozoSupportData* data = contType == Nowhere ? nullptr : Applicable(support, contType, now);
    if (!data) return ops;
    for (const Ptr<RozoSupportBuffData>& buff : data->buffDatas)
        if (buff && buff->buffType == int32_t(RozoSupportBuffType::ActorBuff))
            ops.push_back(ExtraBuffOpUtil::MakeOpVal(buff->actorAbilityType, float(buff->incValue)));
    return ops;
}

void RozoSupportBuffUtil::CheckAndApplyPointRewardBoostForRewardGen(const RozoSupportSchema& support, int32_t contType, int64_t now,
                                                                    const List<Ptr<RewardGenData>>& rewardGens) {
    // Raises both bounds before anything is drawn. Two boosts of 50 percent on the same type turn
    // 100 into 150 and then 225, not 200. The entries themselves must not be null here, though
    // their point may be.
    ForEachPointBoost(Applicable(support, contType, now), [&](int32_t pointType, int32_t percent) {
        for (const Ptr<RewardGenData>& gen : rewardGens) {
            if (!gen->point || gen->type != pointType) continue;
            gen->point->min = CalcBoostedPointRewardValue(gen->point->min, percent);
            gen->point->max = CalcBoostedPointRewardValue(gen->point->max, percent);
        }
    });
}
// Works on rewards already made. Whatever was raised as RewardGenData before must not come here
// again: at 15 percent, 100 becomes 114 and then 131.
void RozoSupportBuffUtil::CheckAndApplyPointRewardBoost(const RozoSupportSchema& support, int32_t contType, int64_t now,
                                                        const GameResources& rewards) {
    ForEachPointBoost(Applicable(support, contType, now), [&](int32_t pointType, int32_t percent) {
        // Entries with another op, such as costs in the same list, keep their value.
        for (const Ptr<GameResourceData>& reward : rewards)
            if (reward && reward->op == int32_t(GameResourceOpType::Reward) && reward->type == pointType)
                reward->point = CalcBoostedPointRewardValue(reward->point, percent);
    });
}

GameResources RozoSupportBuffUtil::GetAccumBonusRewards(const RozoSupportSchema& support, int32_t contType, int32_t incCnt, int64_t now,
                                                        MersenneTwister& random) {
    const RozoSupportData* data = Applicable(support, contType, now);
    // Looks ahead without changing the count: with 4 battles counted and an incCnt of 1 it looks
    // up the step for 5.
    const auto* step = data ? data->FindAccumBonusRewardDataByApplyCnt(support.applyCnt + incCnt) : nullptr;
    if (!step) return Empty;
    const auto drawn = RewardSources::current->SelectGotcha(random, step->gotchaId, nullptr);
    return RewardMaker::MakeGameResourcesFromAllRewardGenDatas(drawn, nullptr, random, true, "0");
}

void RozoSupportBuffUtil::CheckAndIncBuffApplyCountAndRecordHistory(RozoSupportSchema& support, int32_t contType, int64_t now,
                                                                    const GameResources& rewards) {
    // Fetched before the count goes up, so the battle that uses up the support still gets its
    // histories.
    const RozoSupportData* data = contType == Nowhere ? nullptr : Applicable(support, contType, now);
    if (!data) return;
    if (data->maxBuffApplyCount != -1) ++support.applyCnt;
    for (const Ptr<GameResourceData>& reward : rewards) {
        // Just the rewards tagged as the support's bonus are remembered, not the battle's own.
        if (!reward || reward->op != int32_t(GameResourceOpType::Reward) || reward->tag != int32_t(GameResourceTag::RozoBonusReward))
            continue;
        const auto history = std::make_shared<RozoSupportRewardHistorySchema>(RozoSupportRewardHistorySchema{.resType = reward->type});
        // Points keep their amount here and items their type and number. Other kinds leave no
        // history.
        if (GameResourceDataUtil::IsPointType(reward->type)) history->count = reward->point;
        else if (reward->type == int32_t(GameResourceType::Item) && reward->item) {
            history->itemType = reward->item->type;
            history->count = reward->item->count;
        } else continue;
        support.histories.push_back(history);
    }
}

}  // namespace game
