/*
 * Holds the data of guilds in two kinds of records. Those derived from BalanceData, with the rows
 * they contain, are the game's rules: costs, cooldowns, permissions, seasons, units and rewards.
 * The Schema records are the state of single guilds, such as members, applicants, owned marks and
 * the layout of the square. The two meet through numbers: a guild's entry has a type, and the
 * balance row of the same type has its cost and duration. Enum values are kept as int32_t in the
 * records, so renumbering an enum changes what existing data means.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// Max is 3, the number of real categories before it, so a new category belongs in front of it.
enum class GuildFortressUnitCategoryType : int32_t { Hero, Tower, Mercenary, Max };
const EnumType* EnumNames(const GuildFortressUnitCategoryType*);

enum class GuildFortressUnitSensorType : int32_t { None, Sector, Rect };
const EnumType* EnumNames(const GuildFortressUnitSensorType*);

// Runs without gaps, so the number equals the one in the name: Mark_023 is 23. New marks go at the
// end to keep that.
enum class GuildMarkType : int32_t {
    None,
    Mark_001,
    Mark_002,
    Mark_003,
    Mark_004,
    Mark_005,
    Mark_006,
    Mark_007,
    Mark_008,
    Mark_009,
    Mark_010,
    Mark_011,
    Mark_012,
    Mark_013,
    Mark_014,
    Mark_015,
    Mark_016,
    Mark_017,
    Mark_018,
    Mark_019,
    Mark_020,
    Mark_021,
    Mark_022,
    Mark_023
};
const EnumType* EnumNames(const GuildMarkType*);

// Nine positions follow None, from Private as 1 to Commander1 as 9, with larger numbers for those
// further down the list.
enum class GuildMemberPosition : int32_t {
    None,
    Private,
    Sergeant3,
    Sergeant2,
    Sergeant1,
    Captain2,
    Captain1,
    General,
    Commander2,
    Commander1
};
const EnumType* EnumNames(const GuildMemberPosition*);

// The values are bits that can be combined. Master is 1, ViceMaster 2 and Member 4, so AdminGroup
// is 1 + 2 = 3 and GuildGroup 1 + 2 + 4 = 7. Unguilded takes the next number, 8, which is a bit of
// its own only because it stands right after GuildGroup. All is -1, which has every bit set.
enum class GuildMemberPrivilegeTarget : int32_t { None, Master, ViceMaster, AdminGroup, Member, GuildGroup = 7, Unguilded, All = -1 };
const EnumType* EnumNames(const GuildMemberPrivilegeTarget*);

// Starts at 1, so the 0 that a new GuildSchema has in openType is none of these.
enum class GuildOpenType : int32_t { Open = 1, HalfOpen, Closed };
const EnumType* EnumNames(const GuildOpenType*);

enum class GuildOrnamentType : int32_t {
    None,
    // Each group sets its first number and counts on from there, so number and name agree: 1001 to
    // 1018, 2001 to 2009, 3001 to 3014. A new ornament goes at the end of its group, or those
    // after it would be renumbered.
    Ornament_1001 = 1001,
    Ornament_1002,
    Ornament_1003,
    Ornament_1004,
    Ornament_1005,
    Ornament_1006,
    Ornament_1007,
    Ornament_1008,
    Ornament_1009,
    Ornament_1010,
    Ornament_1011,
    Ornament_1012,
    Ornament_1013,
    Ornament_1014,
    Ornament_1015,
    Ornament_1016,
    Ornament_1017,
    Ornament_1018,
    Ornament_2001 = 2001,
    Ornament_2002,
    Ornament_2003,
    Ornament_2004,
    Ornament_2005,
    Ornament_2006,
    Ornament_2007,
    Ornament_2008,
    Ornament_2009,
    Ornament_3001 = 3001,
    Ornament_3002,
    Ornament_3003,
    Ornament_3004,
    Ornament_3005,
    Ornament_3006,
    Ornament_3007,
    Ornament_3008,
    Ornament_3009,
    Ornament_3010,
    Ornament_3011,
    Ornament_3012,
    Ornament_3013,
    Ornament_3014
};
const EnumType* EnumNames(const GuildOrnamentType*);

enum class GuildSquareType : int32_t {
    None,
    // The hundreds stand for the landscape and the rest counts its variants: Desert_3 is 103 and
    // Castle_2 is 402.
    Desert_1 = 101,
    Desert_2,
    Desert_3,
    Mountain_1 = 201,
    Mountain_2,
    Mountain_3,
    Forest_1 = 301,
    Forest_2,
    Forest_3,
    Castle_1 = 401,
    Castle_2,
    Aqua_1 = 501,
    Tree_1 = 601
};
const EnumType* EnumNames(const GuildSquareType*);

/// Who one is to a guild, for what its commands allow.
enum class GuildMemberPrivilegeClass : int32_t { Master, ViceMaster, Member, Unguileded };

// Declared in advance only, which is enough for Ptr members. Code that looks inside such a record
// needs the header that defines it.
struct AccExpTableData;
struct GameResourceData;
struct GuildApplicantSchema;
struct GuildCommandPermissionData;
struct GuildCreateBalanceData;
struct GuildFortressData;
struct GuildFortressUnitData;
struct GuildFortressUnitSensorData;
struct GuildLeaverSchema;
struct GuildMarkData;
struct GuildMarkSchema;
struct GuildMaxMemberCountByPositionEquationData;
struct GuildMemberSchema;
struct GuildOrnamentData;
struct GuildOrnamentSchema;
struct GuildRaidStatSchema;
struct GuildRejoinBalanceData;
struct GuildSqrSchema;
struct GuildSquareData;
struct GuildSquarePlaceSchema;
struct GuildWarFortressSchema;
struct GuildWarOccupyRewardData;
struct GuildWarSeasonData;
struct GuildWarTimeBuffData;
struct PlanSchema;
struct RankRewardData;
struct RewardGenData;
struct SquadConstraint;

struct GuildBalanceData : BalanceData {
    // Created by the constructor, as are rejoinGuildBalanceData and expTableData, so these three
    // are not null in a new object.
    Ptr<GuildCreateBalanceData> createGuildBalanceData;
    Ptr<GuildRejoinBalanceData> rejoinGuildBalanceData;
    List<Ptr<GameResourceData>> renameGuildCosts = Empty;
    int64_t renameGuildCooldown = 0;
    int64_t masterMaxAllowAbsenceTime = 0;
    int32_t maxLevel = 0;
    Ptr<AccExpTableData> expTableData;
    int32_t memberNumBase = 0;
    int32_t memberNumPerLevel = 0;
    int32_t maxRecommendGuildNum = 0;
    int32_t maxApplicantNum = 0;
    int32_t maxInvitationNum = 0;
    List<Ptr<GuildMaxMemberCountByPositionEquationData>> maxMemberCountByPositionEquations = Empty;
    List<Ptr<GuildCommandPermissionData>> commandPermissions = Empty;
    List<String> descPresetLocalizeKeys = Empty;
    List<int32_t> activeGuildMarks = Empty;
    List<int32_t> defaultGuildMarks = Empty;
    List<int32_t> activeGuildSquares = Empty;
    List<int32_t> defaultGuildSquares = Empty;
    List<int32_t> activeGuildOrnaments = Empty;
    int32_t maxOrnamentStackableCnt = 0;
    List<Ptr<GuildMarkData>> guildMarkDatas = Empty;
    List<Ptr<GuildSquareData>> guildSquareDatas = Empty;
    List<Ptr<GuildOrnamentData>> guildOrnamentDatas = Empty;
    List<String> defaultGuildDescKeys = Empty;

    // Defined in the source file, where the nested types are complete.
    GuildBalanceData();
    static const RecordType Type;

    /// Null for a position or command without rule. Where two rows claim one, the later one has it.
    const GuildMaxMemberCountByPositionEquationData* FindMaxMemberCountByPositionEquation(int32_t position) const;
    const GuildCommandPermissionData* FindCommandPermission(std::string_view command) const;
    const GuildMarkData* FindMarkData(int32_t type) const;
    const GuildSquareData* FindSquareData(int32_t type) const;
    const GuildOrnamentData* FindOrnamentData(int32_t type) const;
};

struct GuildWarBalanceData : BalanceData {
    // Null in a new object, unlike squadConstraint, which the constructor creates.
    Ptr<PlanSchema> resetPlan;
    int64_t preparingDurationAfterReset = 0;
    int64_t preparingDurationBeforeReset = 0;
    int32_t reqHeroCountForDefense = 0;
    int32_t reqFortressCountForDefense = 0;
    int32_t maxMercenarySlot = 0;
    int32_t mercenaryFreeHireCount = 0;
    float offenseIntermissionDuration = 0;
    float offenseTimeoutPerArea = 0;
    int32_t emptyFortressHp = 0;
    int32_t emptyFortressAttackScore = 0;
    int32_t offenseTryScore = 0;
    int32_t clearTimeScore = 0;
    float mercenarySummonCooltime = 0;
    int32_t maxHeroUseCount = 0;
    List<Ptr<GameResourceData>> mercenaryHireCosts = Empty;
    Ptr<SquadConstraint> squadConstraint;
    List<Ptr<RewardGenData>> offenseRewardGens = Empty;
    List<Ptr<GuildWarOccupyRewardData>> occupyRewardDatas = Empty;
    // Each number combines an ability with an amount, so it must not be compared with
    // ActorAbilityType directly.
    List<int32_t> extraBuffOps = Empty;
    float damageWeight = 0;
    float shieldWeight = 0;
    List<Ptr<GuildWarTimeBuffData>> timeBuffDatas = Empty;
    float decreaseHpRateAfterBattle = 0;
    List<Ptr<GuildWarSeasonData>> seasons = Empty;
    List<Ptr<GuildFortressUnitData>> units = Empty;
    int32_t opponentNumUpper = 0;
    int32_t opponentNumLower = 0;
    float opponentSearchRange = 0;
    List<Ptr<RankRewardData>> rankRewardDatas;
    List<Ptr<RankRewardData>> higherRankRewardDatas;
    List<Ptr<RankRewardData>> guildRankRewardDatas;

    GuildWarBalanceData();
    static const RecordType Type;

    const GuildWarSeasonData* GetCurrentSeason(int64_t tick) const;
    const GuildWarSeasonData* FindSeason(int32_t season) const;
    const GuildFortressUnitData* FindUnit(int32_t type) const;
    /// Whether a fortress has the heroes that a defence needs.
    bool IsAssignable(const GuildWarFortressSchema* fortress) const;
    /// Any mercenary, by chance; null when there is none.
    const GuildFortressUnitData* GetRandomMercenary() const;
    /// Of an offense: what the cleared areas and their times are worth, and the enemies slain in the one that was not cleared.
    int32_t CalcScore(int32_t season, int32_t type, const List<float>& clearTimes, int32_t enemyNumInCurArea,
                      int32_t killNumInCurArea) const;
    /// In percent.
    int32_t CalcDefRate(int32_t season, int32_t type, int32_t score) const;
    /// Null when there is nothing for that rank.
    List<Ptr<RewardGenData>> GetOccupyRewardGens(int32_t type, int32_t rank, int32_t total) const;
    List<Ptr<GameResourceData>> MakeOccupyRewards(int32_t randSeed, int32_t type, int32_t rank, int32_t total) const;
    List<Ptr<GameResourceData>> MakeOffenseRewards(int32_t randSeed) const;
    List<Ptr<RewardGenData>> GetRankRewards(int32_t rank, int32_t totalRank) const;
    List<Ptr<RewardGenData>> GetGuildRankRewards(int32_t rank, int32_t totalRank) const;
    // The only method here that changes the balance data; the others are const.
    void AddTimeBuff(int32_t areaId, float time, List<int32_t> extraBuffOps);
};

struct GuildCreateBalanceData {
    List<Ptr<GameResourceData>> costs = Empty;
    int32_t requiredTeamLevel = 0;
    int64_t cooldown = 0;
    int32_t minDescLength = 0;
    int32_t maxDescLength = 0;
    int32_t minNoticeLength = 0;
    int32_t maxNoticeLength = 0;

    static const RecordType Type;
};

// Four cooldowns for two questions: whether the member was banned or left, and whether the guild
// to join is the target guild or a normal one.
struct GuildRejoinBalanceData {
    int64_t bannedMemberRejoinTargetGuildCooldown = 0;
    int64_t bannedMemberRejoinNormalGuildCooldown = 0;
    int64_t leavedMemberRejoinTargetGuildCooldown = 0;
    int64_t leavedMemberRejoinNormalGuildCooldown = 0;

    static const RecordType Type;
};

// One row per position. The operands are double but the result is a whole number, so a fraction
// cannot survive the calculation.
struct GuildMaxMemberCountByPositionEquationData {
    int32_t position = 0;
    double levelOffset = 0;
    double mulOperand = 0;
    double addOperand = 0;

    static const RecordType Type;

    int32_t CalcMaxMemberCount(int32_t guildLevel) const;
};

// One row per command, with a set of GuildMemberPrivilegeTarget bits for each class of person who
// may give it. A value of 6, for instance, covers ViceMaster (2) and Member (4) but not Master
// (1). The initial 0 covers nobody.
struct GuildCommandPermissionData {
    String command;
    int32_t masterAllowTargets = 0;
    int32_t viceMasterAllowTargets = 0;
    int32_t memberAllowTargets = 0;
    int32_t unguildedAllowTargets = 0;

    static const RecordType Type;

    // The class is not a target bit: Master is 0 as a class and 1 as a target, so one must not be
    // cast to the other.
    int32_t AllowTargets(GuildMemberPrivilegeClass privilegeClass) const;
};

// What a mark costs to extend and for how long; the marks a guild owns are GuildMarkSchema
// entries.
struct GuildMarkData {
    int32_t type = 0;
    int32_t extendCost = 0;
    int64_t extendDuration = 0;

    static const RecordType Type;
};

struct GuildSquareData {
    int32_t type = 0;
    String sceneName;
    int32_t extendCost = 0;
    int64_t extendDuration = 0;

    static const RecordType Type;
};

struct GuildOrnamentData {
    int32_t type = 0;
    int32_t extendCost = 0;
    int64_t extendDuration = 0;

    static const RecordType Type;
};

struct GuildWarOccupyRewardData {
    // A list, so one reward row can serve several types.
    List<int32_t> types;
    List<Ptr<RankRewardData>> rankRewardDatas;

    static const RecordType Type;
};

struct GuildWarTimeBuffData {
    int32_t areaId = 0;
    float time = 0;
    List<int32_t> extraBuffOps;

    static const RecordType Type;
};

// One season with its opening plan, its level and its fortresses. GuildWarBalanceData keeps all
// seasons and looks them up by time or by number.
struct GuildWarSeasonData {
    int32_t season = 0;
    Ptr<PlanSchema> seasonOpenPlan;
    String levelName;
    int32_t maxBattleCount = 0;
    bool retriable = false;
    List<Ptr<GuildFortressData>> fortresses = Empty;
    List<int32_t> populations = Empty;

    static const RecordType Type;

    bool IsOpened(int64_t tick) const;
    const GuildFortressData* FindFortress(int32_t type) const;
};

struct GuildFortressUnitData {
    int32_t type = 0;
    // A GuildFortressUnitCategoryType. The initial 0 is Hero, as the enum has no entry for "none".
    int32_t category = 0;
    int32_t star = 1;
    int32_t raceType = 0;
    int32_t level = 0;
    int32_t grade = 0;
    int32_t cellWidth = 0;
    int32_t cellHeight = 0;
    float angleConstraint = -1.0f;
    int32_t population = 1;
    List<Ptr<GameResourceData>> costs = Empty;
    // Created by the constructor, with type None until data says otherwise.
    Ptr<GuildFortressUnitSensorData> sensor;

    GuildFortressUnitData();
    static const RecordType Type;
};

struct GuildInvitationSchema {
    String guildId = NilId;
    int64_t timestamp = 0;

    static const RecordType Type;
};

// The stored state of one guild. Members, applicants and leavers are separate lists of team ids
// with times, and further lists hold the ids by position.
struct GuildSchema {
    String _id = NilId;
    int64_t deletedAt = 0;
    int32_t openType = 0;
    String name = Empty;
    int64_t renamedAt = 0;
    String desc = Empty;
    String notice = Empty;
    int64_t gcoin = 0;
    int32_t mark = 0;
    List<Ptr<GuildMarkSchema>> marks = Empty;
    int32_t square = 0;
    List<Ptr<GuildSqrSchema>> squares = Empty;
    List<Ptr<GuildOrnamentSchema>> ornaments = Empty;
    int64_t accumExp = 0;
    List<int32_t> achievementSets = Empty;
    List<int32_t> achievements = Empty;
    int32_t joinReqTeamLv = 0;
    int32_t joinReqActorGrade = 0;
    int32_t joinReqActorGradeCnt = 0;
    String creatorId = NilId;
    String masterId = NilId;
    List<String> viceMasterIds = Empty;
    List<Ptr<GuildMemberSchema>> members = Empty;
    List<Ptr<GuildApplicantSchema>> appls = Empty;
    List<Ptr<GuildLeaverSchema>> leavers = Empty;
    // Nine numbered lists of ids, as many as there are positions after None in
    // GuildMemberPosition.
    List<String> posIds1 = Empty;
    List<String> posIds2 = Empty;
    List<String> posIds3 = Empty;
    List<String> posIds4 = Empty;
    List<String> posIds5 = Empty;
    List<String> posIds6 = Empty;
    List<String> posIds7 = Empty;
    List<String> posIds8 = Empty;
    List<String> posIds9 = Empty;
    List<Ptr<GuildRaidStatSchema>> raidStats = Empty;
    // From here to _raidStats, each field has the type of the one without the underscore, and the
    // record description marks it CompiledOnly. A change to one of the pair's types concerns the
    // other as well.
    List<String> _viceMasterIds = Empty;
    List<Ptr<GuildMemberSchema>> _members = Empty;
    List<String> _posIds1 = Empty;
    List<String> _posIds2 = Empty;
    List<String> _posIds3 = Empty;
    List<String> _posIds4 = Empty;
    List<String> _posIds5 = Empty;
    List<String> _posIds6 = Empty;
    List<String> _posIds7 = Empty;
    List<String> _posIds8 = Empty;
    List<String> _posIds9 = Empty;
    List<Ptr<GuildRaidStatSchema>> _raidStats = Empty;

    // Not named in the RECORD line, so it does not travel with the record and has to be set
    // separately.
    int32_t lastSeasonGuildWarRank = 0;  // below 1: none. Told by the guild's synchronisation.

    /// Some descriptions are the guild's own words, some are ready-made and read in every language.
    String GetLocalizedDesc() const;

    static const RecordType Type;
};

struct GuildSquareSchema {
    String guildId = NilId;
    int32_t type = 0;
    // The order matters to Equals: the same places in another order make a different square.
    List<Ptr<GuildSquarePlaceSchema>> places = Empty;

    /// Also the same order.
    bool Equals(const GuildSquareSchema& other) const;

    static const RecordType Type;
};

struct GuildFortressData {
    int32_t type = 0;
    int32_t hp = 0;
    int32_t sprType = 0;
    List<int32_t> areaClearScores = Empty;
    int32_t maxGainableScore = 0;

    static const RecordType Type;
};

// Has room for both shapes at once; type tells whether the sensor is a Sector, a Rect or None.
struct GuildFortressUnitSensorData {
    int32_t type = 0;
    float sectorAngle = 0;
    float sectorRadius = 0;
    float forwardOffset = 0;
    float rectWidth = 0;
    float rectHeight = 0;

    static const RecordType Type;
};

struct GuildMarkSchema {
    int32_t type = 0;
    int32_t cnt = 0;
    int64_t expireTime = 0;

    static const RecordType Type;
};

// Has no count, unlike marks and ornaments: a square is owned with an expiry time only.
struct GuildSqrSchema {
    int32_t type = 0;
    int64_t expireTime = 0;

    static const RecordType Type;
};

struct GuildOrnamentSchema {
    int32_t type = 0;
    int32_t cnt = 0;
    int64_t expireTime = 0;

    static const RecordType Type;
};

struct GuildMemberSchema {
    String teamId = NilId;
    int64_t timestamp = 0;

    static const RecordType Type;
};

struct GuildApplicantSchema {
    String teamId = NilId;
    int64_t timestamp = 0;

    static const RecordType Type;
};

// Kept after a member is gone, with its own rejoinAllowTime, so the time stands in the entry
// itself and need not be worked out from the cooldowns again.
struct GuildLeaverSchema {
    String teamId = NilId;
    int64_t timestamp = 0;
    bool banned = false;
    int64_t rejoinAllowTime = 0;

    static const RecordType Type;
};

struct GuildRaidStatSchema {
    int32_t type = 0;
    int32_t successCnt = 0;

    static const RecordType Type;
};

struct GuildSquarePlaceSchema {
    int32_t id = 0;
    // A GuildOrnamentType, not a GuildSquareType: the type of the square itself is in
    // GuildSquareSchema.
    int32_t type = 0;
    int32_t rot = 0;

    static const RecordType Type;
};

}  // namespace game
