// What is given for coming every day, and what runs for a time: attendance events and the growth of new teams.

#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/MessageRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "economy/RewardMaker.h"
#include "progress/SpecialGrowRewardUtil.h"
#include "sandbox/Payment.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/EventRewardRequests.h"

namespace game {
namespace {

template <class Answer>
void PayFor(Caller& caller, AnalyticsActionType cause, const List<Ptr<RewardGenData>>& rewardGens, Answer& answer) {
    MersenneTwister random;
    answer.rewards = RewardMaker::MakeGameResourcesFromRewardGenDatas(rewardGens, nullptr, random);
    answer.gotchaRewardsList = DrawGotchas(answer.rewards);
    answer.applyParam = Pay(caller, cause, GameResourceDataSet().Add(answer.rewards).Add(answer.gotchaRewardsList).ToList());
}

const Answers<GameRequest::ReceiveDailyReward> receiveEveryDay([](Caller& caller, const auto&, auto& answer) {
    TeamSchema& team = caller.Team();
    const Ptr<RewardGenData> today = BalanceManager::GetDailyRewardBalanceData()->ProcessDailyReward(
        team.dailyRewardCnt, team.dailyRewardTime, TimeUtil::GetCurrentServerTick());
    if (!today) throw Refusal("Event_NothingToTake");
    PayFor(caller, AnalyticsActionType::ReceiveDailyReward, {today}, answer);
});

const Answers<GameRequest::ReceiveSpecialDailyReward> receiveDaily([](Caller& caller, const auto& sent, auto& answer) {
    const SpecialDailyRewardBalanceData& events = *BalanceManager::GetSpecialDailyRewardBalanceData();
    const SpecialDailyRewardData* data = events.FindSpecialDailyRewardData(sent.type);
    const auto own = FindRecord(caller.State().spDailyRewards, &SpecialDailyRewardSchema::type, sent.type);
    if (!data || !own) throw Refusal("Event_NotRunning");
    const auto today = data->Process(events.dailyRewardPlan, own->startTime, own->cnt, own->lastTime, TimeUtil::GetCurrentServerTick());
    if (today.IsNull()) throw Refusal("Event_NothingToTake");
    PayFor(caller, AnalyticsActionType::ReceiveSpecialDailyReward, today, answer);
});

const Answers<GameRequest::ReceiveSpecialGrowReward> receiveGrow([](Caller& caller, const auto& sent, auto& answer) {
    const SpecialGrowRewardData* data = BalanceManager::GetSpecialDailyRewardBalanceData()->FindSpecialGrowRewardData(sent.type);
    const auto own = FindRecord(caller.State().spGrowRewards, &SpecialGrowRewardSchema::type, sent.type);
    if (!data || !own || data->IsExpired(own->startTime, TimeUtil::GetCurrentServerTick())) throw Refusal("Event_NotRunning");
    if (!SpecialGrowRewardUtil::CanReceiveReward(*WholeTeam(caller), *own, sent.idx)) throw Refusal("Event_NothingToTake");
    PayFor(caller, AnalyticsActionType::ReceiveSpecialGrowReward, data->FindRewardUnit(sent.idx)->rewardGens, answer);
    own->growRewarded.push_back(sent.idx);
    answer.newGrowRewarded = own->growRewarded;
});

}  // namespace
}  // namespace game
