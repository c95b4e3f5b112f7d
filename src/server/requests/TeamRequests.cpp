/*
 * Ties the account and team requests to their field lists and gives three of them a sending
 * function of their own. Login changes the retry and timeout settings of its request. Team
 * progress is checked against the local team, stored there and announced before it is sent. The
 * world boss editor request goes to the server only when the player is signed in and is otherwise
 * answered on the spot.
 */
#include "server/requests/TeamRequests.h"

#include "account/economy/AccountEvents.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/ArenaRecords.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/ForgeRecords.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/InnRecords.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// REQUEST_RECORDS is used where the Request function is written out by hand right below; the field
// lists work as in the other lines.
REQUEST_RECORDS(LoginTeam, (authType, authId, authToken, authTeamId, name),
                (isCreated, isCashShopBlocked, team, actors, squads, items, missionSets, missions, shops, monthlyShop, flagPvpEntries,
                 survivalPvpEntry, adventure, inn, raid, duel, dominion, crafts, alchemies, support, specialQuestPacks,
                 specialQuestMatrices, cashShopProducts, spDailyRewards, spGrowRewards, cashShopAccumEvent, manorDefense, achievementConts,
                 chat, worldBossEntries, huntersNotebooks, expeditions, miniGames, guild, gotchaPicks, chess, seasonPasses, jumpingEvents,
                 dailyAchievementEvents))
void LoginTeam::Request(RequestData data, Callback callback) {
    // The lambda adjusts the settings of this one request, so the limits below do not touch other
    // requests.
    SendRequest<LoginTeam>(std::move(data), std::move(callback), [](GameRequestDesc& request) {
        request.autoRetryCnt = 0;  // a lost answer may have made a team: the player decides
        request.connectTimeout = 60;
        request.timeout = 120;
    });
}
REQUEST_ANY_TIME(GetTeamsByAuthId, (authType, authId), (teams, actors))
REQUEST_ANY_TIME(BindTeam, (oldAuthType, oldAuthId, oldAuthToken, oldTeamId, newAuthType, newAuthId, newAuthToken), ())
REQUEST(DeleteTeam, (), ())
REQUEST_ANY_TIME(SetUserProgress, (progress), ())
REQUEST_RECORDS(SetTeamProgress, (progress), ())
void SetTeamProgress::Request(RequestData data, Callback callback) {
    TeamSchema& team = Team();
    // Progress only moves forward. With the team at 5, a mark of 5 or 3 ends here: nothing is sent
    // and the callback is not called, so a caller must not wait for it.
    if (data.progress <= team.progress) return;
    // The local team is raised without waiting for the answer, so a repeated call with the same
    // mark already stops at the check above.
    team.progress = data.progress;
    // Listeners are told after the team holds the new mark and before data is moved into the
    // request.
    AccountEvents::Progressed(team, data.progress);
    SendRequest<SetTeamProgress>(std::move(data), std::move(callback));
}
// In this group, RECORD_IN lists the fields of TeamDescs, a struct nested in GetTeamIdsByName,
// because that request's answer is a list of them.
REQUEST(CompleteTutorial, (tid), ())
REQUEST_ANY_TIME(VerifyTeamName, (name), (result))
REQUEST(ChangeTeamName, (name), (nameNo))
REQUEST(ChangeTeamCountry, (country), ())
REQUEST(ChangeTeamDesc, (desc), ())
REQUEST(ChangeTeamHideActorRankDetail, (hideActorRankDetail), ())
REQUEST(ChangeTeamRepActor, (actorId), ())
REQUEST(ChangeTeamRepPet, (itemId), ())
REQUEST(GetTeamIdByName, (name), (_id, nameNo))
RECORD_IN(GetTeamIdsByName, TeamDescs, _id, nameNo)
REQUEST(GetTeamIdsByName, (name), (list))
REQUEST(GetTeams, (teamIds, squadIdx, equipPresetIdx), (teams, squads, actors, items))
REQUEST(AssignActorsToSquads, (squadIdxs, squadSlots, squadBreakIntoSlots, flagPvpNormalDefSquadIdx), ())
REQUEST(TeamEditor_UpdateChessActors, (actors), ())
REQUEST_RECORDS(TeamEditor_WorldBoss, (season, successCnt), ())
void TeamEditor_WorldBoss::Request(RequestData data, Callback callback) {
    // Without a sign-in the callback runs inside this call, before Request returns, with OK and a
    // default answer. The caller's code after success therefore works the same offline.
    if (IsSignedIn()) SendRequest<TeamEditor_WorldBoss>(std::move(data), std::move(callback));
    else callback(GameResponseType::OK, std::make_shared<ResponseData>());
}

}  // namespace game::GameRequest
