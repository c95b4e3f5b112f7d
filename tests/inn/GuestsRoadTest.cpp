/*
 * Opens the inn's table on the running game and reads what it shows: first whether the offer to
 * travel together is highlighted, then whether the counter of greetings follows the clock while
 * the page stays open.
 */
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/InnRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "screens/inn/InnInteractionView.h"
#include "tests/startup/RoadFixture.h"
#include "tests/ui/AmberButtons.h"

namespace game {

/// Talk costs nothing, and brings him along for nothing.
TEST_F(RoadFixture, AGuestShinesOnlyOnceHeComesForNothing) {
    GoToCampAsWorkbench();
    // The pointer is shared with the team, so what is changed on it is what the page reads.
    const Ptr<InnRelationSchema> guest = Team().inn->relations.front();
    const auto table = std::make_shared<InnInteractionViewParam>();
    table->race = guest->race;
    for (const bool isFriend : {false, true}) {
        // At the target closeness nothing is left to pay; at 0 the full price is due.
        guest->closeness = isFriend ? InnRows().FindRelationData(guest->race)->targetCloseness : 0;
        ViewLoader::Instance().Push(ViewType::InnInteractionView, table);
        ASSERT_EQ(Do("wait \"Travel together\"\n sleep 1"), "");
        EXPECT_EQ(AmberButtons().size(), isFriend ? 1u : 0u);
        // The page is opened anew for the second pass, with the changed closeness.
        ViewLoader::Instance().BackToPrev();
        ASSERT_TRUE(IsInCamp());
    }
}

/// Also where nothing was used up, and no deed waits for the day.
TEST_F(RoadFixture, MidnightAtTheTableGivesBackWhatWasDone) {
    GoToCampAsWorkbench();
    const Ptr<InnRelationSchema> guest = Team().inn->relations.front();
    constexpr int32_t Hello = 10;
    constexpr int64_t Hour = 3'600'000;
    const int64_t now = Now();
    // One greeting today makes the line with three left disappear.
    guest->CountInteraction(Hello, now - Hour);
    const auto table = std::make_shared<InnInteractionViewParam>();
    table->race = guest->race;
    ViewLoader::Instance().Push(ViewType::InnInteractionView, table);
    ASSERT_EQ(Do("wait \"Say hello\"\n sleep 1\n gone \"3 more today\""), "");
    // The clock jumps a whole day while the page is open, which must notice it without being
    // reopened.
    TimeUtil::SyncTick(now + PlanSchemaUtil::OneDay);
    EXPECT_EQ(Do("wait \"3 more today\" 5"), "");
    // The clock is shared, so it is set back for whatever runs next.
    TimeUtil::SyncTick(now);
}

}  // namespace game
