/*
 * Answers three questions about a set of achievements for one team: whether all are completed, how
 * many are, and whether a reward waits. Each walks the set's rows, looks up the packed value by
 * achievement id and compares only its progress part; nothing is changed.
 */
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

int32_t ProgressOf(const AchievementData& data, const TeamSchema& team) {
    return AchievementContSchemaUtil::GetProgress(team.FindAchievementValueById(data.aid));
}

}  // namespace

// The first row that is not completed ends the walk. A set without rows counts as completed.
bool AchievementBalanceData::AreCompletedAllAchievementInSet(const AchievementSetData& setData, const TeamSchema& team) {
    for (const Ptr<AchievementData>& data : setData.achievementDatas)
        if (ProgressOf(*data, team) != AchievementContSchemaUtil::Completed) return false;
    return true;
}
int32_t AchievementBalanceData::GetCompletedAchievementCountInSet(const AchievementSetData& setData, const TeamSchema& team) {
    int32_t count = 0;
    for (const Ptr<AchievementData>& data : setData.achievementDatas)
        count += ProgressOf(*data, team) == AchievementContSchemaUtil::Completed;
    return count;
}
bool AchievementBalanceData::HasAnyWaitCompleteInSet(const AchievementSetData& setData, const TeamSchema& team) {
    for (const Ptr<AchievementData>& data : setData.achievementDatas) {
        // A null row gets -1, which the test for progress >= 0 turns away before any target is
        // asked for.
        const int32_t progress = data ? ProgressOf(*data, team) : -1;
        if (progress >= 0 && progress == data->GetTargetProgress()) return true;  // kinds that are no longer counted have no target: -1
    }
    return false;
}

}  // namespace game
