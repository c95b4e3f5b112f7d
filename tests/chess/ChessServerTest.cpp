/*
 * Plays matches of two clients at one ChessHomeTable and checks what each of them hears. A match
 * goes through a fixed order: Meet, Choose, SitDown for both, and then a use for each turn.
 * Nothing moves unless Pass lets time go by, so each request is followed by a Pass before its
 * answer is checked. Heard gives what has arrived since it was last asked, and the expected texts
 * rely on that.
 */
#include <gtest/gtest.h>

#include "data/BalanceManager.h"
#include "tests/chess/MessagePlayer.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Arena::ResultCode;

class ChessServerTest : public testing::Test {
protected:
    // Both companies get the same seven races at level 3. The players are connected here, but no
    // match is asked for yet.
    ChessServerTest() {
        for (MessagePlayer* player : {&a, &b}) {
            ChessServer::Company company{.teamId = String(player->teamId)};
            for (size_t i = 0; i < 7; ++i) company.pieces.push_back({0, ChessRows().raceDatas[i]->race, 3});
            table->companies[company.teamId] = company;
            player->Connect();
        }
    }
    // Time goes in steps of half a second, with both clients updated in each: Pass(7) makes 14
    // rounds and Pass(0.5) a single one. If both moved the clock, it would run twice as fast.
    void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.5)
            for (MessagePlayer* player : {&a, &b}) player->client->Update(player == &a ? 0.5f : 0);  // the first line moves the clock
    }
    void Meet() {
        for (MessagePlayer* player : {&a, &b}) player->client->RequestTryMatch(String(player->teamId), "token");
        Pass(7);
    }
    void Choose() {
        const ChessBalanceData& rows = ChessRows();
        for (int32_t order = 0; order < int32_t(rows.pickNumByOrder.size()); ++order) {
            // Looked up again for each order, as a confirmed pick can hand the turn over; the Pass
            // at the end of the round lets that news arrive first.
            MessagePlayer& chooser = a.turnOf == a.teamId ? a : b;
            List<int32_t> picks = Empty;
            while (int32_t(picks.size()) < rows.GetPickNumByOrder(order)) {
                // A failed ASSERT leaves only Choose, and the test that called it goes on.
                ASSERT_FALSE(chooser.pool.empty()) << "nobody has met";
                picks.push_back(chooser.pool.back().id);
                chooser.pool.pop_back();
            }
            chooser.client->RequestConfirmPick(String(chooser.teamId), picks);
            Pass(0.5);
        }
    }
    void BeginDuel() {
        Meet();
        Choose();
        for (MessagePlayer* player : {&a, &b}) player->SitDown();
        Pass(7);
        // Throws away what was said up to here, so that a test hears only what it causes itself.
        a.Heard();
        b.Heard();
    }

    // Comes first because the table and the players are made while the rows are loaded, and are
    // gone before them.
    GameData data = GameData::World();
    std::shared_ptr<ChessHomeTable> table = ChessHomeTable::Open(5);
    MessagePlayer a{"KR|a"}, b{"KR|b"};
};

TEST_F(ChessServerTest, TwoPlayersMeetChooseAndFightToOneEnd) {
    Meet();
    EXPECT_TRUE(a.turnOf == a.teamId || a.turnOf == b.teamId);
    (a.turnOf == a.teamId ? b : a).client->RequestConfirmPick(String((a.turnOf == a.teamId ? b : a).teamId), {1});
    Pass(0.5);
    // Whichever of the two was refused, only he may hear of it, so both together have one error.
    EXPECT_EQ(a.Heard() + b.Heard(), "error1") << "it isn't his turn";
    Choose();
    for (MessagePlayer* player : {&a, &b}) player->SitDown();
    Pass(7);
    ASSERT_EQ(a.Heard(), "chosen step1/0");
    ASSERT_EQ(b.Heard(), "chosen step1/0");

    int turns = 0;
    for (; turns < 500 && a.world->Advance() != ChessBattleWorld::AdvanceResult::Done; ++turns) {
        MessagePlayer &own = a.IsInTurn() ? a : b, &other = a.IsInTurn() ? b : a;
        const ChessGameUseSkillRecord use = own.Choice();
        if (turns == 0) {
            other.client->RequestUseSkill(use);
            Pass(0.5);
            EXPECT_EQ(other.Heard(), "error1") << "the piece isn't his";
        }
        own.client->RequestUseSkill(use);
        // The repeated use must be ignored without an error: at the end both have heard nothing
        // but battle:done.
        own.client->RequestUseSkill(use);  // a second touch
        Pass(0.5);
    }
    EXPECT_GT(turns, 5);
    for (MessagePlayer* player : {&a, &b}) player->client->RequestBattleResult(player->last.myClientId);  // each says that he has won
    Pass(1);
    EXPECT_EQ(a.Heard(), "battle:done");
    EXPECT_EQ(b.Heard(), "battle:done");
    EXPECT_EQ(a.winner, b.winner);
    // Both claimed the victory, but the winner has to be the one that the played world itself
    // shows.
    EXPECT_EQ(a.winner, WinnerOf(*a.world));
}

TEST_F(ChessServerTest, AMadeCompanyPlaysItsBestWhateverItsPlayerSays) {
    table->rival = table->companies[String(b.teamId)];
    table->rival.teamId = "KR|AI:rival";
    // All the same race at levels 1 to 7, so that only the level tells which pieces are the best.
    for (size_t i = 0; i < table->rival.pieces.size(); ++i) table->rival.pieces[i] = {0, table->rival.pieces[0].race, 1 + int32_t(i)};
    a.client->RequestTryMatch(String(a.teamId), "token");
    // Player b never asks for a match, so the made company takes the other seat.
    Pass(15);
    ASSERT_FALSE(a.turnOf.empty());
    ASSERT_FALSE(a.pool.empty());
    const ChessBalanceData& rows = ChessRows();
    for (int32_t order = 0; order < int32_t(rows.pickNumByOrder.size()); ++order) {
        const bool isOwn = a.turnOf == a.teamId;
        List<int32_t> picks = Empty;
        while (int32_t(picks.size()) < rows.GetPickNumByOrder(order)) {
            // On the rival's turn, a asks for its lowest ids that are still free, counted from
            // 1001. The table must choose better ones, as the levels show below.
            int32_t weakest = 1001;
            while (a.taken.Contains(weakest) || picks.Contains(weakest)) ++weakest;
            picks.push_back(isOwn ? a.pool.back().id : weakest);
            if (isOwn) a.pool.pop_back();
        }
        a.client->RequestConfirmPick(a.turnOf, picks);
        Pass(0.5);
    }
    a.SitDown();
    Pass(7);
    EXPECT_EQ(a.Heard(), "chosen step1/0");
    ASSERT_TRUE(a.world);
    for (const ChessGameTeam& team : a.last.gameTeams)
        if (team.teamId == table->rival.teamId)
            for (const ChessGameActor& piece : team.gameActors) EXPECT_GT(piece.level, 2) << "its weakest stay at home";

    while (a.IsInTurn()) {
        a.client->RequestUseSkill(a.Choice());
        Pass(0.5);
    }
    const ChessGameUseSkillRecord best = a.Choice();
    ASSERT_NE(best.skillType, 0);
    // A use without a skill is refused twice while the piece could strike. The third is accepted
    // and comes back with targets, though none were sent.
    for (int i = 0; i < 2; ++i) a.client->RequestUseSkill({best.gameActorId, best.turn});
    Pass(0.5);
    EXPECT_EQ(a.Heard(), "error1 error1") << "it could strike";
    a.client->RequestUseSkill({best.gameActorId, best.turn});
    Pass(0.5);
    ASSERT_EQ(a.Heard(), "");
    EXPECT_FALSE(a.uses.back().targetGameActorIds.empty());
}

TEST_F(ChessServerTest, WhoeverLosesHisLineComesBackToTheTableAsItIs) {
    BeginDuel();
    ASSERT_TRUE(a.world && b.world);
    // With byA set, player a sends the use no matter whose piece is in turn, which is how the duel
    // goes on without b.
    const auto useOne = [this](bool byA) {
        MessagePlayer& user = byA || a.IsInTurn() ? a : b;
        user.client->RequestUseSkill(user.Choice());
        Pass(0.5);
    };
    useOne(false);
    b.client->Shutdown();
    Pass(0.5);
    EXPECT_EQ(a.Heard(), "gone");
    for (int i = 0; i < 6; ++i) useOne(true);  // also for the one who is away
    EXPECT_EQ(a.Heard(), "");

    b.Connect();
    // Asking for a match only tells b that his duel is still there. He gets back into it with a
    // new connection and SitDown.
    b.client->RequestTryMatch(String(b.teamId), "token");
    Pass(0.5);
    EXPECT_EQ(b.Heard(), "again");
    b.Connect();
    b.SitDown();
    Pass(0.5);
    // One use before b left and six while he was away make 7, and b must reach the same board from
    // them.
    EXPECT_EQ(b.Heard(), "step2/7");
    EXPECT_EQ(b.world->ActorSnapshots(), a.world->ActorSnapshots());
    EXPECT_EQ(a.Heard(), "back");

    b.client->Shutdown();
    a.client->RequestGiveUp();
    Pass(1);
    EXPECT_EQ(a.Heard(), "gone battle:giveup");
    b.Connect();
    b.client->RequestTryMatch(String(b.teamId), "token");
    Pass(0.5);
    b.Connect();
    b.SitDown();
    Pass(0.5);
    EXPECT_EQ(b.Heard(), "again step3/7 battle:giveup") << "the end is told once";
    // Once b knows the end, the request that used to bring "again" finds no duel to return to.
    b.client->RequestTryMatch(String(b.teamId), "token");
    Pass(0.5);
    EXPECT_EQ(b.Heard(), "");
}

/// On a slow line a turn begins later, and its last choice arrives later.
TEST_F(ChessServerTest, ARivalPlaysForWhoeverIsOutOfTimeOnlyOnceNothingCanBeOnItsWay) {
    BeginDuel();
    Pass(ChessRows().turnDuration + 1);
    MessagePlayer& rival = a.IsInTurn() ? b : a;
    // One second past the turn's time the rival's use is dropped, and six seconds later the same
    // request counts. The early one brings no error either, as the last line checks.
    for (const size_t uses : {0, 1}) {
        rival.client->RequestUseSkill(rival.Choice());
        Pass(6);
        EXPECT_EQ(a.uses.size(), uses);
    }
    EXPECT_EQ(rival.Heard(), "");
}

TEST_F(ChessServerTest, GettingUpWhileChoosingSendsTheOtherOneOnHisWay) {
    Meet();
    b.client->Shutdown();
    Pass(0.5);
    EXPECT_EQ(a.Heard(), "cancelled");
}

TEST_F(ChessServerTest, NobodyWhoStaysAwayHoldsUpTheOther) {
    Meet();
    Choose();
    a.SitDown();
    // Here b keeps his line but never sits down.
    Pass(21);
    EXPECT_EQ(a.Heard(), "chosen init:timeout");
}

TEST_F(ChessServerTest, WhoeverGetsUpOnceAllPiecesAreChosenHasLostAndIsntAwaited) {
    Meet();
    Choose();
    a.SitDown();
    b.client->Shutdown();
    // Before the choice was complete, leaving cancelled the match; now it ends like a start that
    // was missed, after DeserterPatience.
    Pass(ChessServer::DeserterPatience + 1);
    EXPECT_EQ(a.Heard(), "chosen init:timeout");
}

TEST(ChessWire, UsesAreWrittenAsTheServersReadThem) {
    // A line that leads nowhere and keeps the last message, so that its bytes can be compared.
    struct Written : ChessNetClient {
        std::string sent;
        bool IsVirtual() const override { return false; }
        void Connect(const String&, int32_t, Func<void(bool)>) override {}
        void Disconnect() override {}
        void Update(float) override {}
        void Send(ArenaPacketId, std::string message) override { sent = std::move(message); }
    } line;
    line.RequestUseSkill({1, 2, 7, {3, 4}});
    // The length is given because the bytes contain zeros, and a string made from the bare literal
    // would end at the first of them.
    EXPECT_EQ(line.sent, std::string("\x0D\1\0\0\0\x15\2\0\0\0\x1D\7\0\0\0\x22\x08\3\0\0\0\4\0\0\0", 25));
    line.RequestUseSkill({1, 2});
    // A missing skill and missing targets are left out and not written as zeros, which makes 10
    // bytes instead of 25.
    EXPECT_EQ(line.sent, std::string("\x0D\1\0\0\0\x15\2\0\0\0", 10));
}

}  // namespace
}  // namespace game
