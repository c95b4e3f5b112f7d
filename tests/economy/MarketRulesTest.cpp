/*
 * Checks four rules of the shop economy against small JSON tables: price sums, a stall's
 * countdown, the wording of purchase limits and the displayed draw odds. Each test builds its
 * GameData first, since the shop rows and item data used afterwards come from it. The countdown
 * and limit tests also depend on the Localizer's shared tables and clear them before any text is
 * built. The odds test sets calculated percentages beside counts from simulated draws.
 */
#include "account/economy/DistributedTables.h"
#include "account/economy/GotchaChances.h"
#include "account/economy/GotchaSelector.h"
#include "account/economy/ShopDescTool.h"
#include "account/economy/ShopSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "tests/data/GameData.h"
#include "text/Localizer.h"

namespace game {
namespace {

TEST(Market, PiecesWithoutEndArePricedAtOnce) {
    // Rates are percentages of the base price, not of the piece before: 40, then 40 * 125% = 50,
    // then 40 * 150% = 60. The first product's stock is so large that adding its pieces one by one
    // would take about two billion steps.
    const GameData data{{"ItemBalanceData", R"({"shopDatas":[{"shopType":1,"groups":[{"productCandidateTables":[{"products":[
        {"stock":2147483647,"stockPriceIncRate":[125,150],"price":{"type":102,"op":1,"point":1}},
        {"stock":3,"stockPriceIncRate":[125,150],"price":{"type":102,"op":1,"point":40}}]}]}]}]})"}};
    const ShopData& shop = *RowOf::Shop(1);
    // The stock is what is left, so it decides where the price steps begin: with 2 of 3 left one
    // piece is gone, and the next two cost 50 + 60.
    const struct {
        int32_t product, stock, count, sum;
    } cases[] = {
        {0, INT32_MAX, INT32_MAX, INT32_MAX},  // a sum ends at the largest number
        {1, 3, 1, 40},
        {1, 3, 2, 40 + 50},
        {1, 3, 3, 40 + 50 + 60},
        {1, 2, 2, 50 + 60},
        {1, 1, 1, 60},
    };
    for (const auto& c : cases) {
        const GameResources prices = ShopSchemaUtil::GetPrices(shop, ShopData::MakeProductId(0, 0, c.product), c.stock, c.count, 0);
        // Pieces at different prices must come back as one summed entry, and the index below
        // relies on it.
        ASSERT_EQ(prices.size(), 1u);
        EXPECT_EQ(prices[0]->point, c.sum) << c.product << " " << c.stock << " " << c.count;
    }
}

/// A festival's goods go with it, although the stall is only filled again at midnight.
TEST(Market, AStallTellsWhenItsGoodsGo) {
    constexpr int64_t Hour = 3'600'000, Midnight = 1704067200000;
    const GameData data{{"ItemBalanceData", R"({"shopDatas":[{"shopType":90,"resetData":{"refreshPlan":{"startDate":0,
        "endDate":9999999999999,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]}},"groups":[{}]}]})"}};
    Localizer::Clear();
    Localizer::AddTable(R"({"code.shopdesctool.1": "new {0}", "ui.market.fullagain": "full {0}", "code.timeformatter.5": "{0}"})");
    ShopRewardGroupData& group = *RowOf::Shop(90)->groups[0];
    // The clock stands at 10:00, so the daily refill is 14 hours away. The group's end counts only
    // if it lies ahead and before that refill: noon leaves 2 hours, whereas hour 99 comes after
    // the refill, hour 9 has passed and 0 sets no end.
    const struct {
        int64_t end;
        const char* hours;
    } cases[] = {{0, "full 14"}, {Midnight + 12 * Hour, "new 02"}, {Midnight + 99 * Hour, "full 14"}, {Midnight + 9 * Hour, "full 14"}};
    for (const auto& c : cases) {
        // The row is changed in place because BuildRemaindTime is given only the shop type and the
        // time.
        group.startTime = c.end == 0 ? 0 : Midnight;
        group.endTime = c.end;
        EXPECT_EQ(ShopDescTool::BuildRemaindTime(90, Midnight + 10 * Hour), c.hours);
    }
    Localizer::Clear();
}

/// A limit without its time says nothing.
TEST(Market, LimitsSayInWhatTimeTheyCount) {
    const GameData data{{"ItemBalanceData", R"({"shopDatas":[
        {"shopType":1,"resetData":{"refreshPlan":{"repeatType":1}}}, {"shopType":2,"resetData":{"refreshPlan":{"repeatType":2}}},
        {"shopType":3,"resetData":{"refreshPlan":{"repeatType":3}}}, {"shopType":4,"resetData":{"refreshPlan":{"repeatType":0}}},
        {"shopType":5,"openData":{"cond":{"condType":1}},"resetData":{"refreshPlan":{"repeatType":0}}}]})"}};
    Localizer::Clear();
    // Shops 4 and 5 share repeatType 0, so only the open condition of shop 5 turns "ever" into
    // "visit".
    const char* periods[] = {"day", "week", "month", "ever", "visit"};
    for (int32_t shop = 1; shop <= 5; ++shop)
        EXPECT_NE(ShopDescTool::BuildPeriod(shop).View().find(periods[shop - 1]), std::string_view::npos) << shop;
}

/// The odds that players are shown, beside draws by the servers' rules.
TEST(Market, OddsAreThoseOfTheDraws) {
    const GameData data{{"ItemBalanceData", R"({"itemDataMap":{"27":{"itemType":27,"kindType":1,"minRarity":4,"maxRarity":8}}})"}};
    const auto gotcha =
        FromJson<GotchaData>(R"({"gotchaId":5,"countRange":{"x":1,"y":1},"table":{"groupChances":{"1":9,"2":1},"groupPacks":[
        {"rarityGroup":1,"groups":[{"chance":3,"units":[{"chance":1,"type":400,"item":{"itemType":27,"itemRarityChances":[{"x":4,"y":1}]}}]},
                                   {"chance":1,"units":[{"chance":1,"type":101,"point":{"min":1,"max":1}}]}]},
        {"rarityGroup":2,"groups":[{"chance":500,"units":[{"chance":1,"type":400,"item":{"itemType":27,"itemRarityChances":[{"x":8,"y":1}]}}]}]}]}})");
    // Weights count only among their neighbours. Tier 1 gets 9 of 10, split 3 to 1 into 67.5
    // percent for rarity 4 and 22.5 for money; the 500 in tier 2 has no rival, so rarity 8 keeps
    // 10 percent.
    const GotchaChances::Rows odds = GotchaChances::OfTiers(*gotcha->table);
    ASSERT_EQ(odds.size(), 3u);
    EXPECT_EQ(odds[0].type, 8);
    EXPECT_FLOAT_EQ(odds[0].chance, 10);
    EXPECT_FLOAT_EQ(odds[1].chance, 67.5f);
    EXPECT_EQ(odds[2].type, GotchaChances::Money);

    // The fixed seed keeps the result repeatable. At 67.5 percent, 20000 draws scatter by about
    // 0.33 points, so another seed or fewer draws may leave the 0.6 allowed below.
    MersenneTwister random(3);
    DistributedTables tables;
    constexpr int32_t Draws = 20'000;
    Dict<int32_t, int32_t> drawn;
    for (int32_t i = 0; i < Draws; ++i)
        for (const auto& unit : GotchaSelector::Select(random, *gotcha, {}, &tables))
            ++drawn[unit->point ? GotchaChances::Money : unit->item->GetMinRarity(false)];
    for (const auto& row : odds) EXPECT_NEAR(drawn.ValueOf(row.type) * 100.0 / Draws, row.chance, 0.6) << row.type;
}

}  // namespace
}  // namespace game
