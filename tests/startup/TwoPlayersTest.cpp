#include "data/TeamRecords.h"
#include "server/GameClient.h"
#include "server/requests/TeamRequests.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

/// Two clients in one process, as those of two players would be in two.
class TwoPlayersTest : public RoadFixture {
protected:
    TwoPlayersTest() { app.GetWorld().Enter(); }

    /// The player writes something about his company, and the server has agreed.
    void Describe(const char* words) {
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

    OtherPlayer other{*this};
};

}  // namespace

TEST_F(TwoPlayersTest, EachHasHisOwnAccountAtTheSameServers) {
    GoToCampAsNewGuest();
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

}  // namespace game
