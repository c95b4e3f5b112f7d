/*
 * Declares the messages around a mission battle: one starts it, one reports its outcome, and one
 * refills the battle count. Start and end both answer with a mission set and a mission, so a
 * caller can handle that part of both responses alike.
 */
#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

// Forward declarations are enough here because the fields hold these types only through Ptr; the
// .cpp includes the record headers.
struct BattleStat;
struct GameResourceApplyParam;
struct GameResourceData;
struct KillDesc;
struct MissionSchema;
struct MissionSetSchema;

namespace GameRequest {

/// Starts a battle of the stage stageId of the mission of MissionType missionType.
struct StartMissionBattle {
    struct RequestData {
        int32_t missionType = 0;
        int32_t stageId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t battleSeed = 0;
        Ptr<MissionSetSchema> missionSet;
        Ptr<MissionSchema> mission;
        static const RecordType Type;
    };
    // Besides the records above, this macro has to supply Request and its Callback type, since the
    // struct doesn't spell them out.
    GAME_REQUEST(StartMissionBattle, GameRequestOption::NoOption)
};

/// Reports a mission battle.
struct EndMissionBattle {
    struct LogData {
        int32_t teamPower = 0;
        List<int32_t> actorTypes;
        List<Ptr<BattleStat>> battleStats;
        static const RecordType Type;
    };
    struct RequestData {
        int32_t squadIdx = 0;
        // Has the name and type of the seed in StartMissionBattle's response, so change both
        // together.
        int32_t battleSeed = 0;
        int32_t stageRank = 0;
        List<String> actorIds;
        List<String> deadActorIds;
        List<int32_t> actorRaces;
        List<Ptr<KillDesc>> enemyKillDescs;
        Ptr<LogData> logData;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        Ptr<MissionSetSchema> missionSet;
        Ptr<MissionSchema> mission;
        static const RecordType Type;
    };
    GAME_REQUEST(EndMissionBattle, GameRequestOption::NoOption)
};

/// Refills the battle count of the mission of type missionType.
struct ChargeMissionBattleCnt {
    struct RequestData {
        int32_t missionType = 0;
        // The answer is NoData, so it brings no new battle count back.
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChargeMissionBattleCnt, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
