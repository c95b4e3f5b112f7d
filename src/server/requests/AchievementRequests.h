#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct GameResourceApplyParam;
struct GameResourceData;

namespace GameRequest {

/// Asks the server to complete the team achievement aid of the player's team (an achievement id of the achievement data) and to grant its
/// reward.
struct CompleteAchievement {
    struct RequestData {
        int32_t aid = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        List<List<Ptr<GameResourceData>>> chessActorGotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(CompleteAchievement, GameRequestOption::NoOption)
};

/// The same for an achievement of the guild guildId (the player's own guild).
struct CompleteGuildAchievement {
    struct RequestData {
        String guildId;
        int32_t aid = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewardsList;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(CompleteGuildAchievement, GameRequestOption::NoOption)
};

/// Collects one step reward of a daily achievement event: setType is the event's set type (setType of its DailyAchievementEventSchema),
/// completedCount the number of completed achievements that the reward step requires.
struct GetDailyAchievementEventReward {
    struct RequestData {
        int32_t setType = 0;
        int32_t completedCount = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(GetDailyAchievementEventReward, GameRequestOption::NoOption)
};

/// Asks the server to reset the listed team achievements.
struct ResetAchievementsByAids {
    struct RequestData {
        List<int32_t> aids;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ResetAchievementsByAids, GameRequestOption::NoOption)
};

/// Asks the server to reset the player's periodic team achievements whose period has ended.
struct ResetAchievementsByTime {
    using RequestData = NoData;
    using ResponseData = NoData;
    GAME_REQUEST(ResetAchievementsByTime, GameRequestOption::NoOption)
};

/// The same for the periodic achievements of the guild guildId (guildId of the player's TeamSchema).
struct ResetGuildAchievementsByTime {
    struct RequestData {
        String guildId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ResetGuildAchievementsByTime, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
