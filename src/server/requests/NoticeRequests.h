#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct GameNoticeSchema;
struct LocalizedMsgSchema;

namespace GameRequest {

/// The notices that are new since a time: the notice utilities send LastGetGameNoticesTime of the team cache.
struct GetGameNotices {
    struct RequestData {
        int64_t lastGetGameNoticesTime = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameNoticeSchema>> newGameNotices;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGameNotices, GameRequestOption::NoOption)
};

/// The title, message and localised messages (code, title, msg per language) of one notice.
struct GetGameNoticeMsg {
    struct RequestData {
        String _id;
        static const RecordType Type;
    };
    struct ResponseData {
        String title;
        String msg;
        List<Ptr<LocalizedMsgSchema>> locals;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGameNoticeMsg, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
