#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct ItemSchema;
struct TeamSchema;

namespace GameRequest {

/// Fetches the player's league state when the dominion screen opens.
struct EnterDominionView {
    using RequestData = NoData;
    struct ResponseData {
        int32_t mmr = 0;
        int32_t lp = 0;
        String leagueId;
        int32_t tier = 0;
        int32_t rank = 0;
        int32_t winningStreak = 0;
        List<int32_t> promotionSeries;
        List<int32_t> demotionSeries;
        List<int32_t> recentGames;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterDominionView, GameRequestOption::NoOption)
};

/// Registers the player into a league.
struct RegisterDominionLeague {
    using RequestData = NoData;
    using ResponseData = NoData;
    GAME_REQUEST(RegisterDominionLeague, GameRequestOption::NoOption)
};

/// Polls the league state without blocking the screen.
struct GetDominionLeagueInfo {
    using RequestData = NoData;
    struct ResponseData {
        int32_t mmr = 0;
        int32_t lp = 0;
        String leagueId;
        int32_t tier = 0;
        int32_t rank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetDominionLeagueInfo, GameRequestOption::NonBlock)
};

/// The ranking of the player's league (leagueId of the team's DominionSchema) with the ranked teams.
struct GetDominionRankingList {
    struct RankInfo {
        int32_t rank = 0;
        String teamId;
        String teamName;
        float point = 0;
        int32_t winningStreak = 0;
        List<int32_t> promotionSeries;
        static const RecordType Type;
    };
    struct RequestData {
        String leagueId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankInfo>> list = Empty;
        List<Ptr<TeamSchema>> teams = Empty;
        static const RecordType Type;
    };
    GAME_REQUEST(GetDominionRankingList, GameRequestOption::NoOption)
};

/// Asks until when the player is barred from the dominion for escaping a game.
struct CheckDominionPenalty {
    using RequestData = NoData;
    struct ResponseData {
        int64_t escapePenaltyTime = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(CheckDominionPenalty, GameRequestOption::NoOption)
};

/// The duel profile of another team: its name and name number, level and description, its duel wins and losses in total and today, its hero
/// and that hero's items.
struct GetDuelInfo {
    struct RequestData {
        String targetId;
        static const RecordType Type;
    };
    struct ResponseData {
        String teamName;
        String teamNameNo;
        int32_t teamLevel = 0;
        String teamDesc;
        int32_t totalWin = 0;
        int32_t totalLose = 0;
        int32_t todayWin = 0;
        int32_t todayLose = 0;
        Ptr<ActorSchema> actorInfo;
        List<Ptr<ItemSchema>> items;
        static const RecordType Type;
    };
    GAME_REQUEST(GetDuelInfo, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
