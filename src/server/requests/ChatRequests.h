#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct GameResourceApplyParam;

namespace GameRequest {

/// Reports a chat message: its sender's team, its time and its text.
struct ChatReport {
    struct RequestData {
        String targetTeamId;
        int64_t msgTimestamp = 0;
        String msg = Empty;
        String comment = Empty;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChatReport, GameRequestOption::NoOption)
};

/// First step of a paid shout: a token for a shout at tick.
struct GetChatPaidShoutToken {
    struct RequestData {
        int64_t tick = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        String token;
        static const RecordType Type;
    };
    GAME_REQUEST(GetChatPaidShoutToken, GameRequestOption::NoOption)
};

/// Last step of a paid shout: spends the token (the shout's cost).
struct UseChatPaidShoutToken {
    struct RequestData {
        int64_t tick = 0;
        String token;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(UseChatPaidShoutToken, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
