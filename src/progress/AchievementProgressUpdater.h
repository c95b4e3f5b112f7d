#pragma once

#include "data/AchievementRecords.h"
#include "engine/object/Event.h"

namespace game {

struct AchievementStep;
struct GuildSchema;
struct TeamSchema;

/// When, and for whom, progress is counted.
struct AchievementProgressUpdaterParam {
    int32_t curTeamLevel = 0;
    int32_t curGuildLevel = 0;  // filled in by updates of a guild
    int64_t curServerTick = 0;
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
};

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

    // ---- progress lists ----
    /// Counts in one list. A list that would lose progress stays as it is.
    static void Apply(const AchievementUpdater& updater, const List<int32_t>& setStates, List<int32_t>& progress,
                      const AchievementProgressUpdaterParam& param);
    /// Begins the due periods of the sets of one kind of owner; answers the types of the sets that start again.
    static List<int32_t> ResetAchievementSetsByTime(AchievementTargetType target, List<int32_t>& setStates,
                                                    const AchievementProgressUpdaterParam& param);
    /// Drops what belongs to these sets, and what counted sign-ins outside their time.
    static void RemoveAchievementsBySetTypes(List<int32_t>& progress, const List<int32_t>& setTypes,
                                             const AchievementProgressUpdaterParam& param);
    static void ResetAchievementsByAids(List<int32_t>& progress, const List<int32_t>& aids);
    /// The reward was taken. False, and nothing changes, when there is none to take.
    static bool CompleteAchievementById(int32_t aid, List<int32_t>& progress);

    // ---- questions ----
    static bool CheckLimit(const AchievementData& data, const AchievementProgressUpdaterParam& param);
    static int64_t FindAchievementSetResetTime(const List<int32_t>& setStates, int32_t setType);
    static int64_t FindAchievementSetStartTime(const List<int32_t>& setStates, int32_t setType);
    /// An event set that is over, or whose period hasn't begun for this player.
    static bool IsOutOfDate(const AchievementSetData& set, const List<int32_t>& setStates, int64_t now);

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
