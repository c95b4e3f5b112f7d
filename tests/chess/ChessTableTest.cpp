/*
 * Plays whole duels over a ChessHomeTable, with the real battle view on one side and the computer
 * or a MessagePlayer on the other. Each test waits until a trial can start, opens the table and
 * keeps it to its end, sets two companies on it, and pushes the view with the game id that
 * SetTable gave back. After that the view is driven by scripts and touches, or a second client
 * talks to the same game by messages.
 */
#include "data/BalanceManager.h"
#include "engine/ui/UICollider.h"
#include "screens/chess/ChessBattleView.h"
#include "screens/chess/UIChessGameStepBattle.h"
#include "screens/chess/UIChessSkillController.h"
#include "screens/gallery/BattleTrial.h"
#include "tests/chess/MessagePlayer.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

class ChessTableTest : public RoadFixture {
protected:
    ChessTableTest() { UseBuiltContent(); }  // nobody signs in, so no server sends rows
    // Takes five rows in a line, beginning at `from`: 0 gives rows 0 to 4 and 5 gives rows 5 to 9,
    // so the two companies of a test share no row. The index isn't checked, so there must be at
    // least `from` + 5 rows.
    static ChessServer::Company CompanyOf(const char* teamId, size_t from) {
        ChessServer::Company company{.teamId = teamId, .teamName = "Somebody#1#KR#1#0"};
        for (size_t i = from; company.pieces.size() < 5; ++i) {
            const ChessRaceData& race = *ChessRows().raceDatas[i];
            company.pieces.push_back({0, race.race, 5, race.attr});
        }
        return company;
    }
    /// Across from the computer.
    static void SitDown(ChessHomeTable& table, const ChessServer::Company& own) {
        const auto param = std::make_shared<ChessBattleViewParam>();
        param->battleServerGuid = param->battleServerIp = ChessHomeTable::Address;
        param->teamId = own.teamId;
        // The same id that the rival's company gets on the next line.
        param->aiTeamId = "KR|AI:rival";
        param->gameId = table.Server().SetTable(own, CompanyOf("KR|AI:rival", 5), 7);
        param->isTrial = true;
        ViewLoader::Instance().Push(ViewType::ChessBattleView, param);
    }
};

}  // namespace

TEST_F(ChessTableTest, ARivalWhoIsLateAndRepeatsEverythingPlaysTheSameDuel) {
    ASSERT_TRUE(FramesUntil([] { return IsReadyForTrial(); }));
    // At 0.05 seconds a frame the rival hears and answers once in 3 seconds of play, on frames 0,
    // 60, 120 and so on.
    constexpr int FramesLate = 60;
    constexpr float Frame = 0.05f;
    const auto table = ChessHomeTable::Open(7);
    const auto param = std::make_shared<ChessBattleViewParam>();
    param->battleServerGuid = param->battleServerIp = ChessHomeTable::Address;
    param->gameId = table->Server().SetTable(CompanyOf("KR|me", 0), CompanyOf("KR|rival", 5), 7);
    param->teamId = "KR|me";
    // Nothing in this test chooses skills for the view's side, so it has to play itself.
    param->isTrial = param->playsItself = true;
    ViewLoader::Instance().Push(ViewType::ChessBattleView, param);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::ChessBattleView); }));
    auto* view = dynamic_cast<ChessBattleView*>(ViewLoader::Instance().CurrentView());
    ASSERT_TRUE(view);
    auto* step = view->Object().GetInChildren<UIChessGameStepBattle>(true);
    ASSERT_TRUE(step);

    MessagePlayer rival("KR|rival");
    rival.match.serverGuid = ChessHomeTable::Address;
    rival.match.gameId = param->gameId;
    rival.Connect();
    rival.SitDown();
    constexpr int Longest = 40'000;
    for (int frame = 0; frame < Longest && rival.winner < 0; ++frame) {
        App().Frame(Frame);
        if (frame % FramesLate != 0) continue;
        rival.client->Update(0);
        if (!rival.world) continue;
        // The list holds the uses of both sides since the rival sat down, so the view is told its
        // whole past again each time. A use that was counted twice would show in the snapshots at
        // the end.
        for (const auto& use : rival.uses) step->OnUseSkill(use);  // once more
        // The rival's board has already run to a stop when a message came in; this asks whether
        // that stop is the end of the duel or a turn that waits for a skill.
        if (rival.world->Advance() == ChessBattleWorld::AdvanceResult::Done) rival.client->RequestBattleResult(rival.last.myClientId);
        else if (rival.IsInTurn())
            for (int twice = 0; twice < 2; ++twice) rival.client->RequestUseSkill(rival.Choice());
    }
    ASSERT_GE(rival.winner, 0);
    // The winner that was announced must be the one on the rival's own board, and that board must
    // match the view's, piece by piece.
    EXPECT_EQ(rival.winner, WinnerOf(*rival.world));
    ASSERT_TRUE(view->BattlePlayer() && view->BattlePlayer()->World());
    EXPECT_EQ(view->BattlePlayer()->World()->ActorSnapshots(), rival.world->ActorSnapshots());
}

TEST_F(ChessTableTest, ATouchedSkillSaysWhatItDoesAndWhyThereIsNothingToChoose) {
    ASSERT_TRUE(FramesUntil([] { return IsReadyForTrial(); }));
    constexpr int32_t Dovan = 1, Blow = 101, WorksByItself = 103, Delfa = 15, ForTheFallen = 1503;
    const auto table = ChessHomeTable::Open(7);
    ChessServer::Company own = CompanyOf("KR|me", 0);
    // First the whole company is made alike, then the first place is given to the piece whose
    // skills are touched first. Doing it the other way round would overwrite that piece.
    for (auto& piece : own.pieces) piece = {0, Delfa, 15, ChessAttr::Earth};  // nobody falls soon
    own.pieces[0] = {0, Dovan, 1, ChessAttr::Fire};
    SitDown(*table, own);
    ASSERT_EQ(Do("wait \"Your turn\" 200\n wait \"No One Left Behind\" 60"), "");

    // Looks the buttons up anew at each call, because the turn, and with it the skills shown,
    // changes between touches. A missing button ends just this lambda: the test is marked as
    // failed but goes on.
    const auto touch = [&](int32_t skill) {
        std::vector<UIChessSkillButton*> buttons;
        ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(buttons);
        const auto button = std::ranges::find(buttons, skill, &UIChessSkillButton::SkillType);
        ASSERT_NE(button, buttons.end());
        for (const bool down : {true, false}) (*button)->Object().Get<UICollider>()->Pressed(down);
    };
    const auto isSeen = [](std::string_view text) {
        return std::ranges::any_of(Driver::VisibleTexts(App().GetWorld()),
                                   [&](const std::string& one) { return one.find(text) != one.npos; });
    };
    touch(Blow);
    // 890 * 1.06 is 943.4. The text sought stops at the point, so it is found with or without a
    // fraction behind it.
    EXPECT_TRUE(isSeen("with a force of 943.")) << "890, and 6% more by the leader";
    EXPECT_TRUE(isSeen("For one rival"));
    touch(WorksByItself);
    EXPECT_TRUE(isSeen("When a friend falls"));
    EXPECT_TRUE(isSeen("This skill works by itself."));

    // Skill 1503 belongs to another piece, so its turn has to come first. Nobody has fallen by
    // then, which leaves the skill without a target.
    ASSERT_EQ(Do("wait \"Crash, All Better\" 200"), "");
    touch(ForTheFallen);
    EXPECT_TRUE(isSeen("There's nobody for this skill right now."));
}

TEST_F(ChessTableTest, WhoeverComesBackInHisTurnSeesHisSkills) {
    ASSERT_TRUE(FramesUntil([] { return IsReadyForTrial(); }));
    const auto table = ChessHomeTable::Open(7);
    const auto param = std::make_shared<ChessBattleViewParam>();
    param->battleServerGuid = param->battleServerIp = ChessHomeTable::Address;
    param->gameId = table->Server().SetTable(CompanyOf("KR|me", 0), CompanyOf("KR|rival", 5), 7);
    param->teamId = "KR|me";
    param->isTrial = true;
    MessagePlayer before("KR|me"), rival("KR|rival");
    for (MessagePlayer* each : {&before, &rival}) {
        each->match.serverGuid = ChessHomeTable::Address;
        each->match.gameId = param->gameId;
        each->Connect();
        each->SitDown();
    }
    constexpr float Step = 0.5f;
    // `uses` counts both sides, so this means a turn of his own after at least three skills in
    // all.
    const auto isInTurnAgain = [&before] { return before.IsInTurn() && before.uses.size() > 2; };
    // The condition is tested before anybody answers, so the loop leaves with his turn still open.
    // Without that there would be no skills to see on coming back. 200 rounds of half a second are
    // 100 seconds at most.
    for (int i = 0; i < 200 && !isInTurnAgain(); ++i) {
        for (MessagePlayer* each : {&before, &rival})
            if (each->IsInTurn()) each->client->RequestUseSkill(each->Choice());
        before.client->Update(Step);
        rival.client->Update(0);
    }
    ASSERT_TRUE(isInTurnAgain());
    // He leaves before the view is pushed, since the view sits down for the same team.
    before.client->Shutdown();

    ViewLoader::Instance().Push(ViewType::ChessBattleView, param);
    ASSERT_EQ(Do("wait \"Your time\" 20\n sleep 1"), "");
    std::vector<UIChessSkillButton*> buttons;
    ViewLoader::Instance().CurrentView()->Object().GetAllInChildren(buttons);
    EXPECT_FALSE(buttons.empty());
}

TEST_F(ChessTableTest, TheBackKeyClosesTheNumbersAndThenAsksWhetherToGiveUp) {
    ASSERT_TRUE(FramesUntil([] { return IsReadyForTrial(); }));
    const auto table = ChessHomeTable::Open(7);
    SitDown(*table, CompanyOf("KR|me", 0));
    // The numbers must be open before the key is pressed: the first escape is used up by closing
    // them, and the next one below brings the question.
    ASSERT_EQ(
        Do("wait \"Your turn\" 200\n tap ToggleStats\n wait \"Damage dealt\"\n sleep 1\n key escape\n gone \"Damage dealt\"\n sleep 1"),
        "");
    ASSERT_EQ(Do("key escape\n wait \"Play on\"\n sleep 1\n key escape\n gone \"Play on\"\n sleep 1"), "") << "it answers no, too";
}

}  // namespace game
