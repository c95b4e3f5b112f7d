/*
 * Checks what a batch of items breaks into and what it costs to finish alchemy at once. Rewards
 * gather over the whole batch, with equal kinds merged into one entry. Each range has equal ends,
 * so the random source can't alter the sums.
 */
#include "core/MersenneTwister.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

Ptr<ItemSchema> Item(int32_t type, List<int32_t> heroes = Empty) {
    const auto item = std::make_shared<ItemSchema>();
    item->type = type;
    item->rarity = 1;
    item->count = 1;
    item->heroes = std::move(heroes);
    return item;
}

}  // namespace

// Each rune gives 1 point, 5 more for role 1, and two cards: together (1 + 5) x 2 = 12 points and
// 2 x 2 = 4 cards of hero 3.
TEST(ItemDisassembly, RunesGiveCardsOfTheirHeroAndMoreForHisRole) {
    const GameData data{
        {"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3,"roleType":1}}})"},
        {"ItemBalanceData", R"({"itemDataMap":{"6001":{"kindType":34},"10":{"kindType":1},"60003":{"kindType":29},"69998":{"kindType":29}},
            "itemDisassembleCommonData":{"runeExtraRewardDatas":[{"reqRarity":1,"runeExtraRewardGensByRoleType":{"1":[
                {"type":101,"point":{"min":5,"max":5}}]}}]},
            "alchemyImmediateData":{"remainedTime":60000,"costs":[{"type":102,"op":1,"point":2},{"type":102,"op":1,"point":1}]},
            "itemDisassembleMap":{"6001":{"rewardDatas":[{"reqRarity":1,"rewardGens":[
                {"type":400,"item":{"itemType":69998,"numMin":2,"numMax":2}},{"type":101,"point":{"min":1,"max":1}}]}]}}})"}};
    const ItemBalanceData& items = ItemRows();
    MersenneTwister random(1);
    const auto won = items.DisassembleItems({Item(6001, {3}), Item(6001, {3})}, random);
    ASSERT_EQ(won.size(), 2u);
    EXPECT_EQ(won[0]->point, 12);
    EXPECT_EQ(won[1]->item->type, 60003);
    EXPECT_EQ(won[1]->item->count, 4);

    const auto nobodys = items.DisassembleItems({Item(6001)}, random);  // whose card would it be?
    ASSERT_EQ(nobodys.size(), 1u);
    EXPECT_EQ(nobodys[0]->point, 1);
    // Item 10 has no disassembly row, and that voids the whole batch, the good rune included.
    EXPECT_TRUE(items.DisassembleItems({Item(6001, {3}), Item(10)}, random).IsNull());

    const struct {
        int64_t left;
        int32_t crystals;
    } costs[] = {{1, 3}, {60000, 3}, {60001, 6}};
    // Both costs are of type 102 and merge into 2 + 1 = 3. Each begun 60000 counts in full, so
    // 60001 makes two, or 6.
    for (const auto& c : costs) EXPECT_EQ(items.GetAlchemyImmediateCosts(c.left)[0]->point, c.crystals) << c.left;
    EXPECT_TRUE(items.GetAlchemyImmediateCosts(0).empty());
}

}  // namespace game
