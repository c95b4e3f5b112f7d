/*
 * Checks how rewards for a rank are looked up in the balance tables of two kinds of battle. Both
 * tests build a small table from JSON whose generators have equal minimum and maximum, so that the
 * amounts are known in advance.
 */
#include "account/economy/GameResourceDataUtil.h"
#include "core/MersenneTwister.h"
#include "data/GuildRecords.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "tests/data/GameData.h"

namespace game {

TEST(RankRewards, HonourHasAFloorByBattlePower) {
    const auto stages = FromJson<StageBalanceData>(R"({"flagPvpNormalData":{"battlePowerDatas":[{"criteriaBp":100,"minimumHonor":30},
            {"criteriaBp":1000,"minimumHonor":60}],
        "tierRewardDatas":[{"tier":2,"rankRewardDatas":[{"from":1,"to":9,"rewardGens":[{"type":110,"chance":1000,"point":{"min":40,"max":40}}]}],
            "higherRankRewardDatas":[{"from":1,"to":1,"rewardGens":[{"type":101,"chance":1000,"point":{"min":7,"max":7}}]}]}]}})");
    // The first row whose criteriaBp lies above the power gives the floor: 99 takes the row of
    // 100, and 40 already exceeds its 30; 100 takes the row of 1000 and is raised to 60; 1000 is
    // past both rows and keeps 40. The 7 of the higher rank comes first and isn't raised. Rank 10
    // is outside 1 to 9 and yields null.
    const struct {
        int32_t rank, power;
        std::initializer_list<int32_t> points;
    } cases[] = {{1, 99, {7, 40}}, {2, 100, {60}}, {2, 1000, {40}}, {10, 0, {}}};
    for (const auto& c : cases) {
        const GameResources rewards = stages->MakeFlagPvpRewards(0, 1, 2, c.rank, 50, c.power);
        EXPECT_EQ(rewards.IsNull(), c.points.size() == 0) << c.rank;
        ASSERT_EQ(rewards.size(), c.points.size()) << c.rank;
        for (size_t i = 0; i < rewards.size(); ++i) EXPECT_EQ(rewards[i]->point, c.points.begin()[i]) << c.rank << " " << c.power;
    }
}

TEST(RankRewards, WhoHasNoRankIsRewardedLikeTheLast) {
    const auto war = FromJson<GuildWarBalanceData>(
        R"({"reqHeroCountForDefense":1,"occupyRewardDatas":[{"types":[1],"rankRewardDatas":[]},{"types":[1,2],"rankRewardDatas":[
        {"from":1,"to":1,"rewardGens":[{"type":101,"chance":1000,"point":{"min":9,"max":9}}]},
        {"from":2,"to":5,"rewardGens":[{"type":101,"chance":1000,"point":{"min":3,"max":3}}]}]}]})");
    EXPECT_EQ(war->MakeOccupyRewards(1, 1, 1, 5)[0]->point, 9);
    // Rank 0 falls into the row from 2 to 5, as the last of 5 would. The first entry for type 1
    // has no ranks, so these rewards come from the second.
    EXPECT_EQ(war->MakeOccupyRewards(1, 1, 0, 5)[0]->point, 3);
    EXPECT_TRUE(war->MakeOccupyRewards(1, 3, 1, 5).IsNull());
}

}  // namespace game
