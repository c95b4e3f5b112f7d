#include <set>

#include "data/MissionRecords.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

using ExpeditionRoadTest = RoadFixture;

/// The tabs of this screen are hidden until there is anything to sort: it mustn't wait for them.
TEST_F(ExpeditionRoadTest, WhoIsBackIsFetchedHomeAndOthersAreSeenOnTheirWay) {
    GoToCampAsWorkbench();
    std::set<String> away;
    for (const auto& expedition : Team().expeditions)
        for (const String& hero : expedition->curActorIds) EXPECT_TRUE(away.insert(hero).second) << "a hero is on two roads";
    ASSERT_EQ(Do("open ExpeditionView\n wait \"Fetch them home\"\n wait \"Where they could go\""), "");
    ASSERT_EQ(Do("tap Fetch\n wait \"Put away\" 60"), "");
    EXPECT_EQ(sandbox->TimesExecuted("GetExpeditionReward"), 1);
}

}  // namespace
}  // namespace game
