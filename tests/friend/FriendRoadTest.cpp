#include "data/TeamRecords.h"
#include "tests/startup/RoadFixture.h"

namespace game {

/// The porch as a player uses it, with the servers and the neighbours behind it.
class FriendRoadTest : public RoadFixture {
protected:
    size_t FriendsOfTheServer() { return sandbox->GetAccounts().Load(Team()._id)->team->friends.size(); }
};

TEST_F(FriendRoadTest, AFriendIsWelcomedGreetedSharedWithAndLeft) {
    GoToCampAsNewGuest();
    const TeamSchema& team = Team();
    ASSERT_EQ(Do("open FriendView\n wait \"Invitations\"\n tap tabMode/Inviter\n wait YesToAll\n tap YesToAll"), "");
    ASSERT_TRUE(FramesUntil([&] { return FriendsOfTheServer() == 1 && team.friends.size() == 1; }));

    ASSERT_EQ(Do("tap tabMode/Friend\n wait GreetAll\n tap GreetAll"), "");
    EXPECT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("SendFriendships") == 1; }));

    const int32_t gold = team.gold;
    ASSERT_EQ(Do("tap tabMode/CommonReward\n wait Take\n tap Take\n wait \"Put away\"\n tap \"Put away\""), "");
    EXPECT_TRUE(FramesUntil([&] { return team.gold > gold; }));

    ASSERT_EQ(Do("tap tabMode/Friend\n wait Part\n tap Part\n wait Stays\n tap Stays\n sleep 1"), "");
    EXPECT_EQ(team.friends.size(), 1u) << "nobody parts on the first day";
    const_cast<TeamBalanceData*>(BalanceManager::GetTeamBalanceData())->removeFriendDelay = 0;
    ASSERT_EQ(Do("tap Done\n tap Part\n wait Remove\n tap Remove\n gone Remove"), "");
    EXPECT_TRUE(FramesUntil([&] { return FriendsOfTheServer() == 0 && team.friends.empty(); }));
}

}  // namespace game
