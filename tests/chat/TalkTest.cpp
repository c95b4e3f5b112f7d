/*
 * Runs two complete clients against one sandbox server and takes them through talk, notes,
 * friendship, a shared house, paid shouts, raids and duels. Whose turn it is depends on the
 * current world: a bare call speaks for the first player, while a World::Scope on the other's
 * world turns Team(), Session, ViewLoader and the chat into his until the scope ends. Ids and
 * names needed across that border are therefore copied out first. Answers come in over later
 * frames, so a test acts, lets FramesUntil or a Do script wait for the effect, and then compares.
 * Tests on RoadFixture need just one player.
 */
#include "account/guild/GuildApi.h"
#include "account/guild/GuildDeals.h"
#include "account/social/ChatBlacklistData.h"
#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomCommands.h"
#include "core/GlobalSaveData.h"
#include "core/TimeUtil.h"
#include "data/ArenaGameRecords.h"
#include "data/ArenaRecords.h"
#include "data/ChatRecords.h"
#include "data/GameType.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Whereabouts.h"
#include "sandbox/chat/ChatServer.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/PaidShoutSequence.h"
#include "screens/chat/UIChat.h"
#include "screens/chat/UIChatMsgManager.h"
#include "screens/chat/UIChatNotification.h"
#include "screens/friend/FriendSequences.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/room/ArenaManager.h"
#include "screens/room/UIArenaSelectedHeroInfoPopup.h"
#include "screens/social/UnreadChat.h"
#include "server/AskServer.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/GuildSquareRequests.h"
#include "tests/startup/RoadFixture.h"
#include "ui/Refusals.h"
#include "ui/UIBlockerManager.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using SDK::Chat;

/// Two players who have signed in at the same servers, each in his camp.
class TalkTest : public RoadFixture {
protected:
    // The first player's world is entered without a scope, so it is still the current one when a
    // test body begins. The second sign-in runs under a scope that ends with the constructor.
    TalkTest() {
        app.GetWorld().Enter();
        GoToCampAsNewGuest();
        together = {&app, &other.app};
        const World::Scope as(other.app.GetWorld());
        GoToCampAsNewGuest();
    }
    // Compares the whole text, and searches everything the other has received so far. A test that
    // asks twice needs different words each time, or the earlier message would answer for the
    // later one. The scope ends on return, so this can be called from the first player's world.
    bool IsHeardByOther(ChatRoomType category, std::string_view words) {
        const World::Scope as(other.app.GetWorld());
        for (const Ptr<ChatMessage>& msg : UIChatMsgManager::Instance().GetMsgList(category))
            if (msg->message == words) return true;
        return false;
    }
    // Only a channel room counts. The tests wait for it before they speak, since a line sent
    // earlier could miss him.
    bool IsOtherOnline() {
        const World::Scope as(other.app.GetWorld());
        return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) != nullptr;
    }

    // As a member he is built before the constructor's body, which already signs him in, and
    // destroyed before the fixture he was given.
    OtherPlayer other{*this};
};

}  // namespace

TEST_F(TalkTest, WhatOneSaysTheOtherReads) {
    // A fatal check that fails in the constructor or in a helper leaves just that function, and
    // the body would run on with players who never reached their camp. So each test of the pair
    // stops here first.
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    EXPECT_FALSE(UIChatMsgManager::Instance().GetMsgList(ChatRoomType::Channel).empty()) << "people talk before he comes";

    Chat::SendMessageToRoom(ChatRoomType::Channel, Chat::GetFirstOnlineRoom(ChatRoomType::Channel)->roomId, "Is anybody there?");
    EXPECT_TRUE(FramesUntil([&] { return IsHeardByOther(ChatRoomType::Channel, "Is anybody there?"); }));
    // Taken in the speaker's own world; under the other's scope Team() would give the wrong name.
    const String writer = Format("{0}#{1}", Team().name, Team().nameNo);
    const struct {
        const char *type, *extras, *read;
    } deeds[] = {{"onActorGrade6", "raceType=5;actorGrade=6", ": Arbel has 6 stars now."},
                 {"onActorAwakeningLevel2", "raceType=5;awkLevel=2", ": Arbel has reached awakening 2."}};
    // What is sent is a type with its values, and what is read is a finished sentence.
    // "raceType=5;awkLevel=2" has to arrive as the writer's name, # and number, followed by ":
    // Arbel has reached awakening 2."
    for (const auto& deed : deeds) {
        ChatUtil::TellChannel(deed.type, deed.extras);
        EXPECT_TRUE(FramesUntil([&] { return IsHeardByOther(ChatRoomType::Channel, std::string(writer.View()) + deed.read); }))
            << deed.read;
    }

    String otherId, own = Team()._id;
    // Put together before the scope below, while Team() is still the speaker. It uses the second
    // deed, the last one told, and leaves out the # and number that the chat list shows.
    const std::string inCamp = "wait \"" + Team().name + deeds[1].read + "\" 3";
    {
        const World::Scope as(other.app.GetWorld());
        EXPECT_EQ(Do(inCamp), "") << "without the number behind the name";
        otherId = Team()._id;
        // He leaves the camp for this page, so the private note further down has to reach him
        // here.
        ViewLoader::Instance().Push(ViewType::FriendView);
    }
    // The writer alone joins. The other is not told to, so the note itself has to bring him in.
    Chat::JoinToPrivateRoom(own, otherId, "other", true);
    const String room = Chat::GetPrivateRoomId(own, otherId);
    ASSERT_TRUE(FramesUntil([&] { return Chat::IsRoomOnline(ChatRoomType::Private, room); }));
    Chat::SendMessageToRoom(ChatRoomType::Private, room, "Only for you");
    EXPECT_TRUE(FramesUntil([&] { return IsHeardByOther(ChatRoomType::Private, "Only for you"); }));
    // This proves something because the line above has already waited for the note's arrival;
    // before that, its absence would be no news.
    EXPECT_FALSE(IsHeardByOther(ChatRoomType::Channel, "Only for you"));
    {
        const World::Scope as(other.app.GetWorld());
        EXPECT_EQ(Do("wait \"Only for you\" 3"), "") << "the first note calls him into its room, and is shown like any other";
        // A reference into his saved data, so the assignment below blocks the writer at once,
        // without a request or a frame in between.
        auto& blocked = Session::Instance().TeamSaveData()->GetChatBlacklistData().targets;
        EXPECT_EQ(UnreadChat::privateRooms().size(), 1u);
        // The unread note stays where it is. The count falls from one room to none merely because
        // its writer is now on the list.
        blocked = {std::make_shared<ChatBlacklistUser>(ChatBlacklistUser{own, "writer"})};
        EXPECT_TRUE(UnreadChat::privateRooms().empty()) << "what nobody is shown would light the badge for good";
        // The writer is let in again, or the shout below would be sent by somebody the listener
        // has blocked.
        blocked.clear();
    }

    bool isOut = false;
    Chat::SendShoutMessage("Soup!", Empty, Now(), Empty, [&](bool result) { isOut = result; });
    // The sender's callback and the arrival at the other are two separate events in no fixed
    // order, so both are awaited.
    EXPECT_TRUE(FramesUntil([&] { return isOut && IsHeardByOther(ChatRoomType::Shout, "Soup!"); }));

    // Closes the lines of the current world alone, here the first player's. The two that remain at
    // the server both belong to the other.
    Chat::Disconnect();
    EXPECT_TRUE(FramesUntil([&] { return sandbox->Chat().Connections() == 2; })) << "the other's channel and notes";
}

TEST_F(TalkTest, ANoteThatComesWhileOneChoosesWhichToPutAwayChangesNothing) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    const String own = Team()._id;
    String otherId;
    {
        const World::Scope as(other.app.GetWorld());
        otherId = Team()._id;
    }
    Chat::JoinToPrivateRoom(own, otherId, "other", true);
    const String room = Chat::GetPrivateRoomId(own, otherId);
    // Speaks for whoever's world is current, so it must be called in the writer's. A failed ASSERT
    // inside leaves the lambda, not the test.
    const auto write = [&](const char* words) {
        ASSERT_TRUE(FramesUntil([&] { return Chat::IsRoomOnline(ChatRoomType::Private, room); }));
        Chat::SendMessageToRoom(ChatRoomType::Private, room, words);
        ASSERT_TRUE(FramesUntil([&] { return IsHeardByOther(ChatRoomType::Private, words); }));
    };
    write("Are you there?");
    const World::Scope as(other.app.GetWorld());
    // Set before the popup opens, so that the script finds the notes in front of it and can tap
    // Tidy without choosing a kind of room first.
    Session::Instance().TeamSaveData()->SetChatRecentRoomType("Private");
    UIChatPopup::Show();
    ASSERT_EQ(Do("sleep 1\n tap Tidy\n sleep 0.5\n tap \"Are you there?\"\n sleep 0.5\n wait \"1\""), "");
    {
        // The other's scope above lasts to the end of the test, so the writer's world is laid over
        // it for one note. When this block ends, the script below is again in the reader's world,
        // with his choice still open.
        const World::Scope writer(app.GetWorld());
        write("Hello?");
    }
    // Both notes belong to one private room. The choice made before "Hello?" came must therefore
    // still stand, and putting that room away leaves nothing behind.
    EXPECT_EQ(Do("wait \"Hello?\"\n tap PutAway\n wait \"No notes yet\""), "");
}

TEST_F(TalkTest, OthersTalkLiesOverThePagesOfThoseAloneWhoWantIt) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    // Off comes first. In the other order a notification made in the round that wants it could
    // still be there when its absence is checked.
    for (const bool wanted : {false, true}) {
        {
            const World::Scope as(other.app.GetWorld());
            GlobalSaveData::Instance().SetEnableChatNotification(wanted);
            // In the second round he is still on this page, and it isn't pushed a second time.
            if (!IsIn(ViewType::FriendView)) ViewLoader::Instance().Push(ViewType::FriendView);
            ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::FriendView); }));
        }
        // Each round has its own words, as the first round's line stays in his list and would
        // satisfy the wait below at once.
        const char* words = wanted ? "And now?" : "Does anybody see this?";
        Chat::SendMessageToRoom(ChatRoomType::Channel, Chat::GetFirstOnlineRoom(ChatRoomType::Channel)->roomId, words);
        // Once the line is in his list, a missing notification means it was held back, and not
        // that it is still on its way.
        ASSERT_TRUE(FramesUntil([&] { return IsHeardByOther(ChatRoomType::Channel, words); }));
        const World::Scope as(other.app.GetWorld());
        EXPECT_EQ(other.app.GetWorld().Find<UIChatNotification>() != nullptr, wanted);
    }
}

TEST_F(TalkTest, ARoomHoldsWhoeverCameLastHoweverOftenHeLeftIt) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    // Counted when both are in their channel, so that the checks below depend on the custom room
    // alone and not on how many lines each client keeps.
    const size_t before = sandbox->Chat().Connections();
    const String room = ChatUtil::MakeCustomChannelRoomId("trial", {"here"});
    // Joins for the current world. The room's id is worked out once, so both players surely mean
    // the same room.
    const auto join = [&] { Chat::JoinToCustomRoom(ChatRoomType::Custom, room, true, true); };
    // No frame is awaited between joining and leaving, so answers to earlier joins may come in
    // after later leaves. The join after the loop is the one that has to win.
    for (int i = 0; i < 100; ++i) {
        join();
        Chat::LeaveFromRoom(ChatRoomType::Custom, room);
    }
    join();
    {
        const World::Scope as(other.app.GetWorld());
        join();
    }
    ASSERT_TRUE(FramesUntil([&] {
        const World::Scope as(other.app.GetWorld());
        return Chat::IsRoomOnline(ChatRoomType::Custom, room);
    }));
    ASSERT_TRUE(FramesUntil([&] { return Chat::IsRoomOnline(ChatRoomType::Custom, room); }));
    // Two more than before, one for each player. A line left open by one of the hundred rounds
    // would push the number above that and keep it there.
    EXPECT_TRUE(FramesUntil([&] { return sandbox->Chat().Connections() == before + 2; })) << "one line each";

    Chat::SendMessageToRoom(ChatRoomType::Custom, room, "It's me");
    EXPECT_TRUE(FramesUntil([&] { return IsHeardByOther(ChatRoomType::Custom, "It's me"); }));

    ViewLoader::Instance().Push(ViewType::CollectionView);
    // Only the first player goes to another page. His line to the custom room closes and the
    // other's stays, which makes one more than at the start.
    EXPECT_TRUE(FramesUntil([&] { return sandbox->Chat().Connections() == before + 1; })) << "at home nobody hears others' battles";
}

TEST_F(TalkTest, WhoeverIsAskedToBeAFriendHearsItAtOnce) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    const String own = Team()._id;
    ViewLoader::Instance().Push(ViewType::FriendView);
    // He has the list of those who ask open before anybody asks, so the request has to reach a
    // page that is already loaded.
    EXPECT_EQ(Do("wait tabMode/Inviter\n tap tabMode/Inviter\n sleep 1"), "");
    String asker;
    size_t friends = 0;
    {
        const World::Scope as(other.app.GetWorld());
        asker = Team()._id;
        InviteFriendSequence::Run(own, true, {});
    }
    EXPECT_TRUE(FramesUntil([&] { return Team().FindInviter(asker.View()) != nullptr; })) << "also while he looks at the list";
    {
        const World::Scope as(other.app.GetWorld());
        EXPECT_EQ(Do("open FriendView\n wait tabMode/Friend\n tap tabMode/Friend"), "");
    }
    // Besides answering, this writes the other's present number of friends into friends. The
    // number counts only when the answer is true, since until then his list may still be waiting
    // to be synchronised.
    const auto knowsFriends = [&] {
        const World::Scope as(other.app.GetWorld());
        friends = Team().friends.size();
        return IsIn(ViewType::FriendView) && !Session::Instance().TeamCache()->FriendTeamsCache.ShouldSync(Now());
    };
    ASSERT_TRUE(FramesUntil(knowsFriends));
    // The other's request already lies here, so asking him back settles it, and no third step of
    // accepting follows.
    InviteFriendSequence::Run(asker, true, {});
    // before is copied when the lambda is made, while friends is a reference that each call of
    // knowsFriends refreshes. With 3 friends at first, the wait ends when 4 are read.
    ASSERT_TRUE(FramesUntil([&, before = friends] { return knowsFriends() && friends == before + 1; })) << "whoever asks back says yes";

    // The friendship is made old in four places: for both players, in the sandbox's record and in
    // the client's own copy. Otherwise one side would still count it as new when it is ended
    // below.
    sandbox->Change(own, [&](TeamSchema& team) { team.FindFriend(asker.View())->time = 0; });  // long ago
    Team().FindFriend(asker.View())->time = 0;
    {
        const World::Scope as(other.app.GetWorld());
        Team().FindFriend(own.View())->time = 0;
        sandbox->Change(Team()._id, [&](TeamSchema& team) { team.FindFriend(own.View())->time = 0; });
        RemoveFriendSequence::Run(own, true, {});
    }
    // The first player does nothing here himself; the news of the parting has to change his list.
    EXPECT_TRUE(FramesUntil([&] { return !Team().FindFriend(asker.View()); })) << "who has been left knows it, too";
}

TEST_F(TalkTest, WhoeverKnocksAtAHouseIsHeardAndMayKnockAgain) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    // Applied to the sandbox's record and to the client's copy, so that both agree that he can
    // found a house.
    const auto grow = [](TeamSchema& team) {
        team.level = 30;
        team.gold = 1'000'000;
    };
    sandbox->Change(Team()._id, grow);
    grow(Team());
    const auto plan = std::make_shared<GuildSchema>();
    plan->name = "Tin Ladder";
    // Only the founder has been raised, and the other is still a new guest. The house therefore
    // asks no more than 1 of anybody who wants to join.
    plan->mark = plan->joinReqTeamLv = plan->joinReqActorGrade = plan->joinReqActorGradeCnt = 1;
    plan->openType = int32_t(GuildOpenType::HalfOpen);
    GuildRequestUtil::RequestCreateGuild(plan, [](bool) {});
    ASSERT_TRUE(FramesUntil([] { return Team().guild != nullptr; }));
    // The founder opens the requests before anybody knocks, so the name awaited below has to
    // appear on a page already open.
    ASSERT_EQ(Do("open GuildMgrView\n tap \"Requests\""), "");
    std::string name;
    {
        const World::Scope as(other.app.GetWorld());
        // Copied out for the founder's script, which needs the guest's name after this scope has
        // ended.
        name = Team().name.View();
        ASSERT_EQ(
            Do("open GuildJoinView\n wait \"Look for a name\"\n tap \"Look for a name\"\n type Tin Ladder\n key enter\n"
               "wait \"Ask to join\"\n tap \"Ask to join\"\n wait Yes\n sleep 0.5\n tap \"Ask\"\n wait \"You are waiting at this door\""),
            "");
    }
    // Somebody of the road may stand there, too.
    ASSERT_EQ(Do("wait \"" + name + "\"\n sleep 0.5\n tap \"" + name +
                 "\"\n sleep 0.5\n tap \"Say no, kindly\"\n wait Yes\n sleep 0.5\n tap \"Turn away\""),
              "")
        << "while he looks at the door";
    String asker;
    {
        const World::Scope as(other.app.GetWorld());
        // The refusal has reached him when the page offers the request again in place of the
        // waiting.
        EXPECT_EQ(Do("wait \"Ask to join\""), "");
        asker = Team()._id;
    }

    // Then he asks him himself, who knocks all the same.
    AskServer<GameRequest::SendGuildInvitation>({Team().guildId, asker}, [] {});
    // The request's own callback does nothing, so the stored account is watched instead. The
    // direct message may go out only when the invitation is there, or he could act on it too
    // early.
    ASSERT_TRUE(
        FramesUntil([&] { return GuildApi::HasInvitation(sandbox->GetAccounts().Load(asker)->team.get(), Team().guildId.View()); }));
    ChatDirectMessage::Send(ChatDirectMessage::MessageType::HouseInvitation, {asker});
    // Fetched in the founder's world; inside the scope below Team() is the guest, who has no house
    // yet.
    const Ptr<GuildSchema> house = Team().guild;
    bool isIn = false;
    {
        const World::Scope as(other.app.GetWorld());
        EXPECT_EQ(Do("wait \"invites you to live in a house\""), "") << "where nobody sees the chat";
        // isIn becomes true for Joined alone, so an answer that merely puts him among the waiting
        // would fail the test. The house is still HalfOpen, and it is the invitation that opens
        // the door.
        GuildRequestUtil::RequestGuildJoin(house, true,
                                           [&](auto result) { isIn = result == GuildRequestUtil::RequestGuildJoinResult::Joined; });
    }
    EXPECT_TRUE(FramesUntil([&] { return isIn; })) << "he needn't wait at the door";
    EXPECT_TRUE(FramesUntil([] { return Team().guild->members.size() == 2; })) << "who lives there hears who has moved in";

    // Asks in the current world, and so serves the founder here and the guest below.
    const auto isAtHome = [] { return Chat::GetFirstOnlineRoom(ChatRoomType::Guild) != nullptr; };
    ASSERT_TRUE(FramesUntil(isAtHome));
    // The mark must be absent first, or its appearance below couldn't be put down to the guest's
    // message.
    ASSERT_EQ(Do("open UIChatPopup\n sleep 1\n gone objNewGuildMsg"), "");
    {
        const World::Scope as(other.app.GetWorld());
        ASSERT_TRUE(FramesUntil(isAtHome));
        Chat::SendMessageToRoom(ChatRoomType::Guild, Chat::GetFirstOnlineRoom(ChatRoomType::Guild)->roomId, "Soup is ready.");
    }
    EXPECT_EQ(Do("wait objNewGuildMsg 10"), "") << "whoever reads elsewhere sees that his house has something to say";
    EXPECT_EQ(Do("open GuildSquareView\n sleep 1\n open UIChatPopup\n wait \"Soup is ready.\""), "")
        << "in the yard he talks with his house";

    // The house is removed at the server first, and the client's copy follows in the callback.
    AskServer<GameRequest::RemoveGuild>({Team().guildId}, [] { GuildDeals::MoveOut(Team(), 0); });
    ASSERT_TRUE(FramesUntil([] { return !Team().guild; }));
    // Leaving a house can set a time before which no other may be joined. With 0 in the record,
    // the second founding needn't wait for it.
    sandbox->Change(Team()._id, [](TeamSchema& team) { team.guildJoinAllowTime = 0; });
    plan->name = "Paper Ladder";
    GuildRequestUtil::RequestCreateGuild(plan, [](bool) {});
    // Both parts are needed: the list could be empty while he has no house at all, and a new house
    // alone says nothing about "Soup is ready." being gone.
    EXPECT_TRUE(FramesUntil([] { return Team().guild && UIChatMsgManager::Instance().GetMsgList(ChatRoomType::Guild).empty(); }))
        << "another house, another talk";
}

TEST_F(RoadFixture, WhatIsSentTwiceAtOnceIsSaidOnce) {
    GoToCampAsWorkbench();
    ASSERT_TRUE(FramesUntil([] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) != nullptr; }));
    ASSERT_EQ(Do("open UIChatPopup\n sleep 1\n tap Say\n type Soup?"), "");
    // Enter goes straight into the app and not through a script, whose steps may let frames pass.
    // So the first two calls below come right after each other, before an answer can arrive.
    const auto send = [this] {
        InputEvent enter;
        enter.kind = InputEvent::Kind::KeyDown;
        enter.key = Key::Enter;
        app.Handle(enter);
    };
    // Counts instead of looking for one, since a line said twice is what this test must notice.
    const auto count = [](std::string_view words) {
        return std::ranges::count_if(UIChatMsgManager::Instance().GetMsgList(ChatRoomType::Channel),
                                     [words](const auto& msg) { return msg->message == words; });
    };
    send();  // the server is asked whether he may talk
    send();
    EXPECT_EQ(Do("type Anybody?"), "");
    // The new words are typed while the question is still open. They can be sent only when the
    // blocker is gone.
    EXPECT_TRUE(FramesUntil([] { return !UIBlockerManager::IsBlocked(); }));
    send();
    EXPECT_TRUE(FramesUntil([count] { return count("Anybody?") == 1; })) << "what is typed meanwhile isn't lost";
    EXPECT_EQ(count("Soup?"), 1);

    std::string refused;
    const Subscription heard = Refusals::onRefused().Add([&refused](const String& why) { refused = why.View(); });
    // The second tap comes a tenth of a second after the first, when the button already shows its
    // "Send (" label. It is taken as part of the same tap: nothing is sent again and nobody is
    // told off. The same tap a second later gets a refusal.
    EXPECT_EQ(Do("tap Say\n type Bread!\n tap Send\n sleep 0.1\n tap \"Send (\"\n sleep 1"), "");
    EXPECT_EQ(count("Bread!"), 1);
    EXPECT_EQ(refused, "") << "it is out";
    EXPECT_EQ(Do("tap \"Send (\"\n sleep 0.1"), "");
    EXPECT_NE(refused, "");

    refused.clear();
    // Goes past the input field and its button, so the chat's own limit answers, and the result
    // tells whether the line was taken.
    const auto say = [](int32_t line) {
        return Chat::SendMessageToRoom(ChatRoomType::Channel, Chat::GetFirstOnlineRoom(ChatRoomType::Channel)->roomId,
                                       Format("Line {0}", line));
    };
    int32_t last = 0;
    while (last < 20 && say(last + 1)) ++last;
    EXPECT_TRUE(FramesUntil([&] { return count(Format("Line {0}", last).View()) == 1; })) << "of " << last;
    // The allowance is used up by now. The wait finds the words in the input field, where they
    // stay, as the count below shows that they never reached the list.
    EXPECT_EQ(Do("tap Say\n type And you?\n tap Send\n sleep 0.3\n wait \"And you?\""), "");
    EXPECT_NE(refused, "") << "nobody would hear it";
    EXPECT_EQ(count("And you?"), 0);
    // The handler writes into refused, which lives on this test's stack, so it has to go before
    // the test ends.
    Refusals::onRefused().Remove(heard);
    // Words typed but not sent have to outlast the popup: it is closed until Say is gone, then
    // opened anew, and must show them again.
    EXPECT_EQ(Do("key enter\n type Who has seen\n key escape\n key escape\n gone Say\n open UIChatPopup\n wait \"Who has seen\" 5"), "");
}

/// Everybody has heard it, and the chat's answer is late, or lost with its line.
TEST_F(RoadFixture, AShoutWhoseAnswerIsLostIsPaidAndTheNextOneGoesOut) {
    GoToCampAsWorkbench();
    ASSERT_TRUE(FramesUntil([] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) != nullptr; }));
    const auto shout = [this] {
        // Shared with the callback, because an answer may come after the wait has given up and
        // this lambda has returned. No value means no answer yet, which is not the same as false.
        const auto isOut = std::make_shared<std::optional<bool>>();
        PaidShoutSequence::Offer("Soup!", Empty, [isOut](bool result) { *isOut = result; });
        EXPECT_TRUE(FramesUntil([&] {
            // The question may open some frames after the offer, so each frame looks for a popup
            // and says yes if there is one.
            if (UIPopupBase* question = UIPopupBase::GetLastPopup()) question->Yes();
            return isOut->has_value();
        }));
        return isOut->value_or(false);
    };
    const int32_t before = Team().crystal, price = BalanceManager::Get<ChatBalanceData>()->paidShoutCost[0]->point;
    // Takes away what the app does before each frame, and with it the chat's answers. The shout
    // must still end as sent, and be paid for.
    const auto ears = std::exchange(app.beforeFrame, nullptr);
    EXPECT_TRUE(shout());
    EXPECT_EQ(Team().crystal, before - price);
    // Put back before the second shout, which has to go out normally although the first never had
    // its answer in time.
    app.beforeFrame = ears;
    EXPECT_TRUE(shout());
    // Exactly two payments. With 1000 crystals and a price of 50, this is 950 after the first
    // shout and 900 now; a refund or a double charge would show.
    EXPECT_EQ(Team().crystal, before - 2 * price);
}

/// However much is said meanwhile.
TEST_F(RoadFixture, WhoeverReadsOldLinesReadsOn) {
    GoToCampAsWorkbench();
    ASSERT_TRUE(FramesUntil([] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) != nullptr; }));
    auto say = [said = 100]() mutable { Chat::SendSelfSystemMessage(Format("Line {0}", said++), {ChatRoomType::Channel}); };
    for (int i = 0; i < 60; ++i) say();
    // Two drags downwards bring older lines into view, and the pause lets the list come to rest
    // before it is read.
    ASSERT_EQ(Do("open UIChatPopup\n sleep 1\n drag 400 250 400 500\n drag 400 250 400 500\n sleep 2"), "");
    // Keeps only the texts with "Line " in them, so that other words on the screen, which may
    // change by themselves, don't disturb the comparison.
    const auto read = [this] {
        std::vector<std::string> lines = Driver::VisibleTexts(app.GetWorld());
        std::erase_if(lines, [](const std::string& line) { return line.find("Line ") == line.npos; });
        return lines;
    };
    const auto before = read();
    // Without this, two empty readings would be equal and the test would pass with nothing on the
    // screen.
    EXPECT_FALSE(before.empty());
    for (int i = 0; i < 10; ++i) say();
    EXPECT_EQ(Do("sleep 1"), "");
    EXPECT_EQ(read(), before);
}

TEST_F(RoadFixture, WhoeverHasNoHouseFindsOneFromItsChat) {
    GoToCampAsWorkbench();
    EXPECT_EQ(Do("open UIChatPopup\n sleep 1\n tap \"House\"\n wait \"Find a house\" 10\n tap \"Find a house\"\n wait GuildJoinView 30"),
              "");
}

// Gives the current player one raid card in place of those he had, and sets out with it. The
// sandbox's record gets a copy, and SetOut gets the local card with the same id, so both sides
// speak of one card. It expires later than Now(), and others holds the ids of those to be called
// along.
static void OpenRaid(Sandbox& sandbox, const List<String>& others) {
    RaidCardSchema card;
    card.id = "card";
    card.type = card.degree = 1;
    card.expireTime = Now() + 3'600'000;
    sandbox.Change(Team()._id, [&card](TeamSchema& team) { team.GetRaid()->cards = {std::make_shared<RaidCardSchema>(card)}; });
    ArenaUtil::SetOut(card, false, others);
}

TEST_F(RoadFixture, WhoeverComesFromAYardFindsHisStrongestInTheRoomAndTalksThere) {
    GoToCampAsWorkbench();
    ASSERT_EQ(Do("open PlazaView\n wait QuickWords 30\n sleep 2"), "");
    // Looks through all custom rooms' talk of the current world, so it can ask the same question
    // in the yard and later in the raid room.
    const auto isReadHere = [] {
        return std::ranges::any_of(UIChatMsgManager::Instance().GetMsgList(ChatRoomType::Custom),
                                   [](const auto& msg) { return msg->message == "Nice hat."; });
    };
    Chat::SendMessageToRoom(ChatRoomType::Custom, Chat::GetFirstOnlineRoom(ChatRoomType::Custom)->roomId, "Nice hat.");
    ASSERT_TRUE(FramesUntil(isReadHere));
    OpenRaid(*sandbox, Empty);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::RaidRoomView); }));
    EXPECT_FALSE(isReadHere()) << "that was said elsewhere";
    EXPECT_EQ(Do("sleep 1\n tap QuickWords\n wait \"Thank you.\""), "");
    const NS_Arena* line = NetworkServiceManager::Find<NS_Arena>();
    // Looks the entry up anew at each call, as it may not be there at first, and its hero may come
    // later still. Hence the wait below checks both.
    const auto own = [line] { return line->FindEntry(Team()._id); };
    ASSERT_TRUE(FramesUntil([own] { return own() && own()->actorInfo; }));
    // No hero of the team may be stronger than the one in the room. He is compared with himself as
    // well, so equal power has to pass.
    for (const auto& hero : Team().actors) EXPECT_LE(HeroPower::Of(*hero), HeroPower::Of(*Team().FindActor(own()->actorInfo->_id)));
}

TEST_F(TalkTest, WhoeverWasThereIsCalledToTheNextRoom) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    String other;
    {
        // The local id is also called other and hides the fixture's member, which is why this-> is
        // needed here and below.
        const World::Scope as(this->other.app.GetWorld());
        other = Team()._id;
    }
    OpenRaid(*sandbox, {other});
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::RaidRoomView); }));
    EXPECT_TRUE(FramesUntil([&] {
        const World::Scope as(this->other.app.GetWorld());
        return !ArenaManager::Instance().InvitationList().empty();
    }));

    const String host = Team()._id;
    const World::Scope as(this->other.app.GetWorld());
    Session::Instance().TeamSaveData()->GetChatBlacklistData().targets.push_back(
        std::make_shared<ChatBlacklistUser>(ChatBlacklistUser{host, "Fern#1"}));
    // Asks for the list anew after the block. The host is still in his room, so the list empties
    // because of the block and not because the invitation has ended.
    ArenaManager::Instance().SyncInvitation(true);
    EXPECT_TRUE(FramesUntil([] { return ArenaManager::Instance().InvitationList().empty(); })) << "whoever is blocked asks nobody along";
}

/// To whoever is in the thread's world.
static bool IsAsked() { return !ArenaManager::Instance().InvitationList().empty(); }

// Opens a duel in three steps, each begun in the callback of the one before: the yard's line, a
// custom game made there, and the arena whose address its token carries. Then the room's page
// opens with the opponent's id. It returns before any of this is done, so whom is captured by
// value at each step, and callers wait for the page or the invitation.
static void Challenge(const String& whom) {
    NS_Lobby::Connect([whom](NS_Lobby* yard, Arena::ResultCode) {
        yard->GetCommand<ArenaNet::CreateCustomGame>().Request(GameType::Duel, true, 0, false, false,
                                                               [whom](Arena::ResultCode, const Ptr<Arena_GameToken>& token) {
            NS_Arena::ConnectByToken(token->ip, token->port, [whom](NS_Arena*, Arena::ResultCode) {
                const auto param = std::make_shared<DuelRoomViewParam>();
                param->targetId = whom;
                ViewLoader::Instance().Push(ViewType::DuelRoomView, param);
            });
        });
    });
}

TEST_F(TalkTest, WhoeverWantsFriendsInvitationsAloneHearsNothingOfOthers) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    String whom;
    size_t said = 0;
    const auto everythingSaid = [] { return UIChatMsgManager::Instance().GetMsgList(ChatRoomType::Channel).size(); };
    {
        const World::Scope as(other.app.GetWorld());
        whom = Team()._id;
        GameOptionManager::Instance().SetNotifyInvitationFromOnlyFriend(true);
        // Counted before the challenge. With 12 lines here, 13 are expected at the end: "Well?"
        // and no word about the duel.
        said = everythingSaid();
    }
    Challenge(whom);
    ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::DuelRoomView); }));
    // Sent when the challenger is already in his room, this line marks a moment after the
    // challenge. When it has arrived, the missing invitation can be checked without a blind pause.
    Chat::SendMessageToRoom(ChatRoomType::Channel, Chat::GetFirstOnlineRoom(ChatRoomType::Channel)->roomId, "Well?");
    ASSERT_TRUE(FramesUntil([&] { return IsHeardByOther(ChatRoomType::Channel, "Well?"); }));
    const World::Scope as(other.app.GetWorld());
    EXPECT_EQ(everythingSaid(), said + 1) << "only what was said after the challenge";
    EXPECT_FALSE(IsAsked());
    // The same invitation appears once the option is off and the list is fetched anew, so it had
    // been kept from him and not lost.
    GameOptionManager::Instance().SetNotifyInvitationFromOnlyFriend(false);
    ArenaManager::Instance().SyncInvitation(true);
    EXPECT_TRUE(FramesUntil(IsAsked));
}

TEST_F(TalkTest, TwoWhoChallengeEachOtherAtOnceComeTogether) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    const String own = Team()._id;
    String whom;
    {
        const World::Scope as(other.app.GetWorld());
        whom = Team()._id;
        Challenge(own);
    }
    Challenge(whom);
    EXPECT_EQ(Do("wait DuelRoomView\n wait \"Challenged to a duel\"\n sleep 1\n tap \"Challenged to a duel\"\n"
                 "wait Join\n sleep 1\n tap Join\n wait \"I'll come\"\n sleep 1\n tap \"I'll come\"\n wait \"is choosing a hero\""),
              "");
    const World::Scope as(other.app.GetWorld());
    EXPECT_EQ(Do("wait \"is choosing a hero\""), "");
}

TEST_F(TalkTest, AnInvitationStandsWhileItsRoomDoes) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    World& guest = other.app.GetWorld();
    // Frames run in the caller's world, and only the question is put in the guest's. The scope is
    // taken anew for each try and never stays open while the apps move on.
    const auto untilGuest = [&](auto what) {
        return FramesUntil([&] {
            const World::Scope as(guest);
            return what();
        });
    };
    String whom;
    {
        const World::Scope as(guest);
        whom = Team()._id;
    }
    const auto isInRoom = [] { return IsIn(ViewType::DuelRoomView); };
    // Takes the first invitation in the list without looking whether there is one, so it may be
    // called only after IsAsked was true in the same world.
    const auto accept = [] { ArenaManager::Instance().AcceptInvitation(ArenaManager::Instance().InvitationList()[0]->id, false); };

    Challenge(whom);
    ASSERT_TRUE(untilGuest(IsAsked));
    {
        const World::Scope as(guest);
        accept();
    }
    ASSERT_TRUE(untilGuest(isInRoom));
    {
        const World::Scope as(guest);
        EXPECT_FALSE(IsAsked());
        // The line is cut while the room's page is open, which is not the same as leaving: the
        // invitation has to come back afterwards.
        NetworkServiceManager::Find<NS_Arena>()->Disconnect();
        ASSERT_EQ(Do("wait Yes\n sleep 0.5\n tap Yes\n gone DuelRoomView"), "");
    }
    ASSERT_TRUE(untilGuest(IsAsked)) << "whoever has lost his line may come again";
    {
        const World::Scope as(guest);
        accept();
    }
    ASSERT_TRUE(untilGuest(isInRoom));
    // Back in the host's world, he tries to go to another duel. With a guest present he is asked
    // first, and "Stay" keeps the room alive for the steps below.
    ArenaManager::Join({.type = GameType::Duel}, false);
    ASSERT_EQ(Do("wait \"Without you, the room closes\"\n sleep 0.5\n tap \"Stay\"\n gone \"Without you\""), "")
        << "somebody has come to him";
    {
        const World::Scope as(guest);
        ViewLoader::Instance().BackToPrev();
        ASSERT_TRUE(FramesUntil([] { return IsIn(ViewType::CampView); }));
        // An empty list means nothing until the server has answered, so the update event is
        // awaited first. The handler writes to this local variable and is therefore removed before
        // the block ends.
        bool isAnswered = false;
        ArenaManager::Instance().OnUpdateInvitationList.Add(&ArenaManager::Instance(), [&] { isAnswered = true; });
        ArenaManager::Instance().SyncInvitation(true);
        ASSERT_TRUE(FramesUntil([&] { return isAnswered; }));
        ArenaManager::Instance().OnUpdateInvitationList.RemoveAllOf(&ArenaManager::Instance());
        EXPECT_FALSE(IsAsked()) << "whoever has left by himself isn't asked all the time";
    }
    ASSERT_EQ(Do("tap Touch 2  # \"Ask again\""), "");
    ASSERT_TRUE(untilGuest(IsAsked)) << "but when he is asked anew";

    NetworkServiceManager::Find<NS_Arena>()->Disconnect();  // nobody tells him what has become of the challenger
    EXPECT_TRUE(untilGuest([] { return !IsAsked(); })) << "there is no room any more";
}

TEST_F(TalkTest, WhoeverInvitesSomebodyWhoIsntThereLearnsIt) {
    ASSERT_FALSE(HasFailure());
    ASSERT_TRUE(FramesUntil([&] { return Chat::GetFirstOnlineRoom(ChatRoomType::Channel) && IsOtherOnline(); }));
    const int64_t now = Now();
    const auto& neighbours = Neighbours::All();
    // Picks a neighbour who has time at this moment, since a busy one might not take the
    // invitation.
    const auto free = std::ranges::find_if(neighbours, [now](const auto& company) { return Whereabouts::HasTime(*company, now); });
    bool hasCome = false;
    // There is one addressee, so the first entry is his. sent may be null, and that counts as not
    // delivered.
    Chat::SendDirectMessage("{}", {(*free)->_id}, [&](const auto* sent) { hasCome = sent && (*sent)[0].result; });
    EXPECT_TRUE(FramesUntil([&] { return hasCome; })) << "companies of the road read their invitations";

    String away;
    {
        const World::Scope as(other.app.GetWorld());
        away = Team()._id;
        Chat::Disconnect();
    }
    // One line is left, the first player's own channel. The server has to know that the other is
    // gone before the raid calls him, or he might still pass for present.
    ASSERT_TRUE(FramesUntil([&] { return sandbox->Chat().Connections() == 1; }));
    OpenRaid(*sandbox, {away});
    EXPECT_EQ(Do("wait \"not here right now\""), "");
}

}  // namespace game
