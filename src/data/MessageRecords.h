/*
 * Declares the records that pass between client and servers: battle results, arena games,
 * rankings, tournaments, guild war and the sync of adventures. They are mostly plain data that
 * refer to each other by id strings or type numbers, and nest through lists of Ptr where one
 * message carries a whole tree. The few methods answer questions from the record's own lists or
 * turn it into another record. Members that only the client fills stand beside the others but are
 * left out of the RECORD lists, so check there whether a member travels.
 */
#pragma once

#include "data/RecordBasics.h"

namespace game {

// What only messages of the servers carry; nothing of it is stored with the account.

enum class GuildFortressUnitCategoryType : int32_t;
// Named only, since Ptr members don't need the full type. Whoever follows such a pointer has to
// include the header of its record.
struct ActorSchema;
struct AdventureCore_AdventurePlaySchema;
struct AdventureCore_EntitySchema;
struct AdventureCore_QuestGroupSchema;
struct GuildWarSeasonData;
struct ItemSchema;
struct PlanTimeRangeSchema;
struct SquadSchema;
struct TeamSchema;

/// What a granted reward changed beside the rewards themselves.
struct GameResourceApplyParam {
    // Starts at -1, so that an energy that fell to 0 can be told from one that was never set.
    int32_t newEnergy = -1;
    int64_t newLastEnergyTime = 0;
    int32_t usedEnergy = 0;
    List<String> addedActorIds = Empty;
    List<String> addedItemIds = Empty;
    static const RecordType Type;
};

/// How many of one kind of enemy a battle killed.
struct KillDesc {
    int32_t raceType = 0;
    int32_t count = 0;
    // Covers the whole count, so normal and elite kills of one raceType need an entry each.
    bool isElite = false;
    static const RecordType Type;
};

/// One fighter's deeds in a battle.
struct BattleStat {
    bool outdated = false;
    bool owned = false;
    String actorId = Empty;
    String masterId = Empty;
    String teamId = Empty;
    int32_t actorType = 0;
    // Defaults to -1, unlike actorType and towerType, so a test for the unset value must not
    // compare with 0.
    int32_t masterActorType = -1;
    int32_t towerType = 0;
    int32_t teamFlag = 0;
    int32_t cellX = 0;
    int32_t cellY = 0;
    int32_t race = 0;
    int32_t grade = 0;
    int32_t level = 0;
    int32_t encLevel = 0;
    int32_t awkLevel = 0;
    int32_t battlePower = 0;
    int32_t kills = 0;
    int32_t deaths = 0;
    int32_t assists = 0;
    int32_t evades = 0;
    int32_t criticals = 0;
    int32_t damageDealt = 0;
    // Starts at 0 like the other numbers. Code that gathers hits has to set it from the first one,
    // because the smaller of 0 and 35 would stay 0. The same goes for minPureDamageTaken.
    int32_t minDamageDealt = 0;
    int32_t maxDamageDealt = 0;
    int32_t physicalDamageDealt = 0;
    int32_t magicDamageDealt = 0;
    int32_t damageTaken = 0;
    int32_t physicalDamageTaken = 0;
    int32_t magicDamageTaken = 0;
    int32_t pureDamageTaken = 0;
    int32_t minPureDamageTaken = 0;
    int32_t maxPureDamageTaken = 0;
    float healed = 0;
    float heal = 0;
    float drainedHp = 0;
    float losedHp = 0;
    float exploitedHp = 0;
    static const RecordType Type;
};

struct Arena_GameEntryInfo {
    String id;
    bool isBot = false;
    String teamName;
    int32_t teamFlag = 0;
    bool isReady = false;
    bool isConnecting = false;
    bool isEntered = false;
    bool isRetired = false;
    int32_t tier = 0;
    int32_t loadingProgress = 0;
    float mmr = 0;
    String guildId;
    String guildName;
    int32_t guildMark = 0;
    bool isHelper = false;
    // Null until it is set, so check it before reading the hero.
    Ptr<ActorSchema> actorInfo;
    List<Ptr<ActorSchema>> subActorInfos = Empty;
    static const RecordType Type;
};

/// One arena game as the game server lists it. Its last members live on the client only.
struct Arena_GameInfo {
    String id;
    String creatorId;
    String creatorName;
    String creatorGuildId;
    String creatorGuildName;
    int32_t creatorGuildMark = 0;
    int32_t creatorLevel = 0;
    int32_t creatorRaceType = 0;
    int32_t type = 0;
    int32_t state = 0;
    List<Ptr<Arena_GameEntryInfo>> entries;
    String lobbyServerName;
    int32_t plazaId = 0;
    String arenaServerGuid;
    String arenaServerIp;
    int32_t arenaServerPort = 0;
    int64_t createdTime = 0;
    int64_t startTime = 0;
    int64_t endTime = 0;
    String master;
    bool isCustom = false;
    bool isPrivate = false;
    int32_t reqBattlePower = 0;
    int64_t bossKillTime = 0;
    String sourceId;
    int32_t randSeed = 0;
    int32_t randBoss = 0;
    static const RecordType Type;

    // From here on nothing is in the RECORD list: a game read from a message has these at their
    // defaults until the client fills them.
    int32_t exState = 0;  // how its end is told
    int64_t roundStartTime = 0, roundEndTime = 0, invitedTime = 0;
    List<int32_t> rounds = Empty;  // the side that won each finished round
    List<String> kickList = Empty;
};

/// The ticket to an arena game.
struct Arena_GameToken {
    int32_t type = 0;
    int32_t teamFlag = 0;
    String gameId;
    String teamId;
    // The token holds the server's address as well as the ids of game and team, so it can be used
    // without the Arena_GameInfo.
    String serverGuid;
    String ip;
    int32_t port = 0;
    int64_t createdTime = 0;
    int32_t randBoss = 0;
    int32_t randSeed = 0;
    static const RecordType Type;
};

/// One player's score for a kind of hero.
struct ActorRatingSchema {
    int32_t type = 0;
    int32_t rating = 0;
    static const RecordType Type;
};

// Keeps the sum and the number of ratings rather than an average. The count starts at 0, so check
// it before dividing.
struct ActorTotalRatingSchema {
    int32_t type = 0;
    int32_t totalRating = 0;
    int32_t count = 0;
    static const RecordType Type;
};

// Carries a hero's numbers flat instead of a Ptr to ActorSchema. Code that works on heroes gets
// one through ToActorSchema, which can hold no more than what is listed here.
struct ActorBattlePowerRankSchema {
    String _id;
    String teamId;
    int32_t race = 0;
    int32_t level = 0;
    int32_t encLevel = 0;
    int32_t grade = 0;
    int32_t awkLevel = 0;
    int32_t costume = 0;
    int32_t hiredCnt = 0;
    int32_t helpCnt = 0;
    int32_t challengeProgress = 0;
    /// As much of the hero as the ranking tells.
    Ptr<ActorSchema> ToActorSchema() const;

    static const RecordType Type;
};

struct WorldBossRoundSchema {
    int32_t round = 0;
    int32_t score = 0;
    static const RecordType Type;
};

// The rounds are found by their round number through FindRound, not by their place in the list.
// GetScore takes a time instead and answers for the round that this time falls into.
struct WorldBossSchema {
    String _id;
    int32_t season = 0;
    List<Ptr<WorldBossRoundSchema>> rounds = Empty;
    Ptr<WorldBossRoundSchema> FindRound(int32_t round) const;
    int32_t GetScore(int64_t tick) const;  // of the round at that time
    bool IsOpen(int64_t tick) const;

    static const RecordType Type;
};

// Travels as the plain number in TournamentSchema::state, where 0 is Open. Inserting or reordering
// members would change the meaning of the numbers in messages; a new one belongs at the end.
enum class TournamentState : int32_t { Open, Ready, Simulate, Done, Close };

struct TournamentSchema {
    String _id;
    int64_t openTime = 0;
    int32_t state = 0;  // TournamentState
    static const RecordType Type;
};

// Tournament, group and match are tied together by ids alone: a group names its tournament in
// tourId, and a match names both in tourId and groupId.
struct TournamentGroupSchema {
    String _id;
    String tourId;
    List<String> teamIds;
    int32_t round = 0;
    int32_t order = 0;
    int32_t maxSimOrder = 0;
    static const RecordType Type;
};

// Fields ending in A and B describe the two sides and have to be swapped together, if at all. The
// winner is given as a team id, so compare it with teamIdA and teamIdB to learn the side. Names
// and levels are held here too, which spares a lookup of the teams.
struct TournamentMatchSchema {
    String _id;
    String tourId;
    String groupId;
    int32_t round = 0;
    int32_t order = 0;
    String teamIdA;
    String teamIdB;
    int32_t squadIdxA = 0;
    int32_t squadIdxB = 0;
    int32_t battleSeed = 0;
    String winTeamId;
    bool teamIsAIA = false;
    bool teamIsAIB = false;
    String teamNameA;
    String teamNameB;
    int32_t teamLevelA = 0;
    int32_t teamLevelB = 0;
    static const RecordType Type;
};

struct TournamentEntrySchema {
    String teamId;
    String tourId;
    List<Ptr<ActorSchema>> actors;
    List<Ptr<ItemSchema>> items;
    List<Ptr<SquadSchema>> squads;
    // Is 0 even while squads has no entry, so check the list before using it as an index.
    int32_t selectedSquadIdx = 0;
    int32_t battlePower = 0;
    static const RecordType Type;
};

// Averages can't be merged without their battleCnt: an avgKill of 2 over 10 battles and one of 5
// over 5 battles make 45 kills in 15 battles, so 3 and not 3.5. The deaths are a total and can
// simply be added.
struct FlagPvpStatRecordSchema {
    int32_t race = 0;
    int32_t battleCnt = 0;
    float avgAtk = 0;
    float avgDef = 0;
    float avgHealed = 0;
    float avgHeal = 0;
    float avgEvd = 0;
    float avgCri = 0;
    float avgKill = 0;
    int32_t totDeath = 0;
    static const RecordType Type;
};

struct FlagPvpStatSchema {
    // Starts as NilId, where ChessRankEntrySchema uses Empty, so a check for an unset id has to
    // use the value that fits the record.
    String teamId = NilId;
    int32_t type = 0;
    int64_t timestamp = 0;
    int32_t round = 0;
    int32_t battleCnt = 0;
    List<Ptr<FlagPvpStatRecordSchema>> records;
    static const RecordType Type;
};

struct ChessRankEntrySchema {
    String teamId = Empty;
    String teamName = Empty;
    int32_t leagueTier = 0;
    int32_t lp = 0;
    int32_t rank = 0;
    int32_t battleCnt = 0;
    int32_t winCnt = 0;
    static const RecordType Type;
};

struct GuildWarOffenseRecordSchema {
    String teamId;
    int64_t time = 0;
    int32_t score = 0;
    static const RecordType Type;
};

struct GuildWarDefenseFortressSchema {
    int32_t type = 0;
    String teamId;
    int32_t defCount = 0;
    float totalDef = 0;
    int32_t hp = 0;
    static const RecordType Type;
};

struct GuildWarOffenseFortressSchema {
    int32_t type = 0;
    int32_t hp = 0;
    String teamId;
    String guildId;
    // Adding the first record is what reveals the fortress, because IsHidden asks only whether
    // this list is empty. An entry that stands for no attack must not be put here.
    List<Ptr<GuildWarOffenseRecordSchema>> records = Empty;
    List<String> rewarded = Empty;
    /// Nobody knows it before the first attack.
    bool IsHidden() const { return records.empty(); }

    static const RecordType Type;
};

// One guild's day in the war. Its own fortresses are in defForts and those it attacks in offForts.
// As there can be several opponents, each offForts entry names its guildId, which is what lets
// GetTotalOffenseScore count the attacks on one guild; its default of nullptr means all of them.
struct GuildWarDailySchema {
    String guildId;
    int32_t season = 0;
    int32_t day = 0;
    List<String> opponents = Empty;
    List<Ptr<GuildWarDefenseFortressSchema>> defForts = Empty;
    List<Ptr<GuildWarOffenseFortressSchema>> offForts = Empty;
    /// Of all its attacks, or of those on one guild.
    int32_t GetTotalOffenseScore(const String& targetGuildId = nullptr) const;
    const GuildWarSeasonData* CachedSeasonData() const;

    static const RecordType Type;
};

struct GuildWarEntryStateGuildSchema {
    String guildId;
    int32_t battleCnt = 0;
    // Holds fortress types, the same numbers that IsInCombat and IsTried take, and not positions
    // in a list.
    List<int32_t> fortressesInCombat = Empty;
    List<int32_t> fortressesTried = Empty;
    static const RecordType Type;
};

// Attacks are counted apart for each opposing guild, so a fortress type alone identifies nothing:
// the questions below take the guildId as well.
struct GuildWarEntryStateSchema {
    String teamId;
    bool refuseAssign = false;
    int64_t resetTime = 0;
    List<Ptr<GuildWarEntryStateGuildSchema>> guilds = Empty;
    /// An attack that is under way may always go on.
    bool HasRemainedBattleCount(int32_t season, std::string_view guildId, int32_t type) const;
    int32_t GetBattleCount(std::string_view guildId) const;
    bool IsTried(std::string_view guildId, int32_t type) const;
    bool IsInCombat(std::string_view guildId, int32_t type) const;

    static const RecordType Type;
};

struct GuildWarFortressUnitSchema {
    String id;
    int32_t type = 0;
    static const RecordType Type;
};

struct GuildWarFortressUnitLocationSchema {
    String id;
    float x = 0;
    float z = 0;
    float angle = 0;
    static const RecordType Type;
};

struct GuildWarFortressHeroLocationSchema {
    String id;
    float x = 0;
    float z = 0;
    static const RecordType Type;
};

// What a unit is and where it stands are in two lists, joined by id: units has the type,
// unitLocations the place and angle. Whoever adds or removes a unit must keep both in step. Heroes
// have only a location here, and it has no angle.
struct GuildWarFortressSchema {
    String teamId;
    int32_t season = 0;
    int32_t day = 0;
    int32_t bp = 0;
    int32_t mercHireCount = 0;
    List<Ptr<GuildWarFortressUnitSchema>> units = Empty;
    List<Ptr<GuildWarFortressUnitLocationSchema>> unitLocations = Empty;
    List<Ptr<GuildWarFortressHeroLocationSchema>> heroLocations = Empty;
    // Stays null after reading until the code that handled the answer sets it.
    Ptr<TeamSchema> team;  // the owner's, from the same answer; doesn't travel
    Ptr<ActorSchema> FindActor(std::string_view id) const;
    Ptr<GuildWarFortressUnitSchema> FindUnit(std::string_view id) const;
    int32_t GetUnitCount(GuildFortressUnitCategoryType category) const;

    static const RecordType Type;
};

struct ShopEventSchema {
    int32_t shopType = 0;
    String bannerUrl = Empty;
    int64_t startDate = 0;
    int64_t endDate = 0;
    int32_t eventBonusRate = 0;
    int32_t maxEventBuyCnt = 0;
    static const RecordType Type;
};

struct EventInfoSchema {
    int32_t type = 0;
    int32_t subType = 0;
    int64_t startDate = 0;
    int64_t endDate = 0;
    int32_t repeatType = 0;
    // ManorDataUtil::IsOpen reads ranges of this type with the start included and the end
    // excluded, so code that tests events should keep to the same rule.
    List<Ptr<PlanTimeRangeSchema>> timeRanges = Empty;
    static const RecordType Type;
};

/// The difference that the client sends when it brings the server's adventure up to date.
struct AdventureSyncContext {
    Ptr<AdventureCore_AdventurePlaySchema> play;
    // Removals name only ids while additions bring whole records. If an id is in both lists,
    // removing has to come first: the other order would delete what was just added.
    List<int32_t> remEntityIds = Empty;
    List<Ptr<AdventureCore_EntitySchema>> addEntities = Empty;
    List<int32_t> remQuestGroupIds = Empty;
    List<Ptr<AdventureCore_QuestGroupSchema>> addQuestGroups = Empty;
    static const RecordType Type;
};

/// One row of a ranking: a team or a guild, and its score. Ranks and names are worked out by the client and never travel.
struct RankDataSchema {
    String m = NilId;
    int64_t s = 0;
    static const RecordType Type;

    // Real ranks must start at 1, as 0 is taken. A row read from a new message is back at 0 and
    // needs its rank worked out again.
    int32_t cachedRank = 0;  // 0: not worked out
    String cachedName;
};

/// A team's place in a ranking.
struct RankData {
    String teamId;
    // Is in the RECORD list and so comes with the message, unlike the cachedRank of
    // RankDataSchema.
    int32_t rank = 0;
    static const RecordType Type;
};

}  // namespace game
