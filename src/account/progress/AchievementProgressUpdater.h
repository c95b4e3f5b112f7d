#pragma once

#include "data/AchievementRecords.h"
#include "engine/object/Event.h"

namespace game {

class MersenneTwister;
struct AchievementStep;
struct GameResourceData;
struct GuildSchema;
struct TeamSchema;

/// When, and for whom, progress is counted.
struct AchievementProgressUpdaterParam {
    int32_t curTeamLevel = 0;
    int32_t curGuildLevel = 0;  // filled in by updates of a guild
    int64_t curServerTick = 0;
    bool doValidation = true;  // a rewritten list that breaks the rules of progress is dropped, and the old one kept
    AchievementTargetType TargetType = AchievementTargetType::Team;  // whose sets begin their periods; set by updates
};

struct AchievementProgressUpdaterParamMaker {
    /// For the account that is signed in.
    static AchievementProgressUpdaterParam MakeDefaultParam(int64_t serverTick);
    static AchievementProgressUpdaterParam MakeLoginTeamParam(const TeamSchema& team, int64_t serverTick);
};

/// Something that happened and counts for achievements of one type: what it was about, then how much.
struct AchievementUpdater {
    AchievementType reqType = AchievementType::None;
    int32_t values[4] = {};

    /// The progress list of its type with the event counted in.
    List<int32_t> cmd(const List<int32_t>& setStates, const List<int32_t>& progress, const AchievementProgressUpdaterParam& param) const;
};

/// What has been done to a list, and so what may differ.
enum class AchievementUpdateType { Reset, Normal, Clear };

/// Keeps the progress of achievements current between two answers of the server, which counts by the same rules.
///
/// Progress lists hold pairs in the order of achievement ids (see AchievementContSchemaUtil). Lists of sets hold five numbers
/// a set: its type, the start of the period that was last begun, and the time of its first record, both in two halves.
class AchievementProgressUpdater {
public:
    static inline Event<> onBeginUpdateCmds;
    static inline Event<int32_t> onCompleteAchievement;  // its id, when progress reaches the target; the reward still waits
    static inline Event<> onEndUpdateCmds;

    // ---- updates ----
    /// Begins the periods that are due, then counts. Without updaters only the former.
    static void UpdateCmds(TeamSchema& team, const List<AchievementUpdater>& updaters, AchievementProgressUpdaterParam param);
    static void UpdateCmd(TeamSchema& team, const AchievementUpdater& updater, const AchievementProgressUpdaterParam& param);
    static void UpdateGuildCmds(GuildSchema& guild, const List<AchievementUpdater>& updaters, AchievementProgressUpdaterParam param);
    static void UpdateGuildCmd(GuildSchema& guild, const AchievementUpdater& updater, const AchievementProgressUpdaterParam& param);

    /// What applying costs and rewards has reported.
    static List<AchievementUpdater> FromSteps(const List<AchievementStep>& steps);

    /// The team's list for one type, made when there was none.
    static Ptr<AchievementContSchema> GetOrAddCont(TeamSchema& team, AchievementType type);

    // ---- progress lists: each answers a new one ----
    /// Counts in all achievements of the type that are open now. A list that would lose progress stays as it was.
    using ProgressChecker = Func<int64_t(int32_t progress, const AchievementData&)>;
    static List<int32_t> ForEachAchievementDatas(const List<int32_t>& setStates, const List<int32_t>& progress,
                                                 AchievementType achievementType, const AchievementProgressUpdaterParam& param,
                                                 const ProgressChecker& checker);
    /// Begins the periods that are due: their sets start again.
    static void ResetAchievementsByTime(const List<int32_t>& setStates, const List<int32_t>& progress,
                                        const AchievementProgressUpdaterParam& param, List<int32_t>& newSetStates,
                                        List<int32_t>& newProgress);
    /// Without what counted sign-ins outside their time.
    static List<int32_t> UpdateResetLoginCountByTime(const List<int32_t>& progress, const AchievementProgressUpdaterParam& param);
    static List<int32_t> RemoveAchievementsBySetType(const List<int32_t>& progress, int32_t setType);
    static List<int32_t> ResetAchievementsByAids(const List<int32_t>& progress, const List<int32_t>& aids,
                                                 const AchievementProgressUpdaterParam& param);
    /// The reward was taken. Null when there is none to take.
    static List<int32_t> CompleteAchievementById(int32_t aid, const List<int32_t>& progress, const AchievementProgressUpdaterParam& param);
    /// Whether the second lists may follow from the first.
    static bool ValidateAchievementListTuple(const List<int32_t>& inputSetStates, const List<int32_t>& outputSetStates,
                                             const List<int32_t>& inputProgress, const List<int32_t>& outputProgress,
                                             AchievementType achievementType, int32_t completeAid, AchievementUpdateType updateType,
                                             const List<int32_t>& removeTargetAids, const AchievementProgressUpdaterParam& param);

    // ---- questions ----
    static bool CheckLimit(const AchievementData& data, const AchievementProgressUpdaterParam& param);
    /// An event's set counts only while it runs for this player.
    static bool CheckSetLimit(const List<int32_t>& setStates, const AchievementSetData& setData,
                              const AchievementProgressUpdaterParam& param);
    static int32_t CheckTargetProgress(int64_t count, const AchievementData& data);
    static int64_t FindAchievementSetResetTime(const List<int32_t>& setStates, int32_t setType);
    static int64_t FindAchievementSetStartTime(const List<int32_t>& setStates, int32_t setType);
    /// See AchievementContSchemaUtil; with progress 0 when the list has none.
    static int64_t GetAchievement(const List<int32_t>& progress, const AchievementData& data);
    /// Null for an unknown achievement.
    static List<Ptr<GameResourceData>> MakeAchievementRewardById(int32_t aid, MersenneTwister& random);

    // ---- what counts ----
#define COUNTS(type, maker) \
    static AchievementUpdater maker(int32_t count) { return {AchievementType::type, {count}}; }
    COUNTS(NormalBattleCount, CreateNormalBattleCountCmd)
    COUNTS(HardBattleCount, CreateHardBattleCount)
    COUNTS(EquipEnchantCount, CreateEquipEnchantCount)
    COUNTS(ActorEnchantCount, CreateActorEnchantCount)
    COUNTS(ActorLevelUpCount, CreateActorLevelUpCount)
    COUNTS(UsedExpPotionCount, CreateUsedExpPotionCount)
    COUNTS(LoginCount, CreateLoginCount)
    COUNTS(TotalMonsterKillCount, CreateTotalMonsterKillCount)
    COUNTS(NormalMonsterKillCount, CreateNormalMonsterKillCount)
    COUNTS(EliteMonsterKillCount, CreateEliteMonsterKillCount)
    COUNTS(ActorSkillLevelUpCount, CreateActorSkillLevelUpCount)
    COUNTS(TotalAlchemyCount, CreateTotalAlchemyCount)
    COUNTS(TotalCookCount, CreateTotalCookCount)
    COUNTS(TotalEquipCraftCount, CreateTotalEquipCraftCount)
    COUNTS(TotalItemDisassembleCount, CreateTotalItemDisassembleCount)
    COUNTS(UsedEnergyCount, CreateUsedEnergyCountCmd)
    COUNTS(UsedGoldCount, CreateUsedGoldCountCmd)
    COUNTS(UsedCrystalCount, CreateUsedCrystalCountCmd)
    COUNTS(TotalWorldBossVictoryCount, CreateTotalWorldBossVictoryCount)
    COUNTS(TotalChessChallengeCount, CreateTotalChessChallengeCount)
    COUNTS(TotalChessVictoryCount, CreateTotalChessVictoryCount)
    COUNTS(UsedChessFreeCoinCount, CreateUsedChessFreeCoinCountCmd)
    COUNTS(UsedChessPaidCoinCount, CreateUsedChessPaidCoinCountCmd)
    COUNTS(LevelUpChessActorCount, CreateLevelUpChessActorCount)
    COUNTS(TotalChessActorKillCount, CreateTotalChessActorKillCount)
    // reached
    COUNTS(TotalFriendCount, CreateTotalFriendCount)
    COUNTS(GuildMemberWeeklyAchievementScoreAmount, CreateGuildMemberWeeklyAchievementScoreAmount)
    COUNTS(TeamLevel, CreateTeamLevel)
    COUNTS(GuildLevel, CreateGuildLevel)
#undef COUNTS

#define HAPPENS(type) \
    static AchievementUpdater Create##type() { return {AchievementType::type, {1}}; }
    HAPPENS(EquipUpgradeCount)
    HAPPENS(EquipRefineCount)
    HAPPENS(NormalFlagPvpChallengeCount)
    HAPPENS(NormalFlagPvpVictoryCount)
    HAPPENS(TotalLoginCount)
    HAPPENS(TotalAdventureBattleCount)
    HAPPENS(TotalMissionBattleCount)
    HAPPENS(TotalSpecialQuestCompleteCount)
    HAPPENS(TotalRaidVictoryCount)
    HAPPENS(GrandFlagPvpChallengeCount)
    HAPPENS(GrandFlagPvpVictoryCount)
    HAPPENS(TotalSubAreaRepeatStageClearCount)
#undef HAPPENS

#define COUNTS_FOR(type, subject) \
    static AchievementUpdater Create##type(int32_t subject, int32_t n) { return {AchievementType::type, {subject, n}}; }
    COUNTS_FOR(MissionBattleCount, missionType)
    COUNTS_FOR(MonsterKillCount, raceType)
    COUNTS_FOR(ShopBuyCost, costType)
    COUNTS_FOR(TotalStarInAreaCount, areaId)
    COUNTS_FOR(GainedItemCount, itemType)
    COUNTS_FOR(PointBuyCount, pointType)
    COUNTS_FOR(AlchemyCount, itemType)
    COUNTS_FOR(CookCount, itemType)
    COUNTS_FOR(GotchaPick, gotchaId)
    COUNTS_FOR(BuyAtShopCount, shopType)
    // reached by a hero
    COUNTS_FOR(ActorGrade, race)
    COUNTS_FOR(ActorAwakeningLevel, race)
    COUNTS_FOR(ActorLevel, race)
    COUNTS_FOR(ActorHiredCount, race)
#undef COUNTS_FOR

#define HAPPENS_FOR(type, subject) \
    static AchievementUpdater Create##type(int32_t subject) { return {AchievementType::type, {subject, 1}}; }
    HAPPENS_FOR(TotalActorGradeCount, grade)
    HAPPENS_FOR(ArenaBattleCount, arenaGameCategory)
    HAPPENS_FOR(NormalFlagPvpVictoryCountForActor, raceType)
    HAPPENS_FOR(SpecialQuestCompleteCount, specialQuestPackType)
    HAPPENS_FOR(TotalMissionSetClearCount, setType)
    HAPPENS_FOR(TotalActorAwakeningLevelCount, level)
    HAPPENS_FOR(GrandFlagPvpVictoryCountForActor, raceType)
    HAPPENS_FOR(CompletedAchievementCount, aid)
#undef HAPPENS_FOR

#define THREE(type, a, b, c) \
    static AchievementUpdater Create##type(int32_t a, int32_t b, int32_t c) { return {AchievementType::type, {a, b, c}}; }
    THREE(WorldPointClear, areaId, order, count)
    THREE(WorldPointPerfectClear, areaId, order, count)
    THREE(MissionClear, missionType, degree, count)
    THREE(MonsterKillCountForActor, actorRaceType, monsterRaceType, count)
    THREE(WorldBossVictoryCount, season, difficulty, count)
    THREE(AllPassiveSkillLevelCount, raceType, prevLevel, curLevel)
    THREE(AllActiveSkillLevelCount, raceType, prevLevel, curLevel)
    THREE(ActorAttrLevel, actorRaceType, attrType, level)
#undef THREE

    static AchievementUpdater CreateTotalActorAttrLevelCount(int32_t attrType, int32_t level) {
        return {AchievementType::TotalActorAttrLevelCount, {attrType, level, 1}};
    }
    static AchievementUpdater CreateManorDefensePerfectClearCount(int32_t manorType, int32_t degree) {
        return {AchievementType::ManorDefensePerfectClearCount, {manorType, degree, 1}};
    }
    static AchievementUpdater CreateAdventureClearCountForActor(int32_t raceType, int32_t areaId, int32_t order) {
        return {AchievementType::AdventureClearCountForActor, {raceType, areaId, order, 1}};
    }
    static AchievementUpdater CreateMissionClearCountForActor(int32_t raceType, int32_t missionType, int32_t degree) {
        return {AchievementType::MissionClearCountForActor, {raceType, missionType, degree, 1}};
    }
};

}  // namespace game
