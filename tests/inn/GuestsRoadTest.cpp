#include "data/BalanceManager.h"
#include "data/InnRecords.h"
#include "data/TeamRecords.h"
#include "screens/inn/InnInteractionView.h"
#include "tests/startup/RoadFixture.h"
#include "tests/ui/AmberButtons.h"

namespace game {

/// Talk costs nothing, and brings him along for nothing.
TEST_F(RoadFixture, AGuestShinesOnlyOnceHeComesForNothing) {
    GoToCampAsWorkbench();
    const Ptr<InnRelationSchema> guest = Team().inn->relations.front();
    const auto table = std::make_shared<InnInteractionViewParam>();
    table->race = guest->race;
    for (const bool isFriend : {false, true}) {
        guest->closeness = isFriend ? InnRows().FindRelationData(guest->race)->targetCloseness : 0;
        ViewLoader::Instance().Push(ViewType::InnInteractionView, table);
        ASSERT_EQ(Do("wait \"Travel together\"\n sleep 1"), "");
        EXPECT_EQ(AmberButtons().size(), isFriend ? 1u : 0u);
        ViewLoader::Instance().BackToPrev();
        ASSERT_TRUE(IsInCamp());
    }
}

}  // namespace game
