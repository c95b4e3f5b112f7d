#include "account/progress/AchievementUtil.h"

#include "account/progress/AchievementContSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"

namespace game {

using Updater = AchievementProgressUpdater;

bool AchievementUtil::IsClaimable(const TeamSchema& team, const AchievementData& data) {
    const Ptr<AchievementContSchema> cont = FindRecord(team.achievementConts, &AchievementContSchema::type, data.type);
    const AchievementSetData* set = data.GetAchievementSetData();
    // Nothing counts towards what lessons and quests give: who has done them says so.
    if (set && (set->type == int32_t(AchievementSetType::TutorialReward) || set->type == int32_t(AchievementSetType::Reward)))
        return !cont || !cont->IsCompletedAchievement(data.aid);
    return cont && AchievementContSchemaUtil::IsWaitComplete(Updater::GetAchievement(cont->achieves, data), data);
}

Deal AchievementUtil::Complete(TeamSchema& team, const AchievementData& data) {
    const Ptr<AchievementContSchema> cont = Updater::GetOrAddCont(team, AchievementType(data.type));
    const List<int32_t> completed = Updater::CompleteAchievementById(data.aid, cont->achieves, {});
    if (!completed.IsNull()) cont->achieves = completed;
    const AchievementSetData* set = data.GetAchievementSetData();
    if (const auto event = set ? FindRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, set->type) : nullptr)
        ++event->completedCnt;
    return {.cause = AnalyticsActionType::CompleteAchievement,
            .counts = {Updater::CreateCompletedAchievementCount(data.aid)},
            .showsHeroes = true};
}

const DailyAchievementEventRewardData* AchievementUtil::FindDailyEventReward(const TeamSchema& team, int32_t setType,
                                                                             int32_t completedCount) {
    const AchievementSetData* set = BalanceManager::GetAchievementBalanceData()->FindAchievementSetData(AchievementSetType(setType));
    const auto own = FindRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, setType);
    if (!set || !own || own->completedCnt < completedCount || own->gainedRewards.Contains(completedCount)) return nullptr;
    return FindRecord(set->dailyEventRewardDatas, &DailyAchievementEventRewardData::completedCount, completedCount).get();
}
Deal AchievementUtil::TakeDailyEventReward(TeamSchema& team, int32_t setType, int32_t completedCount) {
    FindRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, setType)->gainedRewards.push_back(completedCount);
    return {AnalyticsActionType::GetDailyAchievementEventReward};
}

}  // namespace game
