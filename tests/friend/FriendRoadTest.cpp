/*
 * Walks through the friends' page by touch and checks after each step that the client and the
 * server behind it agree. Do runs a script of taps and waits and gives back an empty string when
 * all of it worked. What travels to the server and back is awaited with FramesUntil, which runs
 * frames until a condition holds. The tests compare Team(), the client's copy, with the account
 * that the sandbox keeps, and sometimes change only one of them.
 */
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/AchievementRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "tests/pages/PageInWords.h"
#include "tests/startup/RoadFixture.h"

namespace game {

/// The porch as a player uses it, with the servers and the neighbours behind it.
class FriendRoadTest : public RoadFixture {
protected:
    // Reads the server's account anew on each call, so it can differ from Team() until an answer
    // has come.
    size_t FriendsOfTheServer() { return sandbox->GetAccounts().Load(Team()._id)->team->friends.size(); }
};

TEST_F(FriendRoadTest, AFriendIsWelcomedGreetedSharedWithAndLeft) {
    GoToCampAsNewGuest();
    const TeamSchema& team = Team();
    ASSERT_EQ(Do("open FriendView\n wait YesToAll\n tap YesToAll"), "") << "whoever asks first stands before the player";
    ASSERT_TRUE(FramesUntil([&] { return FriendsOfTheServer() == 1 && team.friends.size() == 1; }));

    ASSERT_EQ(Do("tap tabMode/Friend\n wait GreetAll\n tap GreetAll"), "");
    EXPECT_TRUE(FramesUntil([&] { return sandbox->TimesExecuted("SendFriendships") == 1; }));

    // Kept before the reward is taken, as the amount itself isn't known here.
    const int32_t gold = team.gold;
    ASSERT_EQ(Do("tap tabMode/CommonReward\n wait Take\n tap Take\n wait \"Put away\"\n tap \"Put away\""), "");
    EXPECT_TRUE(FramesUntil([&] { return team.gold > gold; }));

    ASSERT_EQ(Do("tap tabMode/Friend\n wait Part\n tap Part\n wait Stays\n tap Stays\n sleep 1"), "");
    EXPECT_EQ(team.friends.size(), 1u) << "nobody parts on the first day";
    // Without a delay the friend of today may be left at once. The row is const for the game,
    // hence the cast.
    const_cast<TeamBalanceData*>(BalanceManager::GetTeamBalanceData())->removeFriendDelay = 0;
    ASSERT_EQ(Do("tap Done\n tap Part\n wait Remove\n tap Remove\n gone Remove"), "");
    // Both copies have to lose the friend; the page alone could show it too early.
    EXPECT_TRUE(FramesUntil([&] { return FriendsOfTheServer() == 0 && team.friends.empty(); }));
}

/// Companies of the road say yes at once. Who stands among the player's friends has been made one, in the book of deeds, too.
TEST_F(FriendRoadTest, WhoeverIsSeenAmongTheFriendsCountsAsADeed) {
    constexpr int32_t MakeAFriend = 10007;
    GoToCampAsNewGuest();
    ASSERT_EQ(Do("open FriendView\n wait \"Invitations\"\n tap tabMode/Recommend\n wait Invite\n tap Invite"), "");
    ASSERT_TRUE(FramesUntil([&] { return FriendsOfTheServer() == 1; }));
    ASSERT_EQ(Do("tap tabMode/Friend\n wait GreetAll"), "");
    ASSERT_TRUE(FramesUntil([&] { return Team().friends.size() == 1; }));
    EXPECT_EQ(AchievementContSchemaUtil::GetProgress(Team().FindAchievementValueById(MakeAFriend)), 1);
    // Gives the deeds counted for the number of friends, or an empty list if there is no such
    // record. It takes the lists of either side, so the client's and the server's can be compared
    // directly.
    const auto counted = [](const auto& lists) {
        const auto list = FindRecord(lists, &AchievementContSchema::type, int32_t(AchievementType::TotalFriendCount));
        return list ? list->achieves : List<int32_t>(Empty);
    };
    EXPECT_EQ(counted(sandbox->GetAccounts().Load(Team()._id)->achievementConts), counted(Team().achievementConts)) << "it can be taken";

    // Changes the server's account alone. The client still shows the friend until its greeting is
    // answered, and then has to drop him.
    sandbox->Change(Team()._id, [](TeamSchema& team) { team.friends = Empty; });  // the other has parted, and nobody told him
    ASSERT_EQ(Do("tap GreetAll\n wait \"You aren't friends any more\""), "");
    EXPECT_TRUE(FramesUntil([] { return Team().friends.empty(); }));
}

/// Whoever asks everybody has a full book after two minutes.
TEST_F(FriendRoadTest, AFullBookShowsBeforeSomebodyIsAskedInVain) {
    GoToCampAsNewGuest();
    const auto& rows = *BalanceManager::GetTeamBalanceData();
    // The list copies the usual limit before the loop overwrites it. With the second value, 0, the
    // book is full without a single friend.
    for (const int32_t most : {rows.maxFriendLimit, 0}) {
        const_cast<TeamBalanceData&>(rows).maxFriendLimit = most;
        std::string pages;
        // Each text finishes the tap on a tab begun below and adds what must be seen before the
        // page is read.
        for (const char* tab : {"Inviter\n wait \"Accept all\"", "Recommend\n wait \"Invite all\""}) {
            ASSERT_EQ(Do(std::string("open FriendView\n wait \"Invitations\"\n tap tabMode/") + tab), "");
            for (const std::string& line : PagesInWords().Read(app.GetWorld(), "friends")) pages += line + "\n";
        }
        // The comparison works both ways: the buttons must be pale at a limit of 0 and must not be
        // pale at the usual one.
        for (const char* button : {"(check)", "Accept all", "(plus)", "Invite all"})
            EXPECT_EQ(pages.find(std::string(button) + ", pale]") != pages.npos, most == 0) << button << "\n" << pages;
    }
}

}  // namespace game
