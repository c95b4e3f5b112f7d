/*
 * Checks the rules by which shops price, unlock, open and restock their goods. Most tests parse a
 * small shop from JSON or build it from factory methods, then pass times, counts or seeds
 * directly, so nothing depends on the real clock. The tests of the monthly shop go through
 * MonthlyShopUtil instead, which reads its slots from the balance data that a GameData object
 * provides while it lives.
 */
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/MonthlyShopUtil.h"
#include "core/MersenneTwister.h"
#include "data/GuildRecords.h"
#include "data/ItemRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

TEST(ShopRules, EachPieceMayCostMore) {
    const auto shop = FromJson<ShopData>(R"({"groups":[{"discountRate":0,"productCandidateTables":[{"products":[
        {"stock":5,"stockPriceIncRate":[150,200],"price":{"type":101,"point":1250}},
        {"stock":5,"stockPriceIncRate":[150,200],"price":{"type":102,"point":1250}}]}]},
        {"discountRate":30,"discountStartTime":10,"discountEndTime":20,"productCandidateTables":[{"products":[{"price":{"type":102,"point":1875}}]}]}]})");
    int32_t sum = 0;
    // With 5 of 5 left the plain price of 1250 holds, uncut. The next piece costs 150 %, 1875, cut
    // to 1800 for gold; the one after it costs 200 %, 2500.
    for (int32_t left = 5; left > 2; --left) sum += shop->GetPriceByProductId(0, left, 0)->point;
    EXPECT_EQ(sum, 1250 + 1800 + 2500);
    EXPECT_EQ(shop->GetPriceByProductId(1, 4, 0)->point, 1875) << "only gold is cut to whole hundreds";

    const int32_t reduced = ShopData::MakeProductId(1, 0, 0);
    // 1875 less 30 % is 1312.5, and the fraction is dropped. The discount holds from its start,
    // 10, up to but not including its end, 20.
    EXPECT_EQ(shop->GetPriceByProductId(reduced, 0, 10)->point, 1312);
    EXPECT_EQ(shop->GetPriceByProductId(reduced, 0, 20)->point, 1875);
    // A product id packs group, table and product: 3 * 65536 + 2 * 256 + 7 = 197127.
    EXPECT_EQ(ShopData::MakeProductId(3, 2, 7), 197127);
    // A negative id, a product past the end, a missing table and a missing group each give a null
    // price instead of an access outside the lists.
    for (const int32_t unknown : {-1, 2, ShopData::MakeProductId(0, 1, 0), ShopData::MakeProductId(9, 0, 0)})
        EXPECT_FALSE(shop->GetPriceByProductId(unknown, 0, 0));
}

TEST(ShopRules, SomeGoodsWaitForTheTeam) {
    const GameData data{{"GuildBalanceData", "{}"}};
    const auto shop = FromJson<ShopData>(R"({"groups":[{}, {"unlockCond":{"condType":1,"areaId":3}}, {"unlockCond":{"condType":2,"race":5}},
        {"unlockCond":{"condType":3,"raidType":1}}, {"unlockCond":{"condType":4,"raidType":1}}, {"unlockCond":{"condType":6,"rank":3}},
        {"unlockCond":{"condType":99}}]})");
    TeamSchema team;
    // Writes one digit per group, in order, so that a single string shows which conditions hold.
    const auto unlocked = [&] {
        std::string all;
        for (int32_t i = 0; i < std::ssize(shop->groups); ++i)
            all += shop->IsUnlockedProduct(ShopData::MakeProductId(i, 0, 0), team) ? '1' : '0';
        return all;
    };
    // A new team gets the group without a condition. The unknown type 99 stays locked here and
    // below, so a condition the code doesn't know keeps goods back.
    EXPECT_EQ(unlocked(), "1000000");
    EXPECT_FALSE(shop->IsUnlockedProduct(-1, team));
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = 5;
    team.actors.push_back(hero);
    team.guild = std::make_shared<GuildSchema>();
    const auto raid = std::make_shared<GuildRaidStatSchema>();
    // Sets both: one success in a raid of type 1. It opens the group with condType 4, while
    // condType 3 with the same raid stays locked.
    raid->type = raid->successCnt = 1;
    team.guild->raidStats.push_back(raid);
    // Rank 0 must not pass as better than 3, although it is the smaller number.
    for (const int32_t rank : {0, 4}) {
        team.guild->lastSeasonGuildWarRank = rank;
        EXPECT_EQ(unlocked(), "1010100") << rank;
    }
    team.guild->lastSeasonGuildWarRank = 3;
    EXPECT_EQ(unlocked(), "1010110");
}

TEST(ShopRules, AShopIsOpenWithinItsPlanAndAWandererForATime) {
    const auto plan = std::make_shared<PlanSchema>();
    plan->startDate = 1000;
    plan->endDate = 9000;
    ShopData shop;
    shop.resetData = ShopResetData::CreateNormalShopResetData(plan, nullptr);
    shop.openData = ShopOpenData::CreateNormalShopOpenData();
    EXPECT_FALSE(shop.CanResetManually());
    // The start of the plan counts as open, its end doesn't.
    for (const auto& [now, isOpen] : {std::pair{999, false}, {1000, true}, {8999, true}, {9000, false}})
        EXPECT_EQ(shop.IsOpened(0, now), isOpen) << now;
    shop.openData = ShopOpenData::CreateWandererShopOpenData(500, 3000, 2, nullptr);
    // The wanderer came at 2000 and stays 3000, up to and including 5000, unlike a plan, whose end
    // is excluded.
    EXPECT_TRUE(shop.IsOpened(2000, 5000));
    EXPECT_FALSE(shop.IsOpened(2000, 5001));

    const auto cost = [](int32_t amount) { return GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, amount); };
    shop.resetData = ShopResetData::CreateInnShopResetData(plan, 5, nullptr, {cost(10), cost(20), cost(30)});
    // A count of 7 is past the three costs, so the last one is charged.
    EXPECT_EQ(shop.GetManuallyResetCost(7)->point, 30);
    shop.resetData->manuallyResetCnt = -1;
    EXPECT_EQ(shop.GetManuallyResetCost(7)->point, 10);
}

TEST(ShopRules, NothingIsOnOfferTwice) {
    const auto shop = FromJson<ShopData>(R"({"groups":[{"count":3,"productCandidateTables":[
        {"chance":1,"products":[{"point":{"min":1,"max":1}},{"point":{"min":2,"max":2}}]}, {"chance":5,"products":[{"point":{"min":3,"max":3}}]}]}]})");
    for (int seed = 0; seed < 30; ++seed) {
        MersenneTwister random(seed);
        int32_t sum = 0;
        for (const auto& product : shop->RandomProducts(random)) sum += product->point;
        // 1 + 2 + 3 makes 6 in whatever order they are drawn; a repeated or missing product would
        // nearly always change the sum.
        EXPECT_EQ(sum, 6);
    }
    shop->groups[0]->productCandidateTables[0]->chance = 0;
    MersenneTwister random(1);
    // With one table at chance 0 just one product can be drawn where three are wanted. The result
    // is then empty, not a shorter list, and the drawing has to come to an end.
    EXPECT_TRUE(shop->RandomProducts(random).empty()) << "two of three can never be drawn";
}

TEST(ShopRules, AMonthlySlotIsFilledAnewSoOftenADay) {
    constexpr int64_t Day = 86400000;
    const GameData data{{"ItemBalanceData", R"({"monthlyShopData":{
        "monthlyPlan":{"startDate":0,"endDate":9999999999999,"repeatType":3,"timeRanges":[{"start":0,"end":2678400000}]},
        "slotDatas":[{"expireTime":5000,"maxResetCountByFree":2,
            "resetCountResetPlan":{"startDate":0,"endDate":9999999999999,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]},
            "rewardTables":[{"rewardGroups":[{"chance":1}]},{"rewardGroups":[{"chance":2}]}]}]}})"}};
    using Util = MonthlyShopUtil;
    // Counted from 1970, day 0 is in January and day 40 in February, so a new month has begun;
    // days 40 and 41 share one.
    EXPECT_TRUE(Util::ShouldRefresh(0, 40 * Day));
    EXPECT_FALSE(Util::ShouldRefresh(40 * Day, 41 * Day));
    EXPECT_TRUE(Util::CanResetSlotByFree(0, 1, 40 * Day, 40 * Day + 1));
    EXPECT_FALSE(Util::CanResetSlotByFree(0, 2, 40 * Day, 40 * Day + 1));
    EXPECT_TRUE(Util::CanResetSlotByFree(0, 2, 40 * Day, 41 * Day)) << "yesterday's don't count";
    EXPECT_FALSE(Util::CanResetSlotByAd(0, 0, 0, 40 * Day)) << "never for an advert";
    EXPECT_FALSE(Util::CanResetSlotByFree(1, 0, 0, 40 * Day)) << "no such slot";
    EXPECT_FALSE(Util::IsExpiredSlot(0, 1000, 5999));
    // The slot lasts for its expireTime: 1000 + 5000 = 6000 is the first moment at which it has
    // expired.
    EXPECT_TRUE(Util::IsExpiredSlot(0, 1000, 6000));
    const MonthlyShopSlotData& slot = *ItemRows().monthlyShopData->FindSlotDataById(0);
    EXPECT_EQ(slot.FindRewardTableByTick(40 * Day), slot.rewardTables[1].get()) << "outside all times the last one";
    MersenneTwister random(1);
    // The slot's row has no costs to discount, so there is nothing to draw.
    EXPECT_TRUE(Util::GenerateRandomCostDisRates(slot, random).empty());
}

TEST(ShopRules, MonthlyDiscountsAreRoundedAsTheServerDoes) {
    MonthlyShopSlotSelectiveCostData cost;
    cost.cost = std::make_shared<GameResourceData>();
    // Exact arithmetic would give 252 for 300 less 16 % and 504 for 600, yet one less is expected,
    // while 700 gives the exact 588. A tidier formula would therefore disagree with these prices.
    // Rates above 100 stop at 0 instead of going negative.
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
