/*
 * Checks the helpers that build reward generators, and what rolling such generators pays. Roll
 * seeds a fresh random source on each call, so equal seeds repeat the same draws; the tests use
 * this to compare two rolls, or try many seeds to cover the range of outcomes. The later tests
 * roll nothing: they walk through nested generators and look up rewards by rank.
 */
#include "account/economy/RewardGenDataUtil.h"

#include "account/economy/RewardMaker.h"
#include "core/MersenneTwister.h"
#include "engine/record/Copy.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Util = RewardGenDataUtil;

GameResources Roll(const Util::Gens& gens, int32_t seed) {
    MersenneTwister random(seed);
    return RewardMaker::MakeGameResourcesFromRewardGenDatas(gens, nullptr, random);
}

TEST(RewardGenDataUtil, GeneratorsPayWhatTheyWereBuiltFor) {
    const GameData data{{"ItemBalanceData", R"({"itemDataMap":{"50001":{"itemType":50001}}})"}};
    Util::Gens gens = Empty;
    Util::AddPoint(gens, GameResourceType::Gold, 500);
    Util::AddMaterial(gens, 1000, 50001, {3, 3});
    // With chance 0 this one must drop out, which leaves three rewards of the four generators.
    Util::AddMaterial(gens, 0, 50001, {9, 9});
    Util::AddCostume(gens, 1000, 7, 2);
    for (int32_t seed = 0; seed < 20; ++seed) {
        const GameResources won = Roll(gens, seed);
        ASSERT_EQ(won.size(), 3u);
        EXPECT_EQ(won[0]->point, 500);
        EXPECT_EQ(won[1]->item->count, 3);
        // Costume and race share one number: 2 * 1000000 + 7.
        EXPECT_EQ(won[2]->raceAndCostume, 2000007);
    }
    int32_t least = 999, most = 0;
    // Both ends of the range belong to it. With three possible amounts, 200 seeds are practically
    // certain to hit 10 and 12.
    for (int32_t seed = 0; seed < 200; ++seed) {
        const int32_t point = Roll({Util::CreatePointRange(GameResourceType::Gold, 10, 12)}, seed)[0]->point;
        least = std::min(least, point);
        most = std::max(most, point);
    }
    EXPECT_EQ(least, 10);
    EXPECT_EQ(most, 12);
    EXPECT_EQ(Util::ToItemSchema(*Util::CreateMaterial(1000, 50001, {2, 5}))->count, 5);
    // The group is in the upper 16 bits and its count in the lower: 5 * 65536 + 3 = 327683.
    EXPECT_EQ(Util::CreateMaterial(1000, 50001, {1, 1}, GameResourceTag::None, 5, 3)->groupInfo, 327683);
}

TEST(RewardGenDataUtil, OfAGroupTheRarestWins) {
    using enum GameResourceType;
    // The last argument is how many of group 7 may be paid together. The chance is set afterwards,
    // since CreatePoint is given none here.
    const auto gen = [](int32_t chance, int32_t amount, int32_t count) {
        const auto made = Util::CreatePoint(Gold, amount, 0, GameResourceTag::None, 7, count);
        made->chance = chance;
        return made;
    };
    int both = 0;
    for (int32_t seed = 0; seed < 200; ++seed) {
        // With room for two, this roll tells whether both generators succeed for the seed. Just
        // those seeds are of use: the same draws with room for one must leave the rarer, of chance
        // 300, and with room for none must pay nothing.
        if (Roll({gen(300, 1, 2), gen(600, 2, 2)}, seed).size() < 2) continue;
        ++both;
        const GameResources won = Roll({gen(300, 1, 1), gen(600, 2, 1)}, seed);
        ASSERT_EQ(won.size(), 1u);
        EXPECT_EQ(won[0]->point, 1);
        EXPECT_TRUE(Roll({gen(300, 1, 0), gen(600, 2, 0)}, seed).empty());
    }
    // Keeps the test from passing without a comparison; about 0.3 * 0.6 * 200 = 36 seeds are to be
    // expected.
    EXPECT_GT(both, 10);
}

TEST(RewardGenDataUtil, AGachaIsLookedIntoOnceAndBeforeItself) {
    // 7 holds gold and itself, 8 isn't known
    const GameData data{{"GotchaBalanceData", R"({"gotchas":[{"gotchaId":7,"table":{"groupPacks":[{"groups":[{"units":[
        {"type":101,"point":{"min":1,"max":1}}, {"type":600,"gotcha":{"gotchaId":7}}]}]}]}}]})"}};
    std::string seen;
    const auto name = [&seen](const RewardGenData& gen) {
        seen += gen.gotcha ? "g" + std::to_string(gen.gotcha->gotchaId) + " " : std::to_string(gen.point->max) + " ";
    };
    const Util::Gens gens{Util::CreateGotcha(GotchaShowType::Straight, 1000, 7), Util::CreateGotcha(GotchaShowType::Straight, 1000, 8),
                          Util::CreatePoint(GameResourceType::Gold, 5)};
    Util::TraverseAllRewardGens(gens, name);
    // The contents of 7 come first: its gold, then the inner 7, which isn't opened again, as that
    // would go on without end. Then follow the outer 7 itself, the unknown 8, which is still
    // visited, and the gold of 5.
    EXPECT_EQ(seen, "1 g7 g7 g8 5 ");
    EXPECT_TRUE(Util::HasGotcha(gens));
    EXPECT_FALSE(Util::HasGotcha({}));
}

TEST(RewardGenDataUtil, RanksFindTheirRewards) {
    List<Ptr<RankRewardData>> rows = Empty;
    Util::AddRewardGens(rows, 1, 3, {Util::CreatePoint(GameResourceType::Gold, 30)});
    Util::AddPercentRewardGens(rows, 0, 0.5f, {Util::CreatePoint(GameResourceType::Gold, 10)});
    EXPECT_TRUE(Util::GetRewardGens(rows, 0, 100).IsNull());
    // Rank 3 of 100 also lies within the upper half, but the row added first wins.
    EXPECT_EQ(Util::ToPoint(*Util::GetRewardGens(rows, 3, 100)[0], GameResourceType::Gold), 30);
    EXPECT_EQ(Util::ToPoint(*Util::GetRewardGens(rows, 40, 100)[0], GameResourceType::Gold), 10);
    EXPECT_TRUE(Util::GetRewardGens(rows, 90, 100).IsNull());
}

}  // namespace
}  // namespace game
