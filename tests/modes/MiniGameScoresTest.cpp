/*
 * Works out by hand what the mini games pay and compares it with their score managers. Kitchen and
 * plate are scored step by step as the play would do it. Sorting and the stall are also reckoned
 * again from a log by Replay, which answers -1 for a log that no proper play could have left.
 */
#include "account/modes/MiniGameScores.h"

#include <gtest/gtest.h>

#include "data/CommonRecords.h"

namespace game {
namespace {

TEST(MiniGameScores, KitchenPaysMoreForThoseInARowUpToALimit) {
    CookingRecipeData rules;
    *rules.scoreData = {.materialScore = 10,
                        .foodScore = {std::make_shared<Tuple2>(Tuple2{3, 50})},
                        .comboDefaultScore = 5,
                        .comboIncrementScore = 2,
                        .maxComboNum = 3,
                        .timeScore = 2};
    CookingRecipeScoreManager score(&rules);
    int32_t before = 0;
    // 10 for the material, 5 for the combo and 2 for each in the row: 17, 19, 21. The row counts
    // no further than 3, so it stays at 21; Fail starts it again at 17.
    for (const int32_t expected : {17, 19, 21, 21, 21}) {
        score.MaterialSuccess();
        EXPECT_EQ(score.TotalScore() - before, expected);
        before = score.TotalScore();
    }
    score.Fail();
    score.MaterialSuccess();
    EXPECT_EQ(score.TotalScore() - before, 17);
    EXPECT_EQ(score.MaxComboCount(), 3);
    before = score.TotalScore();
    score.FoodSuccess(4);  // no row: nothing
    score.FoodSuccess(3);
    score.CalculationTimeScore(12.345f);
    // Time is paid by whole hundredths of a second: 12.345 gives 1234, times 2.
    EXPECT_EQ(score.TotalScore() - before, 50 + 1234 * 2);
}

TEST(MiniGameScores, PlatePaysKnivesPlumsAndWhatTimeIsLeft) {
    KnifeHitData rules;
    *rules.scoreData = {.knifeScore = 10, .itemScore = 50, .timeScore = 1};
    KnifeHitScoreManager score(&rules);
    for (int i = 0; i < 10; ++i) score.Success(KnifeHitObjectType::Plate);
    // A plum pays its own 50 and the knife's 10.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(score.Success(KnifeHitObjectType::Item), 60);
    EXPECT_EQ(score.Success(KnifeHitObjectType::Knife), 0);
    score.CalculateTimeScore(7.456f);
    // 10 * 10 for the plate, 2 * 60 for the plums and 745 hundredths of a second.
    EXPECT_EQ(score.TotalScore(), 965);
    EXPECT_EQ(score.BonusCnt(), 2);
}

TEST(MiniGameScores, SortingPaysMoreFromTheThirdInARow) {
    MobDivisionData rules;
    rules.playTime = 45;
    *rules.scoreData = {.successValue = 100, .comboBonusRate = 10, .minComboNum = 2, .maxComboNum = 10};
    const auto replay = [&rules](const List<bool>& right, std::initializer_list<int64_t> times) {
        return MobDivisionScoreManager::Replay(rules, right, {times.begin(), times.size()});
    };
    // 100 twice, then 120, 130 and so on up to 190 for the tenth.
    EXPECT_EQ(replay(List<bool>(10, 1), {300, 600, 900, 1200, 1500, 1800, 2100, 2400, 2700, 3000}), 1440);
    // The wrong one breaks the row, so three right ones pay a plain 100 each. After a wrong one
    // the next may come at the same moment; after a right one even 1 ms is too soon, as below.
    EXPECT_EQ(replay({1, 1, 0, 1}, {300, 600, 900, 900}), 300);
    EXPECT_EQ(replay({1, 1}, {300, 200}), -1) << "before the one before";
    EXPECT_EQ(replay({1, 1}, {300, 301}), -1) << "nobody stands there yet";
    EXPECT_EQ(replay({1, 1}, {300, 60'000}), -1) << "the play is over";
    // Two answers with one time don't belong together.
    EXPECT_EQ(replay({1, 1}, {300}), -1);
}

class StallScore : public testing::Test {
protected:
    StallScore() {
        for (const auto type : {EllaDefenseActionType::Attack, EllaDefenseActionType::Defense, EllaDefenseActionType::CounterAttack}) {
            rules.actionDatas.push_back(
                std::make_shared<EllaDefenseActionData>(EllaDefenseActionData{type, {1, 1.5f, 2}, {0.7f, 0.3f, 0}, 30}));
            rules.scoreDatas.push_back(std::make_shared<EllaDefenseScoreData>(EllaDefenseScoreData{type, 0, 20, {0.9f, 0.5f}}));
        }
        // A blow takes 30, so three leave 10 and the fourth ends it.
        rules.mobMaxHp = rules.ellaMaxHp = 100;
    }
    EllaDefenseData rules;
};

TEST_F(StallScore, CountsByTheWayToTheMiddle) {
    struct {
        float x, rate;
    } cases[] = {{15, 1}, {10, 0}, {20, 0}, {12.5f, 0.5f}, {25, -1}};
    // The light reaches from 10 to 20: the rate is 1 at 15, falls evenly to 0 at either edge and
    // goes below 0 outside, down to -1 at 25.
    for (const auto& c : cases) EXPECT_FLOAT_EQ(EllaDefenseScoreManager::RateOf(c.x, 10, 20), c.rate) << c.x;
    EXPECT_LT(EllaDefenseScoreManager::RateOf(10, 10, 10), 0) << "a light without width";

    const EllaDefenseScoreManager score(&rules);
    constexpr auto Attack = EllaDefenseActionType::Attack;
    // The steps are 0.9 and 0.5: above the first is 0, between them 1, and below both is a miss,
    // -1.
    EXPECT_EQ(score.AccuracyOf(Attack, 0.95f), 0);
    EXPECT_EQ(score.AccuracyOf(Attack, 0.7f), 1);
    EXPECT_EQ(score.AccuracyOf(Attack, 0.3f), -1);
    // The lower the rate, the faster it gets: from 0.7 it is 1, from 0.3 it is 1.5, below that 2.
    EXPECT_EQ(score.SpeedOf(Attack, 0.8f), 1);
    EXPECT_EQ(score.SpeedOf(Attack, 0.5f), 1.5f);
    EXPECT_EQ(score.SpeedOf(Attack, 0.2f), 2);
}

TEST_F(StallScore, APlayIsReckonedAgainByItsLog) {
    const int32_t always[] = {0, 1, 2, 0, 1, 2};  // strike, hold, strike back
    const float middle[] = {1, 1, 1, 1, 1, 1};
    // Six presses at 20 each, holding included.
    EXPECT_EQ(EllaDefenseScoreManager::Replay(rules, always, middle), 120) << "the fourth of four blows ends it at the sixth press";
    EXPECT_EQ(EllaDefenseScoreManager::Replay(rules, std::span(always).first(5), std::span(middle).first(5)), -1) << "not over yet";
    const int32_t strikes[] = {0, 0, 0, 0, 0, 0};
    EXPECT_EQ(EllaDefenseScoreManager::Replay(rules, strikes, middle), -1) << "nobody strikes twice";
    // 1.5 is more than the 1 that RateOf gives at the very middle.
    const float better[] = {1, 1, 1, 1, 1, 1.5f};
    EXPECT_EQ(EllaDefenseScoreManager::Replay(rules, always, better), -1);
}

}  // namespace
}  // namespace game
