#pragma once

#include "data/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct CashShopProductSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct MailSchema;

namespace GameRequest {

/// Starts a relation with the inn resident of race race.
struct CreateInnRelation {
    struct RequestData {
        int32_t race = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(CreateInnRelation, GameRequestOption::NoOption)
};

/// Ends the relation with the resident of race race.
struct DestroyInnRelation {
    struct RequestData {
        int32_t race = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(DestroyInnRelation, GameRequestOption::NoOption)
};

/// Performs one interaction with a resident.
struct InteractionWithInnActor {
    struct RequestData {
        int32_t race = 0;
        int32_t interType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t closeness = 0;
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(InteractionWithInnActor, GameRequestOption::NoOption)
};

/// Scouts the resident of race race.
struct ScoutInnActor {
    struct RequestData {
        int32_t race = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(ScoutInnActor, GameRequestOption::NoOption)
};

/// Uses one of the companion's support items, a RozoSupportType (None 0, MegapHone 1, Castanets 2, Pompom 3).
struct UseRozoSupport {
    struct RequestData {
        int32_t supportType = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(UseRozoSupport, GameRequestOption::NoOption)
};

/// Dresses the companion in the costume costumeType.
struct ChangeRozoCostume {
    struct RequestData {
        int32_t costumeType = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeRozoCostume, GameRequestOption::NoOption)
};

/// Makes a pet, given as its combined race-and-costume code, the companion's pet (pet screen).
struct ChangeRozoPet {
    struct RequestData {
        int32_t raceAndCostumeType = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeRozoPet, GameRequestOption::NoOption)
};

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
