/*
 * Drives the costume pages through the running screens, from the collection book to the hero's
 * wardrobe. The fixture opens the book at a festive costume that is not owned; the tests then tap,
 * change the team's records and read back what the wardrobe has chosen. Screens change over
 * several frames, so each step waits for its page or words before the next one looks.
 */
#include "account/hero/CostumeManager.h"
#include "core/TimeUtil.h"
#include "data/RaceUtil.h"
#include "data/TeamRecords.h"
#include "screens/hero/CollectionView.h"
#include "screens/hero/UIActorCostumeInfo.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

/// In the company's book, before the costumes of the first of two heroes whose festival costumes differ.
class CostumesRoadTest : public RoadFixture {
protected:
    static constexpr int32_t Hero = 1, Other = 2, Festive = 3;
    CostumesRoadTest() {
        GoToCampAsWorkbench();
        // The costume must be missing, or there would be nothing to buy. FestiveOne is declared
        // further down but is set before this body runs.
        std::erase(Team().costumes, FestiveOne);
        const auto param = std::make_shared<CollectionViewParam>();
        param->startupMode = "HeroCostume";
        param->startupActorRaceType = Hero;
        param->startupSelectedCostumeType = Festive;
        ViewLoader::Instance().Push(ViewType::CollectionView, param);
        EXPECT_TRUE(FramesUntil([] { return IsIn(ViewType::CollectionView); }));
        // A script that ran through gives back an empty text; anything else shows up in the
        // failure.
        EXPECT_EQ(Do("wait \"Full size\""), "");
    }
    static Ptr<UIActorCostumeInfoSource> Chosen() {
        return ViewLoader::Instance().CurrentView()->Object().GetInChildren<UICostumeWardrobe>()->Chosen();
    }
    const int32_t FestiveOne = RaceTypeUtil::BuildRaceAndCostumeType(Hero, Festive);
};

// The book was opened with a costume asked for by its param. After another hero is picked and the
// cutscene page visited, coming back must not apply that wish to him: he is shown with costume 0.
TEST_F(CostumesRoadTest, WhatOneTriedOnIsNotWantedForTheNextHero) {
    ASSERT_EQ(Chosen()->costumeType, Festive);
    ASSERT_EQ(Do("tap \"Story\"\n sleep 0.5"), "");
    ViewLoader::Instance().CurrentView()->Object().FindDeep("listActor")->Get<UIActorList>()->Select([](UIActorListElem& face) {
        return face.Source()->race == Other;
    });
    ASSERT_EQ(Do("tap \"Scenes\""), "");
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::CutsceneCollectionView); }));
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::CollectionView); }));
    ASSERT_EQ(Do("tap \"Costumes\"\n wait \"Full size\""), "");
    ASSERT_TRUE(Chosen());
    EXPECT_EQ(Chosen()->raceType, Other);
    EXPECT_EQ(Chosen()->costumeType, 0);
}

TEST_F(CostumesRoadTest, TheBookKnowsWhatAHeroWears) {
    ASSERT_TRUE(Team().FindActorByRaceType(Hero));
    Team().FindActorByRaceType(Hero)->costume = Festive;
    // The first hero is already chosen, so another is picked in between to make choosing him a
    // change.
    for (const int32_t race : {Other, Hero})
        ViewLoader::Instance().CurrentView()->Object().FindDeep("listActor")->Get<UIActorList>()->Select([race](UIActorListElem& face) {
            return face.Source()->race == race;
        });
    ASSERT_TRUE(Chosen());
    EXPECT_EQ(Chosen()->raceType, Hero);
    EXPECT_EQ(Chosen()->costumeType, Festive);
}

TEST_F(CostumesRoadTest, WhatIsBoughtWhereItIsFoundHangsThereAtOnce) {
    ASSERT_EQ(Do("tap \"Where to find it\"\n wait GameResourceLocationInfoPopup\n sleep 0.5"), "");
    // Plays the purchase by writing to the team while the popup is open. Closing it must be enough
    // for the page behind to show the costume as owned.
    Team().costumes.push_back(FestiveOne);
    Team().FindActorByRaceType(Hero)->costume = Festive;
    EXPECT_EQ(Do("key escape\n wait \"Yours.\""), "");
    EXPECT_EQ(Chosen()->costumeType, Festive);
    using Costume = UIActorCostumeListElem;
    std::vector<Costume*> all;
    ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(all);
    const auto worn = std::ranges::find(all, Festive, [](const Costume* one) { return one->Source()->costumeType; });
    ASSERT_NE(worn, all.end());
    // The list element carries its own view of the hero, which has to be renewed as well, not just
    // the owned mark.
    const auto* about = dynamic_cast<const UIActorCostumeInfoParam*>((*worn)->Param().get());
    EXPECT_EQ(about->orgActorSchema->costume, Festive) << "he has put it on";
}

TEST_F(CostumesRoadTest, TheWardrobeSellsTodayWhatTheCounterShowedYesterday) {
    constexpr int64_t Day = 86'400'000;
    ASSERT_EQ(Do("counter Costume\n wait \"Two Cups\"\n sleep 0.5"), "");
    // The counter was filled before the clock moves on by 24 * 60 * 60 * 1000 ms, so the wardrobe
    // is opened with offers seen the day before.
    TimeUtil::SyncTick(Now() + Day);
    const auto param = std::make_shared<HeroViewParam>();
    param->startupMode = "Costume";
    param->startupActorRaceType = Hero;
    param->startupSelectedCostumeType = Festive;
    ViewLoader::Instance().Push(ViewType::HeroView, param);
    // Buying takes two answers here: Buy again in the question that offers "Not now", then Yes.
    // The costume arrives some frames later, hence the wait below.
    EXPECT_EQ(Do("wait \"Full size\"\n sleep 0.5\n tap Buy\n wait \"Not now\"\n sleep 0.5\n tap Buy\n wait Yes\n sleep 0.5\n tap Yes"), "");
    EXPECT_TRUE(FramesUntil([&] { return Team().costumes.Contains(FestiveOne); }));
}

}  // namespace
}  // namespace game
