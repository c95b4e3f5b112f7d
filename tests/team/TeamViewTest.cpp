#include "tests/startup/RoadFixture.h"

namespace game {

using TeamViewTest = RoadFixture;

/// The screen is kept while he is away, what it was told isn't.
TEST_F(TeamViewTest, WhoeverEntersAHeroIntoTheRankingReadsHisPlaceWhenHeIsBack) {
    GoToCampAsWorkbench();
    ViewLoader::Instance().Push(ViewType::TeamView);
    ASSERT_EQ(Do("wait \"Playbill\"\n sleep 0.5\n tap \"Heroes\"\n wait \"Not ranked yet\"\n sleep 0.5\n tap Ranking\n"
                 "wait \"Enter your hero\"\n sleep 1\n tap \"Enter your hero\"\n wait \"is on the list\"\n sleep 0.5"),
              "");
    ViewLoader::Instance().BackToPrev();
    EXPECT_EQ(Do("wait \"Rank among all players\""), "");
}

}  // namespace game
