#include "account/team/Session.h"
#include "data/GameType.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Accounts.h"
#include "sandbox/live/LiveServer.h"
#include "screens/report/ArenaReports.h"
#include "tests/startup/RoadFixture.h"

namespace game {

TEST_F(RoadFixture, WhoeverHasHeardOfAllGamesThatEndedIsAskedIntoTheOneThatGoesOn) {
    GoToCampAsWorkbench();
    for (const char* id : {"first", "second"}) {
        LiveResult lost;
        lost.room = std::make_shared<Arena_GameInfo>();
        lost.room->id = id;
        lost.room->type = GameType::Make(GameCategoryType::Duel, 0, 0);
        sandbox->GetAccounts().KeepResult(Team()._id, id, ToJson(lost), false);
    }
    bool isTold = false, isDone = false;
    ArenaReportRewardParam::CheckUnfinished([&](bool told) { isTold = told; }, [&] { isDone = true; });
    EXPECT_TRUE(FramesUntil([&] { return isDone; }));
    EXPECT_TRUE(isTold);
    EXPECT_EQ(sandbox->GetAccounts().TakeResult(Team()._id, Empty, false), "");
}

}  // namespace game
