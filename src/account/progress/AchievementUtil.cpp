#include "account/progress/AchievementUtil.h"

#include "account/progress/AchievementContSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"

namespace game {

using Updater = AchievementProgressUpdater;

bool AchievementUtil::IsClaimable(const TeamSchema& team, const AchievementData& data) {
    const Ptr<AchievementContSchema> cont = FindRecord(team.achievementConts, &AchievementContSchema::type, data.type);
    return cont && AchievementContSchemaUtil::IsWaitComplete(Updater::GetAchievement(cont->achieves, data), data);
}

Deal AchievementUtil::Complete(TeamSchema& team, const AchievementData& data) {
    const Ptr<AchievementContSchema> cont = Updater::GetOrAddCont(team, AchievementType(data.type));
    const List<int32_t> completed = Updater::CompleteAchievementById(data.aid, cont->achieves, {});
    if (!completed.IsNull()) cont->achieves = completed;
    const AchievementSetData* set = data.GetAchievementSetData();
    if (const auto event = set ? FindRecord(team.dailyAchievementEvents, &DailyAchievementEventSchema::setType, set->type) : nullptr)
        ++event->completedCnt;
    return {AnalyticsActionType::CompleteAchievement, Empty, {Updater::CreateCompletedAchievementCount(data.aid)}};
}

}  // namespace game
