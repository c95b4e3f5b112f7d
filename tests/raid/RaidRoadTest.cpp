#include "account/team/Session.h"
#include "data/ArenaRecords.h"
#include "data/TeamRecords.h"
#include "tests/startup/RoadFixture.h"

namespace game {

class RaidRoadTest : public RoadFixture {};

TEST_F(RaidRoadTest, WhoeverRisesBySweepingFindsAHarderOneAtOnce) {
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("open RaidView"), "");
    for (int32_t raids = 0; Team().GetRaid()->hunterLv < 2; ++raids) {
        ASSERT_LT(raids, 5);
        ASSERT_EQ(Do("wait \"Find a raid\"\n sleep 1\n tap \"Find a raid\"\n wait \"Difficulty 1\"\n wait Sweep\n sleep 1\n tap Sweep\n "
                     "wait Yes\n sleep 1\n tap Yes\n wait \"Put away\"\n sleep 1\n tap \"Put away\""),
                  "");
    }
    EXPECT_EQ(Do("wait \"Find a raid\"\n sleep 1\n tap \"Find a raid\"\n wait \"Difficulty 2\""), "");
}

}  // namespace game
