#pragma once

#include "data/CommonRecords.h"
#include "data/Enums.h"
#include "data/RecordBasics.h"

namespace game {

enum class ExpeditionType : int32_t { None, NormalMission, AdventMission, ManorDefense };
const EnumType* EnumNames(const ExpeditionType*);

enum class MissionSetType : int32_t { Normal, Advent, Event };
const EnumType* EnumNames(const MissionSetType*);

enum class MissionType : int32_t {
    None,
    Escort,
    Conquest,
    Defense,
    Solo,
    PhySurvival,
    MagSurvival,
    Advent_Din,
    Advent_Claire,
    Advent_Corvane,
    Advent_Mavrok,
    Event_Start = 999,
    Event001,
    Event002,
    Event003,
    Event004,
    Event005,
    Event006,
    Event007,
    Event008,
    Event009,
    Event010,
    Event011,
    Event012,
    Event013,
    Event014,
    Event015,
    Event_End,
    CorruptionEvent_Start = 1999,
    CorruptionEvent001,
    CorruptionEvent002,
    CorruptionEvent003,
    CorruptionEvent004,
    CorruptionEvent005,
    CorruptionEvent006,
    CorruptionEvent007,
    CorruptionEvent008,
    CorruptionEvent_End
};
const EnumType* EnumNames(const MissionType*);

struct AdventureAreaData;
struct AdventureData;
struct ChestDropData;
struct ExpeditionData;
struct ExpeditionTimeData;
struct FlagPvpData;
struct GameResourceData;
struct GotchaData;
struct MissionData;
struct MissionSetData;
struct PlanSchema;
struct StageData;
struct SurvivalPvpData;
struct TournamentData;

struct StageBalanceData : BalanceData {
    Dict<int32_t, Ptr<StageData>> stageDataMap = Empty;
    List<Ptr<MissionSetData>> missionSetDatas = Empty;
    Ptr<PlanSchema> missionBattleCntChargeCntResetPlan;
    Ptr<FlagPvpData> flagPvpNormalData;
    Ptr<FlagPvpData> flagPvpGrandData;
    Ptr<SurvivalPvpData> survivalPvpData;
    Ptr<ExpeditionData> expeditionData;
    Ptr<AdventureData> adventureData;
    Ptr<TournamentData> tournamentData;
    List<Ptr<ChestDropData>> chestNormalDropDatas = Empty;
    List<Ptr<ChestDropData>> chestRareDropDatas = Empty;

    StageBalanceData();
    static const RecordType Type;
};

struct MissionSetData {
    int32_t setType = 0;
    int32_t maxSetBattleCnt = 0;
    Ptr<PlanSchema> resetSetBattleCntPlan;
    List<Ptr<MissionData>> missionDatas = Empty;
    bool hideNotifierIfOneBattleDone = false;

    static const RecordType Type;
};

struct ExpeditionData {
    List<Ptr<ExpeditionTimeData>> expeditions;

    static const RecordType Type;
};

struct AdventureData {
    List<int32_t> defaultActorRaceList = Empty;
    List<Ptr<AdventureAreaData>> adventureAreaDatas = Empty;
    float playerSpeedFactor = 0;
    int32_t degreeCount = 0;
    Ptr<PlanSchema> worldPointResetPlan;
    int32_t adventureMaxWildCardActorNum = 0;

    static const RecordType Type;
};

struct MissionData {
    int32_t missionType = 0;
    int32_t setType = 0;
    bool isLive = false;
    Ptr<PlanSchema> plan;
    List<int32_t> lowerDegreeNums;
    List<int32_t> energyCostsByDegree;
    List<int32_t> difficultiesByDegree;
    String questName;
    int32_t maxBattleCnt = 0;
    List<Ptr<GameResourceData>> chargeCosts;
    int32_t chargeAmount = 0;
    int64_t battleWaitDuration = 0;
    List<int32_t> stageIdsByDegree;
    List<String> levelNamesByDegree;
    List<int32_t> customLayoutIdsByDegree;
    List<int32_t> suggestedBattlePowersByDegree;
    List<List<Ptr<GotchaData>>> gotchaDatasByDegree;
    bool forceUnlock = false;
    bool forceUnlockAllDegrees = false;
    bool cantUseUsedActors = false;
    bool useMultiSquad = false;
    String eventImageUrl;

    static const RecordType Type;
};

struct ExpeditionTimeData {
    int32_t type = 0;
    int64_t time = 0;
    int32_t maxSimultaneousCnt = 0;

    static const RecordType Type;
};

struct AdventureAreaData {
    int32_t areaId = 0;
    String sceneName;
    int32_t repeatQuestLeaderRaceTypeHexp = 0;
    int32_t repeatQuestLeaderRaceTypeGold = 0;
    int32_t repeatQuestLeaderRaceTypeItem = 0;

    static const RecordType Type;
};

struct MissionSetSchema {
    String teamId = NilId;
    int32_t setType = 0;
    int32_t battleCnt = 0;
    int64_t battleCntResetTime = 0;

    static const RecordType Type;
};

struct MissionSchema {
    int32_t type = 0;
    String teamId = NilId;
    int32_t battleCnt = 0;
    int32_t chargeCnt = 0;
    int64_t battleCntResetTime = 0;
    int64_t lastChargeTime = 0;
    int64_t battleTime = 0;
    int32_t degree = 0;
    List<int32_t> ranks = Empty;
    List<String> usedActorIds = Empty;

    static const RecordType Type;
};

struct ExpeditionSchema {
    String teamId = NilId;
    int32_t uid = 0;
    int32_t degree = 0;
    int64_t startTime = 0;
    int64_t endTime = 0;
    int32_t repeatCnt = 0;
    List<String> curActorIds = Empty;

    static const RecordType Type;
};

}  // namespace game
