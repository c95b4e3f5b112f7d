#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct AdventureSyncContext;
struct BattleStat;
struct GameResourceApplyParam;
struct GameResourceData;
struct KillDesc;
struct ManorDefenseSchema;
struct ManorSchema;
struct MissionSchema;
struct MissionSetSchema;
struct WorldPointSchema;

namespace GameRequest {

/// Starts the battle of a world point (pointUid) on a stage.
struct StartAdventureBattle {
    struct RequestData {
        int32_t pointUid = 0;
        int32_t stageId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t battleSeed = 0;
        Ptr<WorldPointSchema> point;
        static const RecordType Type;
    };
    GAME_REQUEST(StartAdventureBattle, GameRequestOption::NoOption)
};

/// Reports the end of an adventure battle.
struct EndAdventureBattle {
    struct LogData {
        int32_t teamPower = 0;
        int32_t clearGrade = 0;
        int32_t chapterNum = 0;
        List<Ptr<BattleStat>> battleStats;
        static const RecordType Type;
    };
    struct RequestData {
        int32_t battleSeed = 0;
        int32_t stageRank = 0;
        List<String> actorIds;
        List<int32_t> actorRaces;
        List<Ptr<KillDesc>> enemyKillDescs;
        int32_t extraGoldReward = 0;
        int32_t refStageId = 0;
        int32_t rewardStageId = 0;
        int32_t specialQuestStoryPackType = 0;
        Ptr<LogData> logData;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        Ptr<WorldPointSchema> point;
        int32_t repeatType = 0;
        int32_t repeatPointUid = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EndAdventureBattle, GameRequestOption::NoOption)
};

/// Sends the changes of the adventure state since the last synchronisation.
struct SyncAdventure {
    struct RequestData {
        Ptr<AdventureSyncContext> syncContext;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SyncAdventure, GameRequestOption::NoOption)
};

/// Sets the recipe of a slot: the resource type and item type to craft.
struct ChangeAlchemyRecipe {
    struct RequestData {
        int32_t slotIdx = 0;
        int32_t gameResourceType = 0;
        int32_t itemType = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeAlchemyRecipe, GameRequestOption::NoOption)
};

/// Clears the recipe of a slot.
struct RemoveAlchemyRecipe {
    struct RequestData {
        int32_t slotIdx = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(RemoveAlchemyRecipe, GameRequestOption::NoOption)
};

/// Puts a hero into one of the hero places (actorSlotIdx) of a slot.
struct ChangeAlchemyActorSlot {
    struct RequestData {
        int32_t slotIdx = 0;
        int32_t actorSlotIdx = 0;
        String actorId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeAlchemyActorSlot, GameRequestOption::NoOption)
};

/// Starts crafting in one or more slots.
struct StartAlchemy {
    struct RequestUnit {
        int32_t slotIdx = 0;
        int32_t tryCnt = 0;
        static const RecordType Type;
    };
    struct ResponseUnit {
        Ptr<RequestUnit> reqUnit;
        int64_t lastCraftStartTime = 0;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    struct RequestData {
        List<Ptr<RequestUnit>> units;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ResponseUnit>> units;
        static const RecordType Type;
    };
    GAME_REQUEST(StartAlchemy, GameRequestOption::NoOption)
};

/// Finishes the crafting of a slot at once, for a cost.
struct ImmediateAlchemy {
    struct RequestData {
        int32_t slotIdx = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t tryCnt = 0;
        int32_t immediateCnt = 0;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(ImmediateAlchemy, GameRequestOption::NoOption)
};

/// Collects the finished crafts of one or more slots.
struct GetAlchemyReward {
    struct RequestUnit {
        int32_t slotIdx = 0;
        static const RecordType Type;
    };
    struct ResponseUnit {
        Ptr<RequestUnit> reqUnit;
        int32_t tryCnt = 0;
        int64_t lastCraftStartTime = 0;
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    struct RequestData {
        List<Ptr<RequestUnit>> units;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ResponseUnit>> units;
        static const RecordType Type;
    };
    GAME_REQUEST(GetAlchemyReward, GameRequestOption::NoOption)
};

/// Starts one expedition or all that can start.
struct StartExpedition {
    struct RequestUnit {
        int32_t uid = 0;
        int32_t squadIdx = 0;
        int32_t degree = 0;
        int32_t repeatCnt = 0;
        static const RecordType Type;
    };
    struct ResponseUnit {
        Ptr<RequestUnit> reqUnit;
        Ptr<GameResourceApplyParam> applyParam;
        Ptr<MissionSetSchema> missionSet;
        Ptr<MissionSchema> mission;
        Ptr<ManorDefenseSchema> manorDefense;
        Ptr<ManorSchema> manor;
        static const RecordType Type;
    };
    struct RequestData {
        List<Ptr<RequestUnit>> units;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ResponseUnit>> units;
        static const RecordType Type;
    };
    GAME_REQUEST(StartExpedition, GameRequestOption::NoOption)
};

/// Collects the rewards of one or more finished expeditions.
struct GetExpeditionReward {
    struct RequestUnit {
        int32_t uid = 0;
        static const RecordType Type;
    };
    struct ResponseUnit {
        Ptr<RequestUnit> reqUnit;
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    struct RequestData {
        List<Ptr<RequestUnit>> units;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ResponseUnit>> units;
        static const RecordType Type;
    };
    GAME_REQUEST(GetExpeditionReward, GameRequestOption::NoOption)
};

/// Feeds the player's hero of a race one consumable food of the food data.
struct EatFood {
    struct RequestData {
        int32_t race = 0;
        int32_t consumableFoodType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t incAmount = 0;
        int32_t incSatiety = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EatFood, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
