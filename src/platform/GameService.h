#pragma once

#include <cstdint>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace game {

enum class GameServiceResult : int32_t { Ok, Fail, NotConnected, ReconnectRequired };

namespace SDK {

/// The platform's own achievements and boards. The game keeps its achievements itself; what is done there is only repeated here.
class GameService {
public:
    /// Asks at most once in a run; after that it tells how things stand. Achievements that were missed meanwhile are caught up on.
    static void Authenticate(Func<void(bool)> callback = nullptr);
    static void ShowAchievements(Func<void(GameServiceResult)> callback);
    static void ShowLeaderboard(Func<void(GameServiceResult)> callback);
    static void UnlockAchievement(const String& gameServiceAchievementId);
    /// Nothing for achievements that the platform doesn't know.
    static void UnlockAchievementByAid(int32_t aid);
    static void SetLeaderboardScore(const String& leaderboardId, int32_t score);

private:
    static void CatchUp();
};

}  // namespace SDK
}  // namespace game
