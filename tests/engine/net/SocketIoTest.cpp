/*
 * Checks the event protocol from its text up to real connections. The first tests write and read
 * single packets; the next drive one SocketSession by hand, with PlayedLink as the other side and
 * an io_context that runs just when told to, so timing is settled on one thread. The rest put a
 * SocketServer and ConnectSocket together over loopback. Their handlers may run on other threads,
 * so they note what happened in a Journal, and the test waits there for a number of lines before
 * it compares or moves on.
 */
#include "engine/net/SocketIo.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/net/SocketSession.h"

namespace engine {
namespace {

using Type = SocketPacket::Type;

TEST(SocketPacket, IsWrittenAsOtherPeersReadIt) {
    std::vector<std::string> attachments;
    // The leading 2 is the type, and the id of -1 leaves no trace in the text. With an id it
    // follows the type directly: type 2 and id 7 give 27.
    EXPECT_EQ(SocketPacket::Write(Type::Event, "policy", -1, {}, attachments), R"(2["policy"])");
    EXPECT_EQ(SocketPacket::Write(Type::Event, "10000", 7, {SocketArg::Int(-5)}, attachments), R"(27["10000",-5])");
    // An answer has no name, so its array starts with the first argument.
    EXPECT_EQ(SocketPacket::Write(Type::Ack, {}, 7, {SocketArg::Int(0)}, attachments), "37[0]");
    EXPECT_TRUE(attachments.empty());
    // Bytes turn type 2 into type 5, followed by the number of attachments and a dash: 5, 1-, then
    // id 12. The bytes themselves go to attachments, and num tells which of them belongs in that
    // place.
    EXPECT_EQ(SocketPacket::Write(Type::Event, "1000", 12, {SocketArg::Bytes("\x01\x02")}, attachments),
              R"(51-12["1000",{"_placeholder":true,"num":0}])");
    EXPECT_THAT(attachments, testing::ElementsAre("\x01\x02"));
}

TEST(SocketPacket, ReadsWhatPeersSendAndRefusesTheRest) {
    // A case states just what differs from a plain event without id or arguments. The name is not
    // counted as an argument, so hello with 1 and "two" has a count of 2. In 2[5,6] the number 5
    // is taken as the name "5", which leaves one argument.
    struct {
        const char* text;
        bool isPacket;
        Type type = Type::Event;
        const char* name = "";
        int64_t id = -1;
        size_t count = 0, waiting = 0;
    } cases[] = {
        {"0", true, Type::Connect},
        {"0/?token=5", true, Type::Connect},
        {R"(2["hello",1,"two"])", true, Type::Event, "hello", -1, 2},
        {R"(2/,3["hello"])", true, Type::Event, "hello", 3, 0},
        {R"(52-["a",{"_placeholder":true,"num":1},{"_placeholder":true,"num":0}])", true, Type::BinaryEvent, "a", -1, 2, 2},
        {"313[0]", true, Type::Ack, "", 13, 1},
        {"2[5,6]", true, Type::Event, "5", -1, 1},
        {"3[0]", false},      // answers nothing
        {"2[null]", false},   // an event without a name
        {"2[\"a\"", false},   // cut
        {"5[\"a\"]", false},  // bytes without a number of them
        {"5999999999999999999999-[]", false},
        {"5100000-[\"a\"]", false},  // more than anybody sends
        {"299999999999999999999[\"a\"]", false},
        {"7", false},
        {"", false},
    };
    for (const auto& c : cases) {
        SocketPacket packet;
        // Read tells here how many attachments must still arrive before the packet is complete:
        // 52- means two, text packets none.
        size_t waiting = 0;
        ASSERT_EQ(packet.Read(c.text, waiting), c.isPacket) << c.text;
        if (!c.isPacket) continue;
        EXPECT_EQ(packet.type, c.type) << c.text;
        EXPECT_EQ(packet.name, c.name) << c.text;
        EXPECT_EQ(packet.id, c.id) << c.text;
        EXPECT_EQ(packet.Count(), c.count) << c.text;
        EXPECT_EQ(waiting, c.waiting) << c.text;
    }
    // A hundred thousand nested brackets are well-formed, yet must be refused. A reader that
    // called itself for each bracket could use up the stack on such a message.
    const std::string deep = "2[\"a\"," + std::string(100000, '[') + std::string(100000, ']') + "]";
    SocketPacket packet;
    size_t waiting = 0;
    EXPECT_FALSE(packet.Read(deep, waiting));
}

/// A connection whose other side is played by the test, on this thread.
struct PlayedLink final : SocketLink {
    std::vector<std::string> sent;
    // The flag is dropped, so sent holds just the contents, in the order the session gave them.
    void Send(std::string message, bool) override { sent.push_back(std::move(message)); }
    void Close() override {}
    void Cut() override {}
};

TEST(SocketSession, EventsStandInForALatePong) {
    // Nothing runs on this context until run_for or run is called below, so the timers of the
    // session fire on this thread.
    const auto io = std::make_shared<boost::asio::io_context>(1);
    const auto link = std::make_shared<PlayedLink>();
    const auto session = std::make_shared<SocketSession>(io, false);
    session->Attach(link);
    // The session is the side that connects, so the test plays the server: it names the intervals
    // first and then confirms the connection with 40.
    link->received(false, R"(0{"pingInterval":100,"pingTimeout":400})");
    link->received(false, "40");
    // Thirty rounds of 50 ms make 1500 ms. The ping goes out after 100 ms and its pong is due 400
    // ms later, at 500 ms. No pong is ever sent, so only the events keep the session open.
    for (int i = 0; i < 30; ++i) {  // the pong is due after a third of them
        io->run_for(std::chrono::milliseconds(50));
        // The handler is looked at anew in each round, because a session that had given up might
        // have taken it back.
        if (link->received) link->received(false, R"(42["news"])");
    }
    // One ping and no second one: the next would follow a pong, and none came.
    EXPECT_THAT(link->sent, testing::ElementsAre("2"));
    EXPECT_TRUE(session->IsOpen());
    // With the events over, the missing pong counts again. run returns once the timers are used
    // up, and by then the session must have ended.
    io->run();  // until nothing is waited for any more
    EXPECT_FALSE(session->IsOpen());
}

TEST(SocketSession, AnUnknownNamespaceIsRefusedAlone) {
    const auto io = std::make_shared<boost::asio::io_context>(1);
    const auto link = std::make_shared<PlayedLink>();
    const auto session = std::make_shared<SocketSession>(io, true);
    std::vector<std::string> heard;
    session->handlers.event = [&](const SocketPacket& packet) { heard.push_back(packet.name); };
    session->Attach(link);
    session->Greet(1);
    // Drops what the greeting sent, so that the comparison below sees the answers to the three
    // messages alone.
    link->sent.clear();
    // A client asks for /chat, talks to it regardless, and then uses the default namespace. The
    // refusal names /chat without its query, the event for it is lost, and the last event still
    // arrives on the same connection.
    for (const char* message : {"40/chat?token=5,", R"(42/chat,["lost"])", R"(42["kept"])"}) link->received(false, message);
    EXPECT_THAT(link->sent, testing::ElementsAre(R"(44/chat,"Invalid namespace")"));
    EXPECT_THAT(heard, testing::ElementsAre("kept"));
    // heard is declared after session and so goes first. Cutting ends the session while the
    // variable its handler refers to still exists.
    session->Cut();
}

/// What happened, in order, on whatever thread.
class Journal {
public:
    void Add(std::string line) {
        const std::lock_guard guard(lock);
        lines.push_back(std::move(line));
        changed.notify_all();
    }
    // Returns a copy of all lines once there are at least count of them, or after two minutes with
    // what there is. A test that waits in vain therefore fails in its comparison instead of
    // hanging.
    std::vector<std::string> Wait(size_t count) {
        std::unique_lock guard(lock);
        changed.wait_for(guard, std::chrono::minutes(2), [&] { return lines.size() >= count; });
        return lines;
    }

private:
    std::mutex lock;
    std::condition_variable changed;
    std::vector<std::string> lines;
};

std::string Url(const SocketServer& server) { return "http://127.0.0.1:" + std::to_string(server.Port()) + "/socket.io/"; }

/// Keeps whoever comes to it.
struct Host {
    void Meet(const std::shared_ptr<SocketPeer>& peer) {
        // Stored before the note is added: whoever has waited for met may read guest from another
        // thread, since the lock of the journal orders the two.
        guest = peer;
        met.Add("met");
    }

    Journal met;
    std::shared_ptr<SocketPeer> guest;
    // Declared last and therefore destroyed first, so met and guest still exist while the server
    // can call Meet. Port 0 lets the system pick a free port, which Url asks for afterwards.
    std::unique_ptr<SocketServer> server = std::make_unique<SocketServer>(
        0, SocketServer::Handlers{.opened = [this](const auto& peer) { Meet(peer); }, .closed = {}, .event = {}});
};

TEST(SocketIo, CarriesEventsBothWaysWithBytesAndAcknowledgements) {
    Journal client;
    std::shared_ptr<SocketPeer> guest;
    SocketServer server(0, {
                               .opened = {},
                               .closed = {},
                               .event =
                                   [&](const auto& peer, const SocketPacket& packet) {
        // Kept for the test, which later closes the connection from this side. It is set before
        // anything is sent back, so a client that has heard the answer can rely on it.
        guest = peer;
        const std::string* bytes = packet.Bytes(0);
        // The added character proves that the bytes went there and back: 200000 sent, 200001
        // returned.
        peer->Acknowledge(packet.id, {SocketArg::Int(0), SocketArg::Bytes(bytes ? *bytes + "!" : "none")});
        // The length is given because the first byte is zero, where a plain literal would end.
        peer->Emit("1001", {SocketArg::Bytes(std::string("\0\x1", 2))});
    },
                           });
    const auto peer = ConnectSocket(
        Url(server),
        {
            .opened = [&] { client.Add("open"); },
            .closed = [&] { client.Add("closed"); },
            .failed = [&](const std::string& why) { client.Add("failed: " + why); },
            .event = [&](const SocketPacket& packet) { client.Add(packet.name + " " + std::to_string(packet.Bytes(0)->size())); },
        });
    ASSERT_THAT(client.Wait(1), testing::ElementsAre("open"));
    EXPECT_TRUE(peer->IsOpen());
    const std::string big(200000, 'x');
    peer->Emit("1000", {SocketArg::Bytes(big)}, [&](const SocketPacket& packet) {
        client.Add("answer " + std::to_string(packet.Arg(0).Int()) + " " + std::to_string(packet.Bytes(1)->size()));
    });
    // The server acknowledges before it emits, and the client must hear both in that order.
    EXPECT_THAT(client.Wait(3), testing::ElementsAre("open", "answer 0 200001", "1001 2"));

    guest->Close();
    EXPECT_EQ(client.Wait(4).back(), "closed");
    EXPECT_FALSE(peer->IsOpen());
}

TEST(SocketIo, ClosingIsSilentAndTheOtherSideHearsIt) {
    Journal journal;
    SocketServer server(0, {.opened = [&](const auto& peer) { peer->Emit("hello", {}); }, .closed = [&](const auto&) {
        journal.Add("gone");
    }, .event = {}});
    std::shared_ptr<SocketPeer> peer;
    // Counts closed and failed together, as neither may be called on the side that closes by
    // itself.
    std::atomic<int> calls{0};
    Journal opened;
    peer = ConnectSocket(Url(server), {.opened = [&] { opened.Add("open"); }, .closed = [&] { ++calls; }, .failed = [&](const auto&) {
        ++calls;
    }, .event = {}});
    opened.Wait(1);
    peer->Close();
    // The second call must change nothing: the server still hears of one end, and the client of
    // none.
    peer->Close();
    EXPECT_THAT(journal.Wait(1), testing::ElementsAre("gone"));
    EXPECT_EQ(calls, 0);
}

TEST(SocketIo, StrangersMakeWayAndWhoeverIsLetInStays) {
    Journal ends;
    // LetIn is called on the first event, before the answer. A client that has its answer
    // therefore knows that it is no stranger any more.
    SocketServer server(0,
                        {.opened = {},
                         .closed = {},
                         .event = [](const auto& peer, const auto& packet) { peer->LetIn(), peer->Acknowledge(packet.id, {}); }},
                        4 << 20, 1000);
    // Returns once the connection is open. name is captured by value because the closed handler
    // runs long after join has returned.
    const auto join = [&](const char* name) {
        Journal opened;
        const auto peer = ConnectSocket(
            Url(server), {.opened = [&] { opened.Add("open"); }, .closed = [&ends, name] { ends.Add(name); }, .failed = {}, .event = {}});
        opened.Wait(1);
        return peer;
    };
    const auto known = join("known");
    Journal answers;
    known->Emit("login", {}, [&](const auto&) { answers.Add("in"); });
    answers.Wait(1);
    // Both peers are held in variables and never closed here, so their end must come from the
    // server. They share a name because the order in which they go is not fixed.
    const auto first = join("stranger"), second = join("stranger");
    EXPECT_THAT(ends.Wait(2), testing::ElementsAre("stranger", "stranger"));
    EXPECT_TRUE(known->IsOpen());
}

TEST(SocketIo, AServerThatGoesEndsItsConnections) {
    Journal journal;
    Host host;
    const auto peer = ConnectSocket("HTTP" + Url(*host.server).substr(4), {.opened = [&] { journal.Add("open"); }, .closed = [&] {
        journal.Add("closed");
    }, .failed = [&](const auto& why) { journal.Add(why); }, .event = {}});
    ASSERT_THAT(journal.Wait(1), testing::ElementsAre("open"));
    // The client may know that it is open before the server has called Meet, and guest is empty
    // until then.
    host.met.Wait(1);
    host.server.reset();
    EXPECT_EQ(journal.Wait(2).back(), "closed");
    EXPECT_FALSE(host.guest->IsOpen());
}

TEST(SocketIo, WhatWasStillToBeSentGoesWithItsServer) {
    // The outcome depends on how two threads meet, so one round would prove little.
    for (int round = 0; round < 10; ++round) {
        Journal journal;
        Host host;
        const auto peer =
            ConnectSocket(Url(*host.server),
                          {.opened = [&] { journal.Add("open"); }, .closed = [&] { journal.Add("closed"); }, .failed = {}, .event = {}});
        journal.Wait(1);
        host.met.Wait(1);
        std::atomic<bool> isTalking{false}, isOver{false};
        // The thread has its own reference to the peer, so it can go on emitting while the server
        // is destroyed. isTalking is set after the first Emit, which makes sure that the server
        // goes in the middle of it.
        std::thread talks([&, to = host.guest] {
            for (; !isOver; isTalking = true) to->Emit("news", {});
        });
        while (!isTalking) std::this_thread::yield();
        host.server.reset();
        isOver = true;
        talks.join();
        // After join the thread's reference is gone, and exchange gives up the one in host. If the
        // peer still lives, something unsent holds it and it would never be freed.
        const std::weak_ptr<SocketPeer> left = std::exchange(host.guest, nullptr);
        ASSERT_TRUE(left.expired()) << round;
    }
}

TEST(SocketIo, WhatCannotBeReachedFailsOnce) {
    // Nobody listens at port 1; one that has just become free soon belongs to another test.
    for (const std::string url : {"http://127.0.0.1:1/socket.io/", "file:///etc/passwd", "https://127.0.0.1:1/"}) {
        Journal journal;
        const auto peer = ConnectSocket(url, {.opened = [&] { journal.Add("open"); }, .closed = [&] {
            journal.Add("closed");
        }, .failed = [&](const auto&) { journal.Add("failed"); }, .event = {}});
        EXPECT_THAT(journal.Wait(1), testing::ElementsAre("failed")) << url;
        peer->Close();
    }
}

}  // namespace
}  // namespace engine
