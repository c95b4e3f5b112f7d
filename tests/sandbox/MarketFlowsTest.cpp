/*
 * Runs the client's buying and drawing sequences against the sandbox server, then checks what the
 * game says about where things can be had. The flows table pairs a prepared TeamState with the
 * sequence to run on it, and FlowsTest takes it row by row. The signpost tests change the
 * signed-in team directly and ask UILocationFinder for places and UILocationUtil for each place's
 * context, so every answer reflects the team as it is at that call. The last test follows a cash
 * purchase that was paid for but refused, until its goods arrive after a new sign-in.
 */
#include <set>

#include "account/economy/RewardSources.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/team/TeamSaveData.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/ForgeRecords.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "screens/economy/BuyCashShopProductSequence.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/economy/MonthlyShopSequences.h"
#include "screens/economy/ShopSequences.h"
#include "screens/parts/economy/Locations.h"
#include "screens/progress/UIAchievementInfo.h"
#include "tests/data/PointsIn.h"
#include "tests/sandbox/FlowFixture.h"

namespace game {
namespace {

constexpr int32_t GearCard = 50011, OwnDeck = 50021;

void GiveMoney(TeamState& state) { state.team->gold = state.team->crystal = state.team->gotchaCoin = 100'000; }

/// The player has been there today.
void GiveShop(TeamState& state, ShopType type) {
    // The fixed seed gives the same shelf on every run, and the refresh time of now marks that
    // shelf as today's. Any shops the state had before are replaced by this one.
    GiveMoney(state);
    MersenneTwister random(7);
    const auto shop = std::make_shared<ShopSchema>();
    shop->teamId = state.team->_id;
    shop->type = int32_t(type);
    shop->products = RowOf::Shop(shop->type)->RandomProducts(random);
    shop->lastRefreshTime = Now();
    state.shops = {shop};
}
void Buy(ShopType type, RequestSequence::ResultCallback report) {
    // Looked up when the flow runs, not when the table is built, because the shop exists only
    // after GiveShop has prepared the state.
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(int32_t(type));
    BuyShopProductSequence::Run(shop, shop->products[0], report);
}
void GiveTicket(TeamState& state, int32_t type) {
    GiveMoney(state);
    const auto ticket = std::make_shared<ItemSchema>();
    ticket->_id = "5f0000000000000000000001";
    ticket->teamId = state.team->_id;
    ticket->type = type;
    // Both flows that prepare a ticket pass 2 to their sequence, so 3 is enough for either.
    ticket->count = 3;
    state.items.push_back(ticket);
}

// Each row gives a name, a function that prepares the state and one that starts the sequence with
// the report callback. Some rows add a further function on the state; the one for ChargeGotchaCoin
// takes away the crystal. The EventGotcha row asks for the open draw both when preparing and when
// running, so the ticket given is of the type that this draw costs.
const FlowCase flows[] = {
    {"BuyShopProduct", [](TeamState& state) { GiveShop(state, ShopType::Gold); }, [](auto report) { Buy(ShopType::Gold, report); }, true,
     [](TeamState&) {}},
    {"Gotcha", GiveMoney, [](auto report) { GotchaSequence::Run(RowOf::Gotcha(GearCard), report); }},
    {"EventGotcha", [](TeamState& state) { GiveTicket(state, FlowsTest::OpenDraw(Now())->costs[0]->item->type); },
     [](auto report) { EventGotchaSequence::Run(FlowsTest::OpenDraw(Now()), 2, report); }, true},
    {"UseGotchaTicket", [](TeamState& state) { GiveTicket(state, ItemTypeUtil::ToGotchaTicketType(401)); },
     [](auto report) { UseGotchaTicketSequence::Run(ItemTypeUtil::ToGotchaTicketType(401), 2, report); }},
    {"ChargeGotchaCoin", GiveMoney, [](auto report) { ChargeGotchaCoinSequence::Run(10, report); }, false,
     [](TeamState& state) { state.team->crystal = 0; }},
    {"ChargePetCoin", GiveMoney, [](auto report) { ChargePetCoinSequence::RunFor(5, report); }, true},
    {"SetGotchaItemPickUnit", GiveMoney,
     [](auto report) {
    List<Ptr<GotchaItemPickUnitSchema>> wishes = Empty;
    // Nine units left at their defaults, so the request carries a full list without any particular
    // wish in it.
    for (int i = 0; i < 9; ++i) wishes.push_back(std::make_shared<GotchaItemPickUnitSchema>());
    SetGotchaItemPickUnitSequence::Run(OwnDeck, wishes, report);
}},
    {"ResetMonthlyShopSlotByFree", GiveMoney, [](auto report) { ResetMonthlyShopSlotByFreeSequence::Run(0, nullptr, report); }},
};
INSTANTIATE_TEST_SUITE_P(Market, FlowsTest, testing::ValuesIn(flows), FlowsTest::Name);

class SignpostsTest : public FlowFixture {};

/// Of everything there is. A company of the first evening has most of the road before it.
TEST_F(SignpostsTest, EachPlaceIsNamedOnceAndPromisesOnlyWhatCanBeHadThere) {
    SignIn();
    BeginStory();
    size_t count = 0;
    for (const auto& [key, thing] : ItemRows().itemDataMap) {
        // A multiset keeps repeats, so a place type that is named twice for one item can be
        // counted below.
        std::multiset<UILocationType> named;
        for (const auto& place : UILocationFinder::FindLocationsByItemType(thing->itemType)) {
            const LocationContext context = UILocationUtil::GetLocationContext(*place);
            // Reads as an implication: whatever can be had now must also be open to the player. A
            // place that is open but has nothing to give at present is allowed.
            EXPECT_TRUE(context.isActable || !context.canGetNow) << int(place->type) << " for " << thing->itemType;
            if (place->type == UILocationType::Adventure)
                EXPECT_EQ(Team().adventure->GetWorldData()->GetWorldPointData(place->id)->pointType, WorldPointType::Field)
                    << "others are fought once, for whoever asks, and not for " << thing->itemType;
            named.insert(place->type);
            ++count;
        }
        // Only these four types are held to one mention for each item; repeats of other types are
        // not checked.
        for (const auto once : {UILocationType::Adventure, UILocationType::WorldBoss, UILocationType::CraftItem, UILocationType::Alchemy})
            EXPECT_LE(named.count(once), 1u) << int(once) << " for " << thing->itemType;
    }
    // Without this floor the loops would also pass if the finder named nothing at all.
    EXPECT_GT(count, 1000u);
}

/// No battle gives nails: they are what is left of gear.
TEST_F(SignpostsTest, WhatIsTakenApartIsASourceToo) {
    constexpr int32_t YardSword = 21, SideRune = 6001, YardNails = 27501, GoodVarnish = 27602;
    SignIn();
    Team().level = 20;
    // Finds the place anew at each call, so it sees the bag as it is then. If no CraftItem place
    // is named, a default context comes back.
    const auto forge = [](int32_t sought = YardNails) {
        for (const auto& place : UILocationFinder::FindLocationsByItemType(sought))
            if (place->type == UILocationType::CraftItem) return UILocationUtil::GetLocationContext(*place);
        return LocationContext();
    };
    Team().items = Empty;
    EXPECT_TRUE(forge().isActable);
    EXPECT_FALSE(forge().canGetNow) << "nothing of the kind is in the bag";
    MersenneTwister random(1);
    Team().items.push_back(ItemSchemaUtil::CreateDefaultEquipment({.itemType = YardSword, .rarity = 1, .level = 1}, random));
    EXPECT_TRUE(forge().canGetNow);
    Team().items[0]->locked = true;
    EXPECT_FALSE(forge().canGetNow) << "what is locked stays whole";

    // The bag is replaced, not added to, so that the rune is the only source of varnish. Once a
    // sword of the same rarity joins it, the signpost must turn from the rune screen to the one
    // for gear.
    Team().items = {ItemSchemaUtil::CreateDefaultEquipment({.itemType = SideRune, .rarity = 4, .level = 1}, random)};
    EXPECT_EQ(forge(GoodVarnish).unlockId, UnlockId::Rune) << "where runes are taken apart";
    Team().items.push_back(ItemSchemaUtil::CreateDefaultEquipment({.itemType = YardSword, .rarity = 4, .level = 1}, random));
    EXPECT_EQ(forge(GoodVarnish).unlockId, UnlockId::EquipCraft) << "nobody finds runes there";
}

/// The board that is lit leads there, before Orrela's cards, which cost more and may bring something else.
TEST_F(SignpostsTest, TheForgeKnowsWhetherAllIsAtHand) {
    constexpr int32_t AnvilSword = 27;
    SignIn();
    Team().level = 40;
    const auto canMake = [] {
        for (const auto& place : UILocationFinder::FindLocationsByItemType(AnvilSword))
            if (place->type == UILocationType::CraftItem) return UILocationUtil::GetLocationContext(*place).canMake;
        return false;
    };
    // The costs of making exactly one. The team then gets just that much gold and just those
    // materials, so a single missing piece is enough to tip the answer.
    const GameResources costs = ItemRows().FindCraftData(AnvilSword)->GetCosts({}, nullptr, 1);
    Team().gold = GameResourceDataUtil::GetTotalPointCost(costs, GameResourceType::Gold);
    Team().items = Empty;
    // A cost without an item is paid in points, such as the gold set above, and puts nothing in
    // the bag.
    for (const auto& cost : costs)
        if (cost->item) Team().items.push_back(ItemSchemaUtil::CreateMaterial(cost->item->type, cost->item->count));
    EXPECT_TRUE(canMake());
    // Relies on the recipe having at least one material, since the bag holds nothing but what the
    // loop put there.
    --Team().items[0]->count;
    EXPECT_FALSE(canMake()) << "one too few";
}

/// The servers count a raid's searches anew only when somebody comes there.
TEST_F(SignpostsTest, RaidsSayOnTheNextDayThatTheyCanBeHadAgain) {
    constexpr int64_t Day = 86'400'000;
    SignIn();
    Team().level = 20;
    RaidSchema& raid = *Team().GetRaid();
    // Both counters stay at 99 throughout. With a reset of just now the searches are spent; with
    // one a day old they must count as fresh, although nothing has set the counters back.
    raid.freeSearchCount = raid.paidSearchCount = 99;
    for (const int64_t ago : {int64_t(0), Day}) {
        raid.lastResetTime = Now() - ago;
        EXPECT_EQ(UILocationUtil::GetLocationContext({.type = UILocationType::Raid, .degree = 1}).canGetNow, ago > 0);
    }
    EXPECT_FALSE(UILocationUtil::GetLocationContext({.type = UILocationType::Raid, .degree = 12}).isActable) << "no search finds it yet";
}

TEST_F(SignpostsTest, TodaysListIsNamedForWhatItStillHas) {
    constexpr int32_t Today = int32_t(AchievementSetType::DailyAchievement);
    SignIn();
    // Gives the id of the first achievement that is named as a source of gold, or 0 if there is
    // none.
    const auto deed = [] {
        for (const auto& place : UILocationFinder::FindLocationsByGameResourceType(GameResourceType::Gold))
            if (place->type == UILocationType::Achievement) return place->id;
        return 0;
    };
    const auto reach = [](int32_t aid, int32_t progress) {
        const auto cont = std::make_shared<AchievementContSchema>(AchievementContSchema{.type = RowOf::Achievement(aid)->type});
        // The list holds keys and progress in turn. A key has the set type above bit 24 and the
        // achievement id below it: a set of 1 and an id of 5 would give 16777216 + 5 = 16777221.
        // The id must therefore stay under 2^24.
        cont->achieves = {Today << 24 | aid, progress};
        Team().achievementConts.push_back(cont);
    };
    const int32_t first = deed();
    ASSERT_NE(first, 0);
    reach(first, AchievementContSchemaUtil::Completed);
    // With the first deed completed another one must be named. The third is simply the next id,
    // which has to be an achievement that gives gold as well.
    const int32_t second = deed(), third = second + 1;
    EXPECT_NE(second, first);
    // Reaches the target but is not marked Completed, so the reward is still to be fetched. That
    // must bring it ahead of the second, which was named until now.
    reach(third, RowOf::Achievement(third)->GetTargetProgress());
    EXPECT_EQ(deed(), third) << "its reward waits";
    for (const auto& place : UILocationFinder::FindLocationsByGameResourceType(GameResourceType::Energy))
        if (place->type == UILocationType::Achievement)
            EXPECT_TRUE(UIAchievementListFilter::FilterHide(*UIAchievementInfoSource::OfTeam(*RowOf::Achievement(place->id))))
                << "at this hour";
}

TEST_F(SignpostsTest, TheStallPromisesSlipsOfTheFestivalThatIsOn) {
    constexpr int32_t FirstSlip = 27301, Festivals = 10;
    SignIn();
    Team().level = 40;
    size_t promised = 0;
    // Goes through ten slips, 27301 to 27310, and adds 1 for each event shop place that is open.
    // The sum must match the number of event shelves standing now, so slips of other festivals may
    // not be promised.
    for (int32_t slip = FirstSlip; slip < FirstSlip + Festivals; ++slip)
        for (const auto& place : UILocationFinder::FindLocationsByItemType(slip))
            promised += place->type == UILocationType::Shop && place->id == int32_t(ShopType::Event) &&
                        UILocationUtil::GetLocationContext(*place).isActable;
    EXPECT_EQ(promised, ShopSchemaUtil::FindEventShelves(Now()).size());
    // Equality alone would also hold with no shelf and no promise, so at least one is asked for.
    EXPECT_GT(promised, 0u);
}

/// The board that is lit leads to what he can have: not to a stall that takes money of which he has none.
TEST_F(SignpostsTest, AStallKnowsWhetherHeCanPay) {
    SignIn();
    // Counts the mileage shop places, over all items, that say he can pay. Only the mileage
    // changes between the two calls, so it alone decides the result.
    const auto payable = [] {
        size_t count = 0;
        for (const auto& [key, thing] : ItemRows().itemDataMap)
            for (const auto& place : UILocationFinder::FindLocationsByItemType(thing->itemType))
                count += place->type == UILocationType::Shop && place->id == int32_t(ShopType::Mileage) &&
                         UILocationUtil::GetLocationContext(*place).canPay;
        return count;
    };
    Team().level = 40;
    Team().mileage = 0;
    EXPECT_EQ(payable(), 0u);
    Team().mileage = 100'000;
    EXPECT_GT(payable(), 0u);
}

class PaidTest : public FlowFixture {};

TEST_F(PaidTest, WhatWasPaidForComesAfterACutPurchase) {
    SignIn();
    const FlowCase amber{"BuyCashShopProduct", nullptr, [](auto report) { BuyCashShopProductSequence::Run("amber_1", report); }};
    // Makes the server refuse the purchase, so that the payment is made but its goods stay out and
    // the receipt is left over.
    sandbox->Refuse("BuyCashShopProduct", "Shop_Changed", 2);
    EXPECT_FALSE(Run(amber));
    EXPECT_TRUE(UIPopupBase::GetLastPopup()) << "he is told that it still comes";
    EXPECT_FALSE(Run(amber)) << "and pays no second time for it";
    SignIn();
    const TeamSchema& team = Team();
    // Taken after the second sign-in and before the receipt is handed in, so the difference shows
    // only what the leftover purchase brings.
    const int32_t before = team.crystal;
    BuyCashShopProductSequence::HandInLeftOver();
    // Popups are answered with Yes as they appear, since the sequence may wait for the player. The
    // wait ends once the crystals have grown.
    EXPECT_TRUE(FramesUntil([&] {
        if (UIPopupBase* popup = UIPopupBase::GetLastPopup()) popup->Yes();
        return team.crystal > before;
    }));
    const CashShopProductData* sold = ItemRows().FindCashShopProductData("amber_1");
    // The bonus is a percentage on top of the base: 200 crystals at a rate of 50 would give 200 *
    // 150 / 100 = 300. Multiplying first keeps the whole-number division from dropping the bonus.
    // An exact match also shows that the goods came once, not twice.
    EXPECT_EQ(team.crystal - before, PointsIn(sold->rewardGens, GameResourceType::Crystal) * (100 + sold->firstBuyBonusRate) / 100);
    // The receipt must be gone from the save once its goods have come, or it would still count as
    // left over.
    EXPECT_TRUE(Session::Instance().TeamSaveData()->StoreReceipt().empty());
    EXPECT_EQ(Difference(), "");
}

}  // namespace
}  // namespace game
