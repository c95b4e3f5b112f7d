/*
 * Drives a tournament through its week by moving the clock and asking the server what it sees.
 * SignUp enters one hero on Sunday, GoTo jumps to an hour of that week, and sandbox->Rest lets the
 * fights that a request has started come to their end. The fights themselves are replaced through
 * Fights::decide, so only schedule, pairings, states and letters are tested.
 */
#include <algorithm>

#include "core/TimeUtil.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/PvpRecords.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "data/TournamentRecords.h"
#include "sandbox/Fights.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "server/requests/TeamRequests.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

/// Here whoever is called first wins: what fights decide is tried elsewhere.
class TournamentAnswersTest : public ServerFixture {
protected:
    TournamentAnswersTest() {
        // True means that the first side wins; there must be one answer for each fight.
        Fights::decide = [](const std::vector<std::string>& fights, const std::string&, const std::stop_token&) {
            return std::vector<bool>(fights.size(), true);
        };
    }
    ~TournamentAnswersTest() override {
        // Both the decider and the clock outlive this test, so they are put back for the tests
        // after it.
        Fights::decide = Fights::Decide;
        TimeUtil::SyncTick(before);
    }
    /// One hero goes up, and the list is still open.
    void SignUp() {
        GoTo(10);
        const List<Ptr<SquadSlotSchema>> squad = {
            std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = Account()->actors.at(0)->_id})};
        // The squad has to be set first, as a team without one is refused at registration.
        Ask<AssignActorsToSquads>({{SquadSchema::TournamentSquadIdx}, {squad}, {Empty}, 0});
        EXPECT_EQ(Ask<RegisterTournamentEntry>({})->myEntry->actors.size(), 1u);
    }
    /// Hours after Sunday's first minute.
    void GoTo(int64_t hour) {
        // Reckoned from the time before the test, not from the moved clock, so jumps don't add up.
        // GoTo(24 + 12) is Monday, one minute past twelve.
        const int64_t week = PlanSchemaUtil::GetPeriodStart(StageRows().tournamentData->openPlan, before);
        TimeUtil::SyncTick(week + hour * PlanSchemaUtil::OneHour + 60'000);
    }
    const int64_t before = Now();
};

}  // namespace

TEST_F(TournamentAnswersTest, WhoeverSignsUpOnSundayMeetsOthersUntilOneIsLeft) {
    GoTo(10);
    // Asked before SignUp, while the squad is still empty.
    EXPECT_NE(Refused<RegisterTournamentEntry>({}), "") << "nobody to send";
    SignUp();
    EXPECT_TRUE(Ask<EnterTournament>({})->matches.empty());

    GoTo(24 + 12);
    EXPECT_NE(Refused<RegisterTournamentEntry>({}), "") << "the list is closed";
    auto games = Ask<EnterTournament>({})->matches;
    // 32 matches for 64 teams. The next round adds 16, and all six rounds make 32 + 16 + 8 + 4 + 2
    // + 1 = 63.
    ASSERT_EQ(games.size(), 32u);
    const auto own = std::ranges::find_if(games, [&](const auto& game) { return game->teamIdA == teamId || game->teamIdB == teamId; });
    ASSERT_NE(own, games.end());
    EXPECT_TRUE((*own)->winTeamId.empty()) << "the curtain is still down";
    EXPECT_EQ(Ask<GetTournamentMatchEntries>({(*own)->_id})->entries.size(), 2u);

    const size_t letters = Account()->team->mails.size();
    GoTo(24 + 19);
    EXPECT_EQ(Ask<EnterTournament>({})->tour->state, int32_t(TournamentState::Ready)) << "they are promised for eight";
    GoTo(24 + 20);
    EXPECT_EQ(Ask<EnterTournament>({})->tour->state, int32_t(TournamentState::Simulate)) << "nobody waits until they are fought";
    // The request before only started the fights. Their results and the next round's pairings are
    // there after this.
    sandbox->Rest();
    EXPECT_EQ(Ask<EnterTournament>({})->matches.size(), 32u + 16);
    EXPECT_EQ(Account()->team->mails.size(), letters + 1) << "winner or not";
    Ask<EnterTournament>({});
    EXPECT_EQ(Account()->team->mails.size(), letters + 1) << "once";

    GoTo(6 * 24 + 21);  // nobody has looked in since
    // One visit on Saturday evening has to make up for all rounds since Monday.
    Ask<EnterTournament>({});
    sandbox->Rest();
    const auto last = Ask<EnterTournament>({});
    EXPECT_EQ(last->tour->state, int32_t(TournamentState::Done));
    ASSERT_EQ(last->matches.size(), 63u);
    EXPECT_FALSE(last->matches.back()->winTeamId.empty());
    GoTo(6 * 24 + 23);
    EXPECT_EQ(Ask<EnterTournament>({})->tour->state, int32_t(TournamentState::Close));
}

/// Servers on a player's own machine run when he plays.
TEST_F(TournamentAnswersTest, WhoeverSignedUpIsPaidAlsoForEveningsOnWhichNoServersRan) {
    // Static, so the lambda can use it without a capture.
    static String own;
    own = teamId;
    Fights::decide = [](const std::vector<std::string>& fights, const std::string&, const std::stop_token&) {
        std::vector<bool> won;
        // Lets the player's team win on either side. If its id stands before "blue" it is the
        // first side, and true lets that win; if it stands after, false lets the second win. In
        // fights without it, find returns the largest value, so the second side wins.
        for (const std::string& fight : fights) won.push_back(fight.find(own) < fight.find("\"blue\""));
        return won;
    };
    SignUp();
    const size_t letters = Account()->team->mails.size();
    // Sunday noon two weeks later, when the sign-up for another tournament is open and its matches
    // don't exist yet.
    GoTo((7 + 7) * 24 + 12);
    EXPECT_TRUE(Ask<EnterTournament>({})->matches.empty()) << "another one is open";
    sandbox->Rest();
    // Six rounds from Monday to Saturday, all won, are paid in one go.
    EXPECT_EQ(Account()->team->mails.size(), letters + 6) << "one for each evening until the final";
    Ask<EnterTournament>({});
    sandbox->Rest();
    EXPECT_EQ(Account()->team->mails.size(), letters + 6) << "once";
}

}  // namespace game
