/*
 * Works out which share of a hero's challenges the team has completed, from the cached list for
 * the race.
 */
#include "account/progress/ActorChallenges.h"

#include <algorithm>

#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"

namespace game {

float GetActorChallengeProgress(const TeamSchema& team, int32_t race) {
    const auto* challenges = AchievementRows().GetCachedActorChallengeAchievementDataMap().Find(race);
    // An empty list leaves here, before its size becomes the divisor.
    if (!challenges || challenges->achievementDatas.empty()) return 0;
    const auto& all = challenges->achievementDatas;
    const auto done = std::ranges::count_if(all, [&](const AchievementData* one) { return team.IsCompletedAchievement(one->aid); });
    // Three of eight give 37.5.
    return 100 * float(done) / float(all.size());
}

}  // namespace game
