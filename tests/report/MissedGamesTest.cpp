/*
 * Tests what a player hears of games that go on or end without him. A running game is a token on
 * the sandbox server's desk, and an ended one is a result kept in its accounts. The tests change
 * these on the server's side and then let the client find out, through CheckPlayingGame,
 * CheckUnfinished or its own polling. Answers take some frames to arrive, so nearly every step
 * waits with FramesUntil or a script.
 */
#include "account/team/Session.h"
#include "data/GameType.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Accounts.h"
#include "sandbox/live/LiveServer.h"
#include "screens/report/ArenaReports.h"
#include "screens/room/ArenaManager.h"
#include "tests/startup/RoadFixture.h"
#include "ui/UIPopupBase.h"

namespace game {

TEST_F(RoadFixture, WhoeverHasHeardOfAllGamesThatEndedIsAskedIntoTheOneThatGoesOn) {
    GoToCampAsWorkbench();
    // Two results are kept, so that reading only the first would leave one behind for the check at
    // the end.
    for (const char* id : {"first", "second"}) {
        LiveResult lost;
        lost.room = std::make_shared<Arena_GameInfo>();
        lost.room->id = id;
        lost.room->type = GameType::Make(GameCategoryType::Duel, 0, 0);
        sandbox->GetAccounts().KeepResult(Team()._id, id, ToJson(lost), false);
    }
    bool isTold = false, isDone = false;
    // The first callback says whether there was anything to tell, the second that the whole check
    // is over. Both write to locals, so the test waits for the second before it looks at either.
    ArenaReportRewardParam::CheckUnfinished([&](bool told) { isTold = told; }, [&] { isDone = true; });
    EXPECT_TRUE(FramesUntil([&] { return isDone; }));
    EXPECT_TRUE(isTold);
    // Taking a result now gives an empty text, which proves that both were fetched from the
    // server.
    EXPECT_EQ(sandbox->GetAccounts().TakeResult(Team()._id, Empty, false), "");
}

TEST_F(RoadFixture, TheQuestionWhetherToGoBackIntoAGameClosesWithIt) {
    GoToCampAsWorkbench();
    const auto token = std::make_shared<Arena_GameToken>();
    token->gameId = "raid";
    token->type = GameType::Make(GameCategoryType::Raid, 1, 1);
    sandbox->Live().desk.SetToken(Team()._id, token);
    ArenaManager& arena = ArenaManager::Instance();
    // Only sends the question to the server; HasPlayingGame turns true frames later, and
    // reconnecting before that would have no game to go to.
    arena.CheckPlayingGame();
    ASSERT_TRUE(FramesUntil([&] { return arena.HasPlayingGame(); }));
    arena.ReconnectToPlayingGame();
    // The reference doesn't keep the popup alive. It turns empty once the popup is gone, and that
    // is what the last check waits for.
    const Ref<UIPopupBase> question = UIPopupBase::GetLastPopup();
    ASSERT_TRUE(question);
    sandbox->Live().desk.DropToken(Team()._id, token->gameId);
    arena.CheckPlayingGame();
    EXPECT_TRUE(FramesUntil([&] { return !question; })) << "nobody fights there any more";
}

/// The player's, which goes on without him.
class LeftDuel {
public:
    explicit LeftDuel(Sandbox& servers) : sandbox(servers) {
        const auto token = std::make_shared<Arena_GameToken>();
        token->gameId = "duel";
        token->type = GameType::Make(GameCategoryType::Duel, 0, 0);
        sandbox.Live().desk.SetToken(Team()._id, token);
    }
    // The result is kept before the token is dropped. The other way round there would be a moment
    // in which the game is gone and nothing tells how it ended.
    void Lose() const {
        LiveResult lost;
        lost.room = std::make_shared<Arena_GameInfo>();
        lost.room->id = "duel";
        lost.room->type = GameType::Make(GameCategoryType::Duel, 0, 0);
        sandbox.GetAccounts().KeepResult(Team()._id, "duel", ToJson(lost), false);
        sandbox.Live().desk.DropToken(Team()._id, "duel");
    }

private:
    // Held by reference, so the sandbox has to outlive the duel.
    Sandbox& sandbox;
};

TEST_F(RoadFixture, WhoeverWantsBackIntoAGameThatHasEndedMeanwhileHearsHowItEnded) {
    GoToCampAsWorkbench();
    const LeftDuel duel(*sandbox);
    ArenaManager& arena = ArenaManager::Instance();
    arena.CheckPlayingGame();
    ASSERT_TRUE(FramesUntil([&] { return arena.HasPlayingGame(); }));
    EXPECT_EQ(Do("wait \"Tap to go back in\"\n sleep 1\n tap \"Tap to go back in\"\n wait \"Back in\"\n sleep 1"), "");
    // The game ends while the question is already open, so the tap below answers for a game that
    // is no longer there.
    duel.Lose();
    EXPECT_EQ(Do("tap \"Back in\"\n wait \"the game you missed is over\" 10"), "") << "its field would still have let him in";
}

TEST_F(RoadFixture, WhoeverHasLeftTheLampsToTheOthersIsOfferedTheWayBackElsewhereToo) {
    GoToCampAsWorkbench();
    // Here a real game is started and left by opening another view, not by a token set by hand.
    // The way back has to be offered in that view as well as in the camp.
    EXPECT_EQ(
        Do("live open lamps\n live ready 1\n wait BattleView 60\n sleep 5\n open DominionView\n wait \"Back into the game\" 10\n sleep 1\n"
           "open CampView\n wait \"Tap to go back in\" 5"),
        "");
}

TEST_F(RoadFixture, WhoeverHasLeftAGameToTheOthersHearsHowItEnds) {
    GoToCampAsWorkbench();
    const LeftDuel duel(*sandbox);
    ArenaManager& arena = ArenaManager::Instance();
    arena.CheckPlayingGame();
    ASSERT_TRUE(FramesUntil([&] { return arena.HasPlayingGame(); }));
    arena.ReconnectToPlayingGame();
    EXPECT_EQ(Do("wait \"Let it be\"\n sleep 1\n tap \"Let it be\""), "");
    // Read after he has declined, so any higher number means that the client still asks about the
    // game. Only then is the duel lost, which leaves the polling as the way to hear of it.
    const int asked = sandbox->TimesExecuted("GetArenaToken");
    ASSERT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("GetArenaToken") > asked; })) << "they still fight";
    duel.Lose();
    EXPECT_EQ(Do("wait \"the game you missed is over\" 30"), "") << "though he stays in the camp";
}

}  // namespace game
