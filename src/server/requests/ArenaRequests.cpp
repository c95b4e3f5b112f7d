/*
 * Lists the record fields of the arena requests, from server keys and addresses through hero and
 * bot choice to the battle report. GetLobbyServerInfo alone has a handwritten Request, which fills
 * in a server name before sending. The report of EndArenaBattle is nested: extraData holds
 * logData, which holds entries, which hold actors.
 */
#include "server/requests/ArenaRequests.h"

#include "account/team/TeamSaveData.h"
#include "data/ArenaGameRecords.h"
#include "data/ArenaRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// GetLobbyServerInfo uses REQUEST_RECORDS instead of REQUEST because its Request is defined by
// hand below.
REQUEST(GetArenaAuthKey, (), (authKey))
REQUEST_RECORDS(GetLobbyServerInfo, (serverName), (ip, port, authKey))
void GetLobbyServerInfo::Request(RequestData data, Callback callback) {
    // When signed out nothing is sent and the callback is not called, so a caller must not wait
    // for it.
    if (!IsSignedIn()) return;
    // May be null, hence the test in the next line.
    const TeamSaveData* remembered = Session::Instance().TeamSaveData();
    // Only a null name is replaced; a name given by the caller goes out unchanged.
    if (data.serverName.IsNull()) data.serverName = remembered ? remembered->LastLobbyServerName() : String(Empty);
    // Both arguments are moved from here, so data must be complete before this call.
    SendRequest<GetLobbyServerInfo>(std::move(data), std::move(callback));
}
// Takes no server name, so it needs no such fallback.
REQUEST(GetGuildServerInfo, (), (ip, port, authKey))
REQUEST(GetArenaToken, (), (token))
REQUEST(SetActorInfo, (actorId, equipPresetIdx), ())
REQUEST(SetRotationActorInfo, (gameType, race, costume, supportBuffs), ())
REQUEST(SetUserBotActorInfo, (teamId, actorId, presetIdx, isMyHero), ())
REQUEST(GetArenaUserBots, (raceTypes, targetTeamId), (teams, actors, items))
REQUEST(GetArenaUserInfos, (gameType, teamIds), (teams, actors, raids, possibleTargetIds))
REQUEST(GetArenaInvitationList, (), (list))
REQUEST(SendArenaInvitation, (gameId, targetIds), (invitedTargetIds))
RECORD_IN(StartArenaBattle, ActorInfo, _id, teamId, race, grade, awkLevel, isFriend)
REQUEST(StartArenaBattle, (type, isHelper, isSolo, mainActorRace, userBots), (applyParam))
REQUEST(CreateArenaReviveTicket, (gameId, gameType, deathCount), (useCost))
RECORD_IN(EndArenaBattle, ActorRecord, id, race, damageDealt, damageTaken, maxDamageDealt)
RECORD_IN(EndArenaBattle, EntryRecord, teamId, guildId)
RECORD_IN(EndArenaBattle, ActorLogData, actorId, race, damageDealt, maxDamageDealt)
RECORD_IN(EndArenaBattle, EntryData, teamId, guidId, isBot, isHelper, actors)
RECORD_IN(EndArenaBattle, LogData, master, endTime, entries)
RECORD_IN(EndArenaBattle, ExtraData, resultState, gameScore, actorRecords, entryRecords, logData)
RECORD_IN(EndArenaBattle, ActorData, _id, race, kill, death, assist, proficiency)
REQUEST(EndArenaBattle, (checkLostAndFound, resultState, extraData),
        (gameType, sourceId, result, rewards, gotchaRewards, applyParam, actors, lp, tier, promotionSeries, demotionSeries, myRank,
         isRewardShared, isHelper, helpCnt, helpCntOfRace, helpRace, score, myHuntScore, myHuntRank, myTotalDamageDealtRank,
         myTotalDamageDealtScore, myDamageTakenRank, myDamageTakenScore, playTime, sameGuildMemberCnt))

}  // namespace game::GameRequest
