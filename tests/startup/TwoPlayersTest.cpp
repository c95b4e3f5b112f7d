/*
 * Runs two clients against the same sandbox servers in one process, and checks that their accounts
 * stay apart and that what one does shows in the other's open views. Helpers act for the client
 * whose world is entered: the first player's from the constructor on, the second's inside a
 * `World::Scope` on `other.app`. The scope thus decides whose `Team()`, session and views a call
 * works with.
 */
#include "account/social/FriendDeals.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "server/GameClient.h"
#include "server/requests/TeamRequests.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

/// Two clients in one process, as those of two players would be in two.
class TwoPlayersTest : public RoadFixture {
protected:
    // Runs after the member `other` is built, which entered and left a world of its own; what
    // stands outside a scope is then the first player's.
    TwoPlayersTest() { app.GetWorld().Enter(); }

    /// The player writes something about his company, and the server has agreed.
    void Describe(const char* words) {
        // Shared, because the callback may come after the wait was given up and this function has
        // returned. UnknownError means no answer yet, so a real answer of that kind would look
        // like none.
        const auto answer = std::make_shared<GameResponseType>(GameResponseType::UnknownError);
        GameRequest::ChangeTeamDesc::Request({words}, [answer, words](GameResponseType type, const auto&) {
            if (type == GameResponseType::OK) Team().desc = words;
            *answer = type;
            return true;
        });
        EXPECT_TRUE(FramesUntil([&] { return *answer != GameResponseType::UnknownError; }));
        EXPECT_EQ(*answer, GameResponseType::OK);
    }
    void SignInAgain() {
        GameClient::Instance().Disconnect();
        ASSERT_EQ(Do("wait \"Step onto the road\" 900\n tap \"Step onto the road\""), "");
        ASSERT_TRUE(ComesHome());
    }

    /// On both sides of the wire.
    void BecomeFriends(const String& friendId) {
        // The same change is made to the server's account and to the client's copy, so neither has
        // to hear of it from the other. It covers one company; the friend needs a call in his own
        // world.
        const auto accept = [&friendId](TeamSchema& team) { FriendDeals::BeAccepted(team, friendId, Now()); };
        sandbox->Change(Team()._id, accept);
        accept(Team());
    }

    OtherPlayer other{*this};
};

}  // namespace

TEST_F(TwoPlayersTest, EachHasHisOwnAccountAtTheSameServers) {
    GoToCampAsNewGuest();
    // The helpers report with EXPECT and go on, so a failed way to the camp is stopped here.
    ASSERT_FALSE(HasFailure());
    const String team = Team()._id;
    String otherTeam;
    {
        const World::Scope as(other.app.GetWorld());
        EXPECT_FALSE(Session::Instance().IsOnlineMode);
        GoToCampAsNewGuest();
        ASSERT_FALSE(HasFailure());
        otherTeam = Team()._id;
    }
    EXPECT_NE(otherTeam, team);
    EXPECT_EQ(Team()._id, team);
    EXPECT_TRUE(IsIn(ViewType::CampView));

    // The servers get "first", "other", "second", "other" in turn; mixed-up connections would
    // leave one company with the wrong words.
    for (const char* words : {"first", "second"}) {
        Describe(words);
        const World::Scope as(other.app.GetWorld());
        Describe("other");
    }
    SignInAgain();
    EXPECT_EQ(Team()._id, team);
    EXPECT_EQ(Team().desc, "second");
    const World::Scope as(other.app.GetWorld());
    EXPECT_TRUE(IsIn(ViewType::CampView)) << "he has lost no connection";
    SignInAgain();
    EXPECT_EQ(Team()._id, otherTeam);
    EXPECT_EQ(Team().desc, "other");
}

TEST_F(TwoPlayersTest, EachSeesWhatTheOtherHasDone) {
    GoToCampAsWorkbench("workbench-1");
    const String team = Team()._id;
    ASSERT_EQ(Do("alone\n house \"Seven Chairs\""), "");
    String otherTeam;
    {
        const World::Scope as(other.app.GetWorld());
        GoToCampAsWorkbench("workbench-2");
        otherTeam = Team()._id;
        ASSERT_EQ(Do("alone\n house \"Seven Chairs\""), "");
        BecomeFriends(team);
    }
    BecomeFriends(otherTeam);
    together = {&app, &other.app};

    EXPECT_EQ(Do("open FriendView\n wait \"Lamplighter 2\" 10"), "");
    {
        // The first player's list was opened before this renaming, so it has to take in the new
        // name while it stands open.
        const World::Scope as(other.app.GetWorld());
        EXPECT_EQ(Do("open TeamView\n wait Rename 10\n sleep 0.5\n tap Rename\n wait \"A new name\" 5\n sleep 0.5\n"
                     "tap \"Lamplighter 2\"\n type x\n sleep 0.3\n tap \"Change\"\n wait \"Lamplighter 2x\" 5\n open CampView"),
                  "");
    }
    EXPECT_EQ(Do("wait \"Lamplighter 2x\" 10"), "") << "his list of friends is still open";

    EXPECT_EQ(Do("open GuildMgrView\n wait \"Lamplighter 2x\" 10\n sleep 0.5\n tap \"Lamplighter 2x\"\n sleep 0.3\n tap \"Show out\"\n"
                 "sleep 0.5\n tap \"Ask them to go\"\n gone \"Ask them to go\""),
              "");
    const World::Scope as(other.app.GetWorld());
    EXPECT_EQ(Do("wait \"You no longer live in that house.\" 10"), "");
}

}  // namespace game
