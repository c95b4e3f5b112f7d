#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct GameResourceApplyParam;
struct GameResourceData;
struct GotchaItemPickUnitSchema;

namespace GameRequest {

/// Draws from a gacha of the gacha data (its gotchaId), as the gacha flow asks.
struct Gotcha {
    struct RequestData {
        int32_t gotchaId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t bonusCnt = 0;
        List<Ptr<GameResourceData>> rewards;
        List<Ptr<GameResourceData>> bonusRewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(Gotcha, GameRequestOption::NoOption)
};

/// Draws cnt times from an event gacha.
struct EventGotcha {
    struct RequestData {
        int32_t gotchaId = 0;
        int32_t cnt = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(EventGotcha, GameRequestOption::NoOption)
};

/// Uses cnt gacha tickets of the item type itemType.
struct UseGotchaTicket {
    struct RequestData {
        int32_t itemType = 0;
        int32_t cnt = 0;
        int32_t packIdx = 0;
        int32_t groupIdx = 0;
        int32_t unitIdx = 0;
        int32_t selectedRace = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t bonusCnt = 0;
        List<Ptr<GameResourceData>> rewards;
        List<Ptr<GameResourceData>> bonusRewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(UseGotchaTicket, GameRequestOption::NoOption)
};

/// Stores the units that the player picked for a pick gacha.
struct SetGotchaItemPickUnit {
    struct RequestData {
        int32_t gotchaId = 0;
        List<Ptr<GotchaItemPickUnitSchema>> units;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGotchaItemPickUnit, GameRequestOption::NoOption)
};

/// Asks the server to reset the free draws whose waiting time has passed.
struct ResetFreeGotchasByTime {
    using RequestData = NoData;
    using ResponseData = NoData;
    GAME_REQUEST(ResetFreeGotchasByTime, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
