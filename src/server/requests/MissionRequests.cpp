/*
 * Lists the mission requests' fields by name, the request's first and then the response's, as the
 * header declares them. An empty list goes with NoData. LogData, nested in a request, gets its own
 * RECORD_IN entry.
 */
#include "server/requests/MissionRequests.h"

#include "data/BattleStatRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

REQUEST(StartMissionBattle, (missionType, stageId), (battleSeed, missionSet, mission))
RECORD_IN(EndMissionBattle, LogData, teamPower, actorTypes, battleStats)
REQUEST(EndMissionBattle, (squadIdx, battleSeed, stageRank, actorIds, deadActorIds, actorRaces, enemyKillDescs, logData),
        (rewards, applyParam, missionSet, mission))
REQUEST(ChargeMissionBattleCnt, (missionType), ())

}  // namespace game::GameRequest
