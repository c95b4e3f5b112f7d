#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct CashShopProductSchema;
struct DailyAchievementEventSchema;
struct EventInfoSchema;
struct GameNoticeSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct JumpingEventSchema;
struct LocalizedMsgSchema;
struct MailSchema;
struct MedalSchema;
struct PromoActionData;
struct SeasonPassSchema;
struct ShopEventSchema;
struct SpecialDailyRewardSchema;
struct SpecialGrowRewardSchema;

namespace GameRequest {

/// Asks the entry server whether the game is in maintenance.
struct CheckMaintenance {
    struct RequestData {
        String udid;
        static const RecordType Type;
    };
    struct ResponseData {
        int64_t startTime = 0;
        int64_t endTime = 0;
        String message;
        List<Ptr<LocalizedMsgSchema>> locals;
        static const RecordType Type;
    };
    /// What to tell the player, in the language of that code if the server knows it. Empty: the game is open.
    static String GetMsg(const ResponseData& answer, std::string_view code);
    GAME_REQUEST(CheckMaintenance, GameRequestOption::RouteToEntryServer)
};

/// Sets up the user on the entry server while the login view connects to it, with the device identifier and the language code of the game
/// option's language.
struct SetupUser {
    struct RequestData {
        String udid;
        String languageCode;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetupUser, GameRequestOption::IncludeAppInfo | GameRequestOption::IncludeSysInfo | GameRequestOption::RouteToEntryServer)
};

/// Downloads the compiled balance data.
struct GetBalanceData {
    struct RequestData {
        bool force = false;
        static const RecordType Type;
    };
    using ResponseData = RawBytes;
    GAME_REQUEST(GetBalanceData, GameRequestOption::NoSecurity | GameRequestOption::UseBytesResponse)
};

struct EnterMainViews {
    struct RequestData {
        int64_t lastGetMailsTime = 0;
        int64_t lastGetGameNoticesTime = 0;
        bool checkFriendCommonReward = false;
        bool checkGuildWarOccupyReward = false;
        String pushRegId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<MailSchema>> newMails;
        List<Ptr<GameNoticeSchema>> newGameNotices;
        int32_t friendNum = 0;
        int32_t inviterNum = 0;
        List<Ptr<CashShopProductSchema>> cashShopProducts;
        List<Ptr<PromoActionData>> promos;
        List<Ptr<SpecialDailyRewardSchema>> newSpDailyRewards;
        List<Ptr<SpecialGrowRewardSchema>> newSpGrowRewards;
        List<Ptr<SeasonPassSchema>> newSeasonPasses;
        List<Ptr<JumpingEventSchema>> newJumpingEvents;
        List<Ptr<DailyAchievementEventSchema>> newDailyAchievementEvents;
        List<Ptr<ShopEventSchema>> newShopEvents;
        int32_t guildMemberWeeklyAchievementScore = 0;
        List<Ptr<EventInfoSchema>> events;
        List<Ptr<MedalSchema>> medals;
        bool canGetFriendCommonReward = false;
        bool canGetGuildWarOccupyReward = false;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterMainViews, GameRequestOption::NoOption)
};

/// Redeems a coupon code that the player typed.
struct UseCoupon {
    struct RequestData {
        String code;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(UseCoupon, GameRequestOption::NoOption)
};

/// Collects the daily login reward from the daily reward popup, which remembers the team's dailyRewardCnt and dailyRewardTime as they were
/// before the request.
struct ReceiveDailyReward {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(ReceiveDailyReward, GameRequestOption::NoOption)
};

/// Collects the reward step of the cash-shop accumulation event that is reached at accumPoint accumulated points.
struct GetCashShopAccumEventReward {
    struct RequestData {
        int32_t accumPoint = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(GetCashShopAccumEventReward, GameRequestOption::NoOption)
};

/// A log record of a content-network job: free storage, total, allocated and managed memory, a status code, the configuration, the job and
/// bundle names, the exception text, the server, the version and the progress.
struct RecordCdnLog {
    struct RequestData {
        int64_t freeSpace = 0;
        int64_t memTotal = 0;
        int64_t memAlloc = 0;
        int64_t memMono = 0;
        int32_t statusCode = 0;
        String config;
        String jobName;
        String bundleName;
        String exception;
        String server;
        String version;
        int32_t progress = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(RecordCdnLog, GameRequestOption::IncludeSysInfo | GameRequestOption::RouteToEntryServer | GameRequestOption::Skippable)
};

enum class BlockType : int32_t { UserBlock = 1, TeamBlock, CashShopBlock, ChatBlock };

/// Why and for how long the account, or its chat, is blocked. The entry server knows about the account, the game server about the rest.
struct GetBlockInfo {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        String blockName;
        int64_t blockStartTime = 0;
        int64_t blockEndTime = 0;
        String blockReason;
        static const RecordType Type;
    };
    static constexpr const char* Path = "GetBlockInfo";
    static constexpr GameRequestOption Option = GameRequestOption::NoOption;
    using Callback = GameRequestCallback<ResponseData>;
    static void Request(RequestData data, Callback callback);  // `type` is a BlockType
};

}  // namespace GameRequest
}  // namespace game
