/*
 * Checks what the shops grant and refuse a team, given its saved records and the current time. The
 * balance data is written as JSON, with With putting in the daily plan wherever it is needed, and
 * a GameData object installs it for the length of a test. The tests then call the utility classes
 * with moments just before and at a boundary such as midnight, a sale's end or a shelf's closing.
 * The cash shop tests share one fixture, while those for event shops and first purchases install
 * rows of their own.
 */
#include "account/economy/ShopSchemaUtil.h"

#include "account/economy/CashShopProductSchemaUtil.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

constexpr int64_t Day = 86400000, Midnight = 1704067200000;  // of 1 January 2024, UTC
const char* const Daily = R"({"startDate":0,"endDate":9999999999999,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]})";

std::string With(std::string json) {
    // Ends because the inserted plan doesn't contain the word DAILY itself. The word stands
    // without quotes in the texts, as it is replaced by an object and not by a string.
    for (size_t at; (at = json.find("DAILY")) != std::string::npos;) json.replace(at, 5, Daily);
    return json;
}

}  // namespace

TEST(ShopSchemaUtil, AnEventCoversOnlySoManyPieces) {
    const std::string items = With(R"({"shopDatas":[{"shopType":2000,"eventPlan":DAILY,"maxEventBuyCnt":5,"eventBonusRate":20,
        "resetData":{"refreshPlan":DAILY},"groups":[{"dispBonusAmount":10,"productCandidateTables":[{"products":[{"point":{"min":1,"max":110}}]}]}]}]})");
    const GameData data{{"ItemBalanceData", items}};
    const int64_t now = Midnight + 1000;
    ShopSchema shop;
    shop.type = 2000;
    // Of 5 pieces a day, 3 used leave 2 for the 4 bought. With 5 used today nothing is left, but
    // if they date from before midnight the count starts again. Of 9 pieces bought at once, 5 are
    // covered.
    const struct {
        int32_t used;
        int64_t since;
        int32_t buys;
        bool hasEvent;
        int32_t covered;
    } cases[] = {{3, Midnight, 4, true, 2}, {5, Midnight, 1, false, 0}, {5, Midnight - 1, 1, true, 1}, {0, 0, 9, true, 5}};
    for (const auto& c : cases) {
        shop.eventBuyCnt = c.used;
        shop.lastEventResetTime = c.since;
        const auto use = ShopSchemaUtil::HasEvent(2000, &shop, {}, c.buys, now);
        EXPECT_EQ(use.hasEvent, c.hasEvent) << c.used;
        EXPECT_EQ(use.eventApplicableCnt, c.covered) << c.used;
        // The bonus is 20 % of the original 100 points, so 20 for each covered piece.
        EXPECT_EQ(ShopSchemaUtil::GetEventBonus(shop, 0, {}, c.buys, now), c.covered * 20) << c.used;
    }
    // What the server announces counts instead, also when it is over.
    const auto event = std::make_shared<ShopEventSchema>();
    event->shopType = 2000;
    event->startDate = Midnight - Day;
    // An event ends at its endDate, so at this very moment it is over. The announcement still
    // replaces the shop's own plan: the 9 pieces aren't limited to 5, and the rate is 50 instead
    // of 20.
    event->endDate = now;
    event->eventBonusRate = 50;
    const auto use = ShopSchemaUtil::HasEvent(2000, &shop, {event}, 9, now);
    EXPECT_FALSE(use.hasEvent);
    EXPECT_EQ(use.eventApplicableCnt, 9);
    EXPECT_EQ(use.lastEventResetTime, Midnight - Day);
    EXPECT_EQ(ShopSchemaUtil::GetEventBonusRate(2000, {event}), 50);
    EXPECT_EQ(ShopSchemaUtil::GetEventBonusRate(2000, {}), 20);
    // The product pays 110, of which dispBonusAmount marks 10 as a bonus, leaving 100 as the
    // original amount.
    EXPECT_EQ(ShopSchemaUtil::GetOriginalPointAmount(2000, 0), 100);
    EXPECT_EQ(ShopSchemaUtil::GetOriginalPointAmount(2000, -1), 0);

    // Without a record the shop has to be filled for the first time; with one, the last refresh
    // must fall in the current day. An unknown shop isn't refreshed, even without a record.
    EXPECT_TRUE(ShopSchemaUtil::DoesShopNeedRefresh(2000, nullptr, now));
    EXPECT_TRUE(ShopSchemaUtil::DoesShopNeedRefresh(2000, &shop, now));
    shop.lastRefreshTime = Midnight;
    EXPECT_FALSE(ShopSchemaUtil::DoesShopNeedRefresh(2000, &shop, now));
    EXPECT_FALSE(ShopSchemaUtil::DoesShopNeedRefresh(77, nullptr, now));
}

TEST(ShopSchemaUtil, TheStallTakesTheMoneyOfEachFestivalWhoseShelfIsOpen) {
    // The groups are deliberately not in order of time: the second one starts and ends first, so a
    // result in table order would fail.
    const GameData data{{"ItemBalanceData", R"({"shopDatas":[{"shopType":90,"groups":[
        {"startTime":500,"endTime":900,"productCandidateTables":[{"products":[{"price":{"type":400,"item":{"type":27702}}}]}]},
        {"startTime":100,"endTime":600,"productCandidateTables":[{"products":[{"price":{"type":400,"item":{"type":27701}}}]}]},
        {"startTime":800,"endTime":950,"productCandidateTables":[{"products":[{"price":{"type":400,"item":{"type":27703}}}]}]}]}]})"}};
    const struct {
        int64_t now;
        std::vector<int32_t> moneys;  // whichever has to be spent first
        // Open shelves come sorted by their end, the soonest first: at 550 the one closing at 600
        // precedes the one closing at 900. The expected newest is the last of that list, or -1 if
        // none is open.
        int32_t newest;
    } cases[] = {{50, {}, -1}, {400, {27701}, 27701}, {550, {27701, 27702}, 27702}, {850, {27702, 27703}, 27703}};
    for (const auto& c : cases) {
        std::vector<int32_t> moneys;
        for (const auto* shelf : ShopSchemaUtil::FindEventShelves(c.now)) moneys.push_back(ShopSchemaUtil::GetMoneyOf(*shelf));
        EXPECT_EQ(moneys, c.moneys) << c.now;
        EXPECT_EQ(ShopSchemaUtil::GetEventShopMoney(c.now), c.newest) << c.now;
    }

    // The urgent shelf is the soonest to close among those whose money the team holds. At 550,
    // holding both, that is 27701; holding just 27702, it is 27702. Without usable money the
    // newest shelf is taken, as at 600, when the shelf for 27701 has closed and its money no
    // longer counts.
    const struct {
        int64_t now;
        std::vector<int32_t> purse;
        int32_t urgent;  // -1: nothing is taken
    } purses[] = {{50, {27701}, -1},     {550, {}, 27702},     {550, {27702}, 27702}, {550, {27702, 27701}, 27701},
                  {599, {27701}, 27701}, {600, {27701}, 27702}};
    for (const auto& c : purses) {
        TeamSchema team;
        for (const int32_t money : c.purse) {
            team.items.push_back(std::make_shared<ItemSchema>());
            team.items.back()->type = money;
            team.items.back()->count = 1;
        }
        const ShopRewardGroupData* urgent = ShopSchemaUtil::FindUrgentEventShelf(team, c.now);
        EXPECT_EQ(urgent ? ShopSchemaUtil::GetMoneyOf(*urgent) : -1, c.urgent) << c.now << ", " << c.purse.size();
    }
}

class CashShop : public testing::Test {
protected:
    using Util = CashShopProductSchemaUtil;
    const std::string items = With(R"({"cashShopProductDatas":[
            {"productId":"daily","groupId":1,"hasDailyReward":true,"dailyRewardDuration":30,"dailyRewardPlan":DAILY},
            {"productId":"three","groupId":1,"maxBuyCnt":3,"buyCntResetPlan":DAILY,"beginTime":1000,"accumEventPoint":100},
            {"productId":"once","maxBuyCnt":1,"beginTime":1000,"endTime":2000},
            {"productId":"growing","hasGrowReward":true,"growRewards":[{"idx":0},{"idx":1}]},
            {"productId":"cards","rewardGens":[{"type":400,"item":{"itemType":69998,"numMax":5}},{"type":101,"point":{"min":1,"max":1}}],
             "growRewards":[{"rewardGens":[{"type":101,"point":{"min":7,"max":7}}]}]}],
        "cashShopDailyRewardMailDuration":2,
        "cashShopAccumEvent":{"eventResetPlan":DAILY,"rewardUnits":[{"accumPoint":500,"rewardGens":[{"type":101,"point":{"min":5,"max":5}}]},
                                                                    {"accumPoint":1000}]}})");
    // Has to be declared after items, since members are initialized in the order of their
    // declaration and this one reads that text.
    const GameData data{{"ItemBalanceData", items},
                        {"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3},"4":{"type":4,"contentsFilter":1},"1001":{"type":1001}}})"}};
};

TEST_F(CashShop, ProductsAreCountedWithinTheirPeriodAndSale) {
    // Product three allows 3 purchases a day. The count falls to 0 if its period began before
    // midnight, or if the last purchase, at 999, precedes the sale's begin at 1000. Product once
    // has no reset plan and keeps its 1; cards has no limit, so even 99 don't stop a purchase; an
    // unknown product can't be bought.
    const struct {
        const char* product;
        int64_t lastBuy, since;
        int32_t count;
        bool canBuy;
        int32_t counted;
    } cases[] = {{"three", Midnight, Midnight, 2, true, 2},
                 {"three", Midnight, Midnight, 3, false, 3},
                 {"three", Midnight, Midnight - 1, 3, true, 0},
                 {"three", 999, Midnight, 3, true, 0},
                 {"once", 1500, 0, 1, false, 1},
                 {"cards", Midnight, 0, 99, true, 99},
                 {"nothing", 0, 0, 0, false, 0}};
    for (const auto& c : cases) {
        // CheckBuyCnt changes these two in place when a period is over, so it gets copies and the
        // table of cases stays as it is.
        int64_t since = c.since;
        int32_t count = c.count;
        EXPECT_EQ(Util::CheckBuyCnt(c.product, Midnight + 5, c.lastBuy, since, count), c.canBuy) << c.product;
        EXPECT_EQ(count, c.counted) << c.product;
    }
    EXPECT_TRUE(Util::IsProductPreparing("once", 999));
    EXPECT_FALSE(Util::IsProductExpired("once", 1999));
    EXPECT_TRUE(Util::IsProductExpired("once", 2000));
    // A product without a row counts as expired, which keeps it off sale.
    EXPECT_TRUE(Util::IsProductExpired("nothing", 0));
    // The 30 days run from the start of the day of purchase, not from the purchase itself: the 5
    // ms after midnight are dropped.
    EXPECT_EQ(Util::CalcDailyRewardTimes("daily", Midnight + 5).dailyRewardEndTime, Midnight + 30 * Day);

    const auto own = std::make_shared<CashShopProductSchema>();
    own->productId = "daily";
    own->dailyRewardEndTime = Midnight;
    // Both products are in group 1, so a running daily reward blocks the other one until its end.
    // It doesn't block its own product here; GetSaleState reports that case as NotEndDailyReward.
    EXPECT_TRUE(Util::IsBlockedInGroup("three", Midnight - 1, {own}));
    EXPECT_FALSE(Util::IsBlockedInGroup("three", Midnight, {own}));
    EXPECT_FALSE(Util::IsBlockedInGroup("daily", Midnight - 1, {own}));
}

TEST_F(CashShop, AProductThatStillPaysIsNotSoldAgain) {
    using enum CashShopSaleState;
    TeamSchema team;
    // Replaces the whole list with one fresh record, so nothing from an earlier step carries over.
    const auto own = [&team](const char* product) {
        team.cashShopProducts = {std::make_shared<CashShopProductSchema>()};
        team.cashShopProducts[0]->productId = product;
        return team.cashShopProducts[0];
    };
    EXPECT_EQ(Util::GetSaleState("nothing", team, 0), NoProductData);
    EXPECT_EQ(Util::GetSaleState("once", team, 999), Preparing);
    EXPECT_EQ(Util::GetSaleState("once", team, 2000), Expired);
    EXPECT_EQ(Util::GetSaleState("once", team, 1999), Ok);
    own("once")->buyCnt = 1;
    team.cashShopProducts[0]->lastBuyTime = 1500;
    EXPECT_EQ(Util::GetSaleState("once", team, 1999), NotEnoughBuyCnt);

    own("daily")->dailyRewardEndTime = Midnight;
    EXPECT_EQ(Util::GetSaleState("three", team, Midnight - 1), BlockedInGroup);
    // Product daily has no grow rewards, so these entries must not make it count as bought for
    // good.
    team.cashShopProducts[0]->growRewarded = {0, 1};
    EXPECT_EQ(Util::GetSaleState("daily", team, Midnight - 1), NotEndDailyReward);
    EXPECT_EQ(Util::GetSaleState("daily", team, Midnight), Ok);

    const auto grown = own("growing");
    EXPECT_EQ(Util::GetSaleState("growing", team, 0), Ok) << "no steps were begun";
    // One of the two steps is paid out, so the product still owes something. Once both are, it
    // can't be bought again, and the state tells the two cases apart.
    grown->growRewarded = {0};
    EXPECT_EQ(Util::GetSaleState("growing", team, 0), NotEndGrowReward);
    grown->growRewarded = {0, 1};
    EXPECT_EQ(Util::GetSaleState("growing", team, 0), AlreadyBoughtGrowReward);
}

TEST_F(CashShop, DeliveriesNameTheHeroWhoseCardsWereChosen) {
    const auto mail = Util::MakeRewardsMail("cards", 3);
    ASSERT_TRUE(mail);
    // Item 69998 is a placeholder for the cards of any hero and becomes 60003 for race 3. The
    // other reward stays as it was, and so does the product's row, so the change must be made on a
    // copy.
    EXPECT_EQ(mail->rewardGens[0]->item->itemType, 60003);
    EXPECT_EQ(mail->rewardGens[1]->point->max, 1);
    EXPECT_EQ(ItemRows().cashShopProductDatas[4]->rewardGens[0]->item->itemType, 69998);
    EXPECT_EQ(Util::GetActorCardWildCardCount("cards"), 5);
    // Nobody chosen, a race held back by its contentsFilter, one without a row, and 1001, which is
    // refused although it has one. Each gives no mail at all rather than one with the placeholder
    // in it.
    for (const int32_t nobody : {0, 4, 5, 1001}) EXPECT_FALSE(Util::MakeRewardsMail("cards", nobody)) << nobody;

    EXPECT_EQ(Util::MakeDailyRewardsMail("daily", 3, 100)->expire, 100 + 2 * Day);
    // Reads the mail back through Of, which must recover the product and the kind of reward from
    // the mail alone.
    const auto grown = CashShopRewardMailData::Of(*Util::MakeGrowRewardsMail("cards", 0));
    ASSERT_TRUE(grown);
    EXPECT_EQ(grown->productId, "cards");
    EXPECT_TRUE(grown->isGrowReward);
    EXPECT_FALSE(Util::MakeGrowRewardsMail("cards", 1));
}

TEST(CashShopBonus, TheFirstPurchaseGivesMoreAmberAndAnEventMoreMileage) {
    using Util = CashShopProductSchemaUtil;
    const std::string items =
        With(R"({"cashShopFirstBuyResetPlan":DAILY,"cashShopMileageEventPlan":DAILY,"cashShopMileageEventBonusRate":20,
        "cashShopProductDatas":[{"productId":"amber","defaultBonusRate":10,"firstBuyBonusRate":100,
            "rewardGens":[{"type":102,"point":{"min":100,"max":100}},{"type":105,"point":{"min":50,"max":50}}]}]})");
    const GameData data{{"ItemBalanceData", items}};
    const auto& sources = ItemRows().cashShopProductDatas[0]->rewardGens;
    // The last argument is the time of the last first purchase; 0 lies in an earlier period, so
    // the bonus is due.
    const auto first = Util::BuildRewardGenDatasThatIsAppliedCashShopEvent("amber", sources, Midnight, 0);
    ASSERT_EQ(first.size(), 3u);
    // 100 plus 10 % by default plus 100 % for the first purchase; both are taken from the base,
    // not from each other.
    EXPECT_EQ(first[0]->point->max, 210);
    EXPECT_EQ(first[0]->tag, int32_t(GameResourceTag::EventBonusApplied));
    // The event adds 20 % of the 50 mileage as a third generator, instead of raising the second.
    EXPECT_EQ(first[2]->point->max, 10);
    const auto second = Util::BuildRewardGenDatasThatIsAppliedCashShopEvent("amber", sources, Midnight, Midnight);
    // The first purchase of this day has been made, so just the default bonus remains and the tag
    // isn't set.
    EXPECT_EQ(second[0]->point->max, 110);
    EXPECT_EQ(second[0]->tag, 0);
    EXPECT_EQ(sources[0]->point->max, 100) << "the product's own row stays";
}

TEST_F(CashShop, PurchasesAddUpToRewards) {
    using Accum = CashShopAccumEventSchemaUtil;
    int32_t points = 950;
    EXPECT_TRUE(Accum::ApplyCashShopAccumEvent("three", Midnight, points));
    // 950 + 100 is cut to 1000, the highest unit. The next call returns false because nothing can
    // be added any more.
    EXPECT_EQ(points, 1000);
    EXPECT_FALSE(Accum::ApplyCashShopAccumEvent("three", Midnight, points));
    EXPECT_EQ(Accum::MakeRewards(500, 1)[0]->point, 5);
    EXPECT_TRUE(Accum::MakeRewards(600, 1).IsNull());
    CashShopAccumEventSchema schema;
    schema.accumPoint = 999;
    // 999 points reach the unit of 500. Once that is taken nothing is left to get, but the unit of
    // 1000 is still open, so the event isn't complete.
    EXPECT_TRUE(Accum::HasRewardsToGet(schema, Midnight));
    schema.rewarded = {500};
    EXPECT_FALSE(Accum::HasRewardsToGet(schema, Midnight));
    EXPECT_FALSE(Accum::IsCompleteAllUnit(schema));
}

}  // namespace game
