/*
 * Lists the names of the enums and the fields of the record types that the header declares. RECORD
 * takes a type and its fields, and RECORD_OF also names the base, BalanceData. HOLDS ties a plain
 * int32_t field to the enum whose values it carries; hideType needs none, since its own type is
 * the enum. Members that are worked out rather than stored, such as the index of
 * AchievementBalanceData and the _setData of AchievementData, are not listed. A field added to a
 * struct has to be added here as well to be part of its record.
 */
#include "data/AchievementRecords.h"

#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// These lists give names without numbers; the numbers, with their gaps, stand in the header, so
// both places must be changed together. An entry in parentheses pairs an enumerator with a
// different text: SoulEnchantCount goes by __SoulEnchantCount, and the text, not the C++ name, is
// what has to stay in step with the data. RECORD_ENUM_NAMED does the same for a whole enum,
// because HuntersNotebookConditionData.Operation has a dot, which no C++ identifier can contain.
RECORD_ENUM(AchievementHideType, Always, DontHide, BeforeComplete, AfterComplete, BeforeAndAfterComplete)
RECORD_ENUM(AchievementLimitType, None, TeamLevel, TimeRange, GuildLevel)
RECORD_ENUM(AchievementSetEventType, None, Range, Daily)
RECORD_ENUM(AchievementSetType, None, DailyAchievement, WeeklyAchievement, AdventureAchievement, ActorAchievement, Reserved_1, Reserved_2,
            TutorialReward, HiddenAchievement, Reward, GrowingAchievement, ActorChallengeAchievement, GuildMemberWeeklyAchievement,
            GuildMemberAchievement, GuildAchievement, EventAchievement_Start, Event_Test, Event_2019Summer, Event_AntheaGrow,
            Event_2019Autumn, Event_Danverry_Grow, Event_Edward_Grow, Event_FullMoon, Event_SpringHunt, Event_Mark_Grow,
            Event_2020_TacticsCnt, Event_2020_Sakura, Event_2020_Tactics_A, Event_2020_Tactics_B, Event_2020_Tactics_C, Event_TacticsReward,
            Event_2020_05_Tactics, Event_Damaris_Grow, Event_TrainingCamp, Event_2020_05_TacticsCrystal, Event_2020_06_T6Gotcha,
            Event_2020_07_Ella, Event_2020_07_T6Armor, Event_2020_08_T6ExcWeapon, Event_2020_10_Halloween, Event_2020_11_T6Armor,
            Event_2020_11_Ella, Event_2020_12_TrainingCamp, Event_2021_01_Ella, Event_2021_01_T6Armor, DailyAchievementEvent_Start,
            DailyAchievementEvent_1, DailyAchieve_2, DailyAchieve_3, DailyAchieve_4, DailyAchieve_5, DailyAchieve_6, DailyAchieve_7,
            DailyAchieve_8, DailyAchieve_9)
RECORD_ENUM(AchievementTargetType, Team, Guild)
RECORD_ENUM(AchievementType, None, NormalBattleCount, HardBattleCount, MissionBattleCount, WorldPointClear, WorldPointPerfectClear,
            MissionClear, GotchaPick, TotalActorGradeCount, (SoulEnchantCount, "__SoulEnchantCount"),
            (SoulUpgradeCount, "__SoulUpgradeCount"), EquipEnchantCount, EquipUpgradeCount, EquipRefineCount, ActorEnchantCount,
            CompletedAchievementCount, (BoxOpenCount, "__BoxOpenCount"), MonsterKillCount, NormalFlagPvpChallengeCount,
            NormalFlagPvpVictoryCount, BuyAtShopCount, (NotUsed_1, "__NotUsed_1"), ActorLevel, ShopBuyCost, ActorLevelUpCount,
            TotalStarInAreaCount, GainedItemCount, UsedExpPotionCount, LoginCount, Reward, (UsedExplorerApCount, "__UsedExplorerApCount"),
            TotalMonsterKillCount, NormalMonsterKillCount, EliteMonsterKillCount, (InfinitySweepCount, "__InfinitySweepCount"),
            ArenaBattleCount, ActorSkillLevelUpCount, TeamLevel, (NotUsed_2, "__NotUsed_2"), PointBuyCount,
            (ExplorerStartCount, "__ExplorerStartCount"), TotalLoginCount, TotalAdventureBattleCount, TotalMissionBattleCount, ActorGrade,
            MonsterKillCountForActor, (NotUsed_4, "__NotUsed_4"), NormalFlagPvpVictoryCountForActor, ActorAwakeningLevel, ActorAttrLevel,
            TotalSpecialQuestCompleteCount, SpecialQuestCompleteCount, TotalAlchemyCount, AlchemyCount, TotalCookCount, CookCount,
            TotalRaidVictoryCount, (NotUsed_3, "__NotUsed_3"), GrandFlagPvpChallengeCount, GrandFlagPvpVictoryCount,
            TotalSubAreaRepeatStageClearCount, TotalMissionSetClearCount, TotalEquipCraftCount, TotalItemDisassembleCount, TotalFriendCount,
            TotalActorAwakeningLevelCount, TotalActorAttrLevelCount, AllPassiveSkillLevelCount, AllActiveSkillLevelCount, GuildLevel,
            ActorHiredCount, GrandFlagPvpVictoryCountForActor, AdventureClearCountForActor, MissionClearCountForActor,
            ManorDefensePerfectClearCount, GuildMemberWeeklyAchievementScoreAmount, (NotUsed_6, "__NotUsed_6"), (NotUsed_7, "__NotUsed_7"),
            (NotUsed_5, "__NotUsed_5"), WorldBossVictoryCount, UsedEnergyCount, UsedGoldCount, UsedCrystalCount, TotalWorldBossVictoryCount,
            TotalChessChallengeCount, TotalChessVictoryCount, UsedChessFreeCoinCount, UsedChessPaidCoinCount, LevelUpChessActorCount,
            TotalChessActorKillCount)
RECORD_ENUM_NAMED(HuntersNotebookConditionData_Operation, "HuntersNotebookConditionData.Operation", EqualTo, NotEqualTo, LessThan,
                  LessThanOrEqualTo, GreaterThanOrEqualTo, GreaterThan)
RECORD_ENUM(HuntersNotebookConditionType, None, Difficulty, WarriorCount, SupporterCount, SpecialistCount, AssassinCount, MaleCount,
            FemaleCount, MercenaryCount, ClearCount, HelpCount, BonusScore, ClearTime, TotalHealedCount, TotalAttackedCount,
            TotalEvadeCount, TotalCriticalCount, TotalShoveCount, TotalDownCount, TotalDamageDealt, TotalDamageTaken, TotalHeal, KillCount,
            ConditionCount, AttackedCount, ShoveCount, MaxDamageDealt)
RECORD_ENUM(HuntersNotebookPageState, InProgress, WaitComplete, Completed)
RECORD_ENUM(MedalCategoryType, None, WorldBoss, FlagPvp, SurvivalPvp, ActorRank)
RECORD_ENUM(UnlockCondType, TeamLevel, QuestComplete, ActorCount, RaidOpen)
RECORD_ENUM(UnlockId, None, ActorLevelUp, ActorEnchant, ActorSkill, ActorEvolve, ActorAttr, ActorAwaken, (Soul, "__Soul"), Equip, Rune,
            ElStone, Pet, WandererShop, Achievement, FlagPvpNormal, FlagPvpGrand, (Explorer, "__Explorer"), Raid, (Infinity, "__Infinity"),
            Mission, Dominion, Guild, AdventMission, TeamSkill, GotchaShop, RepeatQuest, DailyReward, Inn, EquipCraft, EquipEnchant,
            HonorShop, Alchemy, Meal, (ActorCardShop, "__ActorCardShop"), SpecialQuest, ManorDefense, WorldBoss, SurvivalPvp, RozoSupport,
            Expedition, Chess, BattleBreakInto)

RECORD_OF(AchievementBalanceData, BalanceData, achievementSetDatas, chessEventAchievementSetTypes)
RECORD_OF(UnlockBalanceData, BalanceData, unlockDatas)
RECORD_OF(HuntersNotebookBalanceData, BalanceData, list)
RECORD_OF(MedalBalanceData, BalanceData, keepTime, resetPlan, datas)
RECORD(AchievementSetData, HOLDS(type, AchievementSetType), HOLDS(target, AchievementTargetType), achievementDatas, resetPlan,
       achievementGroups, HOLDS(eventType, AchievementSetEventType), imageUrl, rangeEventExpireTimeAfterStart, dailyEventJoinStartTime,
       dailyEventJoinEndTime, dailyEventRewardDatas)
RECORD(UnlockData, HOLDS(id, UnlockId), cond)
RECORD(HuntersNotebookData, type, pages)
RECORD(MedalData, HOLDS(category, MedalCategoryType), grades)
RECORD(AchievementContSchema, teamId, HOLDS(type, AchievementType), achieves)
RECORD(UnlockSchema, HOLDS(unlockId, UnlockId), isUnlocked)
RECORD(HuntersNotebookSchema, teamId, type, pages)
RECORD(MedalSchema, type, rank, expires)
RECORD(DailyAchievementEventSchema, teamId, HOLDS(setType, AchievementSetType), completedCnt, gainedRewards)
RECORD(AchievementData, HOLDS(type, AchievementType), aid, limits, cond, rewardGens, groupIdx, inGroupIdx, hideType, googleGameAid,
       gameCenterAid)
RECORD(DailyAchievementEventRewardData, completedCount, rewardGen)
RECORD(UnlockCondData, HOLDS(type, UnlockCondType), reqTeamLevel, raidType, questName, actorCount)
RECORD(HuntersNotebookPageData, page, rewardGens, conditions)
RECORD(MedalGradeData, grade, reqRank)
RECORD(HuntersNotebookPageSchema, no, HOLDS(state, HuntersNotebookPageState))
RECORD(AchievementLimitData, HOLDS(type, AchievementLimitType), teamLevel, guildLevel, timeRangePlan)
RECORD(AchievementCondData, count, subCount, itemType, level, areaId, order, degree, missionType, raidType, raceType, subRaceType, attrType,
       costType, setType, manorType, season, amount, sec, completedAchievementIds, gotchaIds, items, grade, arenaGameCategoryType,
       pointType, shopTypes, specialQuestPackType)
RECORD(HuntersNotebookConditionData, HOLDS(type, HuntersNotebookConditionType), condition,
       HOLDS(op, HuntersNotebookConditionData_Operation), compareTo)

}  // namespace game
