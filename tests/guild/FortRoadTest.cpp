/*
 * Sets up forts and towers by dragging on the real screens and checks what the server keeps of it.
 * The fixture makes a war season that is running now, enters the camp and opens the planning page,
 * so a test about something else has to leave that page first. Places in the scripts are in a
 * screen of 1280 by 720 with y down. Kept reads the plan back from the server, while counted
 * requests show how often a page has saved or asked.
 */
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/LayoutCameraStrategy.h"
#include "core/TimeUtil.h"
#include "data/GuildRecords.h"
#include "data/GuildWarRecords.h"
#include "data/PlanSchemaUtil.h"
#include "engine/record/RecordJson.h"
#include "sandbox/WarForts.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "tests/battle/BattleRunner.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

/// A fort on its real screen, by hands that touch what a player would.
class FortRoadTest : public RoadFixture {
protected:
    FortRoadTest() {
        EnterMainViewsUtil::isInMenu = [] { return true; };  // no gift greets who comes back from his fort
        GoToCampAsWorkbench();
        // The season began three days ago and lasts 28, so 25 are left and the present lies well
        // inside.
        PlanSchema& war = *GuildWarRows().seasons[0]->seasonOpenPlan;  // today, whenever that is
        war.startDate = Now() - 3 * PlanSchemaUtil::OneDay;
        war.endDate = war.startDate + 28 * PlanSchemaUtil::OneDay;
        EXPECT_EQ(Do("house"), "");
        Plan();
    }
    // The function is shared by the whole process, so the next test must find the usual one again.
    ~FortRoadTest() override { EnterMainViewsUtil::isInMenu = usual; }
    void Plan() { EXPECT_EQ(Do("fort plan\n wait \"Next area\" 60\n sleep 1"), ""); }

    /// As the servers keep it.
    Ptr<GuildWarFortressSchema> Kept() {
        // With nothing posted yet an empty fort is given back, so callers can count heroes without
        // asking for null.
        const String own = sandbox->GetAccounts().Posted("house war").ValueOf(Team()._id);
        return own.empty() ? std::make_shared<GuildWarFortressSchema>() : FromJson<WarCompany>(own.View())->tomorrow;
    }
    const BattleContent figures;
    // Initialised before the constructor's body runs, and so still holds the function that is
    // replaced there.
    const Func<bool()> usual = EnterMainViewsUtil::isInMenu;
};

// Takes three heroes from the row at the bottom and sets them down side by side, 200 apart.
constexpr const char* ThreeHeroes = R"(
    drag 60 660 640 420 1
    drag 150 660 440 420 1
    drag 240 660 840 420 1
)";

TEST_F(FortRoadTest, OneTooManyLeavesTheOthersWhereTheyStand) {
    EXPECT_EQ(Do(ThreeHeroes), "");
    // The fourth finds the fort full: the count stays at 3/3, and three are saved.
    EXPECT_EQ(Do("drag 340 660 640 200 1\n wait \"3/3\" 2\n key escape\n wait CampView 3"), "");
    EXPECT_EQ(Kept()->heroLocations.size(), 3u);
    EXPECT_GT(Kept()->bp, 0);

    // Pulled onto somebody else he goes home, and leaves his squares to others.
    Plan();
    // The hero at 440 is dropped on the one at 640, which brings the count to 2/3. Another from
    // the row then goes to the spot left at 440, which works only if its squares were really given
    // up.
    EXPECT_EQ(Do("drag 440 380 640 400 1\n tap 700 250\n wait \"2/3\" 2\n"
                 "drag 340 660 440 420 1\n wait \"3/3\" 2\n key escape\n wait CampView 3"),
              "");
    EXPECT_EQ(Kept()->heroLocations.size(), 3u);
}

TEST_F(FortRoadTest, WhatIsPlannedIsKeptThoughNobodyLeaves) {
    // Asks for exactly one request after five seconds, so both a plan that isn't saved and one
    // that is saved again and again are caught.
    const auto isKeptOnce = [this](const char* request) {
        EXPECT_EQ(Do("sleep 5"), "");
        EXPECT_EQ(sandbox->TimesExecuted(request), 1) << request << ": the window may be closed here";
    };
    EXPECT_EQ(Do(ThreeHeroes), "");
    isKeptOnce("SaveGuildWarFortressLayout");
    EXPECT_EQ(Kept()->heroLocations.size(), 3u);
    EXPECT_EQ(Do("key escape\n wait CampView 5\n open ManorTowerLayoutView\n sleep 2\n drag 100 650 660 540 1"), "");
    isKeptOnce("SaveManorLayout");
}

TEST_F(FortRoadTest, NobodyIsLockedIn) {
    EXPECT_EQ(Do("key escape\n wait \"Too few heroes\" 2\n tap \"Leave\"\n wait CampView 5"), "");
    Plan();
    EXPECT_EQ(Do(ThreeHeroes), "");
    sandbox->Refuse("SaveGuildWarFortressLayout", "ContentsLocked", 2);
    // The first attempt to leave keeps the player on the page. The second tells him that saving
    // failed and offers the way out without it.
    EXPECT_EQ(Do("key escape\n sleep 2\n wait \"Next area\"\n key escape\n wait \"couldn't be saved\"\n tap \"Leave\"\n wait CampView 5"),
              "");
    // What was refused must not have reached the server by another way.
    EXPECT_TRUE(Kept()->heroLocations.empty());
}

TEST_F(FortRoadTest, WhoeverLooksOnSeesWhatOthersWinMeanwhile) {
    EXPECT_EQ(Do("key escape\n wait \"Too few heroes\" 2\n tap \"Leave\"\n wait CampView 5"), "");
    for (const char* view : {"GuildWarMainView", "GuildWarDefenseView"}) {
        // The request is named after the view, such as EnterGuildWarMainView.
        const String request = String("Enter") + view;
        // Earlier visits may have asked already, so only the difference counts.
        const int before = sandbox->TimesExecuted(request);
        EXPECT_EQ(Do((std::string("open ") + view + "\n sleep 15").c_str()), "");
        EXPECT_EQ(sandbox->TimesExecuted(request), before + 2) << request << ": once on arrival, once after a while";
    }
}

TEST_F(FortRoadTest, ARivalsFortThatIsTouchedWhileThePageLooksAgainOpensOnce) {
    const auto looks = [this] { return sandbox->TimesExecuted("EnterGuildWarOffenseView"); };
    EXPECT_EQ(Do("key escape\n wait \"Too few heroes\" 2\n tap \"Leave\"\n wait CampView 5\n"
                 "open GuildWarMainView\n sleep 1\n tap TheirForts\n wait GuildWarOffenseView\n sleep 2"),
              "");
    const int before = looks();
    // The answer breaks off, so the page has to ask again, and the touch below falls into that
    // time.
    sandbox->Spoil("EnterGuildWarOffenseView", HttpFault::CloseInBody);  // it is asked once more a while later
    // Goes on as soon as the server has seen the request, while the client is still without a good
    // answer.
    ASSERT_TRUE(FramesUntil([&] { return looks() > before; }));
    EXPECT_EQ(Do("tap 740 450\n sleep 8"), "");
    EXPECT_EQ(UIPopupBase::Popups().size(), 1u);
    // Touches another fort while the first is open; the popup must be exchanged and not laid over
    // the other.
    EXPECT_EQ(Do("tap 370 170\n sleep 1"), "");
    EXPECT_EQ(UIPopupBase::Popups().size(), 1u) << "one touch leads from fort to fort";
    EXPECT_EQ(Do("tap Choose\n wait SquadView\n sleep 1\n key escape\n wait GuildWarOffenseView\n sleep 2"), "");
    EXPECT_EQ(UIPopupBase::Popups().size(), 1u) << "whoever has chosen heroes for it comes back to it";
}

TEST_F(FortRoadTest, TheGroundOfTowersFollowsTheFinger) {
    EXPECT_EQ(Do("key escape\n wait \"Too few heroes\" 2\n tap \"Leave\"\n wait CampView 5\n open ManorTowerLayoutView\n sleep 2"), "");
    // The camera takes fractions of the screen, so (640, 300) becomes (0.5, 0.417). There must be
    // ground under the place, or value() throws.
    const auto under = [](float x, float y) {
        const auto* camera = CameraController::Instance()->GetCameraStrategy<LayoutCameraStrategy>(CameraType::ManorTowerLayout);
        return camera->GroundUnder({x / 1280, y / 720}).value();
    };
    const Vec3 spot = under(640, 300);
    EXPECT_EQ(Do("drag 640 300 600 360 1"), "");
    // The piece of ground first touched has to lie under the finger where the drag ended.
    EXPECT_LT(Length(under(600, 360) - spot), 0.1f);
}

TEST_F(FortRoadTest, WhoeverLeavesATowerInTheWayIsAskedFirst) {
    // The tower is set down where it blocks the way, and leaving then needs a second answer.
    EXPECT_EQ(Do("key escape\n wait \"Too few heroes\" 2\n tap \"Leave\"\n wait CampView 5\n open ManorTowerLayoutView\n sleep 2\n"
                 "drag 100 650 668 281 1\n key escape\n wait \"stands in the way\" 2\n tap \"Leave\"\n wait CampView 5"),
              "");
}

}  // namespace
}  // namespace game
