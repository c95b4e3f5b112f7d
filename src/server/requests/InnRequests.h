#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct GameResourceApplyParam;
struct GameResourceData;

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

}  // namespace GameRequest
}  // namespace game
