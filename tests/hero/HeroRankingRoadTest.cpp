/*
 * Walks from the camp to the hero ranking, turns to the page after the player's own and opens the
 * gear there; each script must return an empty text.
 */
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

class HeroRankingRoadTest : public RoadFixture {};

TEST_F(HeroRankingRoadTest, OnThePageAfterOnesOwnTheGearCanBeSeenToo) {
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("open CollectionView\n wait \"Ranking\"\n tap \"Ranking\"\n wait \"Enter your hero\"\n tap \"Enter your hero\"\n"
                 "wait \"Around your place\"\n sleep 1\n tap After\n sleep 1"),
              "");
    EXPECT_EQ(Do("tap \"See gear\"\n wait ActorRankingDetailPopup"), "");
}

}  // namespace
}  // namespace game
