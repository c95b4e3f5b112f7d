/*
 * Plays the market's counters, card draws, tickets and shop pages through the game's own screens,
 * with scripted touches and a sandbox in place of the server. A test usually changes the stored
 * account with Prepare, signs in again so that the device loads it, and then acts through Do,
 * which gives back an empty text on success. FramesUntil runs the game until an answer has come;
 * Team() is what the device knows, sandbox->TimesExecuted what the server did. Clock and data rows
 * are shared, so tests that change them put them back at the end.
 */
#include <random>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/team/TeamSaveData.h"
#include "arena/chat/Chat.h"
#include "core/TimeUtil.h"
#include "data/Almanac.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/ui/UISystem.h"
#include "screens/chat/ChatNotifierItemOptain.h"
#include "screens/chat/UIChatMsgManager.h"
#include "screens/economy/GotchaPickView.h"
#include "screens/economy/GotchaSequences.h"
#include "screens/economy/ShopOpenManager.h"
#include "screens/economy/ShopView.h"
#include "screens/economy/UIChestPopup.h"
#include "screens/economy/UIGotchaCardRewardPopup.h"
#include "screens/economy/UIGotchaItemPickPopup.h"
#include "screens/economy/UIShopProductPopup.h"
#include "screens/economy/UIWandererShopOpenAlert.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "screens/hero/UIActorRewardPopup.h"
#include "screens/parts/economy/Locations.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/item/BagViewParam.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/GameClient.h"
#include "showcase/ViewBackgroundManager.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIBlockerManager.h"

namespace game {
namespace {

/// Orrela's table and the counters, on their real screens.
class MarketRoadTest : public RoadFixture {
protected:
    MarketRoadTest() {
        GoToCampAsNewGuest();
        teamId = Team()._id;
    }

    /// Signs in again, with full purses and an empty bag that holds a lot.
    void ComeBackRich() {
        // Items and extensions are cleared before the bags are filled in, so calling this again in
        // the same test doesn't pile them up. The device sees nothing of it until ComeBack.
        Prepare(teamId, [](TeamState& state) {
            state.team->gold = state.team->crystal = state.team->gotchaCoin = state.team->honor = 1'000'000;
            state.team->level = 20;  // every counter is open
            state.items.clear();
            state.team->bagExtendCnts.clear();
            for (const int32_t bag : ItemRows().GetBagIds())
                state.team->bagExtendCnts.push_back(std::make_shared<BagExtendSchema>(BagExtendSchema{bag, 100}));
        });
        ComeBack();
    }
    // Cuts the connection, waits for the login and walks back to the camp. A failed ASSERT leaves
    // only this function, which is why the test with the ten cards looks at HasFailure afterwards.
    void ComeBack() {
        GameClient::Instance().Disconnect();
        ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
        ASSERT_TRUE(ComesHome());
    }
    // Adds one pile to what is stored already and signs in. The id is fixed, so a second call in
    // the same test would store two piles with one id.
    void ComeBackWith(int32_t ticket, int32_t count) {
        Prepare(teamId, [&](TeamState& state) {
            const auto held = std::make_shared<ItemSchema>();
            held->_id = "5f0000000000000000000001";
            held->teamId = state.team->_id;
            held->type = ticket;
            held->count = count;
            state.items.push_back(held);
        });
        ComeBack();
    }
    // The view is loaded over several frames, so this waits until it is the current one. The goods
    // may come later still, which is why some tests then wait for the shop too.
    void GoTo(const char* counter) {
        const auto param = std::make_shared<ShopViewParam>();
        param->startupMode = counter;
        ViewLoader::Instance().Push(ViewType::ShopView, param);
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ShopView); }));
    }
    // Purse and piles as one text, for comparing before and after a sign-in. Sorting takes out the
    // order in which the items come: 999900 pins and two of a1 give "999900 a1x2 ".
    static std::string Holdings() {
        std::vector<std::string> all{std::to_string(Team().gotchaCoin)};
        for (const auto& item : Team().items) all.push_back(std::string(item->_id.View()) + "x" + std::to_string(item->count));
        std::ranges::sort(all);
        std::string text;
        for (const std::string& one : all) text += one + " ";
        return text;
    }

    String teamId;
};

/// Cards, buttons, the back key, and now and then the connection is gone: there is always a way out, and what was paid for is there.
TEST_F(MarketRoadTest, WhateverHappensOverTenCardsTheyAreInTheBag) {
#if __has_feature(address_sanitizer)
    constexpr int Draws = 15;  // it takes its time
#else
    constexpr int Draws = 100;
#endif
    constexpr int Price = 100;
    constexpr int32_t Decks[] = {50012, 50002};
    std::mt19937 dice(uint32_t(testing::UnitTest::GetInstance()->random_seed()));  // --gtest_shuffle --gtest_repeat=10 for other luck
    // Each round ends by waiting for this, so that the next touch meets a finished view with
    // nothing blocking it.
    const auto isAtRest = [] {
        const ViewLoader& loader = ViewLoader::Instance();
        return !loader.IsLoading() && loader.CurrentView() && loader.CurrentView()->IsStarted() && !UIBlockerManager::IsBlocked();
    };
    const auto drawn = [this] { return sandbox->TimesExecuted("Gotcha"); };
    int before = 0, purse = 0, touches = 0;
    // Finds what the purse holds beyond what the draws should have left. After 3 draws 999,700
    // should be left of 1,000,000; with 999,710 the result is 10, a card's gift. Below 0 too much
    // was taken, and 100 or more means a draw that cost nothing.
    const auto expectPaid = [&] {
        const int found = Team().gotchaCoin - (purse - Price * (drawn() - before));
        EXPECT_GE(found, 0);
        EXPECT_LT(found, Price) << "the rarest extra card holds ten pins; more than a few means that a draw wasn't paid";
    };
    while (drawn() < Draws) {
        if (!IsIn(ViewType::GotchaPickView)) {
            // The first round must come in here to set before and purse. Later about one visit in
            // five does, and compares what the device held with what the account gives after a new
            // sign-in.
            if (dice() % 5 == 0 || drawn() == 0) {
                const std::string held = Holdings();
                // These checks must come before ComeBackRich, which fills the purse and empties
                // the bag.
                if (drawn() > 0) {
                    expectPaid();
                    EXPECT_GT(Team().items.size(), 0u);
                    ComeBack();
                    EXPECT_EQ(Holdings(), held);
                }
                ComeBackRich();
                ASSERT_FALSE(HasFailure());
                before = drawn();  // whatever was still under way when the company left has been paid by now
                purse = Team().gotchaCoin;
            }
            if (!IsIn(ViewType::ShopView)) GoTo("SpecialGotcha");
            // Set before the draw is asked for: for about one in four the answer is lost or breaks
            // off in its body.
            if (dice() % 4 == 0) sandbox->Spoil("Gotcha", dice() % 2 ? HttpFault::LoseAnswer : HttpFault::CloseInBody);
            GotchaSequence::Run(RowOf::Gotcha(Decks[dice() % 2]), {});
            ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::GotchaPickView); }));
            touches = 0;
        }
        // Counted afresh for each visit to the cards; it turns a screen without an exit into a
        // failure instead of an endless loop.
        ASSERT_LT(++touches, 3000) << "there is no way out";
        UICollider* aim = nullptr;
        InputEvent event;
        for (int tries = 0; tries < 8 && !aim; ++tries) {
            event.position = {float(dice() % 1000) / 1000, float(dice() % 1000) / 1000};
            aim = app.Ui().Pick(event.position);
        }
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            event.kind = kind;
            app.Handle(event);
        }
        if (dice() % 12 == 0) {
            event.kind = InputEvent::Kind::KeyDown;
            event.key = Key::Escape;
            app.Handle(event);
        }
        for (unsigned wait = dice() % 6; wait > 0; --wait) app.Frame(0.05f);
        if (dice() % 400 == 0) {  // in the middle of it
            ComeBack();
            ASSERT_FALSE(HasFailure());
            // A draw counts as paid even when the sign-in tore its cards away; before and purse
            // stay as they were.
            expectPaid();
        }
        ASSERT_TRUE(FramesUntil(isAtRest)) << "after touching " << (aim ? aim->Object().Name() : "nothing");
    }
}

TEST_F(MarketRoadTest, WhoTurnsCardsInTheCampIsBackAtItsFire) {
    ComeBackRich();
    ASSERT_TRUE(IsInCamp());
    GotchaSequence::Run(RowOf::Gotcha(50012), {});
    const auto isInTent = [] { return ViewBackgroundManager::Instance().Current() != nullptr; };
    // Both must be there first. Without the tent the last check would pass for a background that
    // had never come.
    ASSERT_TRUE(FramesUntil([&] { return IsIn(ViewType::GotchaPickView) && isInTent(); }));
    ViewLoader::Instance().BackTo(ViewType::CampView, Unasked());
    ASSERT_TRUE(IsInCamp());
    EXPECT_FALSE(isInTent());
}

/// A card's signposts lead away from the table, and back to it.
TEST_F(MarketRoadTest, WhoeverComesBackToHisCardsFindsThemTurned) {
    ComeBackRich();
    GotchaSequence::Run(RowOf::Gotcha(50012), {});
    // "Into the bag" serves as the sign of turned cards, since it comes after "Turn over" has been
    // touched. ForgeView is then laid over them, and the back key leads down again.
    ASSERT_EQ(Do(R"(
        wait "Turn over"
        tap "Turn over"
        wait "Into the bag"
        open ForgeView
        key escape
        wait GotchaPickView)"),
              "");
    EXPECT_EQ(Do("wait \"Into the bag\" 5"), "") << "they were dealt anew";
}

TEST_F(MarketRoadTest, TheDaysCardIsFreeAgainAtMidnightAlsoForWhoeverStillLooksAtTheLastOne) {
    ComeBackRich();
    GotchaSequence::Run(RowOf::Gotcha(50011), {});
    ASSERT_EQ(Do("wait \"Turn over\"\n tap \"Turn over\"\n sleep 4"), "");
    // An empty answer means that the button came within the short wait. With ordinary cards the
    // wait runs out, and that is no failure of the test.
    if (Do("wait \"Back to the table\" 0.1").empty()) EXPECT_EQ(Do("tap \"Back to the table\""), "");  // a great card comes up alone
    ASSERT_EQ(Do("wait \"Once more\"\n sleep 0.5"), "");
    EXPECT_NE(Do("wait \"Free\" 0.1"), "");
    const int64_t now = Now();
    // next is the start of the plan's following period, and 1000 milliseconds more put the clock
    // past it.
    TimeUtil::SyncTick(PlanSchemaUtil::GetBaseTimesOfPlan(RowOf::Gotcha(50011)->freePickCntResetPlan.get(), now).next + 1000);
    EXPECT_EQ(Do("wait \"Free\" 5"), "");
    TimeUtil::SyncTick(now);
}

/// The buttons for the next ticket lie beneath the chest that still opens.
TEST_F(MarketRoadTest, AQuickFingerUsesOneTicketAtATime) {
    const int32_t ticket = ItemTypeUtil::ToGotchaTicketType(401);
    ComeBackWith(ticket, 9);
    UseGotchaTicketSequence::Run(ticket, 1, {});
    ASSERT_EQ(Do("wait OneMore\n sleep 2\n tap OneMore"), "");
    ASSERT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("UseGotchaTicket") == 2; }));
    // The taps name a place instead of a button, as a finger does: what lies on top there gets
    // them. If one reached OneMore, more than two of the nine tickets would be gone.
    EXPECT_EQ(Do("wait OneMore\n tap 640 533\n tap 640 533\n tap 640 533\n sleep 2"), "");
    EXPECT_EQ(Team().FindItemByItemType(ticket)->count, 7);
}

/// The last of its kind has left the account before what was in it comes in.
TEST_F(MarketRoadTest, TheChannelHearsWhatWasInSomebodysLastTicket) {
    const int32_t ticket = ItemTypeUtil::ToGotchaTicketType(401);
    constexpr const char* BladeId = "5f0000000000000000000002";
    // Stored first; ComeBackWith then adds the ticket beside it and signs in, so the device loads
    // both.
    Prepare(teamId, [&](TeamState& state) {  // whatever luck that ticket has
        const auto blade = std::make_shared<ItemSchema>();
        blade->_id = BladeId;
        blade->teamId = state.team->_id;
        blade->type = 21;
        blade->rarity = 6;
        blade->ops = {ItemSchemaUtil::MakeOpVal(0, 0, 65535)};
        state.items.push_back(blade);
    });
    ComeBackWith(ticket, 1);
    const auto param = std::make_shared<BagViewParam>();
    param->startupMode = "Consumable";
    param->consumableContextParam.startupConsumableId = Team().FindItemByItemType(ticket)->_id;
    ViewLoader::Instance().Push(ViewType::BagView, param);
    ASSERT_EQ(Do("wait Use\n tap Use"), "");
    ASSERT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("UseGotchaTicket") == 1; }));
    // The pile has to be gone before the notice is made, for that is the case in question. The
    // channel must be there too, or there is nowhere to say it.
    ASSERT_TRUE(FramesUntil([&] { return !Team().FindItemByItemType(ticket); }));
    ASSERT_TRUE(FramesUntil([] { return SDK::Chat::GetFirstOnlineRoom(ChatRoomType::Channel) != nullptr; }));

    // The notifier is called directly with the blade, so the result doesn't hang on what the
    // ticket gave.
    ChatNotifierItemOptain::CheckAndNotify(*Team().FindItemById(BladeId), ChatNotifierItemOptain::ItemOptainType::Optain);
    const String opened = ItemDescTool::GetItemName(ticket);
    EXPECT_TRUE(FramesUntil([&] {
        return std::ranges::any_of(UIChatMsgManager::Instance().GetMsgList(ChatRoomType::Channel),
                                   [&](const auto& said) { return said->message.find(opened.View()) != std::string::npos; });
    }));
}

/// The next ticket asks with the same button in the same place.
TEST_F(MarketRoadTest, WhoCollectsForOneHeroGetsHisCardsFromTheNextTicketToo) {
    const int32_t ticket = ItemTypeUtil::ToGotchaTicketType(5001), wanted = 60000 + 6;
    ComeBackWith(ticket, 2);
    const auto held = [] {
        const Ptr<ItemSchema> cards = Team().FindItemByItemType(wanted);
        return cards ? cards->count : 0;
    };
    const int32_t before = held();
    const std::string name(ItemDescTool::GetItemName(wanted).View());
    UseGotchaTicketSequence::Run(ticket, 1, {});
    ASSERT_EQ(Do("wait \"Take this one\"\n tap \"" + name + "\"\n tap \"Take this one\"\n wait \"Put away\""), "");
    // How many cards a ticket gives is measured, not assumed. The second time no hero is touched,
    // so a doubled gain shows that the first choice was kept.
    const int32_t gained = held() - before;
    ASSERT_GT(gained, 0);
    ASSERT_EQ(Do("tap \"Put away\"\n wait \"Take this one\"\n tap \"Take this one\"\n wait \"Put away\""), "");
    EXPECT_EQ(held() - before, 2 * gained);
}

TEST_F(MarketRoadTest, WhoComesToATicketForSomebodysCardsGetsThose) {
    const int32_t ticket = ItemTypeUtil::ToGotchaTicketType(5001), wanted = 60000 + 6;
    ComeBackWith(ticket, 1);
    const auto held = [] { return Team().CountItemByItemType(wanted); };
    // The signpost to the ticket opens the bag with the wanted cards in mind. Later Use is touched
    // without naming a hero, so a gain of these cards shows that the wish came along.
    const auto places = UILocationFinder::FindLocationsByItemType(wanted);
    const auto found = std::ranges::find(places, UILocationType::GotchaTicket, &UILocationInfoSource::type);
    ASSERT_NE(found, places.end());
    UILocationUtil::CheckAndMoveToLocation(**found, nullptr);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::BagView); }));
    // The signs are shown again over the bag they lead to. Going there must close them, or they
    // would lie over the button that is touched next.
    UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeMaterialCost(wanted, 1));
    ASSERT_EQ(Do("sleep 1\n tap \"Go there\"\n gone \"Where to find it\""), "") << "the bag lies beneath";
    const int32_t before = held();
    ASSERT_EQ(Do("tap Use\n wait \"Take this one\"\n sleep 0.5\n tap \"Take this one\"\n wait \"Put away\""), "");
    EXPECT_GT(held(), before);
}

TEST_F(MarketRoadTest, WhoFollowsASignpostToWildCardsGetsTheHerosHeCameFor) {
    constexpr int32_t wanted = 60000 + 6;
    ComeBackRich();
    GoTo("Honor");
    ASSERT_TRUE(FramesUntil([] { return ShopView::FindShopByShopType(int32_t(ShopType::Honor)) != nullptr; }));
    UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeMaterialCost(wanted, 1));
    ASSERT_EQ(Do("wait \"Green Room\"\n sleep 1\n tap \"Green Room\"\n wait Buy\n sleep 1\n tap Buy"), "");
    // The bag began empty, so one card of this hero is proof that he was remembered when the wild
    // cards were bought.
    EXPECT_TRUE(FramesUntil([] { return Team().CountItemByItemType(wanted) > 0; }));
}

/// They would lie over the next screen, or over the login when the connection went.
TEST_F(MarketRoadTest, NothingFollowsARewardThatWentWithItsScreen) {
    const int32_t ticket = ItemTypeUtil::ToGotchaTicketType(5001);
    // Two tickets, so that after the first reward another choice would follow.
    ComeBackWith(ticket, 2);
    UseGotchaTicketSequence::Run(ticket, 1, {});
    ASSERT_EQ(Do("wait \"Take this one\"\n tap \"Take this one\""), "");
    ASSERT_TRUE(FramesUntil([] { return dynamic_cast<UIRewardPopup*>(UIPopupBase::GetLastPopup()) != nullptr; }));
    GoTo("Honor");
    EXPECT_EQ(UIPopupBase::GetLastPopup(), nullptr) << "the choice for the second ticket";

    // ShowAll brings up the first of the two; the second waits its turn and must go with the
    // screen.
    for (int i = 0; i < 2; ++i) UIActorRewardPopup::Push(Team().actors[0], nullptr);
    UIActorRewardPopup::ShowAll(nullptr);
    ViewLoader::Instance().BackTo(ViewType::CampView, Unasked());
    ASSERT_TRUE(IsInCamp());
    EXPECT_EQ(dynamic_cast<UIActorRewardPopup*>(UIPopupBase::GetLastPopup()), nullptr) << "the second hero";

    const auto box = std::make_shared<GameResourceData>(), chest = std::make_shared<GameResourceData>();
    box->type = int32_t(GameResourceType::Gotcha);
    box->gotchaId = 5001;
    chest->type = int32_t(GameResourceType::ChessActorGotcha);
    // What could follow differs: another box, a hero, another chest. A hero is pushed in each
    // round, and after the single box he is what would come next.
    for (const GameResources& boxes : {GameResources{box, box}, GameResources{box}, GameResources{chest, chest}}) {
        UIActorRewardPopup::Push(Team().actors[0], nullptr);
        const auto& show = boxes[0] == box ? UIRewardPopupUtil::showGotchas : UIRewardPopupUtil::showChessActorGotchas;
        show(boxes, {GameResources{}, GameResources{}}, &UIRewardPopupUtil::ShowHeroesNext);
        ASSERT_NE(dynamic_cast<UIChestPopup*>(UIPopupBase::GetLastPopup()), nullptr);
        ViewLoader::Instance().Push(ViewType::TeamView, nullptr, Unasked());
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::TeamView) && !ViewLoader::Instance().IsLoading(); }));
        EXPECT_EQ(UIPopupBase::GetLastPopup(), nullptr) << "the next box, or a hero";
        ViewLoader::Instance().BackTo(ViewType::CampView, Unasked());
        ASSERT_TRUE(IsInCamp());
    }
}

/// Of all that is won only heroes come by themselves: no signpost leads to any.
TEST_F(MarketRoadTest, WhatWasWonTellsWhereThereIsMoreOfIt) {
    const auto hero = std::make_shared<GameResourceData>();
    hero->type = int32_t(GameResourceType::Actor);
    hero->actor = Team().actors[0];
    const Ptr<GameResourceData> gold = GameResourceDataUtil::MakePointReward(GameResourceType::Gold, 300);
    // The hero is given twice, so that one is shown large in the middle and another stands among
    // the entries. Later the gold is given alone to take the middle.
    UIRewardPopup::Show("Won", {hero, hero, gold}, nullptr);
    // Tells whether the touch brought up signposts, and closes them so that the next touch meets
    // the reward again.
    const auto opensSignposts = [this](const char* touch) {
        EXPECT_EQ(Do(touch), "");
        const bool isOpen = dynamic_cast<UIGameResourceLocationInfoPopup*>(UIPopupBase::GetLastPopup()) != nullptr;
        if (isOpen) UIPopupBase::GetLastPopup()->Close();
        return isOpen;
    };
    EXPECT_FALSE(opensSignposts("sleep 1\n tap 640 216\n sleep 0.5")) << "the best of it";
    EXPECT_FALSE(opensSignposts("tap ResourceEntry\n sleep 0.5")) << "another hero";
    EXPECT_TRUE(opensSignposts("tap \"300\"\n sleep 0.5"));
    UIRewardPopup::Show("Won", {gold}, nullptr);
    EXPECT_TRUE(opensSignposts("sleep 1\n tap 640 216\n sleep 0.5")) << "the best of it";
}

/// A signpost over the page closes it without asking. What it says of a counter that sells cards is no promise.
TEST_F(MarketRoadTest, WhoFollowsASignpostFromHisWishesKeepsThem) {
    constexpr int32_t OwnDeck = 50021, EmberSword = 29;
    ComeBackRich();
    GoTo("Glory");
    ASSERT_TRUE(FramesUntil([] { return ShopView::FindShopByShopType(int32_t(ShopType::Glory)) != nullptr; }));
    UIGotchaItemPickPopup::Show(OwnDeck, nullptr);
    ASSERT_EQ(Do("wait \"Ember Sword\"\n tap \"Ember Sword\"\n sleep 1"), "");
    UIGameResourceLocationInfoPopup::ShowItem(EmberSword, [](bool) {});
    ASSERT_EQ(Do("wait \"Encore Shop\""), "");
    EXPECT_EQ(std::ranges::count(Driver::VisibleTexts(app.GetWorld()), "By luck of the draw"), 1);
    EXPECT_EQ(std::ranges::count(Driver::VisibleTexts(app.GetWorld()), "By luck: Gear, Your own deck"), 1);
    ASSERT_EQ(Do("tap \"Orrela's draws\""), "");
    const auto wish = [] {
        const Ptr<GotchaItemPickSchema> wishes = Team().FindGotchaItemPick(OwnDeck);
        return wishes && std::ranges::any_of(wishes->units, [](const auto& unit) { return !unit->IsEmpty(); });
    };
    EXPECT_TRUE(FramesUntil(wish));
}

/// How many Buttons the Green Room sells at a time. Their tile says the number.
int32_t ButtonsOnSale() {
    // The counter must have its goods, with gold among them, because neither search is tested for
    // an empty result. Callers wait for the counter first.
    const auto& goods = ShopView::FindShopByShopType(int32_t(ShopType::Honor))->products;
    return (*std::ranges::find(goods, int32_t(GameResourceType::Gold), &GameResourceData::type))->point;
}
// N0 groups the digits as the tile does, so 1500 is looked for as 1,500. More appears once the
// product's page is open.
std::string TapButtons() { return std::string(Format("tap \"{0:N0}\"\n wait More\n sleep 1", ButtonsOnSale())); }

/// The sum on the button is what is taken, also where each piece costs more than the one before. At midnight the goods are new.
TEST_F(MarketRoadTest, ACounterTakesWhatItSaysAndRenewsItselfAtMidnight) {
    constexpr int32_t Price = 40 + 50 + 60, Day = 86'400'000;
    ComeBackRich();
    GoTo("Honor");
    const auto shop = [] { return ShopView::FindShopByShopType(int32_t(ShopType::Honor)); };
    ASSERT_TRUE(FramesUntil([&] { return shop() != nullptr; }));
    const int32_t honor = Team().honor, gold = Team().gold;
    const auto timesSeen = [this](const char* text) { return std::ranges::count(Driver::VisibleTexts(app.GetWorld()), text); };
    ASSERT_EQ(Do(TapButtons()), "");
    // 150 may stand elsewhere on the screen too, so it is counted before and after. Two touches of
    // More raise the number from one to three.
    const auto before = timesSeen("150");
    ASSERT_EQ(Do("tap More\n sleep 0.3\n tap More\n sleep 0.3"), "");
    EXPECT_GT(timesSeen("150"), before) << "the button says the sum";
    ASSERT_EQ(Do("tap Buy\n gone More"), "");
    ASSERT_TRUE(FramesUntil([&] { return Team().honor != honor; }));
    EXPECT_EQ(Team().honor, honor - Price);
    EXPECT_EQ(Team().gold, gold + 3 * ButtonsOnSale());
    EXPECT_EQ(shop()->products[0]->stock, 0);

    const int64_t now = Now(), opened = shop()->lastRefreshTime;
    // A day on, the next refresh is due whatever the hour is now. It is the second call, after the
    // one that filled the counter at first.
    TimeUtil::SyncTick(now + Day);
    EXPECT_TRUE(FramesUntil([&] { return shop()->lastRefreshTime > opened; }));
    EXPECT_EQ(shop()->products[0]->stock, 3);
    EXPECT_EQ(sandbox->TimesExecuted("RefreshShop"), 2) << "asked once at its time";
    TimeUtil::SyncTick(now);
}

/// On some days a jar holds more, but only the first three of a day: the sum that is shown says so, and comes.
TEST_F(MarketRoadTest, FiveJarsHoldWhatTheirSumSays) {
    ComeBackRich();
    const ShopData& counter = *RowOf::Shop(int32_t(ShopType::Gold));
    // A copy of the plan itself, not of the pointer: the row's plan is overwritten next and gets
    // this back at the end.
    const PlanSchema days = *counter.eventPlan;
    *counter.eventPlan = *counter.resetData->refreshPlan;  // today is such a day
    Ways::specialShop("Gold", nullptr);
    const int32_t gold = Team().gold;
    EXPECT_EQ(Do("wait \"Handful of Buttons\"\n tap \"Handful of Buttons\"\n wait More\n sleep 1\n wait \"You get 12,000\""), "");
    // Four touches make five jars. Three at 12,000 are 36,000, and two more at 10,000 bring it to
    // 56,000.
    EXPECT_EQ(Do("tap More\n tap More\n tap More\n tap More\n wait \"You get 56,000\" 5\n tap Buy\n gone \"You get\""), "");
    EXPECT_TRUE(FramesUntil([&] { return Team().gold != gold; }));
    EXPECT_EQ(Team().gold, gold + 56'000);
    *counter.eventPlan = days;
}

/// A game that is never closed sees the next festival come, and next year's.
TEST_F(MarketRoadTest, TheStallGoesOnToTheNextFestivalWhileOneLooks) {
    ComeBackRich();
    GoTo("Event");
    const int64_t before = Now();
    const int thisYear = DateTime::FromWallMs(before).Year();
    // The days go forward within a year and from year to year, so the clock doesn't run back
    // between rounds; the last leap passes over whole years of festivals.
    for (const int year : {thisYear + 1, thisYear + 2, thisYear + 6})
        for (const auto [month, day, money] : {std::tuple(2, 6, 27702), std::tuple(3, 10, 27703), std::tuple(10, 14, 27709)}) {
            ASSERT_TRUE(FramesUntil([] { return !GameClient::Instance().HasAnyRequest(); }));  // its answer would set the clock back
            // One second into the day, by the wall clock. Almanac::Turn is then given the new time
            // by hand, which is why both are set back below.
            TimeUtil::SyncTick(DateTime(year, month, day).WallMs() + 1000);
            Almanac::Turn(Now());
            const std::string purse(ItemDescTool::GetItemName(money).View());
            EXPECT_EQ(Do("wait \"" + purse + "\" 5"), "") << year << " " << month;
            EXPECT_EQ(Do("wait \"" + purse + " can be spent here for\" 5"), "") << "who has no money hears of the newest";
        }
    TimeUtil::SyncTick(before);
    Almanac::Turn(before);
}

/// What costs money has a page of its own, with all that is in it and how often it may be bought, before anybody is asked to pay.
TEST_F(MarketRoadTest, NobodyPaysBeforeHeHasSeenWhatIsInIt) {
    ComeBackRich();
    Ways::specialShop("Energy", nullptr);
    // Touching the price only opens the page. The zero below shows that the store has not been
    // asked yet.
    ASSERT_EQ(Do("wait \"Barro's Bundle\"\n tap \"$\"\n wait \"In the package\"\n wait \"Per month: 1 of 1 left\""), "");
    EXPECT_EQ(sandbox->TimesExecuted("BuyAtStandInStore"), 0);
    ASSERT_EQ(Do("tap \"Buy for\"\n wait \"Take it\"\n sleep 1\n tap \"Take it\"\n gone \"In the package\"\n wait \"You have it\""), "");
    EXPECT_EQ(sandbox->TimesExecuted("BuyCashShopProduct"), 1);
}

/// The goods have come, but this device never heard of it: whoever has paid is told where they are.
TEST_F(MarketRoadTest, WhatWasPaidForIsNamedWhenItsAnswerGotLost) {
    ComeBackRich();
    Ways::specialShop("Energy", nullptr);
    // Two answers are lost, so that the purchase can be carried out while the device still hasn't
    // heard of it.
    sandbox->Spoil("BuyCashShopProduct", HttpFault::LoseAnswer, 2);
    ASSERT_EQ(Do("wait \"Barro's Bundle\"\n tap \"Barro's Bundle\"\n wait \"Buy for\"\n tap \"Buy for\"\n wait \"Take it\"\n sleep 1\n "
                 "tap \"Take it\""),
              "");
    // The line is cut only after the server has carried it out; earlier there would be nothing to
    // tell of.
    ASSERT_TRUE(FramesUntil([this] { return sandbox->TimesExecuted("BuyCashShopProduct") == 1; }));
    GameClient::Instance().Disconnect();  // the notice stands for two seconds, on the way or in the camp
    EXPECT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\"\n wait \"Among your letters: Barro's Bundle.\" 60"), "");
    EXPECT_TRUE(ComesHome());
    // The receipt is what the device kept for this case; it must be gone once the goods have been
    // named.
    EXPECT_TRUE(Session::Instance().TeamSaveData()->StoreReceipt().empty());
}

/// He has closed the game, or given up on the line: the cards are his, and nobody has shown them.
TEST_F(MarketRoadTest, WhatCameWhileTheLineWasGoneIsShownAfterTheNextSignIn) {
    ComeBackRich();
    // With a hundred answers to lose, asking again doesn't help: the server has drawn once, while
    // the device's bag stays empty.
    sandbox->Spoil("Gotcha", HttpFault::LoseAnswer, 100);
    GotchaSequence::Run(RowOf::Gotcha(50012), {});
    ASSERT_TRUE(FramesUntil([] { return !Session::Instance().TeamSaveData()->HadBeforeLoss().empty(); }));
    EXPECT_EQ(sandbox->TimesExecuted("Gotcha"), 1);
    EXPECT_TRUE(Team().items.empty());
    GameClient::Instance().Disconnect();
    // The first answer of the next sign-in is lost as well, so what was kept in mind must outlast
    // that too.
    sandbox->Spoil("EnterMainViews", HttpFault::LoseAnswer);  // it is still no good line
    EXPECT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\"\n wait \"The line was gone when this came.\" 900"), "");
    EXPECT_FALSE(Team().items.empty());
    EXPECT_TRUE(Session::Instance().TeamSaveData()->HadBeforeLoss().empty());
}

/// A tile says what a thing cost before and how long the sale goes on; the new price is taken.
TEST_F(MarketRoadTest, ASaleTakesTheNewPriceAndTellsTheOldOne) {
    constexpr int32_t Usual = 40, InSale = 30;
    constexpr int64_t Day = 86'400'000;
    ComeBackRich();
    const int64_t now = Now();
    const auto group = RowOf::Shop(int32_t(ShopType::Honor))->groups[0];
    const ShopRewardGroupData usual = *group;
    // A quarter off: 40 becomes 30, and the second piece costs 37 instead of 50, since 37.5 is
    // rounded down.
    group->discountRate = 25;
    group->discountStartTime = now - Day;
    // Two and a half days are left, but a moment passes before the tile is drawn. That leaves 2
    // days, 11 hours and some minutes, and the minutes are dropped.
    group->discountEndTime = now + 2 * Day + Day / 2;
    GoTo("Honor");
    const auto timesSeen = [this](int32_t price) {
        return std::ranges::count(Driver::VisibleTexts(app.GetWorld()), std::to_string(price));
    };
    EXPECT_EQ(Do("wait \"-25%\"\n wait \"2 d 11 h left\""), "");
    const auto before = timesSeen(Usual);
    EXPECT_EQ(Do(TapButtons()), "");
    EXPECT_GT(timesSeen(Usual), before) << "beside the new one";
    const int32_t honor = Team().honor;
    EXPECT_EQ(Do("tap Buy\n gone More"), "");
    EXPECT_TRUE(FramesUntil([&] { return Team().honor != honor; }));
    EXPECT_EQ(Team().honor, honor - InSale);

    // It ends while somebody looks: he sees the usual price, and can buy for it.
    constexpr int32_t Second = 50, SecondInSale = 37;
    group->discountEndTime = Now() + 60'000;
    EXPECT_EQ(Do(TapButtons()), "");
    const auto cheap = timesSeen(SecondInSale);
    // Set to the very end, which no longer belongs to the sale: the count of 37s falls, and the
    // purchase takes 50 on top of the 30 paid before.
    TimeUtil::SyncTick(group->discountEndTime);
    EXPECT_TRUE(FramesUntil([&] { return timesSeen(SecondInSale) < cheap; }));
    EXPECT_EQ(Do("tap Buy\n gone More"), "");
    EXPECT_TRUE(FramesUntil([&] { return Team().honor == honor - InSale - Second; })) << Team().honor;
    TimeUtil::SyncTick(now);
    *group = usual;
}

/// Cards of a box can't be left before they were seen. The next box lies on the same table.
TEST_F(MarketRoadTest, ABoxIsUnpackedCardByCardAndTheNextOneIsAtHand) {
    constexpr int32_t Price = 120;
    ComeBackRich();
    GoTo("HonorGotcha");
    const int32_t honor = Team().honor;
    const auto cards = [] { return dynamic_cast<UIGotchaCardRewardPopup*>(UIPopupBase::GetLastPopup()); };
    ASSERT_EQ(Do("wait \"120\"\n tap \"120\"\n wait Buy\n sleep 1\n tap Buy\n wait TurnAll"), "");
    const UIPopupBase* first = cards();
    ASSERT_TRUE(first);
    const auto isKeptInMind = [] { return !Session::Instance().TeamSaveData()->CardsLeft().empty(); };
    EXPECT_TRUE(isKeptInMind()) << "for whoever is torn away from them";
    // Close is asked of cards that still lie face down: it turns them and leaves the popup open.
    // Once they are seen, the save data no longer keeps them.
    cards()->Close();
    ASSERT_EQ(Do("wait OneMore"), "") << "turned, for nobody has seen them yet";
    EXPECT_FALSE(isKeptInMind());
    EXPECT_EQ(cards(), first);
    ASSERT_EQ(Do("tap OneMore\n wait Buy\n sleep 1\n tap Buy\n wait TurnAll"), "");
    EXPECT_EQ(cards(), first);
    ASSERT_EQ(Do("tap TurnAll\n wait OneMore\n sleep 1"), "");
    EXPECT_EQ(Team().honor, honor - 2 * Price);
    EXPECT_EQ(Team().items.size(), 2u);
    // Set in the device's own account, so that the next box is the last without buying all the
    // others.
    for (const auto& box : Team().FindShopByShopType(int32_t(ShopType::HonorGotcha))->products) box->stock = 1;
    EXPECT_EQ(Do("tap OneMore\n wait Buy\n sleep 1\n tap Buy\n wait TurnAll\n sleep 1\n tap TurnAll\n gone TurnAll\n sleep 1\n gone "
                 "OneMore 1\n tap PickOneMoreBtn\n wait \"Sold out\""),
              "")
        << "that was the last one";
    cards()->Ok();
    EXPECT_TRUE(FramesUntil([&] { return !cards(); }));
}

/// It is bought at the stall over the page, or comes by letter.
TEST_F(MarketRoadTest, AFestivalsCardsCanBeDrawnAsSoonAsThereIsASlip) {
    ComeBackRich();
    // Integer division: ids from 10000 to 19999 give 1. The time is taken once for the whole
    // search, and the moment a draw ends no longer belongs to it.
    const auto isOn = [now = Now()](const auto& draw) {
        constexpr int32_t FestivalsNumbers = 10000;
        return draw->gotchaId / FestivalsNumbers == 1 && draw->startPickableTime <= now && now < draw->endPickableTime;
    };
    const auto draw = std::ranges::find_if(GotchaRows().gotchas, isOn);
    ASSERT_NE(draw, GotchaRows().gotchas.end());
    const int32_t slip = (*draw)->costs.at(0)->item->type;
    std::erase_if(Team().items, [slip](const auto& item) { return item->type == slip; });
    using Event = UIUnifiedEventInfoSource;
    UIUnifiedEventPopup::Show(std::make_shared<Event>(Event{Event::EventType::EventGotcha, (*draw)->gotchaId}), nullptr);
    EXPECT_EQ(Do("wait Where\n sleep 1\n gone Draw 1\n gone DrawMany 1"), "");
    // The first round finds no pile and makes one of a single slip, enough for Draw alone. The
    // second adds a slip, and with two DrawMany comes as well.
    for (const char* lit : {"wait Draw\n gone DrawMany 1", "wait DrawMany"}) {
        const Ptr<ItemSchema> slips = Team().FindItemByItemType(slip);
        if (slips) ++slips->count;
        else Team().items.push_back(ItemSchemaUtil::CreateMaterial(slip, 1));
        // The items were changed by hand, so those who listen have to be told, or the page would
        // go on showing the old state.
        AccountChanges::Instance().Told(uint32_t(AccountPart::Things));
        EXPECT_EQ(Do(lit), "");
    }
}

/// The report of a battle tells it, once, and goes on when it has been read. A touch leads there. His goods hang there until the hour is
/// over.
TEST_F(MarketRoadTest, BarroStopsForAnHour) {
    constexpr int64_t Hour = 3'600'000;
    ComeBackRich();
    const auto shop = [] { return ShopView::FindShopByShopType(int32_t(ShopType::Wanderer)); };
    ASSERT_TRUE(shop()) << "he comes only to whom he knows";
    // The chance is raised to 1000 so that he comes when the shops are checked. The condition
    // belongs to the shared row and gets its usual chance back below.
    const auto dice = RowOf::Shop(int32_t(ShopType::Wanderer))->openData->cond;
    const int32_t usual = std::exchange(dice->chance, 1000);
    ShopOpenManager::CheckAndOpenShops();
    ASSERT_TRUE(FramesUntil([&] { return shop()->lastOpenTime != 0; }));
    // One entry for each alert: true if it was shown and has been read, false if there was nothing
    // to tell. The second answer is there at once, without a frame in between.
    std::vector<bool> told;
    const auto tell = [&told] { UIWandererShopOpenAlert::Show([&told](bool isShown) { told.push_back(isShown); }); };
    tell();
    EXPECT_EQ(Do("wait \"Barro's cart stands in the market\" 10"), "");
    ASSERT_TRUE(FramesUntil([&] { return told.size() == 1; }));
    tell();
    EXPECT_EQ(told, (std::vector<bool>{true, false}));
    ShopOpenManager::CheckAndOpenShops();
    EXPECT_EQ(sandbox->TimesExecuted("OpenShop"), 1) << "he is here already";
    dice->chance = usual;

    EXPECT_EQ(Do("tap \"Tap to go there\"\n wait \"Found it. Mostly.\""), "");
    const int64_t opened = shop()->lastOpenTime;
    // A second before the end his goods still hang; the clock then runs on by itself until the
    // stall is empty. Leaving for another counter and coming back changes nothing.
    TimeUtil::SyncTick(opened + Hour - 1000);
    EXPECT_EQ(Do("sleep 0.5\n wait \"Found it. Mostly.\" 1\n wait \"All packed.\" 5"), "");
    EXPECT_EQ(Do("tap \"Green Room\"\n wait \"Everyone is on in five minutes.\" 5\n tap \"Barro's Cart\"\n wait \"All packed.\" 5"), "");
    ShopOpenManager::OpenShopByCond(int32_t(ShopType::Wanderer));
    EXPECT_EQ(Do("wait \"Found it. Mostly.\" 5"), "") << "who waits at his place sees him come";
    TimeUtil::SyncTick(shop()->lastOpenTime + Hour + 1);
    tell();
    EXPECT_FALSE(told.back()) << "nobody is sent to a cart that has gone";
    TimeUtil::SyncTick(opened);
}

/// Young companies know his cart before most other counters.
TEST_F(MarketRoadTest, TheMarketBeginsWhereSomebodyIs) {
    Prepare(teamId, [](TeamState& state) { state.team->level = 4; });
    ComeBack();
    // The counter asked for is one whose owner isn't there, so the market has to choose another by
    // itself.
    GoTo("Wanderer");
    EXPECT_EQ(Do("wait \"Barro's Cart\""), "");
    const auto* market = dynamic_cast<ShopView*>(ViewLoader::Instance().CurrentView());
    ASSERT_TRUE(market && market->CurContext());
    EXPECT_NE(market->CurContext()->ShopType(), int32_t(ShopType::Wanderer)) << "he is away";
}

TEST_F(MarketRoadTest, TheCampsDoorLeadsToTheCardThatItsDotTellsOf) {
    Prepare(teamId, [](TeamState& state) { state.team->level = 4; });  // Barro's cart is known
    ComeBack();
    // No counter is named on the way in: the door alone decides, and the new guest's free card is
    // still to be drawn.
    EXPECT_EQ(Do("tap Market\n wait \"Draw it, free\""), "");
}

/// Each round would lay another page on the way home.
TEST_F(MarketRoadTest, FromTheGiftsForCustomersThePackagesAreOneStepBack) {
    ComeBackRich();
    ASSERT_EQ(Do("open PackageShopView\n tap \"Gifts for customers\"\n wait CashShopAccumEventContext"), "");
    // Counted on the gifts' page. If the touch pushed the packages as a new page, the stack would
    // be one longer afterwards.
    const size_t pages = ViewLoader::Instance().ViewStack().size();
    ASSERT_EQ(Do("tap CashShopAccumEventContext/Packages\n gone CashShopAccumEventContext\n sleep 1"), "");
    EXPECT_EQ(ViewLoader::Instance().CurrentViewType(), ViewType::PackageShopView);
    EXPECT_EQ(ViewLoader::Instance().ViewStack().size(), pages);
}

/// A shelf that can't be filled is empty, says so once, and is asked for again at the next visit.
TEST_F(MarketRoadTest, ACounterWithoutGoodsIsAskedAgainLater) {
    ComeBackRich();
    // The refresh is refused, so the counter gets no shop; the screen has to live with that and
    // show its message.
    sandbox->Refuse("RefreshShop", "Shop_Changed");
    GoTo("Mileage");
    EXPECT_EQ(Do("wait \"The stall has changed its goods.\"\n wait \"Nothing is for sale just now.\"\n wait \"You have come a long "
                 "way. Sit down.\""),
              "");
    // Going to another counter and back makes a new visit, and this time the refresh goes through.
    ASSERT_EQ(Do("tap \"Green Room\"\n wait \"Everyone is on in five minutes.\"\n tap \"Milestone Shop\"\n wait \"You have come a long "
                 "way. Sit down.\""),
              "");
    EXPECT_TRUE(FramesUntil([] { return !!ShopView::FindShopByShopType(int32_t(ShopType::Mileage)); }));
    // One for the Green Room and one for the second visit here; the refused call is not among
    // those executed.
    EXPECT_EQ(sandbox->TimesExecuted("RefreshShop"), 2);
}

}  // namespace
}  // namespace game
