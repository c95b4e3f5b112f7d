/*
 * Passes account events on to analytics, attribution and the platform's game service. The handlers
 * only forward what they are given and change nothing in the account themselves.
 */
#include "account/economy/AccountEvents.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "client/Client.h"
#include "platform/Attribution.h"
#include "platform/FirebaseHelper.h"
#include "platform/GameService.h"

namespace game {

/// What others than the game's own servers hear of an account's progress.
static const StartupHook statistics(320, "statistics", [](Client&) {
    AccountEvents::PointChanged.Add([](TeamSchema&, AnalyticsActionType cause, GameResourceType type, int32_t amount) {
        // The sign picks the call, and the amount goes out without it: -30 becomes UsePoint with
        // 30. Zero counts as use, too.
        amount > 0 ? FirebaseHelper::GetPoint(cause, type, amount) : FirebaseHelper::UsePoint(cause, type, -amount);
    });
    AccountEvents::TeamLevelChanged.Add([](TeamSchema& team, int32_t from, int32_t to) {
        SDK::Attribution::TrackTeamLevel(from, to);
        FirebaseHelper::UpdateTeamLevel(team);
    });
    AccountEvents::Progressed.Add([](TeamSchema&, int32_t progress) { SDK::Attribution::TrackTeamProgress(progress); });
    AchievementProgressUpdater::onCompleteAchievement.Add([](int32_t aid) { SDK::GameService::UnlockAchievementByAid(aid); });
});

}  // namespace game
