/*
 * Sends requests about friends straight to the sandbox servers and checks the answers, the
 * refusals and the stored accounts. Neighbours from the road accept an invitation at once, while a
 * second signed-in player has to accept it himself. The field teamId says who is asking, so a test
 * changes sides by setting it. Where age or time of day matters, a test edits the stored account
 * through Prepare or moves the clock.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/PlanSchemaUtil.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Whereabouts.h"
#include "sandbox/chat/NeighbourTalk.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/ChatRequests.h"
#include "server/requests/FriendRequests.h"
#include "server/requests/MailRequests.h"
#include "server/requests/RaidRequests.h"
#include "server/requests/WorldBossRequests.h"
#include "tests/sandbox/ServerFixture.h"

using namespace game;
using namespace game::GameRequest;

class FriendAnswersTest : public ServerFixture {
protected:
    /// A company from the road that has said yes.
    String MakeFriend() {
        // Relies on at least one recommended company, and on a neighbour being a friend as soon as
        // he is invited.
        const String id = Ask<GetRecommendedFriends>({})->teams[0]->_id;
        Ask<InviteFriend>({id});
        return id;
    }
};

TEST_F(FriendAnswersTest, ALonePlayerFindsFriendsOnTheRoad) {
    const auto faces = Ask<GetRecommendedFriends>({});
    ASSERT_EQ(int32_t(faces->teams.size()), TeamRows().recommendFriendNum);
    const String asked = MakeFriend();
    EXPECT_EQ(Refused<InviteFriend>({asked}), "Friend_AlreadyFriend");

    const auto inviters = Ask<GetInviters>({})->inviters;
    ASSERT_EQ(inviters.size(), 1u) << "somebody comes by every day";
    // Asking twice on one day must not bring a second visitor.
    EXPECT_EQ(Ask<GetInviters>({})->inviters.size(), 1u);
    Ask<AcceptFriendInvitation>({inviters[0]->id});
    const auto friends = Ask<GetFriends>({});
    // One is the neighbour who was invited, the other the visitor who was accepted. The three
    // lists have to agree in length.
    EXPECT_EQ(friends->friends.size(), 2u);
    EXPECT_EQ(friends->teams.size(), 2u) << "who is counted is seen";
    EXPECT_EQ(friends->actors.size(), 2u);
    EXPECT_TRUE(Ask<GetInviters>({})->inviters.empty()) << "nobody else today";
}

TEST_F(FriendAnswersTest, NobodyComesByWhereTheDoorIsFull) {
    const size_t most = size_t(TeamRows().maxInviterNum);
    Prepare([most](TeamState& state) {
        // Fills the list up to its limit with different neighbours. A visitor added in spite of
        // that would make it one longer than most.
        for (size_t i = 0; i < most; ++i)
            state.team->inviters.push_back(std::make_shared<FriendSchema>(FriendSchema{Neighbours::All()[i]->_id}));
    });
    EXPECT_EQ(Ask<GetInviters>({})->inviters.size(), most);
}

TEST_F(FriendAnswersTest, WhoeverHasNoRoomForFriendsHearsThat) {
    const size_t most = size_t(TeamRows().CalcMaxFriendNum(1));
    for (size_t i = 0; i < most; ++i) Ask<InviteFriend>({Neighbours::All()[i]->_id});  // all of them say yes at once
    // Indexes 0 to most - 1 are friends by now, so the neighbour at most is the first one too
    // many.
    EXPECT_EQ(Refused<InviteFriend>({Neighbours::All()[most]->_id}), "Friend_IamFullOfFriends");
}

TEST_F(FriendAnswersTest, OthersLearnNothingPrivate) {
    // The login is sent without a team id; the new player's id comes with the answer.
    const auto other =
        FromJson<TeamState>(sandbox->Ask(LoginTeam::Path, Empty, ToJson(LoginTeam::RequestData{1, "moss", "secret", "", "Moss"})));
    const auto found = Ask<FindNewFriends>({other->team->name});
    ASSERT_EQ(found->teams.size(), 1u);
    // Holds both ways of looking at another company, the search and the direct view, to the same
    // rule.
    for (const auto& team : {found->teams[0], Ask<GetFriendTeamInfo>({other->team->_id})->team}) {
        EXPECT_EQ(team->name, other->team->name);
        EXPECT_EQ(team->gold + team->crystal + team->energy, 0);
        EXPECT_TRUE(team->mails.empty() && team->items.empty() && team->friends.empty());
    }
    // A name that nobody has is refused, not answered with an empty list.
    EXPECT_EQ(Refused<FindNewFriends>({"nobody has this name"}), "Friend_Gone");
}

TEST_F(FriendAnswersTest, AGreetingIsAnsweredOnceADay) {
    const String id = MakeFriend();
    TimeUtil::SetServerTimeZoneOffset(9 * PlanSchemaUtil::OneHour);
    // The start of today plus 44 hours is 20:00 tomorrow, which at an offset of 9 hours is 05:00
    // on the day after. The two dates differ, so a letter dated without the offset would be found
    // out. As 44 hours is more than a day, the clock doesn't go back, whatever the hour of the
    // run.
    const int64_t evening = Now() / PlanSchemaUtil::OneDay * PlanSchemaUtil::OneDay + 44 * PlanSchemaUtil::OneHour;
    TimeUtil::SyncTick(evening);
    Ask<SendFriendships>({{id}});
    const auto letters = Account()->team->mails;
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_EQ(letters[0]->title, "$FriendshipReward");
    EXPECT_FALSE(letters[0]->rewardGens.empty());
    EXPECT_EQ((*Json::Parse(letters[0]->msg.View()))["date"].Int(), TimeUtil::GetServerDateTime(evening).DayOfMonth())
        << "where the servers stand it is the next morning already";
    EXPECT_EQ(Refused<SendFriendships>({{id}}), "Friend_AlreadySent");
    // Whoever is no friend is refused with another code than a friend who was greeted already.
    EXPECT_EQ(Refused<SendFriendships>({{"somebody else"}}), "Friend_Parted");
}

TEST_F(FriendAnswersTest, ASharedGiftIsTakenOnce) {
    // This empty answer must not use up the day's gift, which is expected below once there is a
    // friend.
    EXPECT_TRUE(Ask<GetFriendCommonRewards>({})->rewards.empty()) << "nobody shares without friends";
    MakeFriend();
    // Asked before and after, because the hint on the main view has to appear before the gifts are
    // first listed and go once the gift is taken.
    const auto isToldAtHome = [this] { return Ask<EnterMainViews>({.checkFriendCommonReward = true})->canGetFriendCommonReward; };
    EXPECT_TRUE(isToldAtHome());
    const auto gifts = Ask<GetFriendCommonRewards>({})->rewards;
    ASSERT_EQ(gifts.size(), 1u);
    // Keeps the number itself, since the account is read again after the gift.
    const int32_t gold = Account()->team->gold;
    EXPECT_FALSE(Ask<ReceiveFriendCommonRewards>({{gifts[0]->id}})->rewards.empty());
    EXPECT_GT(Account()->team->gold, gold);
    EXPECT_EQ(Refused<ReceiveFriendCommonRewards>({{gifts[0]->id}}), "Friend_InvalidCommonRewards");
    EXPECT_TRUE(Ask<GetFriendCommonRewards>({})->rewards.empty()) << "tomorrow again";
    EXPECT_FALSE(isToldAtHome());
}

TEST_F(FriendAnswersTest, NobodyIsSentToAGiftThatIsTooOld) {
    MakeFriend();
    // Asked for its effect, not its answer: the gift has to be stored before its entry 0 can be
    // made old below.
    Ask<GetFriendCommonRewards>({});
    const auto told = [this] { return std::pair(Ask<EnterRaid>({})->commonRewardCount, Ask<EnterWorldBoss>({})->commonRewardCount); };
    EXPECT_EQ(told(), std::pair(1, 1));
    // The gift stays in the list and just its time has run out, so the counts have to look at
    // expireTime and not at the list's length.
    Prepare([](TeamState& state) { state.team->friendCommonRewardRewards[0]->expireTime = 1; });
    EXPECT_EQ(told(), std::pair(0, 0));
    EXPECT_FALSE(Ask<EnterMainViews>({.checkFriendCommonReward = true})->canGetFriendCommonReward);
}

TEST_F(FriendAnswersTest, TwoPlayersFindGreetAndLeaveEachOther) {
    // A copy, because teamId is given to the other player further down.
    const String fern = teamId;
    const String moss =
        FromJson<TeamState>(sandbox->Ask(LoginTeam::Path, Empty, ToJson(LoginTeam::RequestData{1, "moss", "secret", "", "Moss Row"})))
            ->team->_id;
    const auto friendsOf = [this](const String& id) { return sandbox->GetAccounts().Load(id)->team->friends.size(); };
    // The name is Moss Row, so the search has to overlook both the capitals and the blank.
    const auto found = Ask<FindNewFriends>({"mossr"})->teams;
    EXPECT_TRUE(std::ranges::any_of(found, [&](const auto& team) { return team->_id == moss; }))
        << "by the beginning of his name; many leave its blank out";
    EXPECT_EQ(Ask<GetTeamIdByName>({"mossrow"})->_id, moss);
    Ask<InviteFriend>({moss});
    EXPECT_EQ(friendsOf(fern), 0u) << "he hasn't answered yet";
    // From here on it is moss who asks.
    teamId = moss;
    const auto inviters = Ask<GetInviters>({})->inviters;
    // Looks for fern among the inviters and doesn't count them, as a neighbour may have come by on
    // the same day.
    ASSERT_TRUE(std::ranges::any_of(inviters, [&](const auto& inviter) { return inviter->id == fern; }));
    EXPECT_EQ(Refused<InviteFriend>({fern}), "Friend_TheyHaveAsked") << "else both would wait for each other";
    Ask<AcceptFriendInvitation>({fern});
    // The product is 1 just when each has one friend, so a friendship entered on one side alone
    // would fail.
    EXPECT_EQ(friendsOf(fern) * friendsOf(moss), 1u);
    EXPECT_TRUE(Ask<GetFriendCommonRewards>({})->rewards.empty()) << "his friend hasn't hunted anything";

    Ask<SendFriendships>({{fern}});
    const auto letters = sandbox->GetAccounts().Load(fern)->team->mails;
    EXPECT_TRUE(std::ranges::any_of(letters, [](const auto& letter) { return letter->title == "$FriendshipReward"; }));

    EXPECT_EQ(Refused<RemoveFriend>({fern}), "Friend_TooEarly");
    // Makes the friendship old enough to end, so that the request refused above now goes through.
    Prepare([](TeamState& state) { state.team->friends[0]->time = 0; });
    Ask<RemoveFriend>({fern});
    // A sum of 0 shows that leaving clears both accounts, though one player asked for it.
    EXPECT_EQ(friendsOf(fern) + friendsOf(moss), 0u);
}

TEST_F(FriendAnswersTest, WhoeverIsMetOnTheRoadHasTimeForANote) {
    // The id must belong to a neighbour, since what Find returns is used without a check.
    const auto hasTime = [](const String& id, int64_t now) { return Whereabouts::HasTime(*Neighbours::Find(id), now); };
    // Covers two whole days, so each hour of the day is tried twice.
    for (int hour = 0; hour < 48; ++hour) {
        const int64_t now = Now() + hour * PlanSchemaUtil::OneHour;
        std::set<std::string> met;
        size_t people = 0;
        for (int32_t channel = 1; channel <= 5; ++channel)
            for (const String& id : Whereabouts::InChannel(channel, now)) {
                EXPECT_TRUE(hasTime(id, now)) << id << " strolls about in hour " << hour;
                met.insert(id.c_str());
                ++people;
            }
        // The set holds each id once while people counts each meeting. If one of 30 stood in two
        // channels, there would be 30 ids for 31 meetings.
        EXPECT_EQ(met.size(), people) << "somebody is in two yards in hour " << hour;
        // The hour also picks the line, so that various speakers are tried. Whoever answers in the
        // chat is held to the same rule as those who stroll.
        const String speaker = NeighbourTalk::Next(ChatLine::Kind::Answer, size_t(hour), now).user;
        EXPECT_TRUE(hasTime(speaker, now)) << speaker << " answers in hour " << hour;
    }
}
