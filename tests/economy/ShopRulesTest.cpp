#include "core/MersenneTwister.h"
#include "data/RewardRecords.h"
#include "economy/MonthlyShopUtil.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

TEST(ShopRules, EachPieceMayCostMore) {
    const auto shop = FromJson<ShopData>(R"({"groups":[{"discountRate":0,"productCandidateTables":[{"products":[
        {"stock":5,"stockPriceIncRate":[150,200],"price":{"type":101,"point":1250}},
        {"stock":5,"stockPriceIncRate":[150,200],"price":{"type":102,"point":1250}}]}]},
        {"discountRate":30,"discountStartTime":10,"discountEndTime":20,"productCandidateTables":[{"products":[{"price":{"type":102,"point":1875}}]}]}]})");
    int32_t sum = 0;
    for (int32_t left = 5; left > 2; --left) sum += shop->GetPriceByProductId(0, left, 0)->point;
    EXPECT_EQ(sum, 1250 + 1800 + 2500);
    EXPECT_EQ(shop->GetPriceByProductId(1, 4, 0)->point, 1875) << "only gold is cut to whole hundreds";

    const int32_t reduced = ShopData::MakeProductId(1, 0, 0);
    EXPECT_EQ(shop->GetPriceByProductId(reduced, 0, 10)->point, 1312);
    EXPECT_EQ(shop->GetPriceByProductId(reduced, 0, 20)->point, 1875);
    EXPECT_EQ(ShopData::MakeProductId(3, 2, 7), 197127);
    for (const int32_t unknown : {-1, 2, ShopData::MakeProductId(0, 1, 0), ShopData::MakeProductId(9, 0, 0)})
        EXPECT_FALSE(shop->GetPriceByProductId(unknown, 0, 0));
}

TEST(ShopRules, NothingIsOnOfferTwice) {
    const auto shop = FromJson<ShopData>(R"({"groups":[{"count":3,"productCandidateTables":[
        {"chance":1,"products":[{"point":{"min":1,"max":1}},{"point":{"min":2,"max":2}}]}, {"chance":5,"products":[{"point":{"min":3,"max":3}}]}]}]})");
    for (int seed = 0; seed < 30; ++seed) {
        MersenneTwister random(seed);
        int32_t sum = 0;
        for (const auto& product : shop->RandomProducts(random)) sum += product->point;
        EXPECT_EQ(sum, 6);
    }
    shop->groups[0]->productCandidateTables[0]->chance = 0;
    MersenneTwister random(1);
    EXPECT_TRUE(shop->RandomProducts(random).empty()) << "two of three can never be drawn";
}

TEST(ShopRules, MonthlyDiscountsAreRoundedAsTheServerDoes) {
    MonthlyShopSlotSelectiveCostData cost;
    cost.cost = std::make_shared<GameResourceData>();
    const struct {
        int32_t price, rate, reduced;
    } cases[] = {{300, 16, 251}, {600, 16, 503}, {700, 16, 588}, {1000, 30, 700}, {1000, 0, 1000}, {1000, 100, 0}, {1000, 120, 0}};
    for (const auto& c : cases) {
        cost.cost->point = c.price;
        EXPECT_EQ(MonthlyShopUtil::MakeDiscountedCost(cost, c.rate)->point, c.reduced) << c.price << " - " << c.rate << " %";
    }
}

}  // namespace
}  // namespace game
