#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct GameResourceApplyParam;
struct GameResourceData;

namespace GameRequest {

struct PickQuestsInSpecialQuestPack {
    struct RequestData {
        int32_t questPackType = 0;
        int64_t clientPickTime = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<int32_t> gids;
        List<int32_t> rewardIdxs;
        int32_t completeRewardIdx = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(PickQuestsInSpecialQuestPack, GameRequestOption::NoOption)
    /// Battle packs are drawn on the device, from a seed that the server knows. Set by the adventure rules; null where the server draws.
    static inline Func<Ptr<ResponseData>(const RequestData&)> drawHere;
};

/// Accepts a pack with the quests picked at clientPickTime.
struct AcceptSpecialQuestPack {
    struct RequestData {
        int32_t questPackType = 0;
        int64_t clientPickTime = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        bool dateChanged = false;
        static const RecordType Type;
    };
    GAME_REQUEST(AcceptSpecialQuestPack, GameRequestOption::NoOption)
};

/// Gives up an accepted pack.
struct CancelSpecialQuestPack {
    struct RequestData {
        int32_t questPackType = 0;
        List<int32_t> dropStoryPoints;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(CancelSpecialQuestPack, GameRequestOption::NoOption)
};

/// Reports that the quest questId of the quest group gid of an accepted pack is complete.
struct CompleteSpecialQuest {
    struct RequestData {
        int32_t questPackType = 0;
        int32_t gid = 0;
        int32_t questId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        bool hasRewards = false;
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(CompleteSpecialQuest, GameRequestOption::NoOption)
};

/// Completes a pack whose quests are all done and collects its completion reward (request flow CompleteSpecialQuestPackSequence).
struct CompleteSpecialQuestPack {
    struct RequestData {
        int32_t questPackType = 0;
        List<int32_t> dropStoryPoints;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(CompleteSpecialQuestPack, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
