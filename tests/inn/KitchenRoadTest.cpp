/*
 * Plays through the inn's kitchen and kettles on the real screens. Tests set the team up directly,
 * open the inn in one of its modes and then drive it with small scripts, whose empty result means
 * that every step succeeded. Most of them are about what a screen remembers or notices: a recipe
 * left open, the kettle last looked at, a hero who is busy elsewhere, things that arrive
 * meanwhile.
 */
#include "account/economy/AccountChanges.h"
#include "account/inn/AlchemyDeals.h"
#include "core/TimeUtil.h"
#include "data/ForgeRecords.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "screens/inn/AlchemyPopups.h"
#include "screens/inn/AlchemySequences.h"
#include "screens/inn/InnViewContextCook.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

class KitchenRoadTest : public RoadFixture {
protected:
    /// As the menu does.
    void GoToTheInn(const char* mode) {
        // The mode decides which part of the inn opens first.
        const auto param = std::make_shared<InnViewParam>();
        param->startupMode = mode;
        ViewLoader::Instance().Push(ViewType::InnView, param);
        EXPECT_EQ(Do("wait InnView\n sleep 1"), "");
    }
    void GoToTheKettles() { GoToTheInn("Alchemy"); }
    /// From an open recipe to where there is some, and back to the camp.
    void LeaveForButter() {
        // The recipe must be open already. The script asks where one of its materials is found,
        // follows a signpost out of the inn, and then opens one more view, so that the way back no
        // longer holds the inn.
        ASSERT_EQ(Do(R"(
            wait "In the bag"
            tap 882 200
            wait "Where to find it"
            tap "Garden list"
            wait "What is to be done"
            open HeroView)"),
                  "");
        // Goes straight to the camp instead of back step by step, past the views that were opened
        // on the way.
        ViewLoader::Instance().BackTo(ViewType::CampView);
        ASSERT_TRUE(IsInCamp());
    }
};

}  // namespace

/// History drops the inn as soon as somebody goes further than to the place itself. The recipe waits all the same, once.
TEST_F(KitchenRoadTest, WhoLeftForButterFindsTheRecipeOpenWhenHeComesInAgain) {
    GoToCampAsNewGuest();
    // A fatal failure inside a helper ends just the helper, so the test has to look for it and
    // stop by itself.
    ASSERT_FALSE(HasFailure());
    Team().level = 40;
    GoToTheKettles();
    ASSERT_EQ(Do("tap \"Kitchen\"\n tap \"Yard Plum Loaf\""), "");
    LeaveForButter();
    GoToTheKettles();
    // The first escape closes the recipe, the second leaves the inn.
    EXPECT_EQ(Do("wait \"In the bag\"\n key escape\n gone \"In the bag\"\n key escape"), "");
    ASSERT_TRUE(IsInCamp());
    GoToTheKettles();
    // On the third visit the kettles stand open: the remembered recipe was used up by the second.
    EXPECT_EQ(Do("wait \"Kettle level\""), "") << "it doesn't open again and again";
}

/// A guest may ask for a dish, which is cooked at his table.
TEST_F(KitchenRoadTest, WhoLeftTheGuestsForButterFindsTheRecipeInTheKitchen) {
    constexpr int32_t Loaf = 30113;
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    Team().level = 40;
    GoToTheInn("Interaction");
    // Opened directly, in place of a guest who asks for it; LeaveForButter needs nothing more than
    // the open recipe.
    UIFoodCraftPopup::Show(*ItemRows().FindCraftData(Loaf), nullptr, -1, nullptr);
    LeaveForButter();
    // He comes back by way of the kettles, not to the guests, and the recipe must open there too.
    GoToTheKettles();
    EXPECT_EQ(Do("wait \"In the bag\""), "");
}

TEST_F(KitchenRoadTest, OfTwoKettlesWithOneBrewTheOneIsOpenAtWhichHeWas) {
    constexpr int32_t Herbs = 27112;
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    Team().level = 40;
    // Both kettles get the same recipe, so that they differ only in whether they burn.
    for (const int32_t slotIdx : {0, 1}) AlchemyDeals::ChangeRecipe(Team(), slotIdx, int32_t(GameResourceType::Item), Herbs);
    // A thousand batches, so that the brew is still going when the test ends.
    AlchemyDeals::Start(Team(), 0, 1000, Now());
    GoToTheKettles();
    // Turns to the kettle without a brew, which offers to be lit, then leaves for another view and
    // returns.
    ASSERT_EQ(Do(R"(
        tap "Nobody stirs"
        wait "Light it"
        open HeroView
        key escape
        wait InnView)"),
              "");
    // The idle kettle must still be the open one, and not the one that brews.
    EXPECT_EQ(Do("wait \"Light it\""), "");
}

TEST_F(KitchenRoadTest, WhoeverIsWantedElsewhereIsMissedAtAKettleThatIsReady) {
    constexpr int32_t Herbs = 27112;
    constexpr int64_t Hour = 3'600'000;
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    const String hero = Team().actors.at(0)->_id;
    for (const int32_t slotIdx : {0, 1}) AlchemyDeals::ChangeRecipe(Team(), slotIdx, int32_t(GameResourceType::Item), Herbs);
    // The hero sits at kettle 0 before he is asked to kettle 1.
    AlchemyDeals::ChangeActor(Team(), 0, 0, hero);
    // The answer given to the callback doesn't matter here; the test reads the question on the
    // screen.
    ChangeAlchemyActorSlotSequence::Run(1, 0, hero, true, [](bool) {});
    EXPECT_EQ(Do("wait \"minding another kettle\"\n key escape\n gone \"minding another kettle\""), "");
    // Lit an hour ago for a single batch, so the brew is ready by now. Taking the hero away would
    // then cost part of it, and the question says so.
    AlchemyDeals::Start(Team(), 0, 1, Now() - Hour);
    ChangeAlchemyActorSlotSequence::Run(1, 0, hero, true, [](bool) {});
    EXPECT_EQ(Do("wait \"less comes out of it\""), "");
}

TEST_F(KitchenRoadTest, WhoeverAsksForSomebodyBusyKeepsHisChoice) {
    GoToCampAsWorkbench();
    ASSERT_FALSE(HasFailure());
    UIAlchemyActorSlotPopup::Show(1, 0, {});
    // The card that is tapped belongs to somebody who minds another kettle, so the tap brings a
    // notice and no new choice.
    ASSERT_EQ(Do("wait \"Take out\"\n sleep 1\n tap HeroCardSmall 9\n wait \"minds another kettle\""), "");
    EXPECT_EQ(Do("wait Choose 1"), "") << "it would be \"Leave it empty\"";
}

TEST_F(KitchenRoadTest, AKettleSeesWhatALetterHasBrought) {
    constexpr int32_t Filings = 27201, Herbs = 27112;
    GoToCampAsNewGuest();
    ASSERT_FALSE(HasFailure());
    Team().level = 40;
    // Starts with none of the herbs, so that the page shows a stock of 0 first.
    std::erase_if(Team().items, [](const auto& item) { return item->type == Herbs; });
    AlchemyDeals::ChangeRecipe(Team(), 0, int32_t(GameResourceType::Item), Filings);
    GoToTheKettles();
    ASSERT_EQ(Do("tap 420 420\n wait \"Have 0\""), "");
    const auto herbs = std::make_shared<ItemSchema>();
    herbs->type = Herbs;
    herbs->count = 7;
    Team().items.push_back(herbs);
    // Adding to the list alone tells nobody; this note is what makes the open page read the stock
    // again.
    AccountChanges::Note(Team(), AccountPart::Things);
    EXPECT_EQ(Do("wait \"Have 7\" 5"), "");
}

TEST_F(KitchenRoadTest, WhoLooksForABrewReadsAtWhichLevelTheKettleKnowsIt) {
    constexpr int32_t EarthResin = 27003;
    GoToCampAsWorkbench();
    ASSERT_FALSE(HasFailure());
    UIGameResourceLocationInfoPopup::ShowItem(EarthResin, [](bool) {});
    EXPECT_EQ(Do("wait \"Kettle level 9 opens it\"\n sleep 1\n key escape\n gone \"Kettle level 9\""), "");
    // The same window is opened a second time, now with a kettle that knows the brew.
    Team().alcLevel = 9;
    UIGameResourceLocationInfoPopup::ShowItem(EarthResin, [](bool) {});
    EXPECT_EQ(Do("wait \"Ready to brew\""), "");
}

}  // namespace game
