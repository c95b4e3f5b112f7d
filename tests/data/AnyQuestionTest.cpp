/*
 * Calls the methods of the rule tables with extreme numbers, first on empty tables and then on
 * those of GameData::World(). AskAll puts one value wherever a number goes, at times beside
 * ordinary fixed ones, and drops the answers. The calls are strung together with commas, which run
 * from left to right, so a crash points to the first call that could not cope. The tables are
 * reached through functions such as ItemRows(), while the GameData object made by the test stays
 * alive around the calls.
 */
#include "core/MersenneTwister.h"
#include "data/AchievementRecords.h"
#include "data/AdventureRecords.h"
#include "data/ArenaRecords.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/ExpRecords.h"
#include "data/ForgeRecords.h"
#include "data/GameType.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/MinigameRecords.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

/// Asks every rule about `v`, in every place where a number goes. Nothing to expect: no answer may crash, hang or divide by zero.
void AskAll(int32_t v) {
    // The same seed for each call of AskAll, so a failure comes back with the same draws.
    MersenneTwister random(1);
    {
        const ItemBalanceData& d = ItemRows();
        ItemSchema item;
        item.type = item.rarity = item.grade = item.level = item.exp = item.count = v;
        // The list also holds a null pointer, so methods that add up materials have to cope with a
        // missing item.
        const List<Ptr<ItemSchema>> items{std::make_shared<ItemSchema>(item), nullptr};
        d.GetMaxGradeByRarity(v), d.FindEnchantMaxLevel(v, v), d.FindSellPrice(v, v), d.GetBagIdByItemType(v), d.CalcBagSize(v, v);
        d.GetBagExtendCost(v), d.GetMaxStackableCnt(v), d.IsCompoundCollectionItemInCategory(v, v), d.FindCostumeShopProductData(v, v);
        d.FindCraftData(v), d.GetRuneCostByRarity(v), d.GetRuneSkillLevelRangeByRarity(v), d.GetTalismanSkillLevelRangeByRarity(v);
        d.GetBuffOpCount(v, v), d.FindBuffStepData(v), d.FindRarityStepData(v, v), d.GetTotalAbilityWeightByLevel(v);
        d.GetPotentialRange(v, v, v), d.CalcItemBuffOpPotentialRank(float(v)), d.CalcEnchantMaterialExpAmount(v, v, v, v);
        d.CalcEnchantTotalMaterialExpAmount(v, items), d.CalcEnchantGoldCost(v, v, v), d.CalcEnchantCostResult(items, v, v, v, v);
        d.FindEnchantMatMinGrade(v, v), d.CalcNewItemLevelAndExp(v, v, v, v, v, v), d.IsMaxEnchant(item), d.CanUpgradeItem(v, v, v);
        d.FindAlchemyAmountBonus(v, v), d.GetAlchemyImmediateCostCount(v), d.GetUnlockedAlchemySlotCount(v);
        d.GetUnlockedAlchemySlotLevel(v), d.FindItemDisassembleData(v), d.GetAlchemyTotalAmountBonus(AlchemySchema());
        // The leading arguments are ordinary here. With extremes everywhere an early check may end
        // a calculation; this way the value can travel further into it.
        d.CalcEnchantMaterialExpAmount(10, 0, 1, v), d.CalcNewItemLevelAndExp(10, 1, 1, v, v, v);
    }
    {
        const ActorBalanceData& d = ActorRows();
        ActorSchema hero;
        // The race stays fixed while grade and levels take the value, so a known hero with
        // impossible levels is asked about as well.
        hero.race = 3;
        hero.grade = hero.level = hero.encLevel = hero.awkLevel = v;
        d.CalcTotalBornAbility(ActorAbilityType::Stm, hero), d.GetMaxLevel(v), d.GetActorMaxEnchantLevel(v);
        d.CalcRemainedEnchantTimes(v, v, v), d.CalcRemainedEnchantTimes(1, v, v), d.GetEvolutionCosts(v, v), d.GetCostumeData(v, v);
        // The cast yields numbers that need not match an enumerator, so the method cannot count on
        // its cases covering the input.
        d.GetCostumeData(3, v), d.GetHpRatioToFallbackByAggressionTacticsType(AIAggressionTacticsType(v));
        // With empty tables this loop has no rounds. A race may also lack awakening data, which is
        // why the pointer is tested first.
        for (const auto& [type, race] : d.raceDataMap)
            if (const auto& awakening = race->awakeningData) awakening->HasStageId(v), awakening->CanLevelUpAwkLevelWithoutBattle(v);
        SkillRows().FindActorSkillLevelUpCostDatas(v, v);
        SkillRows().GetDefaultSkillLevel(v, v);
    }
    {
        const TeamBalanceData& d = TeamRows();
        d.CalcMaxExp(v), d.CalcMaxEnergy(v), d.CalcEnergyRechargeAmountByLevelUp(v, v), d.CalcEnergyRechargeAmountByLevelUp(0, v);
        // Once with the value in all six numeric places and once with zeros between, so that
        // neighbouring arguments are equal in one call and far apart in the other.
        d.CalcEnergy(v, v, v, v, v, v, true), d.CalcEnergy(0, v, 0, v, 0, v, false), d.CalcMaxFriendNum(v), d.GetTeamCampData(v);
        TeamGeneratorRows().GetDegreeData(v);
    }
    {
        const StageBalanceData& d = StageRows();
        d.FindMissionDataByStageId(v), d.CalcMissionBattleChargeCnt(v, v, v), d.IsAdventureDefaultActor(v);
        for (const int32_t league : {1, 2}) {
            d.AssignFlagPvpTier(league, v, v), d.GetFlagPvpTierRange(league), d.GetFlagPvpTierBpCriteria(league, v);
            // Equal numbers cancel out in a difference, so zero is set against the value on either
            // side: 0 - INT32_MIN is 2147483648, one more than an int32 holds.
            for (const bool win : {false, true})
                d.CalcFlagPvpLp(league, v, 0, win, win), d.CalcFlagPvpLp(league, 0, v, win, !win),
                    d.GetFixedLpAmount(league, v, v, win, win);
            d.CanGetFlagPvpHigherRankReward(league, v, v, v);
        }
        d.AssignSurvivalPvpTier(v), d.CalcSurvivalPvpDefaultScore(v), d.GetMaxSkipableCycle(v), d.GetSurvivalPvpTimeLimit(v);
        d.GetSurvivalPvpRandomDegreeData(v, random), d.RandomSurvivalPvpBonusStates(random), d.GetSurvivalPvpRandomBuff(v, v);
        d.GetSurvivalPvpRandomCannonLayout(random), d.GetSurvivalPvpOpponentSearchData(v), d.CalcScoreWithPenalty(v, v);
        d.GetSurvivalPvpAttrTagByTime(v), d.GetSurvivalPvpOppHeroExtraBuffs(v, v);
    }
    {
        const ArenaBalanceData& d = ArenaRows();
        for (int32_t category = 0; category < 6; ++category) {
            // Only the two later parts take the value; the category runs from 0 to 5, so the
            // branches for different kinds of game get their turn.
            const int32_t game = GameType::Make(GameCategoryType(category), v, v);
            bool hero = false, role = false;
            d.GetUserBotCost(game, v, v, true), d.GetHeroAllowRule(game, hero, role), d.GetReviveCrystal(game);
            d.GetClearRewardGens(game, false, false, true, v), d.CalcKillExp(game, v, v), d.IsRotationHero(game, v, v);
        }
        d.GetLastWorldBossData(v), d.CalcMaxHunterExp(v), d.GetMatchmakingRuleList();
    }
    {
        const ChessBalanceData& d = ChessRows();
        d.GetReqCardNumByLevel(v), d.GetReqCardNumForMaxLevel(v), d.HasEnoughCardNumForMaxLevel(v, v), d.CalcLevelUpChessActorCosts(v, v);
        // Here too the value and zero change places, which turns a large gain into a large loss.
        d.GetPickNumByOrder(v), d.GetMaxPickNum(), d.CalcLpInc(v, 0), d.CalcLpInc(0, v), d.GetLeagueTierByLpChange(v, v);
        d.FindNextLeagueTierData(v, v), d.GetNewLeagueTierAndLpWhenSeasonEnd(v, v, v, v), d.MakeSeasonRewards(v, v, v);
        d.CalcFreeCoinRewardAmount(v, 0, v, 1), d.CalcFreeCoinRewardAmount(0, v, v, -1);
    }
    {
        const GuildWarBalanceData& d = GuildWarRows();
        // float(INT32_MAX) rounds up to 2147483648, which no longer fits an int32, so a score
        // turned back into an integer needs a limit first.
        d.GetCurrentSeason(v), d.GetRandomMercenary(), d.CalcScore(v, v, {float(v)}, v, v), d.CalcScore(1, 1, {float(v)}, v, v);
        d.CalcDefRate(1, 1, v), d.GetOccupyRewardGens(v, v, v), d.GetOccupyRewardGens(1, 0, 0), d.GetRankRewards(v, v);
        const ManorDefenseBalanceData& manor = ManorDefenseRows();
        manor.CalcScore(1, 0, float(v), v, v, v, v), manor.IsUnlockedMercenarySlot(v, v, {nullptr});
        // The experience table is a pointer that may be null, so it is tested before use.
        // INT64_MAX goes far beyond what v can reach; a search through the levels still has to
        // come to an end.
        if (const GuildBalanceData& guild = GuildRows(); guild.expTableData)
            guild.expTableData->CalcLevelAndExpFromAccumulatedExp(v), guild.expTableData->CalcLevelAndExpFromAccumulatedExp(INT64_MAX);
    }
    // Variables rather than plain values, because the call keeps its state in them: the daily
    // reward test sees count and time move on.
    int32_t count = v;
    int64_t time = v;
    // Widened before multiplying: INT32_MAX * 1000 is 2147483647000, far outside int32.
    DailyRewardRows().ProcessDailyReward(count, time, int64_t(v) * 1000);
    InnRows().GetDialogGrade(v, v, random);
    // The call above asks with the value as the race too; this one keeps race 3 and stretches the
    // closeness alone.
    InnRows().GetDialogGrade(3, v, random);
    GotchaRows().FindGotchaBoostDataByGotchaIdInTime(v, v, true);
    AchievementRows().FindAchievementSetDataById(v);
    MiniGameRows().GetMiniGameData(MiniGameType(v));
}

}  // namespace

TEST(GameRules, AnswerAnyQuestionOfEmptyAndOfRealData) {
    // The object lives for one round, so the one with empty tables is gone before the world's is
    // made.
    for (const bool real : {false, true}) {
        const GameData data = real ? GameData::World() : GameData();
        // Zero finds divisions, 1 and -1 sit next to it on both sides, and the limits find
        // overflow: INT32_MIN has no positive counterpart in int32, so negating it or dividing it
        // by -1 goes out of range.
        for (const int32_t v : {0, 1, -1, INT32_MAX, INT32_MIN}) AskAll(v);
    }
}

}  // namespace game
