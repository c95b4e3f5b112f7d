/*
 * Walks through the mission pages as a player would and checks what they say of shared tries,
 * places out of reach, battles used up and stronger heroes left behind. The tests start in the
 * workbench camp and drive the pages with Do. Where a record is changed between two visits, the
 * test goes back to camp first and opens the page anew.
 */
#include "account/adventure/MissionSchemaUtil.h"
#include "data/TeamRecords.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "tests/startup/RoadFixture.h"

namespace game {

/// After three battles in one of them the others have none either.
TEST_F(RoadFixture, PlacesThatShareTheirTriesSaySo) {
    constexpr int32_t Heartwood = 25002;
    GoToCampAsWorkbench();
    UIGameResourceLocationInfoPopup::ShowItem(Heartwood, nullptr);
    EXPECT_EQ(Do("wait \"Tries left for all guests: \""), "");
}

/// As above a report: boards that lead away lie in the shade there.
TEST_F(RoadFixture, WhoCantLeaveNowIsSentNowhere) {
    GoToCampAsWorkbench();
    for (const bool mayLeave : {true, false}) {
        UIGameResourceLocationInfoPopup* signs =
            UIGameResourceLocationInfoPopup::Show("Oil", mayLeave, GameResourceType::Energy, nullptr, nullptr);
        ASSERT_EQ(Do("wait \"Deeds: Today\""), "");
        EXPECT_EQ(std::ranges::count(Driver::VisibleTexts(app.GetWorld()), "Go there") > 0, mayLeave);
        // The popup has to be gone before the next round, or its boards would be counted there,
        // too.
        signs->Close();
        ASSERT_EQ(Do("gone \"Deeds: Today\""), "");
    }
}

TEST_F(RoadFixture, WhereNoBattleIsLeftNobodyIsSentButWhoeverIsOutIsShown) {
    constexpr int32_t Mission = 3;
    GoToCampAsWorkbench();
    const int32_t uid = ExpeditionSchemaUtil::MakeUidOfMission(int32_t(ExpeditionType::NormalMission), Mission, 1);
    const auto out = std::make_shared<ExpeditionSchema>();
    out->uid = uid;
    // The workbench team may have this squad out already, and two expeditions with one uid would
    // leave it open which one the page shows.
    std::erase_if(Team().expeditions, [uid](const auto& one) { return one->uid == uid; });
    Team().expeditions.push_back(out);
    ASSERT_EQ(Do("mission 3 0\n wait \"Send\"\n sleep 1\n tap \"Send\"\n wait \"No battles are left here\""), "");
    EXPECT_TRUE(IsIn(ViewType::NormalMissionEntryView));
    // Until now the expedition had no end time, so the squad counted as not sent and no battle was
    // left for it. An hour ahead puts it on its way, and the page offers to show it instead.
    out->endTime = Now() + 3600000;
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(IsInCamp());
    ASSERT_EQ(Do("mission 3 0\n wait \"See them\"\n sleep 1\n tap \"See them\"\n wait ExpeditionView"), "");
}

TEST_F(RoadFixture, AMissionSaysWhenStrongerHeroesHaveStayedInCampUntilTheyGo) {
    GoToCampAsWorkbench();
    // At degree 0 no harder step is open, so stronger heroes in camp are nothing to speak of. The
    // degree reached is kept and put back for the second visit, where the hint has to appear.
    const int32_t reached = std::exchange(Team().GetMission(3)->degree, 0);
    ASSERT_EQ(Do("mission 3 0\n wait \"Send\"\n gone \"Stronger heroes are in camp\"\n sleep 1"), "");  // nothing harder is open
    Team().GetMission(3)->degree = reached;
    ViewLoader::Instance().BackToPrev();
    ASSERT_TRUE(IsInCamp());
    ASSERT_EQ(Do("mission 3 0\n wait \"Stronger heroes are in camp\"\n sleep 1\n tap Change\n wait \"Best squad\"\n sleep 1"), "");
    // Best squad brings the stronger heroes in and Ready returns to the page, where the hint must
    // have gone without leaving the mission.
    ASSERT_EQ(Do("tap \"Best squad\"\n tap Ready\n wait NormalMissionEntryView\n gone \"Stronger heroes are in camp\""), "");
}

}  // namespace game
