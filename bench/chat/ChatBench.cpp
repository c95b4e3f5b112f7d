/*
 * Measures what chat costs in four places: storing lines, filtering words, drawing the open chat,
 * and carrying a line over sockets to two hundred guests. Three of the benchmarks come as a pair
 * picked by state.range(0), where 0 is a bare alternative and 1 the game's own code, so the gap
 * between them is the price of its rules. The screen benchmark runs once and reports through
 * Visits. The server benchmark works on the base Room, whose guests count what they hear while the
 * measuring thread watches the counters.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <mutex>

#include "arena/chat/Chat.h"
#include "arena/chat/ChatProtocol.h"
#include "arena/chat/Letters.h"
#include "arena/chat/WordFilter.h"
#include "bench/startup/Visits.h"
#include "core/TimeUtil.h"
#include "engine/app/Application.h"
#include "engine/net/SocketIo.h"
#include "engine/render/Renderer.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "sandbox/chat/ChatServer.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/UIChat.h"
#include "screens/chat/UIChatContextMsg.h"
#include "screens/chat/UIChatMsgManager.h"
#include "tests/sandbox/PlainTalker.h"

namespace game {
namespace {

// Two calls with the same room differ in the timestamp alone, so callers have to raise tick to
// keep their lines in order.
Ptr<ChatMessage> Line(const Ptr<ChatRoom>& room, int64_t tick) {
    const auto line = std::make_shared<ChatMessage>();
    line->room = room;
    line->userId = "somebody";
    line->nickname = "Somebody#1";
    line->message = "Soup's on. Bring your own spoon.";
    line->timestamp = tick;
    return line;
}

/// Ten thousand lines come in, and only the last thousand are kept: by the store with all its lists, or by a single sorted one.
void LinesIntoFullLists(benchmark::State& state) {
    constexpr int64_t Lines = 10'000;
    const auto renderer = MakeNullRenderer();
    Application app(*renderer);
    const auto room = std::make_shared<ChatRoom>();
    room->roomType = ChatRoomType::Channel;
    room->roomId = "1";
    // Tick, store and vector live outside the timed loop. Time keeps rising over the iterations,
    // and the vector, filled in the first one, is already full when later ones begin.
    int64_t tick = 0;
    UIChatMsgManager& store = UIChatMsgManager::Instance();
    std::vector<Ptr<ChatMessage>> single;
    for (auto _ : state)
        for (int64_t i = 0; i < Lines; ++i) {
            const Ptr<ChatMessage> line = Line(room, ++tick);
            if (state.range(0)) {
                store.AddMessage(line);
                continue;
            }
            // Room is made before the insert, so the size never passes MaxChatMessage. Erasing at
            // the front shifts the rest down, which belongs to the cost being compared.
            if (single.size() >= UIChatMsgManager::MaxChatMessage) single.erase(single.begin());
            single.insert(std::lower_bound(single.begin(), single.end(), line, ChatUtil::IsBefore), line);
        }
}
BENCHMARK(LinesIntoFullLists)->ArgName("all lists")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// A line of 38 letters against a long list of banned words; or each word looked for by itself, without any rules.
void LineAgainstManyWords(benchmark::State& state) {
    const String line = "Who has left a boot in Glue Pond? Mine";
    std::vector<std::u32string> words;
    std::string list = "**1+**\n";
    for (int i = 0; i < 5000; ++i) {
        // Gives w0rd0, w1rd7, w2rd1 and so on. Each word holds digits and the line has none, so no
        // plain search can hit, and each has to look through the whole line.
        const String word = Format("w{0}rd{1}", i, i * 7 % 13);
        words.push_back(Letters::Of(word.View()));
        list.append(word.View()).append("\n");
    }
    WordFilter filter("bench");
    filter.Import(list);
    const std::u32string letters = Letters::Of(line.View());
    bool isFound = false;
    for (auto _ : state) {
        // The right side of |= is evaluated even when isFound is already true, so a hit would not
        // shorten the work.
        if (state.range(0)) isFound |= filter.IsMatch(letters);
        else
            for (const std::u32string& word : words) isFound |= letters.find(word) != letters.npos;
        benchmark::DoNotOptimize(isFound);
    }
    if (isFound) state.SkipWithError("there is nothing wrong with that line");
}
BENCHMARK(LineAgainstManyWords)->ArgName("rules")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// The chat over the camp: nobody touches it; and a line comes in every frame, while fifty are shown and while a thousand are kept.
void LookAtTheChat(benchmark::State& state) {
    for (auto _ : state) {
        Visits visits(state);
        visits.See("chat", [] { UIChatPopup::Show(); });
        UIChatMsgManager& store = UIChatMsgManager::Instance();
        const Ptr<ChatRoom> room = SDK::Chat::GetFirstOnlineRoom(ChatRoomType::Channel);
        if (!room) throw std::runtime_error("the chat isn't there");
        // Starts at the present and rises by one a line, so no two lines made here share a
        // timestamp.
        int64_t tick = Now();
        const auto come = [&](int lines) {
            for (int i = 0; i < lines; ++i) store.AddMessage(Line(room, ++tick));
        };
        visits.DrawOneOf(1'000'000);  // what a picture costs is another matter
        // Averages processor time over the frames: 0.25 seconds for 100 frames is told as 2.5 ms a
        // frame. The lines are added inside the measured span, so storing them counts as well as
        // showing them.
        const auto time = [&](const char* what, int lines) {
            constexpr int Frames = 100;
            const double begin = ProcessorSeconds();
            for (int i = 0; i < Frames; ++i) {
                come(lines);
                visits.Frame();
            }
            visits.Tell(what, "ms a frame", (ProcessorSeconds() - begin) * 1000 / Frames);
        };
        // The order matters, because the store keeps what earlier steps added. Fifty lines are in
        // before the first two measurements, the second adds a hundred more, and the thousand that
        // follow prepare the last.
        come(50);
        time("nothing comes", 0);
        time("a line to 50", 1);
        come(1000);
        time("a line to 1000", 1);
    }
}
BENCHMARK(LookAtTheChat)->Iterations(1)->Unit(benchmark::kSecond);

// ---- the server ----

using engine::SocketPacket;

/// Somebody who only listens and speaks.
struct Guest {
    std::shared_ptr<engine::SocketPeer> socket;
    // Atomic because socket handlers raise it while the measuring thread reads it.
    std::atomic<int> heard = 0;
};
constexpr int Guests = 200;

struct Room {
    virtual ~Room() = default;
    virtual void Say(size_t speaker) = 0;
    // Handlers keep references to single guests, so each guest has its own allocation and stays in
    // place when the vector grows.
    std::vector<std::unique_ptr<Guest>> guests;
};

/// Events go to everybody as they come: what sockets alone can do.
struct BareRoom : Room {
    BareRoom() {
        // Port 0 lets the system choose a free port, which the guests then read from Port().
        server = std::make_unique<engine::SocketServer>(0, engine::SocketServer::Handlers{.opened = [this](const auto& peer) {
            peers.push_back(peer);
        }, .closed = {}, .event = [this](const auto&, const SocketPacket& packet) {
            // The speaker is among the peers and gets its own line back. EverybodyHearsIt relies
            // on that, since it waits for the speaker too. One line becomes 200 sends.
            for (const auto& peer : peers) peer->Emit(packet.name, {engine::SocketArg::Text(packet.Arg(0).Text())});
        }});
        for (int i = 0; i < Guests; ++i) {
            Guest& guest = *guests.emplace_back(std::make_unique<Guest>());
            guest.socket = engine::ConnectSocket(
                "http://127.0.0.1:" + std::to_string(server->Port()) + "/socket.io/",
                {.opened = {}, .closed = {}, .failed = {}, .event = [&guest](const SocketPacket&) { ++guest.heard; }});
        }
    }
    // Guests hang up first, then the server goes, while the peers and guests that the handlers
    // refer to still exist.
    ~BareRoom() override {
        for (const auto& guest : guests) guest->socket->Close();
        server = nullptr;
    }
    void Say(size_t speaker) override {
        guests[speaker]->socket->Emit("line", {engine::SocketArg::Text("Soup's on. Bring your own spoon.")});
    }
    std::vector<std::shared_ptr<engine::SocketPeer>> peers;
    std::unique_ptr<engine::SocketServer> server;
};

/// The chat's server, with as many companies in its first channel.
struct Channel : Room {
    Channel() {
        // Clears what an earlier run may have left, so the sandbox doesn't start from old state.
        fs::remove_all(home);
        sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = home.string()});
        for (int i = 0; i < Guests; ++i) {
            Guest& guest = *guests.emplace_back(std::make_unique<Guest>());
            PlainTalker& talker = *talkers.emplace_back(std::make_unique<PlainTalker>(*sandbox, Format("guest{0}", i)));
            // Adds 1 for a chat message and 0 for any other packet, so other traffic isn't
            // mistaken for the spoken line.
            talker.Enter(talker.Channel(), [&guest](const SocketPacket& packet) { guest.heard += packet.name == ChatEvents::chatBmsg; });
        }
        while (sandbox->Chat().Connections() < size_t(Guests)) std::this_thread::yield();
        std::this_thread::sleep_for(std::chrono::seconds(1));  // until they have heard of each other
    }
    // The talkers were made on the sandbox and go before it; its folder is removed only once
    // nothing here runs on it.
    ~Channel() override {
        talkers.clear();
        sandbox = nullptr;
        fs::remove_all(home);
    }
    void Say(size_t speaker) override { talkers[speaker]->Say("Soup's on. Bring your own spoon."); }
    const fs::path home = fs::temp_directory_path() / "lantern-chat-bench";
    std::unique_ptr<Sandbox> sandbox;
    std::vector<std::unique_ptr<PlainTalker>> talkers;
};

/// One of two hundred speaks, each five milliseconds another one: how long until all have heard it.
void EverybodyHearsIt(benchmark::State& state) {
    std::unique_ptr<Room> room;
    if (state.range(0)) room = std::make_unique<Channel>();
    else room = std::make_unique<BareRoom>();
    double longest = 0;
    size_t speaker = 0;
    for (auto _ : state) {
        // The counts are taken before anybody speaks. Taken afterwards, they could already include
        // a quick delivery, and the wait below would look for a second one that never comes.
        std::vector<int> before;
        for (const auto& guest : room->guests) before.push_back(guest->heard);
        const auto begin = SteadyClock::now();
        // Speakers take turns: 0 to 199, then 200 % 200 starts again at 0.
        room->Say(speaker++ % room->guests.size());
        // Waiting for one guest after another still measures the slowest, as those who have
        // already heard are passed at once.
        for (size_t i = 0; i < room->guests.size(); ++i)
            while (room->guests[i]->heard == before[i]) std::this_thread::yield();
        const double seconds = Since(begin);
        longest = std::max(longest, seconds);
        state.SetIterationTime(seconds);
        // Counts the five milliseconds from the start of the line: after 2 ms it sleeps 3, after 7
        // ms not at all. The manual time set above leaves this pause out.
        std::this_thread::sleep_until(begin + std::chrono::milliseconds(5));
    }
    state.counters["ms longest"] = longest * 1000;
}
// Without UseManualTime the values given to SetIterationTime would not be used.
BENCHMARK(EverybodyHearsIt)->ArgName("chat")->Arg(0)->Arg(1)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
