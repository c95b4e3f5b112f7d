#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct AchievementContSchema;
struct ActorSchema;
struct AdventureSchema;
struct AlchemySchema;
struct CashShopAccumEventSchema;
struct CashShopProductSchema;
struct ChatSchema;
struct ChessActorSchema;
struct ChessSchema;
struct DailyAchievementEventSchema;
struct DominionSchema;
struct DuelSchema;
struct ExpeditionSchema;
struct FlagPvpEntrySchema;
struct GotchaItemPickSchema;
struct GuildSchema;
struct HuntersNotebookSchema;
struct InnSchema;
struct ItemCraftSchema;
struct ItemSchema;
struct JumpingEventSchema;
struct ManorDefenseSchema;
struct MiniGameSchema;
struct MissionSchema;
struct MissionSetSchema;
struct MonthlyShopSchema;
struct RaidSchema;
struct RozoSupportSchema;
struct SeasonPassSchema;
struct ShopSchema;
struct SpecialDailyRewardSchema;
struct SpecialGrowRewardSchema;
struct SpecialQuestMatrixSchema;
struct SpecialQuestPackSchema;
struct SquadSchema;
struct SquadSlotSchema;
struct SurvivalPvpEntrySchema;
struct TeamSchema;
struct WorldBossEntrySchema;

namespace GameRequest {

/// Signs the player in and returns the whole account state.
struct LoginTeam {
    struct RequestData {
        int32_t authType = 0;
        String authId;
        String authToken;
        String authTeamId;
        String name;
        static const RecordType Type;
    };
    struct ResponseData {
        bool isCreated = false;
        bool isCashShopBlocked = false;
        Ptr<TeamSchema> team;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<SquadSchema>> squads;
        List<Ptr<ItemSchema>> items;
        List<Ptr<MissionSetSchema>> missionSets;
        List<Ptr<MissionSchema>> missions;
        List<Ptr<ShopSchema>> shops;
        Ptr<MonthlyShopSchema> monthlyShop;
        List<Ptr<FlagPvpEntrySchema>> flagPvpEntries;
        Ptr<SurvivalPvpEntrySchema> survivalPvpEntry;
        Ptr<AdventureSchema> adventure;
        Ptr<InnSchema> inn;
        Ptr<RaidSchema> raid;
        Ptr<DuelSchema> duel;
        Ptr<DominionSchema> dominion;
        List<Ptr<ItemCraftSchema>> crafts;
        List<Ptr<AlchemySchema>> alchemies;
        Ptr<RozoSupportSchema> support;
        List<Ptr<SpecialQuestPackSchema>> specialQuestPacks;
        List<Ptr<SpecialQuestMatrixSchema>> specialQuestMatrices;
        List<Ptr<CashShopProductSchema>> cashShopProducts;
        List<Ptr<SpecialDailyRewardSchema>> spDailyRewards;
        List<Ptr<SpecialGrowRewardSchema>> spGrowRewards;
        Ptr<CashShopAccumEventSchema> cashShopAccumEvent;
        Ptr<ManorDefenseSchema> manorDefense;
        List<Ptr<AchievementContSchema>> achievementConts;
        Ptr<ChatSchema> chat;
        List<Ptr<WorldBossEntrySchema>> worldBossEntries;
        List<Ptr<HuntersNotebookSchema>> huntersNotebooks;
        List<Ptr<ExpeditionSchema>> expeditions;
        List<Ptr<MiniGameSchema>> miniGames;
        Ptr<GuildSchema> guild;
        List<Ptr<GotchaItemPickSchema>> gotchaPicks;
        Ptr<ChessSchema> chess;
        List<Ptr<SeasonPassSchema>> seasonPasses;
        List<Ptr<JumpingEventSchema>> jumpingEvents;
        List<Ptr<DailyAchievementEventSchema>> dailyAchievementEvents;
        static const RecordType Type;
    };
    GAME_REQUEST(LoginTeam, GameRequestOption::IncludeAppInfo | GameRequestOption::IncludeSysInfo)
};

/// Asks which teams are bound to a sign-in account, with their representative heroes.
struct GetTeamsByAuthId {
    struct RequestData {
        int32_t authType = 0;
        String authId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        static const RecordType Type;
    };
    GAME_REQUEST(GetTeamsByAuthId, GameRequestOption::NoOption)
};

/// Moves the team oldTeamId from the sign-in account (oldAuthType, oldAuthId, oldAuthToken) to the account (newAuthType, newAuthId,
/// newAuthToken).
struct BindTeam {
    struct RequestData {
        int32_t oldAuthType = 0;
        String oldAuthId;
        String oldAuthToken;
        String oldTeamId;
        int32_t newAuthType = 0;
        String newAuthId;
        String newAuthToken;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(BindTeam, GameRequestOption::IncludeAppInfo)
};

/// Asks the server to delete the player's team.
struct DeleteTeam {
    using RequestData = NoData;
    using ResponseData = NoData;
    GAME_REQUEST(DeleteTeam, GameRequestOption::NoOption)
};

/// Reports a start-up progress mark.
struct SetUserProgress {
    struct RequestData {
        int32_t progress = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetUserProgress, GameRequestOption::Skippable | GameRequestOption::RouteToEntryServer)
};

/// Reports a team progress mark.
struct SetTeamProgress {
    struct RequestData {
        int32_t progress = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetTeamProgress, GameRequestOption::Skippable)
};

/// Marks the tutorial tid (a tutorial id of the tutorial data) as done: the tutorial manager sends it when it starts a tutorial that is not
/// repetitive, before the tutorial runs.
struct CompleteTutorial {
    struct RequestData {
        int32_t tid = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(CompleteTutorial, GameRequestOption::NoOption)
};

/// Asks whether a new team name is acceptable.
struct VerifyTeamName {
    struct RequestData {
        String name;
        static const RecordType Type;
    };
    struct ResponseData {
        String result;
        static const RecordType Type;
    };
    GAME_REQUEST(VerifyTeamName, GameRequestOption::NoOption)
};

/// Renames the team.
struct ChangeTeamName {
    struct RequestData {
        String name;
        static const RecordType Type;
    };
    struct ResponseData {
        String nameNo;
        static const RecordType Type;
    };
    GAME_REQUEST(ChangeTeamName, GameRequestOption::NoOption)
};

/// Sets the team's country to a country code chosen in the country popup.
struct ChangeTeamCountry {
    struct RequestData {
        String country;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeTeamCountry, GameRequestOption::NoOption)
};

/// Sets the team's description text (request flow ChangeTeamDescSequence).
struct ChangeTeamDesc {
    struct RequestData {
        String desc;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeTeamDesc, GameRequestOption::NoOption)
};

/// Sets whether other players see the rank details of the team's heroes.
struct ChangeTeamHideActorRankDetail {
    struct RequestData {
        bool hideActorRankDetail = false;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeTeamHideActorRankDetail, GameRequestOption::NoOption)
};

/// Makes the hero actorId the team's representative hero.
struct ChangeTeamRepActor {
    struct RequestData {
        String actorId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeTeamRepActor, GameRequestOption::NoOption)
};

/// Makes the chosen pet the team's representative pet (TeamSchema::repPetId).
struct ChangeTeamRepPet {
    struct RequestData {
        String itemId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeTeamRepPet, GameRequestOption::NoOption)
};

/// Finds the team with an exact name: its id and name number.
struct GetTeamIdByName {
    struct RequestData {
        String name;
        static const RecordType Type;
    };
    struct ResponseData {
        String _id;
        String nameNo;
        static const RecordType Type;
    };
    GAME_REQUEST(GetTeamIdByName, GameRequestOption::NoOption)
};

/// Finds all teams with a name.
struct GetTeamIdsByName {
    struct TeamDescs {
        String _id;
        String nameNo;
        static const RecordType Type;
    };
    struct RequestData {
        String name;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TeamDescs>> list;
        static const RecordType Type;
    };
    GAME_REQUEST(GetTeamIdsByName, GameRequestOption::NoOption)
};

/// Fetches other teams with the heroes and items of one of their squads, equipped with one equipment preset.
struct GetTeams {
    struct RequestData {
        List<String> teamIds;
        int32_t squadIdx = 0;
        int32_t equipPresetIdx = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TeamSchema>> teams;
        List<Ptr<SquadSchema>> squads;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<ItemSchema>> items;
        static const RecordType Type;
    };
    GAME_REQUEST(GetTeams, GameRequestOption::NoOption)
};

/// Stores the line-ups of the squads squadIdxs: entry i of squadSlots holds the slots of squad squadIdxs[i], entry i of squadBreakIntoSlots
/// its break-in hero ids.
struct AssignActorsToSquads {
    struct RequestData {
        List<int32_t> squadIdxs;
        List<List<Ptr<SquadSlotSchema>>> squadSlots;
        List<List<String>> squadBreakIntoSlots;
        int32_t flagPvpNormalDefSquadIdx = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(AssignActorsToSquads, GameRequestOption::NoOption)
};

/// Replaces the team's chess heroes with the given list.
struct TeamEditor_UpdateChessActors {
    struct RequestData {
        List<Ptr<ChessActorSchema>> actors;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(TeamEditor_UpdateChessActors, GameRequestOption::NoOption)
};

/// Sets the team's world boss success count for a season.
struct TeamEditor_WorldBoss {
    struct RequestData {
        int32_t season = 0;
        int32_t successCnt = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(TeamEditor_WorldBoss, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
