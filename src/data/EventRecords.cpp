/*
 * Describes the event records to the record system: which fields each has, which base it extends
 * and which enum a numeric field stands for. HOLDS ties an int32_t field to its enum, whose names
 * come from the RECORD_ENUM lists at the top. A field that is added to a struct in the header has
 * to be named here too, or the record system doesn't learn of it. The plan and reward headers are
 * included because many fields point to PlanSchema and RewardGenData, which EventRecords.h only
 * declares.
 */
#include "data/EventRecords.h"

#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// The entries repeat the enumerators of the header, so a new event type has to be added in both
// places. SpecialDailyRewardCondType and SeasonPassDailyActionType get no names; accordingly
// condType in SpecialDailyRewardCondData is listed as a plain number. The same goes for type in
// SpecialDailyRewardSchema, SpecialGrowRewardSchema and JumpingEventSchema, whereas
// SeasonPassSchema has HOLDS.
RECORD_ENUM(JumpingEventCondType, None, TeamLevel, WorldPointClear)
RECORD_ENUM(JumpingEventType, None, JumpingEvent_01)
RECORD_ENUM(SpecialDailyRewardType, NewBacknangEvent, WellComeBackEvent, NormalPlanEvent, WorldCupEvent, SummerEvent, Season2_NewBacknang,
            Season2_WellComeBack, Season2_Normal, CollegeTestEvent, AsiaOpen_NewBacknang, AsiaOpen_WellComeBack, JapanOpen_2019_06,
            JapanOpen_2019_07, JapanOpen_2019_08, JapanOpen_2019_FullMoon, JapanOpen_2019_Halloween, Daily_2019_PetCoin,
            Daily_2019_11_SetArmor, Daily_2019_12_Xmas, Daily_2020_01_NewYear, Daily_2020_01_LunarYear, Daily_2020_02_Valentine,
            Daily_2020_03_WhiteDay, Daily_2020_04_Sakura, Daily_2020_04_Redgem, Daily_2020_05_PetCoin, Daily_2020_05_TacticsNewSummon,
            Daily_2020_05_GreenGem, Daily_2020_06_Charum, Daily_2020_06_TacticsActor, Daily_2020_06_T4TacticsActor, Daily_2020_07_RedGem,
            Daily_2020_07_GreenGem, Daily_2020_07_Elium, Daily_2020_08_T4TacticsActor, Daily_2020_08_Tactics, Daily_2020_09_Tovik,
            Daily_2020_10_TacticsCoin, Daily_2020_10_HappyHalloween, Daily_2020_11_TacticsCoin, Daily_2020_11_Charum,
            Daily_2020_12_TacticsCoin, Daily_2020_12_Christmas, Daily_2021_01_Newyear, Daily_2021_01_Tovik)
RECORD_ENUM(SpecialGrowRewardType, Japan_Reservation, Season3_GrowReward)

RECORD_OF(DailyRewardBalanceData, BalanceData, rewards, dailyRewardPlan)
RECORD_OF(SpecialDailyRewardBalanceData, BalanceData, dailyRewardPlan, specialDailyRewardDatas, groups, specialGrowRewardDatas)
RECORD_OF(SeasonPassBalanceData, BalanceData, seasonPassDatas)
RECORD_OF(JumpingEventBalanceData, BalanceData, jumpingEventDatas)
RECORD(SpecialDailyRewardData, HOLDS(type, SpecialDailyRewardType), groupsIdx, inGroupIdx, imageUrl, periodPlan, expireTimeAfterStart,
       condData, rewards)
RECORD(SpecialDailyRewardGroupData, types)
RECORD(SpecialGrowRewardData, HOLDS(type, SpecialGrowRewardType), growRewardUnits, periodPlan, expireTimeAfterStart, imageUrl)
RECORD(SeasonPassData, HOLDS(type, SeasonPassType), plan, reqPtForRankUp, rewardDatas, ptPerEnergyCostAction, maxUsedEnergyActionCnt,
       ptPerMissionVictoryAction, maxMissionVictoryActionCnt, ptPerRaidVictoryAction, maxRaidVictoryActionCnt, ptPerWorldBossVictoryAction,
       maxWorldBossVictoryActionCnt, ptPerFlagPvpBattleAction, maxFlagPvpBattleActionCnt, ptPerChessEnemyKillAction,
       maxChessEnemyKillActionCnt, actionResetPlan, rankUpCrystalCostMax, imageUrl, cashShopProductId)
RECORD(JumpingEventData, HOLDS(type, JumpingEventType), periodPlan, actorGrade, actorLevel, actorEncLevel, actorAwkLevel, unitDatas,
       equipSetDatas, imageUrl, expireTimeAfterStart)
RECORD(SpecialDailyRewardSchema, _id, teamId, type, cnt, startTime, lastTime)
RECORD(SpecialGrowRewardSchema, _id, teamId, type, growRewarded, startTime)
RECORD(SeasonPassSchema, teamId, HOLDS(type, SeasonPassType), pt, isUnlocked, gainedRewardIdxs, energyCostActCnt, missionVictoryActCnt,
       raidVictoryActCnt, worldBossVictoryActCnt, flagPvpBattleActCnt, chessEnemyKillActCnt, lastDailyActResetTime)
RECORD(JumpingEventSchema, _id, teamId, type, startTime, rewarded)
RECORD(SpecialDailyRewardCondData, condType, days, startDateTime, endDateTime, level)
SpecialGrowRewardUnitData::SpecialGrowRewardUnitData() : condData(std::make_shared<SpecialGrowRewardCondData>()) {}
// A unit made by the constructor above already has an empty condition with condType, var1 and var2
// at 0, so condData isn't null from the start. JumpingEventUnitData has no such constructor and
// begins without one.
RECORD(SpecialGrowRewardUnitData, idx, condData, rewardGens)
RECORD(SeasonPassRewardData, reqRank, isPremium, rewardGen)
RECORD(JumpingEventUnitData, idx, condData)
RECORD(JumpingEventEquipSetData, raceType, rewardGens)
RECORD(SpecialGrowRewardCondData, condType, var1, var2)
RECORD(JumpingEventCondData, HOLDS(condType, JumpingEventCondType), var1, var2)

}  // namespace game
