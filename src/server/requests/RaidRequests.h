#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct GuildSchema;
struct RaidCardSchema;
struct RankDataSchema;
struct TeamSchema;

namespace GameRequest {

/// Enters the raid screen and fetches the team's raid counters and cards.
struct EnterRaid {
    struct RequestData {
        String actorId;
        int32_t maxDegree = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int64_t lastResetTime = 0;
        int32_t freeJoinCount = 0;
        int32_t freeSearchCount = 0;
        int32_t paidSearchCount = 0;
        int32_t paidJoinTicketCount = 0;
        int32_t paidJoinTicketBuyCount = 0;
        List<Ptr<RaidCardSchema>> cards;
        int32_t commonRewardCount = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterRaid, GameRequestOption::NoOption)
};

/// Searches a new raid card, free or paid.
struct SearchRaidCard {
    struct RequestData {
        int32_t type = 0;
        int32_t degree = 0;
        bool paid = false;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<RaidCardSchema> card;
        int32_t freeSearchCount = 0;
        int32_t paidSearchCount = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(SearchRaidCard, GameRequestOption::NoOption)
};

/// Deletes raid cards.
struct DeleteRaidCard {
    struct RequestData {
        List<String> cardIds;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(DeleteRaidCard, GameRequestOption::NoOption)
};

/// Clears a raid card without fighting and returns a battle result of the same form as EndArenaBattle's response.
struct SweepRaid {
    struct ActorData {
        String _id;
        int32_t race = 0;
        int32_t kill = 0;
        int32_t death = 0;
        int32_t assist = 0;
        int32_t proficiency = 0;
        static const RecordType Type;
    };
    struct RequestData {
        String cardId;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t gameType = 0;
        String sourceId;
        int32_t result = 0;
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewards;
        Ptr<GameResourceApplyParam> applyParam;
        List<Ptr<ActorData>> actors;
        int32_t lp = 0;
        int32_t tier = 0;
        List<int32_t> promotionSeries = Empty;
        List<int32_t> demotionSeries = Empty;
        int32_t myRank = 0;
        bool isRewardShared = false;
        bool isHelper = false;
        int32_t helpCnt = 0;
        int32_t helpCntOfRace = 0;
        int32_t helpRace = 0;
        int32_t score = 0;
        int32_t myHuntScore = 0;
        int32_t myHuntRank = 0;
        int32_t myTotalDamageDealtRank = 0;
        int32_t myTotalDamageDealtScore = 0;
        int32_t myDamageTakenRank = 0;
        int32_t myDamageTakenScore = 0;
        int32_t playTime = 0;
        int32_t sameGuildMemberCnt = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(SweepRaid, GameRequestOption::NoOption)
};

/// Collects the reward of a raid card.
struct ReceiveRaidReward {
    struct RequestData {
        String cardId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(ReceiveRaidReward, GameRequestOption::NoOption)
};

/// Buys one paid join ticket.
struct BuyPaidRaidJoinTicket {
    using RequestData = NoData;
    struct ResponseData {
        int32_t ticketCount = 0;
        int32_t buyCount = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(BuyPaidRaidJoinTicket, GameRequestOption::NoOption)
};

/// Opens a raid game on a card.
struct CreateRaid {
    struct RequestData {
        String cardId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(CreateRaid, GameRequestOption::NoOption)
};

/// Joins the raid game created by the team creatorId.
struct JoinRaid {
    struct RequestData {
        String creatorId;
        bool paid = false;
        bool helper = false;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(JoinRaid, GameRequestOption::NoOption)
};

/// Enters the raid office: the time of its last reset, the number of office slots, and the heroes placed there.
struct EnterRaidOffice {
    using RequestData = NoData;
    struct ResponseData {
        int64_t lastOfficeResetTime = 0;
        int32_t lastOfficeSlotNum = 0;
        List<Ptr<ActorSchema>> actors;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterRaidOffice, GameRequestOption::NoOption)
};

/// Places a hero in an office slot.
struct AssignActorToRaidOfficeSlot {
    struct RequestData {
        int32_t slotId = 0;
        String actorId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(AssignActorToRaidOfficeSlot, GameRequestOption::NoOption)
};

/// Collects the office's reward.
struct GetRaidOfficeReward {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(GetRaidOfficeReward, GameRequestOption::NoOption)
};

/// One page of the hire or help ranking, weekly or monthly.
struct GetArenaHireHelpRankingPaged {
    struct RequestData {
        bool isHire = false;
        bool isMonthly = false;
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> pageRanks;
        int32_t myRank = 0;
        int32_t myScore = 0;
        int32_t totalRank = 0;
        List<Ptr<TeamSchema>> teams;
        int32_t pageTopRank = 0;
        int32_t page2ndRank = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetArenaHireHelpRankingPaged, GameRequestOption::NoOption)
};

/// The detail of one ranked team: the team, its guild, its hero and that hero's battle power.
struct GetArenaHireHelpRankingDetailInfo {
    struct RequestData {
        String targetTeamId;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<TeamSchema> team;
        Ptr<GuildSchema> guild;
        Ptr<ActorSchema> actor;
        int32_t battlePower = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetArenaHireHelpRankingDetailInfo, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
