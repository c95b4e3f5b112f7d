#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct GameResourceApplyParam;
struct GameResourceData;

namespace GameRequest {

/// Collects step idx of the jumping event type (a JumpingEventType: None 0, JumpingEvent_01 1) for the hero of race raceType that the
/// player picked in the jumping event popup.
struct ReceiveJumpingEventReward {
    struct RequestData {
        int32_t type = 0;
        int32_t idx = 0;
        int32_t raceType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(ReceiveJumpingEventReward, GameRequestOption::NoOption)
};

/// Collects today's reward of the special daily reward event type.
struct ReceiveSpecialDailyReward {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        List<List<Ptr<GameResourceData>>> chessActorGotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(ReceiveSpecialDailyReward, GameRequestOption::NoOption)
};

/// Collects step idx of the special growth reward event type (a SpecialGrowRewardType: Japan_Reservation 0, Season3_GrowReward 1).
struct ReceiveSpecialGrowReward {
    struct RequestData {
        int32_t type = 0;
        int32_t idx = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        List<int32_t> newGrowRewarded;
        static const RecordType Type;
    };
    GAME_REQUEST(ReceiveSpecialGrowReward, GameRequestOption::NoOption)
};

/// Buys pt points of the season pass type (a SeasonPassType: None 0, SeasonPass_001 1, SeasonPass_002 2, SeasonPass_003 3, SeasonPass_004
/// 4) for crystals.
struct BuySeasonPassPt {
    struct RequestData {
        int32_t type = 0;
        int32_t pt = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(BuySeasonPassPt, GameRequestOption::NoOption)
};

/// Collects step idx of the season pass type.
struct GetSeasonPassReward {
    struct RequestData {
        int32_t type = 0;
        int32_t idx = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(GetSeasonPassReward, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
