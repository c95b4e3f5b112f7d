/*
 * Holds the rules of the arena's modes and the state that teams have in them. The rows that
 * authors write hang under ArenaBalanceData; a team's state, as in RaidSchema or DominionSchema,
 * refers to them by plain numbers such as type, degree or season. Callers start from such a
 * number, find the row through ArenaBalanceData or a CachedData method, and read limits, rewards
 * and layouts there. The records have a static Type that describes their members, so a new member
 * needs an entry in the .cpp as well. Before plans are read, Almanac::Turn must have brought their
 * times up to date.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// None is 0, so a fresh ArenaBonusScoreData, whose conditionType starts at 0, has no condition.
enum class Arena_BonusScoreConditionType : int32_t { None, Kill, UseRace, UseRole };
// The pointer's type picks the overload that belongs to the enum. The names come from the matching
// RECORD_ENUM entry in the .cpp.
const EnumType* EnumNames(const Arena_BonusScoreConditionType*);

// StartPoint is 0 and therefore what a RaidCardData has when its revivePosType isn't filled in.
enum class Arena_RevivePositionType : int32_t { StartPoint, Current };
const EnumType* EnumNames(const Arena_RevivePositionType*);

// Rows keep this as an int32_t that starts at 0, so reviving has to be switched on by a value
// other than None.
enum class Arena_ReviveType : int32_t { None, Auto, Select };
const EnumType* EnumNames(const Arena_ReviveType*);

// The numbers rise with the rank: five steps to each metal, and within a metal 5 is the lowest.
// Bronze5 is 1, Gold3 is 13 and Challenger is 31, so two tiers can be compared as numbers.
// DominionSchema keeps the tier as such a number; a tier put in between would shift the meaning of
// those above it.
enum class Arena_TierType : int32_t {
    Unrank,
    Bronze5,
    Bronze4,
    Bronze3,
    Bronze2,
    Bronze1,
    Silver5,
    Silver4,
    Silver3,
    Silver2,
    Silver1,
    Gold5,
    Gold4,
    Gold3,
    Gold2,
    Gold1,
    Platinum5,
    Platinum4,
    Platinum3,
    Platinum2,
    Platinum1,
    Diamond5,
    Diamond4,
    Diamond3,
    Diamond2,
    Diamond1,
    Master5,
    Master4,
    Master3,
    Master2,
    Master1,
    Challenger
};
const EnumType* EnumNames(const Arena_TierType*);

// There is no None here: 0 is ActorGrade, so a requirement whose type was left out counts as one
// of that kind.
enum class RaidRequirementData_Type : int32_t { ActorGrade, ActorAwkLevel, TeamLevel, Achievement, HunterLv, HeroBattlePower };
const EnumType* EnumNames(const RaidRequirementData_Type*);

// A supply starts as None, since supplyType is 0 by default; a row has to say Spawn explicitly.
enum class WorldBossSupplyType : int32_t { None, Spawn };
const EnumType* EnumNames(const WorldBossSupplyType*);

// Declarations are enough for Ptr and List members. Code that creates, copies or looks into one of
// these records needs the header that defines it.
struct ActorSchema;
struct ArenaRule;
struct StageLayoutData;
struct ActorParameterTableData;
struct ActorParameterTableRaceData;
struct ActorParameterTableRaceData_AbilityData;
struct ArenaBonusScoreData;
struct ArenaStrongPointData;
struct ArenaSupplyData;
struct ArenaSupplyData_LevelData;
struct CapturePointData;
struct DamageAreaData;
struct DominionCommonData;
struct DominionData;
struct DuelData;
struct ExpTableData;
struct GameResourceData;
struct HeroBuffData;
struct KillBuffData;
struct ItemSchema;
struct LevelData;
struct PlanSchema;
struct RaidCardCommonData;
struct RaidCardData;
struct RaidCardDegreeData;
struct RaidCardSchema;
struct RaidLevelData;
struct RaidOfficeSlotData;
struct RaidOfficeSlotSchema;
struct RaidRequirementData;
struct RewardGenData;
struct RotationHeroData;
struct SetActorAIPointData;
struct SpawnPointData;
struct SpawnUnitData;
struct SquadConstraint;
struct StageTriggerData;
struct StartPointData;
struct TeamSchema;
struct Tuple2;
struct WarpPointData;
struct WorldBossData;
struct WorldBossDifficultyData;
struct WorldBossDifficultyData_ItemAmountPerStep;
struct WorldBossDifficultyData_PointAmountPerStep;
struct WorldBossDifficultyStepBuffOpData;
struct WorldBossDifficultyStepData;

// The root of the authors' rows for the arena. A gameType leads to a row of one of four kinds:
// dominion, duel, raid card or world boss. Their fields overlap but aren't the same: allowSameHero
// exists for dominions and world bosses, freeReviveCount for raid cards and world bosses, and a
// duel has no revive fields at all. A method that takes a gameType therefore has to settle what
// holds for the kinds without the field.
struct ArenaBalanceData : BalanceData {
    List<Ptr<LevelData>> levels = Empty;
    int32_t userBotSampleNum = 0;
    int32_t friendBotSampleNum = 0;
    int64_t userBotReuseDelay = 0;
    List<Ptr<GameResourceData>> userBotCostByGrade = Empty;
    List<Ptr<GameResourceData>> friendUserBotCostByGrade = Empty;
    List<GameResourceType> excludeGameResources = Empty;
    List<GotchaID> excludeGotchaIds = Empty;
    // Made by the constructor, like the other single records below, so it isn't null in a new
    // container.
    Ptr<PlanSchema> hireHelpRankResetPlan;
    Ptr<DominionCommonData> dominionCommonData;
    List<Ptr<DominionData>> dominionDatas = Empty;
    List<Ptr<DuelData>> duelDatas = Empty;
    Ptr<RaidCardCommonData> raidCardCommon;
    List<Ptr<RaidCardData>> raidCards = Empty;
    List<Ptr<RaidOfficeSlotData>> raidOfficeSlotDatas = Empty;
    Ptr<PlanSchema> raidResetPlan;
    Ptr<PlanSchema> raidOfficeResetPlan;
    int32_t raidOfficeGoldRewardPerSlot = 0;
    int32_t maxHunterLv = 0;
    Ptr<ExpTableData> hunterLvExpTable;
    // When every row has an openPlan that comes each year, Almanac::Read replaces this list by
    // copies, one for each season to come. With four rows of which the first is season 1, the
    // first row comes back as season 5. Pointers to the authors' rows taken before that no longer
    // lead into this list.
    List<Ptr<WorldBossData>> worldBossDatas = Empty;

    // Defined in the .cpp, because the plans and the experience table that it makes are only
    // declared here.
    ArenaBalanceData();
    static const RecordType Type;

    // The plain pointers of these lookups own nothing; they must not be kept longer than the rows
    // that they point to.
    const RaidCardData* FindRaidCardData(int32_t type) const;
    const RaidOfficeSlotData* FindRaidOfficeSlotData(int32_t slotId) const;
    const DominionData* FindDominionData(int32_t type) const;
    const DuelData* FindDuelData(int32_t type) const;
    // Season numbers run on across the years, so one number belongs to one row with its own
    // opening times, even where the bosses are the same.
    const WorldBossData* FindWorldBossData(int32_t season) const;
    const StageLayoutData* FindLayout(std::string_view levelName, int32_t mode, int32_t customLayoutId) const;
    /// The season of that time, or the one before it; null before the first and after the last.
    const WorldBossData* GetLastWorldBossData(int64_t tick) const;
    // A list, because a level can come back: the copies that Almanac makes for later years share
    // their difficulties, and with them the level names, with the authors' row.
    List<const WorldBossData*> FindWorldBossDataByLevel(std::string_view level) const;
    const GameResourceData* GetUserBotCost(int32_t gameType, int32_t grade, int32_t awkLevel, bool isFriend) const;
    int32_t CalcMaxHunterExp(int32_t hunterLv) const;

    // ---- what an arena game (GameType) allows ----
    /// A missing row leaves both as they are.
    void GetHeroAllowRule(int32_t gameType, bool& allowSameHero, bool& allowSameRole) const;
    int32_t GetMaxReviveCount(int32_t gameType) const;  // -1: without limit
    // Dominion and duel rows have no such count; it's kept for raid cards and world bosses.
    int32_t GetFreeReviveCount(int32_t gameType) const;
    /// In crystals; -1 where nobody can pay to revive.
    int32_t GetReviveCrystal(int32_t gameType) const;
    Ptr<GameResourceData> CreateReviveCost(int32_t gameType) const;  // null likewise
    // One flat rule for a matchmaker: the entry limits have their counterparts in DominionData,
    // the times and the bonus in DominionCommonData. No member has an initial value, so fill the
    // struct with braces; a bare local one holds indeterminate numbers.
    struct MatchMakingRule {
        int32_t gameType, maxEntryNum, minEntryNum;
        int32_t ignoreMmrMatchingTime, useBotMatchingTime, minBonusMmr, bonusMmrTimeInterval;
        float bonusMmrRate;
    };
    List<MatchMakingRule> GetMatchmakingRuleList() const;
    /// All that holds in one game, worked out by every party from the same three numbers. Null when its row is missing.
    Ptr<ArenaRule> GetRule(int32_t gameType, int32_t randBoss, int32_t randSeed) const;
    /// What those who enter should have together, or each of them.
    int32_t CalcSuggestedBattlePower(int32_t gameType, int32_t randSeed, bool useAvg) const;
    /// Costs of getting ready: none so far.
    List<Ptr<GameResourceData>> GetCosts(int32_t /*gameType*/) const { return Empty; }
    bool IsRotationHero(int32_t gameType, int32_t raceType, int64_t tick) const;
    const List<Ptr<RotationHeroData>>* GetAllRotationHeroInfo(int32_t gameType) const;
    List<Ptr<ActorSchema>> GetAllRotationHeroActorSchema(int32_t gameType) const;
    // Handed out as a Ptr, so the table stays alive for as long as the caller holds it, unlike the
    // rows behind the plain pointers above.
    Ptr<ActorParameterTableData> GetActorParameterTable(int32_t gameType) const;
    // The base and the weight for the difference in level stand in DominionData; the other kinds
    // of rows have neither.
    int32_t CalcKillExp(int32_t gameType, int32_t killerLevel, int32_t targetLevel) const;
    int32_t CalcAssistExp(int32_t gameType, int32_t killerLevel, int32_t targetLevel) const;
    /// Of a hero who wears these items from now on: x health, y mana.
    Tuple2 CalcMaxHpMp(int32_t gameType, const Ptr<ActorSchema>& actor, const List<Ptr<ItemSchema>>& items,
                       const List<int32_t>& extraBuffOps, float additionalHpRate) const;
    /// By how much its passive skills raise the health of friends, in percent.
    static float CalcFriendPassiveHpRateBuff(const ActorSchema& actor);
    /// Heroes for the roles that a dominion's side lacks; `entries` are the heroes of each who is there.
    List<Ptr<ActorSchema>> GetListOfBotsToFill(int32_t gameType, const List<List<Ptr<ActorSchema>>>& entries) const;
    /// The race's tags with its elements replaced by those of `attrTag`.
    static int32_t MergeRaceAttrTag(int32_t raceType, int32_t attrTag);

    // ---- rewards ----
    /// What a clear yields, before anything is drawn: `gameScore` goes to guild members.
    List<Ptr<RewardGenData>> GetClearRewardGens(int32_t gameType, bool isHelper, bool isShared, bool isGuildMember,
                                                int32_t gameScore) const;
    /// `raceTypes`: the heroes whom equipment is to fit; may be null.
    List<Ptr<GameResourceData>> MakeClearRewards(int32_t gameType, int32_t randSeed, const List<int32_t>* raceTypes, bool isHelper,
                                                 bool isShared, bool isGuildMember, int32_t gameScore) const;
    bool IsExcludeReward(const RewardGenData& reward) const;
    /// Whether luck had a hand in one of the items won.
    bool IsExistChanceItemReward(int32_t gameType, const List<Ptr<GameResourceData>>& resources) const;
    // Static, since it needs nothing but the two lists: it can judge rewards that come from
    // outside these rows.
    static bool IsExistChanceItemReward(const List<Ptr<GameResourceData>>& resources, const List<Ptr<RewardGenData>>& rewards);
};

// What holds for dominions as a whole; the rules of a single one are in DominionData.
struct DominionCommonData {
    int32_t requireWinCountForPromote = 0;
    int32_t promotionSeriesCount = 0;
    int32_t demotionSeriesCount = 0;
    int32_t requireLeaguePointForPromote = 0;
    int32_t defaultMmr = 0;
    int32_t ignoreMmrMatchingTime = 0;
    int32_t useBotMatchingTime = 0;
    int32_t minBonusMmr = 0;
    int32_t bonusMmrTimeInterval = 0;
    float bonusMmrRate = 0;
    int32_t maxProficiency = 0;
    int32_t incProficiencyPerGame = 0;
    // One of the few defaults that isn't 0: a record that nobody filled in still demands grade 5.
    int32_t requiredMinHeroGrade = 5;

    static const RecordType Type;
};

struct DominionData {
    int32_t type = 0;
    int32_t stageId = 0;
    int32_t startDelay = 0;
    bool useMatchmaking = false;
    int32_t maxLeagueParticipants = 0;
    int32_t gameDuration = 0;
    int32_t reviveLimitTime = 0;
    int32_t maxEntryNum = 0;
    int32_t minEntryNum = 0;
    String levelName;
    int32_t killScore = 0;
    float killHpRecoveryRate = 0;
    int32_t multiKillTimeout = 0;
    int32_t prepareDuration = 0;
    // A bare number, also in the Type of this record. The members of the same name in RaidCardData
    // and WorldBossData are tied to Arena_ReviveType.
    int32_t reviveType = 0;
    int32_t reviveDuration = 0;
    int32_t maxReviveCount = 0;
    // Rows that say nothing forbid the same hero twice but allow the same role. WorldBossData
    // allows both by default, so the two kinds differ when the fields are left out.
    bool allowSameHero = false;
    bool allowSameRole = true;
    bool fillBot = true;
    int32_t escapePenaltyDuration = 0;
    // DominionCommonData has a member of the same name that starts at 0; changing one doesn't
    // change the other.
    int32_t defaultMmr = 600;
    int32_t winScore = 0;
    List<Ptr<RotationHeroData>> rotationHeroes = Empty;
    List<Ptr<HeroBuffData>> heroBuffs = Empty;
    List<Ptr<KillBuffData>> multiKillBonus = Empty;
    List<Ptr<SpawnPointData>> spawnPoints = Empty;
    List<Ptr<StartPointData>> startPoints = Empty;
    List<Ptr<CapturePointData>> capturePoints = Empty;
    List<Ptr<WarpPointData>> warpPoints = Empty;
    List<Ptr<DamageAreaData>> damageAreas = Empty;
    List<Ptr<RewardGenData>> rewards = Empty;
    List<Ptr<ArenaStrongPointData>> strongPoints = Empty;
    // The constructor makes an empty table, so a new row has one without entries.
    Ptr<ActorParameterTableData> actorParameterTable;
    int32_t maxLevel = 0;
    float levelUpRecoveryHpRatio = 0;
    // Not made by the constructor, unlike actorParameterTable: it's null until the row's data
    // provides it, so test it before use.
    Ptr<ExpTableData> levelUpExpTable;
    int32_t killExp = 0;
    int32_t assistExp = 0;
    float killExpWeightOnLevelDiff = 0;
    float assistExpWeightOnLevelDiff = 0;

    DominionData();
    static const RecordType Type;

    bool IsRotationHero(int32_t raceType, int64_t tick) const;
};

struct DuelData {
    int32_t type = 0;
    String levelName;
    int32_t prepareDuration = 0;
    int32_t round = 0;
    int32_t roundStartDelay = 0;
    int32_t roundDuration = 0;
    List<Ptr<StartPointData>> startPoints;
    List<Ptr<HeroBuffData>> heroBuffs;

    static const RecordType Type;
};

struct RaidCardCommonData {
    int32_t dailyFreeJoinCount = 0;
    int32_t dailyFreeSearchCount = 0;
    int32_t dailyPaidJoinTicketCount = 0;
    int32_t dailyPaidSearchCount = 0;
    int32_t maxCardCount = 0;
    int32_t minSweepGapDegree = 0;
    // Both costs start as null, although the constructor of ArenaBalanceData makes the record
    // around them.
    Ptr<GameResourceData> paidSearchCost;
    Ptr<GameResourceData> paidJoinCost;
    int32_t friendCommonRewardShareChance = 0;
    int32_t friendCommonRewardKeepTime = 0;
    int32_t dailyMaxFriendCommonRewardShareCount = 0;

    static const RecordType Type;
};

struct RaidCardData {
    int32_t type = 0;
    int32_t maxEntryNum = 0;
    int32_t keepTime = 0;
    int32_t winScore = 0;
    int32_t gameDuration = 0;
    int32_t revivePosType = 0;
    int32_t reviveType = 0;
    int32_t reviveDuration = 0;
    int32_t botAutoReviveDelay = 0;
    int32_t startDelay = 0;
    int32_t prepareDuration = 0;
    int32_t userBotType = 0;
    int32_t clearScore = 0;
    int32_t freeReviveCount = 0;
    int32_t maxReviveCount = 0;
    int32_t reviveCrystal = 0;
    List<Ptr<RaidCardDegreeData>> degrees;

    static const RecordType Type;

    const RaidCardDegreeData* GetDegreeData(int32_t degree) const;
};

struct RaidOfficeSlotData {
    int32_t slotId = 0;
    int32_t reqHunterLv = 0;

    static const RecordType Type;
};

// One season. Almanac copies the authors' row for each year to come, and such a copy is shallow:
// it gets its own number and openPlan, while roundPlan, resetPlan, difficulties and supplies stay
// shared. Whoever changes one of the shared records changes it for every season made from that
// row.
struct WorldBossData {
    // Entries of teams refer to this number. Counted-on numbers depend on how many rows the
    // authors wrote: starting from 1, season 7 is a copy of the third row when there are four, but
    // of the second when there are five. Adding or removing rows thus moves later seasons to other
    // bosses.
    int32_t season = 0;
    int32_t bgTextureType = 0;
    // In rows that Almanac has counted on, these times carry their year and stay fixed, so Turn
    // doesn't move them.
    Ptr<PlanSchema> openPlan;
    Ptr<PlanSchema> roundPlan;
    Ptr<PlanSchema> resetPlan;
    int32_t gameDuration = 0;
    int32_t prepareDuration = 0;
    int32_t startDelay = 0;
    int32_t maxEntryNum = 0;
    int32_t maxSubActorNum = 0;
    int32_t reviveType = 0;
    int32_t reviveDuration = 0;
    int32_t maxReviveCount = 0;
    int32_t reviveCrystal = 0;
    int32_t freeReviveCount = 0;
    int32_t maxSuccessCnt = 0;
    bool allowSameHero = true;
    bool allowSameRole = true;
    int32_t botAutoReviveDelay = 0;
    int32_t friendCommonRewardShareChance = 0;
    int32_t friendCommonRewardKeepTime = 0;
    int32_t dailyMaxFriendCommonRewardShareCount = 0;
    int32_t dailyMaxFriendCommonRewardReceiveCount = 0;
    Ptr<SquadConstraint> squadConstraint;
    List<Ptr<WorldBossDifficultyData>> difficulties;
    List<Ptr<ArenaSupplyData>> supplies;

    bool IsOpen(int64_t tick) const;
    /// Days or weeks since the season's first round began; -1 before it.
    int32_t CalcRound(int64_t tick) const;

    static const RecordType Type;

    const WorldBossDifficultyData* GetDifficultyData(int32_t difficulty) const;
};

// A team's raids: its cards, its office and the counters of what it has used. The daily limits
// stand in RaidCardCommonData; the counters are kept here beside the times of their last reset.
struct RaidSchema {
    String teamId = NilId;
    int32_t hunterLv = 0;
    int32_t hunterExp = 0;
    int64_t lastResetTime = 0;
    List<Ptr<RaidCardSchema>> cards = Empty;
    List<Ptr<RaidOfficeSlotSchema>> officeSlots = Empty;
    int64_t lastOfficeResetTime = 0;
    int32_t lastOfficeSlotNum = 0;
    int32_t freeSearchCount = 0;
    int32_t paidSearchCount = 0;
    int32_t freeJoinCount = 0;
    int32_t paidJoinTicketCount = 0;
    int32_t paidJoinTicketBuyCount = 0;
    int32_t maxDegree = 0;

    // Returns a shared pointer, so the caller can change the card in place, and a card held this
    // way outlives its removal from the list.
    Ptr<RaidCardSchema> FindCard(std::string_view id) const;
    bool AddCard(const Ptr<RaidCardSchema>& card);  // false: it is there already
    bool DeleteCard(std::string_view id);
    Ptr<RaidOfficeSlotSchema> FindOfficeSlot(int32_t slotId) const;
    Ptr<RaidOfficeSlotSchema> FindOfficeSlotByActorId(std::string_view actorId) const;
    void AssignActorToOfficeSlot(int32_t slotId, const String& actorId);
    bool CanGetOfficeReward(int64_t curServerTick) const;
    // Of today.
    int32_t GetRemainedFreeJoinCount() const;
    // Tickets are added in full to what is left of the free joins: with 2 free joins left and 3
    // tickets, the result is 5. The daily limit on buying tickets plays no part here.
    int32_t GetRemainedJoinCount() const { return GetRemainedFreeJoinCount() + paidJoinTicketCount; }
    int32_t GetRemainedPaidJoinTicketBuyCount() const;  // may be negative
    bool HasRemainedSearchCount() const;

    /// `highestBattlePower`: of the team's heroes, when it is known; -1: it is worked out.
    bool CheckRequirement(const RaidRequirementData& requirement, const TeamSchema& team, int32_t highestBattlePower = -1) const;
    // Pass the battle power when it's known, so that it needn't be worked out again; -1 and not 0
    // marks it as unknown.
    bool CheckRequirements(const RaidCardDegreeData& degree, const TeamSchema& team, int32_t highestBattlePower = -1) const;
    bool CanPlay(int32_t gameType, const TeamSchema& team) const;

    static const RecordType Type;
};

struct DuelSchema {
    String teamId = NilId;
    int32_t todayWin = 0;
    int32_t todayLose = 0;
    int32_t totalWin = 0;
    int32_t totalLose = 0;

    static const RecordType Type;
};

// tier carries an Arena_TierType as a number, and 0 means that the team is unranked.
struct DominionSchema {
    String teamId = NilId;
    int32_t mmr = 0;
    int32_t lp = 0;
    int32_t tier = 0;
    String leagueId;
    int32_t winningStreak = 0;
    List<int32_t> promotionSeries = Empty;
    List<int32_t> demotionSeries = Empty;
    List<int32_t> recentGames = Empty;
    int64_t escapePenaltyTime = 0;

    static const RecordType Type;
};

// What a team has done in one season. successCnt has a reset time beside it, and the remaining
// count is asked for a given tick; the total counters have no such time.
struct WorldBossEntrySchema {
    String _id;
    String teamId;
    int32_t season = 0;
    int32_t successCnt = 0;
    int32_t totalHelpCnt = 0;
    int32_t totalSuccessCnt = 0;
    int64_t successCntResetTime = 0;

    const WorldBossData* CachedData() const;  // of its season
    int32_t GetRemainedSuccessCount(int64_t tick) const;
    bool IsOpen(int64_t tick) const;

    static const RecordType Type;
};

struct RotationHeroData {
    int32_t race = 0;
    int32_t grade = 0;
    int32_t level = 1;
    int32_t week = 0;
    int32_t maxWeek = 0;
    // Write it with its year. Almanac moves yearly times only in pairs of start and end, and this
    // is the one int64_t member here, so a yearly time would find no partner and stay unresolved.
    int64_t baseTime = 0;

    static const RecordType Type;

    /// Heroes take turns by the week; one without a week is always there.
    bool IsSelectable(int64_t tick) const;
    Ptr<ActorSchema> BuildActorSchema() const;
};

// Three levels deep: a table has an entry for each race, which has abilities, which have a maximum
// and a list of ratios.
struct ActorParameterTableData {
    List<Ptr<ActorParameterTableRaceData>> datas;

    static const RecordType Type;
};

struct RaidCardDegreeData {
    int32_t degree = 0;
    int32_t suggestedBattlePower = 0;
    int32_t bossLevel = 0;
    int32_t slaveLevel = 0;
    List<Ptr<RaidRequirementData>> requirements;
    List<Ptr<RewardGenData>> rewards;
    List<Ptr<SpawnUnitData>> bossSet;
    List<Ptr<SpawnUnitData>> slaveSet;
    List<Ptr<SpawnUnitData>> midBossSet;
    List<Ptr<RaidLevelData>> levelSet;
    // Starts at 1, so a degree that doesn't mention it still spawns its slaves once.
    int32_t slaveSpawnCount = 1;
    List<List<float>> spawnPhaseSet;

    static const RecordType Type;
};

struct WorldBossDifficultyData {
    int32_t type = 0;
    int32_t stageId = 0;
    String levelName;
    float suggesstedBpFactor = 1.0f;
    float remainTimeBonusScoreFactor = 0;
    float remainTimeBonusScoreFactorByStep = 0;
    List<Ptr<WorldBossDifficultyStepData>> steps;
    // Entries here and in exRewardsPerStep carry no step of their own, so their place in the list
    // has to tell it. The rows of the two lists of increments name their step instead and may
    // stand in another order.
    List<int32_t> clearScorePerStep;
    List<Ptr<ArenaBonusScoreData>> bonusScores;
    List<Ptr<WorldBossDifficultyData_PointAmountPerStep>> pointRewardIncAmountPerStep;
    List<Ptr<WorldBossDifficultyData_ItemAmountPerStep>> itemRewardIncAmountPerStep;
    List<Ptr<RewardGenData>> basicRewards;
    List<Ptr<RewardGenData>> helperRewards;
    List<List<Ptr<RewardGenData>>> exRewardsPerStep;

    static const RecordType Type;

    // Points into this record and owns nothing; copy the list if it has to outlast the row.
    const List<Ptr<RewardGenData>>* GetExtraRewards(int32_t step) const;
    int32_t GetPointRewardIncAmountPerStep(int32_t resType, int32_t step) const;
    int32_t GetItemRewardIncAmountPerStep(int32_t itemType, int32_t step) const;
};

struct ArenaSupplyData {
    int32_t step = 0;
    int32_t unlockScore = 0;
    int32_t supplyType = 0;
    int32_t raceType = 0;
    List<Ptr<ArenaSupplyData_LevelData>> levels = Empty;
    String spawnPointName;
    int32_t buffType = 0;
    int32_t buffVal = 0;
    int32_t buffKeepTime = 0;
    int32_t buffTargetType = 0;

    static const RecordType Type;
};

// A card keeps only numbers; type and degree together lead to the authors' row for its degree, so
// both have to match existing rows.
struct RaidCardSchema {
    String id;
    int32_t type = 0;
    int32_t degree = 0;
    int32_t bossType = 0;
    int32_t randSeed = 0;
    int64_t expireTime = 0;
    bool done = false;
    bool hasReward = false;
    int32_t lastUseRace = 0;

    const RaidCardData* CachedData() const;
    const RaidCardDegreeData* CachedDegreeData() const;

    static const RecordType Type;
};

struct RaidOfficeSlotSchema {
    int32_t slotId = 0;
    String actorId = Empty;

    static const RecordType Type;
};

struct ActorParameterTableRaceData {
    int32_t raceType = 0;
    List<Ptr<ActorParameterTableRaceData_AbilityData>> abilities;

    static const RecordType Type;
};

struct RaidRequirementData {
    // Held as the enum itself, so its entry in the .cpp needs no HOLDS, unlike the int32_t members
    // that carry enum values.
    RaidRequirementData_Type type = RaidRequirementData_Type();
    int32_t actorRaceType = 0;
    int32_t actorGrade = 0;
    int32_t actorAwkLevel = 0;
    int32_t teamLevel = 0;
    int32_t aid = 0;
    int32_t hunterLv = 0;
    int32_t battlePower = 0;

    static const RecordType Type;
};

struct RaidLevelData {
    String name;
    List<Ptr<SpawnPointData>> spawnPoints;
    List<Ptr<StartPointData>> startPoints;

    static const RecordType Type;
};

struct WorldBossDifficultyStepData {
    int32_t customLayoutId = 0;
    int32_t fixedSuggestedBp = 0;
    // Null until the data gives a range; the other numbers of the step start at 0 instead.
    Ptr<Tuple2> enemyLevel;
    List<Ptr<SpawnPointData>> spawnPoints;
    List<Ptr<StartPointData>> startPoints;
    List<Ptr<StageTriggerData>> triggers;
    List<Ptr<SetActorAIPointData>> setActorAIPoints;
    List<Ptr<WorldBossDifficultyStepBuffOpData>> stepBuffOpDatas;

    static const RecordType Type;
};

struct ArenaBonusScoreData {
    int32_t id = 0;
    int32_t conditionType = 0;
    int32_t conditionValueInt = 0;
    String conditionValueStr;
    int32_t score = 0;
    int32_t incScorePerStep = 0;

    static const RecordType Type;
};

struct WorldBossDifficultyData_PointAmountPerStep {
    int32_t resourceType = 0;
    int32_t step = 0;
    int32_t amount = 0;

    static const RecordType Type;
};

// amount stands before step here, but after it in the record for points. Values given in braces
// without names can't be carried over from one to the other.
struct WorldBossDifficultyData_ItemAmountPerStep {
    int32_t itemType = 0;
    int32_t amount = 0;
    int32_t step = 0;

    static const RecordType Type;
};

struct ArenaSupplyData_LevelData {
    int32_t type = 0;
    int32_t level = 0;

    static const RecordType Type;
};

struct ActorParameterTableRaceData_AbilityData {
    int32_t maxValue = 0;
    List<float> ratios;

    static const RecordType Type;
};

struct WorldBossDifficultyStepBuffOpData {
    int32_t raceType = 0;
    // The numbers aren't plain amounts: their entry in the .cpp ties them to ActorAbilityType and
    // ExtraBuffOpUtil::MakeOpVal, so build them with that function.
    List<int32_t> buffOps;

    static const RecordType Type;
};

}  // namespace game
