/*
 * Pins the rules that balance tables compute from their rows, from league points to guild war
 * scores and free coins. A test writes a small table as JSON, has FromJson build the record and
 * compares the answers with fixed numbers, so a changed row means working out those numbers again.
 * Where a rule reaches into another table, that one is registered through a GameData local first.
 * The chess tests share their JSON through a fixture, which runs PostProcess before the test body.
 */
#include "core/MersenneTwister.h"
#include "data/ArenaRecords.h"
#include "data/ChessRecords.h"
#include "data/GameType.h"
#include "data/GuildRecords.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "tests/data/GameData.h"

namespace game {

TEST(StageRules, AdventureDegreesAndMissions) {
    // The degree is the last decimal digit, and division cuts towards zero: 1234 gives 1230 + 5,
    // but -15 gives -10 + 2 = -8.
    EXPECT_EQ(StageBalanceData::MakeAdventureStageId(1234, 5), 1235);
    EXPECT_EQ(StageBalanceData::MakeAdventureStageId(-15, 2), -8);
    EXPECT_EQ(StageBalanceData::GetAdventureStageDegree(-15), -5);
    const auto data = FromJson<StageBalanceData>(
        R"({"missionSetDatas":[{"setType":0,"missionDatas":[{"missionType":2,"stageIdsByDegree":[7,8],"maxBattleCnt":1}]},
        {"setType":1,"missionDatas":[{"missionType":2,"maxBattleCnt":2}]}]})");
    EXPECT_EQ(data->FindMissionData(MissionType::Conquest)->maxBattleCnt, 1);
    EXPECT_EQ(data->FindMissionDataByStageId(8)->maxBattleCnt, 1);
    EXPECT_EQ(data->GetAllMissionPlans(), (List<const PlanSchema*>{nullptr, nullptr}));
}

TEST(LeagueRules, FlagBattleTiersAndPoints) {
    const auto data =
        FromJson<StageBalanceData>(R"({"flagPvpNormalData":{"tierBpCriterias":[{"x":1,"y":1000},{"x":2,"y":2000},{"x":3,"y":3000}],
        "lpWinMin":10,"lpWinMax":30,"lpWinMaxDiff":200,"lpLoseMin":-20,"lpLoseMax":-20,"tierFixedLpWinAmounts":[5]}})");
    // y is the first bp too high for its tier: 999 is tier 1, 1000 already tier 2. From the last y
    // on, the answer is 0.
    struct {
        int32_t bp, tier;
    } tiers[] = {{999, 1}, {1000, 2}, {2999, 3}, {3000, 0}};
    for (const auto& c : tiers) EXPECT_EQ(data->AssignFlagPvpTier(1, c.bp, 0), c.tier);
    EXPECT_EQ(data->GetFlagPvpTierBpCriteria(1, 2), 2000);
    EXPECT_EQ(data->GetFlagPvpTierBpCriteria(1, 3), 0);
    // A win pays 10 plus a share of the 20 up to lpWinMax, by the opponent's lead out of 200: a
    // lead of 100 gives 10 + 10. A lead of 500 counts as 200, a weaker opponent still pays 10. A
    // loss cannot take more than the player has, so 5 points lose 5.
    struct {
        int32_t mine, other;
        bool win;
        int32_t change;
    } points[] = {{500, 600, true, 20}, {500, 1000, true, 30}, {500, 400, true, 10}, {5, 0, false, -5}, {50, 900, false, -20}};
    for (const auto& c : points) EXPECT_EQ(data->CalcFlagPvpLp(1, c.mine, c.other, c.win, false), c.change) << c.other;
    EXPECT_EQ(data->GetFixedLpAmount(1, 1, 0, true, false), 5);
    EXPECT_EQ(data->GetFixedLpAmount(1, 0, 0, true, false), 0);
    EXPECT_ANY_THROW(data->FindFlagPvpData(0));
}

TEST(LeagueRules, SurvivalScoresAndTimes) {
    const auto data = FromJson<StageBalanceData>(
        R"({"survivalPvpData":{"maxCycle":10,"timeLimitDic":{"10":60},"timeLimitDecFactor":5,"minTimeLimitForScoreCalc":30,
        "oppHeroKillScoreDic":{"10":7},"penaltyRate":10,"maxPenaltyRate":25,"skipableCycleDatas":[{"defaultScore":1000,"maxCycle":3},{"defaultScore":2000,"maxCycle":5}],
        "opponentSearchDatas":[{"cycle":1,"tier":1},{"cycle":2,"tier":2}],"attrTable":[32,64],"attrRotationCriteriaTime":1000}})");
    // Past the entry for cycle 10 each cycle takes 5 off: 60 - 2 * 5 = 50. Cycle 20 would get 10
    // and is held at 30; cycle 3 precedes the first entry.
    EXPECT_EQ(data->GetSurvivalPvpTimeLimit(12), 50);
    EXPECT_EQ(data->GetSurvivalPvpTimeLimit(20), 30);
    EXPECT_EQ(data->GetSurvivalPvpTimeLimit(3), -1);
    EXPECT_EQ(data->GetSurvivalPvpOppHeroScore(15), 7);
    EXPECT_EQ(data->GetSurvivalPvpOppHeroScore(2), -1);
    EXPECT_EQ(data->CalcScoreWithPenalty(1000, 3), 750);
    EXPECT_EQ(data->CalcScoreWithPenalty(30000000, 1), 27000000);  // the product needs more than 32 bits
    // A score must stay below defaultScore to match its row: 2000 is below neither bound and gets
    // the overall maxCycle, 10.
    EXPECT_EQ(data->GetMaxSkipableCycle(999), 3);
    EXPECT_EQ(data->GetMaxSkipableCycle(2000), 10);
    EXPECT_EQ(data->GetSurvivalPvpOpponentSearchData(0)->tier, 1);
    EXPECT_EQ(data->GetSurvivalPvpOpponentSearchData(9)->tier, 2);
    constexpr int64_t day = 86400000;
    // The tag changes after each full day counted from attrRotationCriteriaTime, not at midnight,
    // and the two tags take turns. Time 0 lies before that start and must still give the first
    // tag, not a negative index.
    EXPECT_EQ(data->GetSurvivalPvpAttrTagByTime(1000 + day - 1), 32);
    EXPECT_EQ(data->GetSurvivalPvpAttrTagByTime(1000 + day), 64);
    EXPECT_EQ(data->GetSurvivalPvpAttrTagByTime(1000 + 2 * day), 32);
    EXPECT_EQ(data->GetSurvivalPvpAttrTagByTime(0), 32);
}

// Servers draw the same from the same seed.
TEST(LeagueRules, SurvivalBonusesAreDrawnInAFixedOrder) {
    const auto row = [](int group, const char* cycles, const char* numbers, int chance) {
        return R"({"groupId":)" + std::to_string(group) + R"(,"cycleRange":)" + cycles + R"(,"numRange":)" + numbers + R"(,"chance":)" +
               std::to_string(chance) + R"(,"bonusType":"Buff","extraBuffDatas":[11,12,13]})";
    };
    const auto data = FromJson<StageBalanceData>(
        R"({"survivalPvpData":{"bonusDatas":[)" + row(1, R"({"x":1,"y":5})", R"({"x":1,"y":2})", 100) + "," +
        row(2, R"({"x":1,"y":3})", R"({"x":2,"y":2})", 100) + "," + row(1, R"({"x":1,"y":2})", R"({"x":3,"y":3})", 50) + "]}}");
    // The seeds below hold for this generator seed and this order of draws; one draw more or less
    // shifts the numbers after it. idx counts the rows of bonusDatas from zero: row 1 has a
    // numRange of 2 to 2 and so appears twice.
    MersenneTwister random(1);
    const auto states = data->RandomSurvivalPvpBonusStates(random);
    const int32_t expected[][3] = {{1, 2, 649254245}, {1, 1, 851650624}, {2, 1, 742086006}};
    ASSERT_EQ(states.size(), 3u);
    for (size_t i = 0; i < 3; ++i) {
        EXPECT_EQ(states[i]->cycle, expected[i][0]);
        EXPECT_EQ(states[i]->idx, expected[i][1]);
        EXPECT_EQ(states[i]->seed, expected[i][2]);
    }
    EXPECT_EQ(data->GetSurvivalPvpRandomBuff(1, 0), 11);
    EXPECT_EQ(data->GetSurvivalPvpRandomBuff(7, 0), 12);
    EXPECT_EQ(data->GetSurvivalPvpRandomBuff(1, 3), -1);
}

TEST(ArenaRules, SeasonsRevivalsAndExperience) {
    // MergeRaceAttrTag is static and is handed no table, so race 3's tag has to come from this
    // registered one.
    const GameData registered{{"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3,"tag":34}}})"}};
    const auto data =
        FromJson<ArenaBalanceData>(R"({"worldBossDatas":[{"season":1,"openPlan":{"startDate":100,"endDate":200},"maxReviveCount":2,
            "difficulties":[{"type":0,"basicRewards":[{"type":101,"point":{"min":5,"max":6}},{"type":110,"point":{"min":1,"max":1}}],
                "pointRewardIncAmountPerStep":[{"resourceType":101,"step":0,"amount":10}]}]},
        {"season":2,"openPlan":{"startDate":300,"endDate":400}}],
        "dominionDatas":[{"type":1,"killExp":100,"killExpWeightOnLevelDiff":0.1}],"excludeGameResources":["Honor"],
        "userBotCostByGrade":[{"point":1},{"point":2},{"point":3},{"point":4},{"point":5},{"point":6},{"point":7},{"point":8},{"point":9}]})");
    // A season includes its start and excludes its end. Between two seasons the finished one still
    // counts, hence 1 at 250, but after the last one the pointer is null.
    struct {
        int64_t tick;
        int32_t season;
    } seasons[] = {{99, 0}, {150, 1}, {250, 1}, {300, 2}, {400, 0}};
    for (const auto& c : seasons) {
        const WorldBossData* season = data->GetLastWorldBossData(c.tick);
        EXPECT_EQ(season ? season->season : 0, c.season) << c.tick;
    }
    const int32_t boss = GameType::Make(GameCategoryType::WorldBoss, 1, 0), dominion = GameType::Make(GameCategoryType::Dominion, 1, 0);
    // The two numbers add up to a row counted from one: 6 + 2 reads the eighth. 6 + 9 runs past
    // the nine rows and stays at the last, unless the final flag asks for null instead.
    EXPECT_EQ(data->GetUserBotCost(boss, 6, 2, false)->point, 8);
    EXPECT_EQ(data->GetUserBotCost(boss, 0, 2, false)->point, 1);
    EXPECT_EQ(data->GetUserBotCost(boss, 6, 9, false)->point, 9);
    EXPECT_EQ(data->GetUserBotCost(boss, 6, 9, true), nullptr);
    EXPECT_EQ(data->GetMaxReviveCount(boss), 2);
    EXPECT_EQ(data->GetMaxReviveCount(GameType::Make(GameCategoryType::Dominion, 77, 0)), -1);
    // Each level of difference weighs 0.1: 100 * (1 + 5 * 0.1) = 150. Twenty levels the other way
    // would make the factor -1, so the result is held at 0.
    EXPECT_EQ(data->CalcKillExp(dominion, 10, 15), 150);
    EXPECT_EQ(data->CalcKillExp(dominion, 20, 0), 0);

    const auto gens = data->GetClearRewardGens(boss, false, true, true, 77);  // shared: without honour
    ASSERT_EQ(gens.size(), 2u);
    EXPECT_EQ(gens[0]->point->min, 15);
    EXPECT_EQ(gens[1]->point->max, 77);
    // The 10 was added to a copy; written into the table, it would grow with every call.
    EXPECT_EQ(data->worldBossDatas[0]->difficulties[0]->basicRewards[0]->point->min, 5);

    const int32_t fire = int32_t(RaceTag::Fire), melee = int32_t(RaceTag::Melee);
    EXPECT_EQ(ArenaBalanceData::MergeRaceAttrTag(3, fire), fire | melee);  // was water and melee
    EXPECT_EQ(ArenaBalanceData::MergeRaceAttrTag(3, fire | melee), fire | melee);
    EXPECT_EQ(ArenaBalanceData::MergeRaceAttrTag(3, 0), 0);
}

TEST(GuildRules, WarScores) {
    const auto data = FromJson<GuildWarBalanceData>(R"({"offenseTimeoutPerArea":60,"offenseTryScore":3,
        "seasons":[{"season":1,"fortresses":[{"type":2,"hp":10000,"areaClearScores":[0,0,0,0],"maxGainableScore":1000}]}],
        "rankRewardDatas":[{"from":1,"to":3,"rewardGens":[{"type":1}]}],"higherRankRewardDatas":[{"fromPercent":0,"toPercent":0.5,"rewardGens":[{"type":2}]}]})");
    // An attempt without a cleared area or a kill still earns offenseTryScore, 3. The last case
    // has five times for four areaClearScores and ends at the cap of 1000.
    struct {
        List<float> times;
        int32_t enemies, killed, score;
    } cases[] = {{{0, 30}, 0, 0, 456}, {{60}, 0, 0, 162}, {{}, 10, 5, 81}, {{}, 0, 0, 3}, {{0, 0, 0, 0, 0}, 10, 10, 1000}};
    for (const auto& c : cases) EXPECT_EQ(data->CalcScore(1, 2, c.times, c.enemies, c.killed), c.score);
    EXPECT_EQ(data->CalcScore(1, 9, {}, 0, 0), 0);
    // The rate is the percentage of maxGainableScore not yet taken: 250 of 1000 leaves 75, 875
    // leaves 12.5 and becomes 12, 625 leaves 37.5 and becomes 38.
    struct {
        int32_t score, rate;
    } rates[] = {{250, 75}, {1000, 0}, {9999, 0}, {3, 100}, {875, 12}, {625, 38}};  // halves go to the even one
    for (const auto& c : rates) EXPECT_EQ(data->CalcDefRate(1, 2, c.score), c.rate) << c.score;
    // Rank 2 of 10 fits both lists, places 1 to 3 and 2 / 10 = 0.2 within 0 to 0.5; rewards by
    // place come first. Rank 0 gets a null list.
    const auto rewards = data->GetRankRewards(2, 10);
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0]->type, 1);
    EXPECT_TRUE(data->GetRankRewards(0, 10).IsNull());

    GuildMaxMemberCountByPositionEquationData equation;
    equation.mulOperand = 0.5;
    equation.addOperand = 1;
    EXPECT_EQ(equation.CalcMaxMemberCount(2), 2);
    EXPECT_EQ(equation.CalcMaxMemberCount(3), 2);
}

TEST(ManorRules, ScoresAndSlots) {
    const GameData registered{{"StageBalanceData", R"({"stageDataMap":{"9":{"stageId":9}}})"}};
    const auto data =
        FromJson<ManorDefenseBalanceData>(R"({"manors":[{"type":1,"degrees":[{"degree":2,"stageId":9,"life":10,"lifeBonusFactor":1000,
        "standardClearTime":100,"timeBonusFactor":10,"clearScore":34}]}],"slotUnlockConditions":[{"idx":1,"type":1,"value":30}]})");
    // One number carries both parts: (degree 2 + 1) * 1000000, then the score. Half of the 10
    // lives earns 500 of lifeBonusFactor, the clear adds 34, and 120 is slower than
    // standardClearTime, so time adds nothing.
    const int32_t score = data->CalcScore(1, 2, 120, 5, 4, 4, 0);
    EXPECT_EQ(score, 3000534);
    EXPECT_EQ(ManorDefenseBalanceData::ExtractScore(score).degree, 2);
    EXPECT_EQ(ManorDefenseBalanceData::ExtractScore(1000000).score, 0);
    EXPECT_TRUE(data->IsUnlockedMercenarySlot(0, 1, {}));
    EXPECT_FALSE(data->IsUnlockedMercenarySlot(1, 29, {}));
    EXPECT_TRUE(data->IsUnlockedMercenarySlot(1, 30, {}));
}

class ChessRules : public testing::Test {
protected:
    // Members are initialised before the constructor's body, even those declared below it, so
    // PostProcess finds the whole table.
    ChessRules() { data->PostProcess(); }
    const Ptr<ChessBalanceData> data =
        FromJson<ChessBalanceData>(R"({"maxChessActorLevel":5,"reqCardNumByLevel":[2,4,6,8],"reqChessTokenByLevel":[1,1,1,1],
        "pickNumByOrder":[1,2,2,2,2,1],"skillDatas":[{"type":7,"actionDatas":[{"id":1,"action":"Attack"},{"id":2,"action":"AddEffect"},{"id":3,"action":"RemoveBadEffect"},{"id":4,"action":"Attack"}]}],
        "lpFormulaDatas":[{"belowLp":1000,"maxDeltaLp":100,"minWinLp":10,"maxWinLp":15,"minLoseLp":10,"maxLoseLp":20,"loseLpWeight":50}],
        "leagueTierDatas":[{"leagueTier":1,"degree":1,"upLp":100,"dnLp":0,"resetLp":90},{"leagueTier":2,"degree":1,"upLp":1000,"dnLp":900,"resetLp":800},
            {"leagueTier":2,"degree":2,"upLp":1100},{"leagueTier":2,"degree":3,"upLp":1200}],
        "seasonLeagueTierDownDatas":[{"leagueTiers":[2],"battleCnt":10,"winRate":50,"keepLp":true}],
        "freeCoinChargeInterval":100,"freeCoinChargeAmountPerInterval":2,"maxFreeCoinChargeAmount":20,"freeCoinRewardByWin":10})");
};

TEST_F(ChessRules, UnitsAndSkills) {
    // Actions are sorted by kind: removing bad effects, adding effects, attacking. The two
    // attacks, 1 and 4, keep their order from the table.
    std::string order;
    for (const auto& action : *data->FindChessSkillActionDataList(7)) order += std::to_string(action->id);
    EXPECT_EQ(order, "3214");
    EXPECT_EQ(data->GetReqCardNumByLevel(0), 2);
    EXPECT_EQ(data->GetReqCardNumByLevel(9), 8);
    // Level 3 is two steps short of maxChessActorLevel 5, which cost 6 + 8 = 14 cards.
    EXPECT_EQ(data->GetReqCardNumForMaxLevel(3), 14);
    EXPECT_FALSE(data->HasEnoughCardNumForMaxLevel(3, 13));
    EXPECT_TRUE(data->HasEnoughCardNumForMaxLevel(3, 14));
    EXPECT_TRUE(data->HasEnoughCardNumForMaxLevel(5, 0));
    EXPECT_EQ(data->CalcLevelUpChessActorCosts(2, 2).cards, 10);
    EXPECT_EQ(data->CalcLevelUpChessActorCosts(-1, 8).cards, 3 * 2 + 4 + 6 + 3 * 8);  // levels -1 to 6
    EXPECT_EQ(data->GetMaxPickNum(), 5);
}

TEST_F(ChessRules, LeaguePoints) {
    // Gains and losses grow from their minimum to their maximum with the loser's lead out of
    // maxDeltaLp, and loseLpWeight then keeps 50 percent of the loss. The last loser has 2 points
    // and stops at 0.
    struct {
        int32_t winner, loser, newWinner, newLoser;
    } matches[] = {
        {500, 500, 510, 495},    // half of the loss, by the loser's bracket
        {500, 550, 512, 543},    // 2.5 more rounds to 2; 15 halves to 7
        {1000, 500, 1000, 500},  // above all brackets nothing moves
        {5, 2, 15, 0},
    };
    for (const auto& c : matches) {
        const auto result = data->CalcLpInc(c.winner, c.loser);
        EXPECT_EQ(result.newWinTeamLp, c.newWinner) << c.loser;
        EXPECT_EQ(result.newLoseTeamLp, c.newLoser) << c.loser;
    }
    EXPECT_EQ(data->GetLeagueTierFromLp(99), 0);
    // Tier 2 is reached at 1000 but lost only below its dnLp of 900, so 950 keeps it.
    EXPECT_EQ(data->GetLeagueTierByLpChange(2, 950), 2);
    EXPECT_EQ(data->GetLeagueTierByLpChange(2, 899), 1);
    EXPECT_EQ(data->GetLeagueTierDegree(2, 1150), 2);
    EXPECT_EQ(data->GetLeagueTierDegree(2, 900), 1);
    EXPECT_EQ(data->FindNextLeagueTierData(2, 1150)->upLp, 1200);
    EXPECT_EQ(data->FindNextLeagueTierData(2, 1250), nullptr);
    // Staying takes 10 battles and half of them won, and keepLp then leaves the 1050. Missing
    // either drops one tier to that tier's resetLp, 90: nine wins in nine are too few battles. No
    // battles at all must not divide by zero, and tier 0 cannot drop.
    struct {
        int32_t tier, battles, wins, newTier, newLp;
    } ends[] = {{2, 10, 5, 2, 1050}, {2, 10, 4, 1, 90}, {2, 9, 9, 1, 90}, {2, 0, 0, 1, 90}, {0, 0, 0, 0, 0}};
    for (const auto& c : ends) {
        const auto next = data->GetNewLeagueTierAndLpWhenSeasonEnd(c.tier, 1050, c.battles, c.wins);
        EXPECT_EQ(next.leagueTier, c.newTier) << c.battles;
        EXPECT_EQ(next.lp, c.newLp) << c.battles;
    }
}

TEST_F(ChessRules, FreeCoins) {
    // Whole intervals of 100 pay 2 coins each: from 1000 to 1350 that is 6, and the time moves to
    // 1300 so that the 50 already begun is kept. At 9999 the store is full at 20 and the time
    // becomes now. A win takes at most 10 of the coins there, and a clock behind the last charge
    // changes nothing.
    struct {
        int64_t now;
        int32_t charged, win, left, reward;
        int64_t time;
    } cases[] = {{1350, 0, 0, 6, 0, 1300}, {1350, 0, 1, 0, 6, 1300}, {9999, 0, 1, 10, 10, 9999}, {900, 4, 0, 4, 0, 1000}};
    for (const auto& c : cases) {
        const auto coins = data->CalcFreeCoinRewardAmount(c.now, 1000, c.charged, c.win);
        EXPECT_EQ(coins.charged, c.left) << c.now;
        EXPECT_EQ(coins.reward, c.reward) << c.now;
        EXPECT_EQ(coins.lastChargeTime, c.time) << c.now;
    }
}

}  // namespace game
