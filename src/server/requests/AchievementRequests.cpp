/*
 * Lists, for each achievement request, the fields of its request record and then those of its
 * answer record, matching the structs in the header.
 */
#include "server/requests/AchievementRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// An empty pair stands for NoData.
REQUEST(CompleteAchievement, (aid), (rewards, gotchaRewardsList, chessActorGotchaRewardsList, applyParam))
REQUEST(CompleteGuildAchievement, (guildId, aid), (rewards, gotchaRewardsList, applyParam))
REQUEST(GetDailyAchievementEventReward, (setType, completedCount), (rewards, applyParam))
REQUEST(ResetAchievementsByAids, (aids), ())
REQUEST(ResetAchievementsByTime, (), ())
REQUEST(ResetGuildAchievementsByTime, (guildId), ())

}  // namespace game::GameRequest
