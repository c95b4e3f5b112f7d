#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct CashShopProductSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct MailSchema;

namespace GameRequest {

/// Fetches the team's mails that arrived after lastGetMailsTime (the team cache's LastGetMailsTime).
struct GetMails {
    struct RequestData {
        int64_t lastGetMailsTime = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<MailSchema>> newMails;
        List<Ptr<CashShopProductSchema>> cashShopProducts;
        static const RecordType Type;
    };
    GAME_REQUEST(GetMails, GameRequestOption::NoOption)
};

/// Fetches the guild's mails that arrived after lastGetGuildMailsTime.
struct GetGuildMails {
    struct RequestData {
        String guildId;
        int64_t lastGetGuildMailsTime = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<MailSchema>> newMails;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildMails, GameRequestOption::NoOption)
};

/// Opens a team mail and collects its attachments.
struct ConfirmMail {
    struct RequestData {
        String mailId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        List<List<Ptr<GameResourceData>>> chessActorGotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(ConfirmMail, GameRequestOption::NoOption)
};

/// The same for a mail of the guild's mail box, singly or once per mail.
struct ConfirmGuildMail {
    struct RequestData {
        String guildId;
        String mailId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(ConfirmGuildMail, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
