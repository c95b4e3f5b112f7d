// What achievements are worth, and when they start again.

#include "account/economy/RewardMaker.h"
#include "account/progress/AchievementUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/RecordLists.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "server/requests/AchievementRequests.h"

namespace game {
namespace {

using Updater = AchievementProgressUpdater;

const AchievementData& Find(int32_t aid) {
    const AchievementData* data = BalanceManager::GetAchievementBalanceData()->FindAchievementDataById(aid);
    const AchievementSetData* set = data ? data->GetAchievementSetData() : nullptr;
    if (!set || set->target != int32_t(AchievementTargetType::Team)) throw Refusal("Achievement_NotFound");
    return *data;
}

const Answers<GameRequest::CompleteAchievement> completeAchievement([](Caller& caller, const auto& sent, auto& answer) {
    const AchievementData& data = Find(sent.aid);
    Count(caller, {});  // what was reached yesterday is gone
    if (!AchievementUtil::IsClaimable(caller.Team(), data)) throw Refusal("Achievement_NotCompleted");
    MersenneTwister random(NewSeed());
    answer.rewards = Updater::MakeAchievementRewardById(sent.aid, random);
    answer.gotchaRewardsList = DrawGotchas(answer.rewards);
    Agree(caller, answer, AchievementUtil::Complete(caller.Team(), data));
});

const Answers<GameRequest::GetDailyAchievementEventReward> getDailyEventReward([](Caller& caller, const auto& sent, auto& answer) {
    const auto* step = AchievementUtil::FindDailyEventReward(caller.Team(), sent.setType, sent.completedCount);
    if (!step) throw Refusal("Achievement_NotCompleted");
    MersenneTwister random(NewSeed());
    answer.rewards = RewardMaker::MakeGameResourcesFromRewardGenDatas({step->rewardGen}, nullptr, random);
    Agree(caller, answer, AchievementUtil::TakeDailyEventReward(caller.Team(), sent.setType, sent.completedCount));
});

const Answers<GameRequest::ResetAchievementsByTime> resetByTime([](Caller& caller, const auto&, auto&) { Count(caller, {}); });

const Answers<GameRequest::ResetAchievementsByAids> resetByAids([](Caller& caller, const auto& sent, auto&) {
    const List<Ptr<AchievementContSchema>>& conts = caller.Team().achievementConts;
    for (const int32_t aid : sent.aids)
        for (const Ptr<AchievementContSchema>& cont : conts)
            if (cont->IsCompletedAchievement(aid)) throw Refusal("Achievement_AlreadyCompleted");  // it would be paid twice
    for (const Ptr<AchievementContSchema>& cont : conts) cont->achieves = Updater::ResetAchievementsByAids(cont->achieves, sent.aids, {});
});

}  // namespace
}  // namespace game
