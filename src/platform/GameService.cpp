/*
 * Connects the game's achievements and scores with the platform's own service through the plugin.
 * Authenticate asks the plugin to enter the service and remembers in `triedAuthenticate` that it
 * did. Whenever the player turns out to be in, CatchUp fetches the list of unlocked achievements
 * and sends those the team has reached that are missing there. The other calls pass straight on to
 * the plugin.
 */
#include "platform/GameService.h"

#include "account/team/Session.h"
#include "core/GlobalSaveData.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/base/PerWorld.h"
#include "engine/record/Record.h"
#include "platform/PlatformPlugin.h"

namespace game {

// ByName parses these names, so they must match what the plugin answers in ShowGameService.
RECORD_ENUM(GameServiceResult, Ok, Fail, NotConnected, ReconnectRequired)

namespace SDK {
namespace {

PerWorld<bool> triedAuthenticate;

PlatformPlugin& Device() { return PlatformPlugin::Instance(); }

// Turns the plugin's answer by name into the enum. Fail is the result unless Parse writes another
// one. The callback is called unchecked, so it must be set.
Func<void(const String&)> ByName(Func<void(GameServiceResult)> callback) {
    return [callback = std::move(callback)](const String& name) {
        int32_t result = int32_t(GameServiceResult::Fail);
        EnumTypeOf<GameServiceResult>()->Parse(name.View(), result);
        callback(GameServiceResult(result));
    };
}

}  // namespace

void GameService::Authenticate(Func<void(bool)> callback) {
    // Used by both ways out of Authenticate: the result is saved first, then achievements are
    // caught up on, and the caller hears last.
    const Func<void(bool)> answer = [callback = std::move(callback)](bool isIn) {
        GlobalSaveData::Instance().SetIfRecentlyConnectedGameService(isIn);
        if (isIn) CatchUp();
        if (callback) callback(isIn);
    };
    // A call made while the first attempt is still waiting is answered with the present state,
    // without a second attempt.
    if (*triedAuthenticate || Device().IsInGameService()) return answer(Device().IsInGameService());
    *triedAuthenticate = true;
    Device().EnterGameService(answer);
}

void GameService::ShowAchievements(Func<void(GameServiceResult)> callback) {
    Device().ShowGameService("ShowAchievements", ByName(std::move(callback)));
}
void GameService::ShowLeaderboard(Func<void(GameServiceResult)> callback) {
    Device().ShowGameService("ShowLeaderboard", ByName(std::move(callback)));
}
void GameService::UnlockAchievement(const String& gameServiceAchievementId) { Device().UnlockAchievement(gameServiceAchievementId); }
void GameService::UnlockAchievementByAid(int32_t aid) {
    const AchievementData* row = RowOf::Achievement(aid);
    // An unknown aid gives no row and thus an empty id, which ends here.
    const String id = row ? Device().AchievementId(row->googleGameAid, row->gameCenterAid) : String();
    if (!id.empty()) UnlockAchievement(id);
}
void GameService::SetLeaderboardScore(const String& leaderboardId, int32_t score) { Device().SetLeaderboardScore(leaderboardId, score); }

void GameService::CatchUp() {
    Device().LoadUnlockedAchievements([](const List<String>& unlocked) {
        // The answer can come after the session has ended, and then there is no team to read.
        if (!Session::HasInstance()) return;
        const TeamSchema& team = Team();
        for (const AchievementData* row : AchievementRows().GetCachedSortedAchievementDatas()) {
            const String id = Device().AchievementId(row->googleGameAid, row->gameCenterAid);
            // An achievement without an id here, or already unlocked there, leaves `cont` null and
            // is skipped.
            const auto cont = id.empty() || unlocked.Contains(id) ? nullptr : team.FindAchievementCont(row->type);
            if (cont && (cont->IsCompletedAchievement(row->aid) || cont->IsWaitForComplete(row->aid))) UnlockAchievement(id);
        }
    });
}

}  // namespace SDK
}  // namespace game
