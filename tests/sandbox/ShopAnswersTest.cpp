/*
 * Lets one new team buy, draw and exchange, and compares the answers and refusals with the account
 * as it is stored. Tests put resources there with Prepare, have the shop's goods laid out by
 * RefreshShop, and buy with a Wish that repeats the times under which the goods were offered.
 * Account and Shop are called anew after a step, because they load what is stored at that moment.
 * The monthly shop has requests of its own and takes a slot and a choice of price instead of a
 * Wish.
 */
#include "account/economy/ShopSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RaceUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "server/requests/GotchaRequests.h"
#include "server/requests/ShopRequests.h"
#include "tests/sandbox/ServerFixture.h"
#include "tests/sandbox/SnowCoat.h"

namespace game {
namespace {

using GameRequest::BuyShopProduct;

class ShopAnswersTest : public ServerFixture {
protected:
    static constexpr int32_t Honor = int32_t(ShopType::Honor), Gold = ShopData::MakeProductId(0, 0, 0);  // 5000 for 40, then 50, then 60
    static constexpr int32_t Wanderer = int32_t(ShopType::Wanderer);

    ShopAnswersTest() {
        // The sums below start from this: two pieces for 40 and 50 leave 910, and the box for a
        // hero, at 480, leaves 520.
        Prepare([](TeamState& state) { state.team->honor = 1000; });
    }

    // Copies the shop's three times as a player's screen would have them; a purchase whose refresh
    // time differs is refused as "Shop_Changed". The shop must already be in the account, so
    // RefreshShop comes before the first wish for it.
    BuyShopProduct::RequestData Wish(int32_t shopType, int32_t productId, int32_t count) {
        const Ptr<ShopSchema> shop = Shop(shopType);
        BuyShopProduct::RequestData wish;
        wish.shopType = shopType;
        wish.productId = productId;
        wish.buyCnt = count;
        wish.lastRefreshTime = shop->lastRefreshTime;
        wish.lastResetTime = shop->lastResetTime;
        wish.lastOpenTime = shop->lastOpenTime;
        return wish;
    }
    Ptr<ShopSchema> Shop(int32_t shopType) { return FindRecord(Account()->shops, &ShopSchema::type, shopType); }
};

TEST_F(ShopAnswersTest, ANewCompanyDrawsCardsOfItsOwnHeroes) {
    constexpr int32_t TenHeroCards = 50002;
    // Three draws of ten cards. A card counts as a stranger's when no hero of the team has the
    // race that the card's type stands for.
    const auto strangersAmongThirty = [this] {
        int strangers = 0;
        for (int draw = 0; draw < 3; ++draw) {
            const auto drawn = Ask<GameRequest::Gotcha>({TenHeroCards});
            EXPECT_EQ(drawn->rewards.size(), 10u);
            for (const auto& card : drawn->rewards)
                strangers += !FindRecord(Account()->actors, &ActorSchema::race, ItemTypeUtil::ActorCardTypeToRaceType(card->item->type));
        }
        return strangers;
    };
    Prepare([](TeamState& state) { state.team->gotchaCoin = 1000; });
    EXPECT_EQ(strangersAmongThirty(), 0);
    Prepare([](TeamState& state) { state.team->level = 20; });
    EXPECT_GT(strangersAmongThirty(), 0) << "who is known collects for others, too";
}

TEST_F(ShopAnswersTest, RunesAreDrawnForHeroesOfTheCompany) {
    constexpr int32_t TenRuneCards = 50032;
    Prepare([](TeamState& state) { state.team->gotchaCoin = 1000; });
    // Counts the runes that were really checked. Since runes without heroes are skipped, the test
    // could otherwise pass without having compared one.
    int own = 0;
    for (int draw = 0; draw < 5; ++draw) {
        const auto drawn = Ask<GameRequest::Gotcha>({TenRuneCards});
        for (const auto& rune : drawn->rewards) {
            if (!rune->item || rune->item->heroes.empty()) continue;  // side runes serve everybody
            ++own;
            EXPECT_TRUE(FindRecord(Account()->actors, &ActorSchema::race, rune->item->heroes[0])) << rune->item->type;
        }
    }
    EXPECT_GT(own, 0);
}

TEST_F(ShopAnswersTest, APurchaseIsPricedByTheServerAndLeavesLessBehind) {
    EXPECT_TRUE(Ask<GameRequest::RefreshShop>({"", Honor})->refreshed);
    EXPECT_FALSE(Ask<GameRequest::RefreshShop>({"", Honor})->refreshed) << "the day's goods are there";

    const int32_t gold = Account()->team->gold;
    // Each further piece costs more: 40 + 50 = 90 honor for two, while the gold is the product's
    // `point` twice. One piece is left, which the refusals below rely on.
    const auto bought = Ask<BuyShopProduct>(Wish(Honor, Gold, 2));
    EXPECT_EQ(bought->rewards.size(), 1u);
    EXPECT_EQ(Account()->team->gold, gold + 2 * Shop(Honor)->GetProductByProductId(Gold)->point);
    EXPECT_EQ(Account()->team->honor, 1000 - 40 - 50);
    EXPECT_EQ(Shop(Honor)->GetProductByProductId(Gold)->stock, 1);

    // Both wishes would be fulfilled but for the one field that is altered, so the refusal can
    // only be about that field.
    auto odd = Wish(Honor, Gold, 1);
    odd.isDiscountFlag = true;
    auto old = Wish(Honor, Gold, 1);
    old.lastRefreshTime -= 1;
    // All wishes are made while one piece is in stock, and a refusal changes nothing, so the order
    // of the cases doesn't matter. Two pieces are more than the stock; zero and minus one are
    // refused with the same key. The number printed on failure is the case's index.
    const struct {
        BuyShopProduct::RequestData wish;
        const char* refusal;
    } cases[] = {{Wish(Honor, Gold, 2), "Shop_SoldOut"},
                 {Wish(Honor, Gold, 0), "Shop_SoldOut"},
                 {Wish(Honor, Gold, -1), "Shop_SoldOut"},
                 {Wish(Honor, ShopData::MakeProductId(99, 0, 0), 1), "Shop_Changed"},
                 {odd, "Shop_Changed"},
                 {old, "Shop_Changed"}};
    for (const auto& c : cases) EXPECT_EQ(Refused<BuyShopProduct>(c.wish), c.refusal) << &c - cases;
    // The third piece costs 60, so 59 is short by one.
    Prepare([](TeamState& state) { state.team->honor = 59; });
    EXPECT_EQ(Refused<BuyShopProduct>(Wish(Honor, Gold, 1)), "NotEnoughResource");
    EXPECT_EQ(Shop(Honor)->GetProductByProductId(Gold)->stock, 1) << "and nothing has changed";
}

TEST_F(ShopAnswersTest, WhatTheTeamHasNotReachedIsNotSold) {
    constexpr int32_t Raid = int32_t(ShopType::Raid);
    Ask<GameRequest::RefreshShop>({"", Raid});
    // Makes sure that the shop held at least one locked product; without it an empty selection
    // would pass.
    int locked = 0;
    const Ptr<ShopSchema> shop = Shop(Raid);
    for (const auto& product : shop->products)
        if (ShopData::GetGroupIdx(product->tag) == 1) {  // only for those who have cleared the third area
            ++locked;
            // A product's tag is the id under which it is bought.
            EXPECT_EQ(Refused<BuyShopProduct>(Wish(Raid, product->tag, 1)), "Shop_Locked");
        }
    EXPECT_GT(locked, 0);
}

TEST_F(ShopAnswersTest, ACostumeThatWasEarnedIsNotSoldOnceMore) {
    constexpr int32_t Wardrobe = int32_t(ShopType::Costume), Coins = 1000;
    Ask<GameRequest::RefreshShop>({"", Wardrobe});
    // Looked up while the costume is still unearned, since the test needs a coat that is on offer.
    // Race and costume are packed into one number, which is what the products carry.
    const Ptr<GameResourceData> coat = FindRecord(Shop(Wardrobe)->products, &GameResourceData::raceAndCostume,
                                                  RaceTypeUtil::BuildRaceAndCostumeType(SnowCoat::Cat, SnowCoat::Costume));
    ASSERT_TRUE(coat);
    // The coat is earned after the goods were laid out, so the refusal has to come from what the
    // team owns at the moment of purchase. The coins must be untouched afterwards.
    Prepare([this](TeamState& state) {
        state.team->costumeCoin = Coins;
        SnowCoat::PlayToIt(*sandbox->Story(), state);
    });
    EXPECT_EQ(Refused<BuyShopProduct>(Wish(Wardrobe, coat->tag, 1)), "Shop_SoldOut");
    EXPECT_EQ(Account()->team->costumeCoin, Coins);
}

TEST_F(ShopAnswersTest, ABoxForAHeroAsksForOne) {
    constexpr int32_t Boxes = int32_t(ShopType::HonorGotcha), ForAHero = ShopData::MakeProductId(2, 0, 0);
    Ask<GameRequest::RefreshShop>({"", Boxes});
    // One wish serves for all three attempts: no hero, a race that the team doesn't have, and the
    // race of its first hero. The refused ones must cost nothing, or the honor at the end would be
    // below 1000 - 480 = 520.
    auto wish = Wish(Boxes, ForAHero, 1);
    EXPECT_EQ(Refused<BuyShopProduct>(wish), "Shop_NoHeroChosen");
    wish.selectedRaceType = 999999;
    EXPECT_EQ(Refused<BuyShopProduct>(wish), "Shop_NoHeroChosen");
    wish.selectedRaceType = Account()->actors[0]->race;
    const size_t things = Account()->items.size();
    const auto bought = Ask<BuyShopProduct>(wish);
    ASSERT_EQ(bought->gotchaRewardsList.size(), 1u);
    ASSERT_FALSE(bought->gotchaRewardsList[0].empty());
    EXPECT_GT(Account()->items.size(), things);
    EXPECT_EQ(Account()->team->honor, 520);
}

TEST_F(ShopAnswersTest, ThingsAreExchangedAtAFixedRate) {
    constexpr int32_t Plain = 25101, Fine = 25111;  // ten for one
    Prepare([](TeamState& state) {
        state.items.push_back(std::make_shared<ItemSchema>());
        state.items.back()->_id = Global::CreateObjectId();
        state.items.back()->teamId = state.team->_id;
        state.items.back()->type = Plain;
        state.items.back()->count = 25;
    });
    // No record and a count of zero both give 0, so a test needn't know whether an item that was
    // used up is removed.
    const auto held = [this](int32_t type) {
        const auto item = FindRecord(Account()->items, &ItemSchema::type, type);
        return item ? item->count : 0;
    };
    // Three would need 30 of the 25 pieces. Two take 20, leave 5 and bring 2 of the finer kind. A
    // negative count must not turn the exchange round.
    EXPECT_EQ(Refused<GameRequest::Exchange>({1, 3}), "NotEnoughResource");
    EXPECT_EQ(Refused<GameRequest::Exchange>({1, 2}), "");
    EXPECT_EQ(held(Plain), 5);
    EXPECT_EQ(held(Fine), 2);
    EXPECT_EQ(Refused<GameRequest::Exchange>({1, -1}), "InvalidResources");
}

TEST_F(ShopAnswersTest, TheWandererComesSoOftenADayAndStaysAnHour) {
    constexpr int64_t Day = 86'400'000;
    // Rounds down to the beginning of the day and adds a day and a half: from 07:00 on one day to
    // 12:00 on the next. The clock thus moves forward, and the three hours taken off below stay
    // within the same day.
    TimeUtil::SyncTick(Now() / Day * Day + Day * 3 / 2);  // at noon: an hour ago is today, too
    Ask<GameRequest::RefreshShop>({"", Wanderer});
    EXPECT_EQ(Refused<BuyShopProduct>(Wish(Wanderer, 1, 1)), "Shop_Closed");
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(Refused<GameRequest::OpenShop>({"", Wanderer}), "");
        EXPECT_EQ(Refused<GameRequest::OpenShop>({"", Wanderer}), "Shop_NotOpenable") << "he is here";
        // Moves his arrival back by an hour and one millisecond, so that his stay is just over.
        // Index 0 is his because his shop is the first that this test refreshes; Honor's follows
        // only after the loop.
        Prepare([](TeamState& state) { state.shops[0]->lastOpenTime -= 3600001; });
    }
    // His hour is over, so this refusal comes from the three visits that he has already made
    // today.
    EXPECT_EQ(Refused<GameRequest::OpenShop>({"", Wanderer}), "Shop_NotOpenable");
    Ask<GameRequest::RefreshShop>({"", Honor});
    EXPECT_EQ(Refused<GameRequest::OpenShop>({"", Honor}), "Shop_NotOpenable") << "it is always open";
}

TEST_F(ShopAnswersTest, AMonthlySlotSellsItsProductForAPriceOfChoice) {
    using namespace GameRequest;
    constexpr int32_t Slot = 0, Amber = 0;
    EXPECT_TRUE(Ask<RefreshMonthlyShop>({})->refreshed);
    // A slot is empty until it is drawn for the first time, and it is empty again once its product
    // is bought.
    EXPECT_EQ(Refused<BuyMonthlyShopProduct>({Slot, Amber}), "Shop_SoldOut");
    const auto drawn = Ask<ResetMonthlyShopSlotByFree>({Slot});
    ASSERT_TRUE(drawn->newProduct);
    EXPECT_EQ(drawn->newCostDisRates.size(), 2u);
    // The second free draw is the last one; the third is refused, and a draw by advertisement
    // needs one that was watched.
    EXPECT_EQ(Refused<ResetMonthlyShopSlotByFree>({Slot}), "");
    EXPECT_EQ(Refused<ResetMonthlyShopSlotByFree>({Slot}), "Shop_NoResetLeft");
    EXPECT_EQ(Refused<ResetMonthlyShopSlotByAd>({Slot}), "Shop_NoAdWatched");

    Prepare([](TeamState& state) { state.team->crystal = 1000; });
    EXPECT_EQ(Refused<ResetMonthlyShopSlotByCost>({Slot}), "");
    EXPECT_EQ(Account()->team->crystal, 980);
    // Luck has chosen the rate, so it is set to a fixed 20 for the sum to be known: the product
    // then costs 240, and 980 - 240 = 740 are left.
    Prepare([](TeamState& state) { state.monthlyShop->slots[0]->costDisRates[0]->y = 20; });
    EXPECT_EQ(Refused<BuyMonthlyShopProduct>({Slot, Amber}), "");
    EXPECT_EQ(Account()->team->crystal, 980 - 240);
    EXPECT_EQ(Refused<BuyMonthlyShopProduct>({Slot, Amber}), "Shop_SoldOut");
}

TEST_F(ShopAnswersTest, WhoeverSwapsAThingGetsAnother) {
    using Reset = GameRequest::ResetMonthlyShopSlotByFree;
    constexpr int32_t Runes = 5;  // it knows five kinds
    const auto draw = [this] {
        const auto drawn = Ask<Reset>({Runes})->newProduct->item;
        // Gives the free draws back, which would run out after two. Index 0 is the place in the
        // list of stored slots, not the slot's number, which is 5 here.
        Prepare([](TeamState& state) { state.monthlyShop->slots[0]->resetCntByFree = 0; });
        return std::pair(drawn->type, drawn->rarity);
    };
    auto before = draw();
    // Only neighbours are compared: a thing may come back later, but not directly after itself.
    // Fifty rounds make it likely that a chance repetition would show.
    for (int i = 0; i < 50; ++i) {
        const auto now = draw();
        ASSERT_NE(now, before);
        before = now;
    }
}

}  // namespace
}  // namespace game
