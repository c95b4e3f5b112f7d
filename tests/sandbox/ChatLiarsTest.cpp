/*
 * Lets players speak the chat's protocol directly and checks what the server grants, withholds or
 * cuts off. A Guest files arriving packets under a lock, and the test waits on a condition
 * variable until the expected one is there. To know that a flood has been dealt with, tests send
 * one more request behind it and wait for its answer. Two tests go other ways: one fills bare
 * socket connections that don't read, the other starts the sandbox on a chat history written by
 * hand.
 */
#include <condition_variable>
#include <mutex>

#include "core/FileUtil.h"
#include "server/requests/GuildRequests.h"
#include "tests/sandbox/DeafLine.h"
#include "tests/sandbox/PlainTalker.h"
#include "tests/sandbox/ServerFixture.h"

namespace game {
namespace {

using namespace GameRequest;

/// What players have tried at the chat who speak its protocol.
class ChatLiarsTest : public ServerFixture {
protected:
    /// Somebody in a room who writes down what he hears.
    struct Guest : PlainTalker {
        using PlainTalker::PlainTalker;
        // Leaves here and not in the base class, because the callback uses this struct's lock and
        // lists, which are destroyed before the base's destructor runs.
        ~Guest() { Leave(); }
        void Enter(const String& way) {
            // Spoken lines go to lines with their text; of any other packet just the name is kept,
            // in the order of arrival.
            PlainTalker::Enter(way, [this](const SocketPacket& packet) {
                const std::lock_guard guard(lock);
                if (packet.name == ChatEvents::chatBmsg) lines.push_back(std::string((*Read(packet))["msg"].Text()));
                else events.push_back(packet.name);
                // The name is already in events, but the lock is still held, so whoever waits for
                // chatLogs finds the whole log filled.
                if (packet.name == ChatEvents::chatLogs) {
                    const Ptr<const Json> told = Read(packet);
                    for (const Json& line : (*told)["logs"]) log.push_back(std::string(line.Text()));
                }
                news.notify_all();
            });
            // Returns once the history has come, so that tests may look into log right after
            // entering.
            WaitFor(ChatEvents::chatLogs);
        }
        bool Hears(const std::string& words) {
            std::unique_lock guard(lock);
            return news.wait_for(guard, Patience, [&] { return HasHeard(words); });
        }
        // Takes no lock itself, since Hears calls it with the lock held and a std::mutex can't be
        // locked twice by one thread.
        bool HasHeard(const std::string& words) const { return std::ranges::find(lines, words) != lines.end(); }
        // Searches all events since he entered, so one that came earlier ends the wait at once. It
        // can't be used to wait for a second event of the same name.
        void WaitFor(const std::string& event) {
            std::unique_lock guard(lock);
            EXPECT_TRUE(news.wait_for(guard, Patience, [&] { return std::ranges::find(events, event) != events.end(); })) << event;
        }
        size_t TimesHeard(const char* event) {
            const std::lock_guard guard(lock);
            return size_t(std::ranges::count(events, event));
        }
        bool IsShownOut() {
            // Being shown out is found by asking IsIn again and again, as nothing here notifies
            // news when the line ends.
            const auto end = std::chrono::steady_clock::now() + Patience;
            while (IsIn() && std::chrono::steady_clock::now() < end) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            return !IsIn();
        }
        std::vector<std::string> lines, log;  // what is said, and what was said before he came

    private:
        // An upper limit for slow machines; each wait ends as soon as its condition holds.
        static constexpr std::chrono::seconds Patience{60};
        std::mutex lock;
        std::condition_variable news;
        std::vector<std::string> events;
    };
    static bool HasLine(const std::vector<std::string>& log, const char* words) {
        return std::ranges::any_of(log, [words](const std::string& line) { return line.find(words) != line.npos; });
    }
    // Starts again on the same state folder, so what was stored there is read anew. The old
    // sandbox has to end first.
    void Restart(bool forStrangers) {
        sandbox = nullptr;
        sandbox = std::make_unique<Sandbox>(
            Sandbox::Options{.state = (home / "state").string(), .content = made.string(), .forStrangers = forStrangers});
    }
};

TEST_F(ChatLiarsTest, WhoWritesNotesToWhomNobodyElseLearns) {
    Restart(true);
    Guest victim(*sandbox, "victim"), liar(*sandbox, "liar");
    const auto notesOf = [](const Ptr<const Json>& desk) { return (*desk)["privateRooms"].size(); };
    EXPECT_FALSE((*liar.Look(victim.Channel()))["result"].Bool());
    EXPECT_FALSE((*liar.Look(victim.Channel(), "1/made up"))["result"].Bool());
    ASSERT_TRUE((*victim.Look(victim.Channel()))["result"].Bool());

    // The id of a private room is made from both teams' ids, so anybody can work it out; opening
    // the room must not be enough to appear on the other's desk.
    const String notes = liar.Room(ChatRoomType::Private, ChatPrivateRoom::IdOf(liar.teamId, victim.teamId));
    liar.Enter(notes);
    EXPECT_EQ(notesOf(victim.Look(victim.Channel())), 0u) << "nothing has been said there";
    liar.Say("Psst");
    // Once he hears his own line the server has dealt with it, and the victim's desk can be looked
    // at without a further wait.
    EXPECT_TRUE(liar.Hears("Psst"));
    EXPECT_EQ(notesOf(victim.Look(victim.Channel())), 1u);
}

TEST_F(ChatLiarsTest, WhoeverWasPutOutOfAHouseHearsNothingMoreOfIt) {
    Guest fern(*sandbox, "fern"), moss(*sandbox, "moss");
    for (const Guest* one : {&fern, &moss})
        sandbox->Change(one->teamId, [](TeamSchema& team) {
            team.level = 40;
            team.gold = 1'000'000;
        });
    const String house =
        Ask<CreateGuild>({"Two Lanterns", "We meet at the bridge", 1, int32_t(GuildOpenType::HalfOpen), 1, 1, 1})->guild->_id;
    // Ask<> speaks for the fixture's own company, so the request of moss goes through the sandbox
    // under his id. In a half-open house it takes effect when it is accepted.
    sandbox->Ask(RequestGuildJoin::Path, moss.teamId, ToJson(RequestGuildJoin::RequestData{house, true}));
    Ask<AcceptGuildJoin>({house, moss.teamId});
    for (Guest* one : {&fern, &moss}) one->Enter(one->Room(ChatRoomType::Guild, house));
    fern.Say("Soup's on");
    EXPECT_TRUE(moss.Hears("Soup's on"));

    Ask<RemoveGuildMember>({house, moss.teamId});
    fern.Say("He has gone");
    // Fern hears the line first, which proves that it was given out. Moss's silence would mean
    // nothing before that.
    EXPECT_TRUE(fern.Hears("He has gone"));
    EXPECT_TRUE(moss.IsShownOut());
    EXPECT_FALSE(moss.HasHeard("He has gone"));
}

/// He signs in anew, while his old line still talks.
TEST_F(ChatLiarsTest, WhoeverIsShownOutInTheMiddleOfAWordSilencesNobody) {
    Guest honest(*sandbox, "honest"), talker(*sandbox, "talker");
    honest.Enter(honest.Channel());
    talker.Enter(talker.Channel());
    std::atomic<bool> isOver = false;
    // Typing every 200 microseconds makes it likely that the old line is cut while a packet is on
    // its way.
    std::thread talks([&] {
        while (!isOver && talker.IsIn()) {
            talker.Tell(ChatEvents::chatTyping, R"({"status":"Typing"})");
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    });
    const PlainTalker anew(*sandbox, "talker");
    EXPECT_TRUE(talker.IsShownOut());
    // Set before the join, or the thread would go on for ever if the talker had not been shown
    // out.
    isOver = true;
    talks.join();
    honest.Say("Good night");
    EXPECT_TRUE(honest.Hears("Good night"));
}

TEST_F(ChatLiarsTest, WhoeverShoutsWithoutEndDrownsNobody) {
    Guest honest(*sandbox, "honest"), liar(*sandbox, "liar"), late(*sandbox, "late");
    honest.Enter(honest.Channel());
    honest.Say("Is anybody there?");
    EXPECT_TRUE(honest.Hears("Is anybody there?"));
    liar.Enter(liar.Channel());
    // 2000 lines from one player must not push the one earlier line out of the history that a
    // latecomer is told.
    for (int i = 0; i < 2000; ++i) liar.Say("Buy my boots");
    liar.Tell(ChatEvents::chatUserinfos, "{}");
    liar.WaitFor(ChatEvents::chatUserinfosCb);  // all that he has said before is over
    late.Enter(late.Channel());
    EXPECT_TRUE(HasLine(late.log, "Is anybody there?"));
    EXPECT_TRUE(HasLine(late.log, "Buy my boots"));
}

TEST_F(ChatLiarsTest, WhoeverInvitesWithoutEndIsHardlyHeard) {
    Guest victim(*sandbox, "victim"), liar(*sandbox, "liar");
    victim.Enter(victim.Channel());
    liar.Enter(liar.Channel());
    JsonWriter notice;
    notice.BeginObject().Name("msg").Text(R"({"msgType":"HouseInvitation"})").Name("tarUserIds").BeginList();
    const std::string invitation = notice.Text(victim.teamId.View()).EndList().EndObject().Take();
    // Of 200 invitations at least one has to arrive, for which the test waits, and fewer than 20
    // may.
    for (int i = 0; i < 200; ++i) liar.Tell(ChatEvents::chatDirect, invitation);
    liar.Tell(ChatEvents::chatUserinfos, "{}");
    liar.WaitFor(ChatEvents::chatUserinfosCb);
    liar.Say("And here I am");  // behind all of them
    victim.WaitFor(ChatEvents::chatDirect);
    EXPECT_LT(victim.TimesHeard(ChatEvents::chatDirect), 20u);
}

TEST_F(ChatLiarsTest, WhoeverIsKeptSilentStillInvitesHisFriends) {
    Guest pal(*sandbox, "pal"), silent(*sandbox, "silent");
    pal.Enter(pal.Channel());
    silent.Enter(silent.Channel());
    // Reports from three different players, dated now, are put straight into the store; they are
    // enough to silence him.
    for (const char* who : {"a", "b", "c"})
        sandbox->GetAccounts().Post("chat reports of " + std::string(silent.teamId.View()), who, std::to_string(Now()));
    silent.Say("Buy my boots");
    JsonWriter notice;
    notice.BeginObject().Name("msg").Text(R"({"msgType":"RaidInvitation"})").Name("tarUserIds").BeginList();
    silent.Tell(ChatEvents::chatDirect, notice.Text(pal.teamId.View()).EndList().EndObject().Take());
    // The invitation was sent after the spoken line on the same connection, so its arrival shows
    // that the line has had its turn.
    pal.WaitFor(ChatEvents::chatDirect);
    EXPECT_FALSE(pal.HasHeard("Buy my boots"));
}

TEST_F(ChatLiarsTest, WhoeverAsksForRoomAfterRoomLeavesSomeToOthers) {
    const PlainTalker honest(*sandbox, "honest"), liar(*sandbox, "liar");
    int opened = 0;
    // Counts how many of 100 new rooms are opened for one player: between 4 and 19 will do.
    for (int i = 0; i < 100; ++i) opened += (*liar.Look(liar.Room(ChatRoomType::Custom, Format("raid:{0}:1", i))))["result"].Bool();
    EXPECT_GT(opened, 3);
    EXPECT_LT(opened, 20);
    // The order matters: honest opens this room first, so that the liar, whose own share is used
    // up, then asks for one that exists already.
    EXPECT_TRUE((*honest.Look(honest.Room(ChatRoomType::Custom, "raid:honest:1")))["result"].Bool());
    EXPECT_TRUE((*liar.Look(liar.Room(ChatRoomType::Custom, "raid:honest:1")))["result"].Bool()) << "into others' rooms he may go";
}

/// Each of them could keep 16 MB waiting.
TEST_F(ChatLiarsTest, WhoeverDoesntReadGoesBeforeTheMemoryDoes) {
    constexpr size_t Deaf = 20, Megabytes = 12;
    // Declared before the server and the connection, so that these are destroyed first and no
    // callback touches a dead lock or counter.
    std::mutex lock;
    std::condition_variable news;
    std::vector<std::shared_ptr<engine::SocketPeer>> peers;
    size_t gone = 0, heard = 0;
    const auto wait = [&](const auto& until) {
        std::unique_lock guard(lock);
        return news.wait_for(guard, std::chrono::seconds(60), until);
    };
    const auto change = [&](const auto& how) {
        const std::lock_guard guard(lock);
        how();
        news.notify_all();
    };
    engine::SocketServer server(0, {.opened = [&](const auto& peer) {
        change([&] { peers.push_back(peer); });
    }, .closed = [&](const auto&) { change([&] { ++gone; }); }, .event = {}});
    const std::string address = "http://127.0.0.1:" + std::to_string(server.Port()) + "/socket.io/";
    const auto honest =
        engine::ConnectSocket(address, {.opened = {}, .closed = {}, .failed = {}, .event = [&](const auto&) { change([&] { ++heard; }); }});
    // Waits for the honest connection before the deaf ones come, then for all 21, so that nobody
    // misses a message.
    ASSERT_TRUE(wait([&] { return peers.size() == 1; }));
    std::vector<std::unique_ptr<DeafLine>> deaf;
    for (size_t i = 0; i < Deaf; ++i) deaf.push_back(std::make_unique<DeafLine>(server.Port()));
    ASSERT_TRUE(wait([&] { return peers.size() == 1 + Deaf; }));
    const std::string much(1 << 20, 'x');
    for (size_t i = 0; i < Megabytes; ++i) {
        for (const auto& peer : peers) peer->Emit("news", {engine::SocketArg::Bytes(much)});
        // Each megabyte must be heard before the next is sent, which keeps the honest peer's queue
        // short. The deaf ones' queues grow meanwhile, up to 12 MB each or 240 MB together.
        ASSERT_TRUE(wait([&] { return heard == i + 1; })) << "he hears everything";
    }
    EXPECT_TRUE(wait([&] { return gone >= Deaf / 2; })) << gone;
    EXPECT_TRUE(honest->IsOpen());
    honest->Close();
}

TEST_F(ChatLiarsTest, WhatWasSaidIsToldAsFarAsClientsReadIt) {
    constexpr size_t Lines = 40, ClientsRead = 256 << 10;
    sandbox = nullptr;
    JsonWriter kept;
    kept.BeginList().BeginObject().Name("type").Int(int32_t(ChatRoomType::Channel)).Name("topic").Text("1").Name("lines").BeginList();
    for (size_t i = 0; i < Lines; ++i) {
        // In JSON each quote is escaped and takes two bytes, so 50,000 of them become 100,000 and
        // three such lines already exceed the 262,144 that clients read. The last line has a short
        // nick.
        kept.BeginObject().Name("user").Text("liar").Name("nick").Text(std::string(i + 1 < Lines ? 50'000 : 5, '"'));
        kept.Name("text").Text("Line " + std::to_string(i)).Name("tick").Int64(Now()).EndObject();
    }
    WriteFileAtomically((home / "state/chat.json").string(), kept.EndList().EndObject().EndList().Take());
    Restart(false);
    Guest late(*sandbox, "late");
    late.Enter(late.Channel());
    size_t size = 0;
    for (const std::string& line : late.log) size += line.size();
    EXPECT_LT(size, ClientsRead);
    // The newest of the lines numbered 0 to 39; what doesn't fit has to be dropped from the old
    // end.
    EXPECT_TRUE(HasLine(late.log, "Line 39"));
}

}  // namespace
}  // namespace game
