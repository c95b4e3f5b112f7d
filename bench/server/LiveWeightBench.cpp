/*
 * Measures what the live servers of a sandbox cost: account writes and time for a request, gaps
 * between the steps of a battle while another player floods the server, and how long a player
 * waits while some load runs beside him. Each benchmark first builds a Weighed, which owns the
 * servers and their directory; players are declared after it, so that they go before the servers
 * do. Steps gathers its figures inside the live server, and the benchmark reaches them only by
 * posting work there and waiting for it. BeginRaid is the shared way into a battle.
 */
#include <benchmark/benchmark.h>

#include <unistd.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

#include "data/ArenaRecords.h"
#include "engine/base/Log.h"
#include "sandbox/Sandbox.h"
#include "server/requests/RaidRequests.h"
#include "tests/sandbox/DeafLine.h"
#include "tests/sandbox/LivePlayer.h"
#include "tests/sandbox/PlainTalker.h"

namespace game::live {
namespace {

/// Servers of their own, whose writes are counted.
struct Weighed {
    explicit Weighed(benchmark::State& state) : state(state) {}
    ~Weighed() {
        // The total is divided by the number of iterations: 300 writes in 100 iterations show as
        // 3.
        state.counters["writes"] = benchmark::Counter(double(writes), benchmark::Counter::kAvgIterations);
        // The servers keep their state under home, so they have to be gone before the directory is
        // removed.
        servers.reset();
        std::filesystem::remove_all(home);
    }
    template <class Act>
    void Count(Act act) {
        // Only the difference around act counts, which leaves out the writes of connecting and
        // other preparations. A write that comes after act has returned is missed here.
        const int64_t before = servers->GetAccounts().TimesChanged();
        act();
        writes += servers->GetAccounts().TimesChanged() - before;
    }
    benchmark::State& state;
    // The process id keeps two runs at the same time apart. Benchmarks of one process share the
    // path, so each must have removed it before the next begins. It is declared before servers,
    // whose initializer reads it.
    const std::filesystem::path home = std::filesystem::temp_directory_path() / ("lantern-weight-" + std::to_string(getpid()));
    std::unique_ptr<Sandbox> servers = std::make_unique<Sandbox>(Sandbox::Options{.state = home.string()});
    int64_t writes = 0;
};

// Connecting and the first visit stay outside the loop; what is timed is the request of a player
// who has already been let in.
void EnteringTheYard(benchmark::State& state) {
    Weighed weighed(state);
    Player anna(*weighed.servers, "anna");
    Protocol::EnterPlazaAckMsg yard;
    anna.Connect();
    anna.Visit(yard);
    for (auto _ : state) weighed.Count([&] { anna.Say(NET_LOBBY_ENTER_PLAZA_REQUEST, Protocol::EnterPlazaMsg(), &yard); });
}
BENCHMARK(EnteringTheYard)->Unit(benchmark::kMillisecond);

void OpeningARoom(benchmark::State& state) {
    Weighed weighed(state);
    Player anna(*weighed.servers, "anna");
    Protocol::EnterPlazaAckMsg yard;
    anna.Connect();
    anna.Visit(yard);
    Protocol::CreateCustomGameMsg raid;
    raid.set_type(GameType::Make(GameCategoryType::Raid, 1, 1));
    // The same request goes out again and again, with no request to leave in between.
    for (auto _ : state) weighed.Count([&] { anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, raid); });
}
BENCHMARK(OpeningARoom)->Unit(benchmark::kMillisecond);

/// As the chat does for each who isn't there; and the whole company of each, to compare with.
void AskingForAHundredFriends(benchmark::State& state) {
    Weighed weighed(state);
    std::vector<std::unique_ptr<Player>> friends;
    for (int i = 0; i < 100; ++i) friends.push_back(std::make_unique<Player>(*weighed.servers, "friend " + std::to_string(i)));
    for (auto _ : state)
        weighed.Count([&] {
            // One iteration asks for all 100. With 0 it fetches the nick alone, with 1 the whole
            // team, whose callback does nothing, so that only the access is weighed.
            for (const auto& one : friends)
                if (state.range(0)) weighed.servers->See(one->teamId, [](const TeamSchema&) {});
                else benchmark::DoNotOptimize(weighed.servers->NickOf(one->teamId));
        });
}
BENCHMARK(AskingForAHundredFriends)->ArgName("wholly")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// Hears when the live server makes its steps.
struct Steps : LivePart {
    using Clock = std::chrono::steady_clock;
    explicit Steps(LiveServer&) {}
    void Step(int64_t) override {
        const auto now = Clock::now();
        timespec spent;
        // This clock counts the work of the calling thread alone, so the differences mean
        // something only while all steps run on the same thread.
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &spent);
        // Seconds and nanoseconds become milliseconds: 2 s and 500,000,000 ns give 2000 + 500 =
        // 2500.
        const double busyNow = double(spent.tv_sec) * 1e3 + double(spent.tv_nsec) / 1e6;
        // The first step after a reset has nothing to be compared with and only sets last and
        // busy. So n steps give n - 1 gaps, while count still says n.
        if (count++ > 0) {
            longest = std::max(longest, std::chrono::duration<double, std::milli>(now - last).count());
            busiest = std::max(busiest, busyNow - busy);
        }
        last = now;
        busy = busyNow;
    }
    Clock::time_point last;
    double longest = 0, busiest = 0, busy = 0;  // ms between two steps: by the clock, and of work, which other programs don't make longer
    int64_t count = 0;
};

// Takes a host from an open room to a running battle, each request building on the one before; it
// ends with the notice that the game has started. OneAtHisWorst times this whole way as one wait.
void BeginRaid(Player& host) {
    constexpr int32_t Type = GameType::Make(GameCategoryType::Raid, 1, 1);
    host.Open(Type);
    host.Choose();
    host.Ask<GameRequest::StartArenaBattle>({Type, false, false, 1, Empty});
    host.Say(NET_ARENA_READY_REQUEST);
    host.Enter();
    host.Hear<Protocol::GameStartNotifyMsg>(NET_ARENA_GAME_START);
}

/// The longest time between two steps of a battle, while somebody else says as much as he can for ten seconds; and in peace.
void StepsBesideAFlood(benchmark::State& state) {
    // The values index Names and are the numbers that DenseRange(0, 4) passes in, so a new place
    // has to be added to all three in the same order.
    enum Where { Nowhere, Lobby, Yard, Room, Battle };
    constexpr const char* Names[] = {"in peace", "lobby", "yard", "room", "battle"};
    Weighed weighed(state);
    Player anna(*weighed.servers, "anna"), stranger(*weighed.servers, "stranger");
    BeginRaid(anna);
    const auto where = Where(state.range(0));
    std::string said;
    // What the lobby case sends; the other places that send anything replace it below. The text
    // stays empty except in a battle.
    ArenaPacketId packet = NET_LOBBY_GET_TOKEN_REQUEST;
    if (where == Battle) {
        BeginRaid(stranger);
        Protocol::GetWorldInfoAckMsg world;
        stranger.Say(NET_ARENA_GET_WORLD_INFO_REQUEST, Protocol::GetWorldInfoMsg(), &world);
        Protocol::ExecCmd batch;
        // The command must name an actor of the stranger's own team; if several match, the last
        // one stays.
        for (const auto& actor : world.actors())
            if (actor.schema().teamid() == stranger.teamId) batch.set_id(actor.id());
        for (const int32_t order : {1, 0}) batch.add_orders(order);
        batch.add_move()->set_cx(1);
        // Serialized once, so that the flood repeats the same bytes without paying for encoding
        // each time.
        said = batch.SerializeAsString();
        packet = NET_ACTOR_EXEC_CMD;
    } else if (where == Room) {
        stranger.Open(GameType::Make(GameCategoryType::Raid, 1, 1));
        packet = NET_ARENA_READY_REQUEST;
    } else {
        // Lobby, yard and peace come through here. In peace the stranger is connected too but says
        // nothing afterwards, so the comparison differs by the flood only.
        Protocol::EnterPlazaAckMsg yard;
        stranger.Connect();
        stranger.Visit(yard);
        if (where == Yard) packet = NET_LOBBY_ENTER_PLAZA_REQUEST;
    }
    // Steps belongs to the live server, which changes it while stepping, so act is posted there
    // instead of touching it from this thread. The wait is needed also because the posted work
    // refers to done and act, which live only in this call.
    const auto ask = [&](auto act) {
        std::promise<void> done;
        weighed.servers->Live().Post([&] { act(weighed.servers->Live().Part<Steps>()), done.set_value(); });
        done.get_future().wait();
    };
    int64_t words = 0;
    for (auto _ : state) {
        // With count at 0 the next step only sets the starting point, so the gaps from before,
        // while the raids were being prepared, don't count.
        ask([](Steps& steps) { steps.longest = steps.busiest = 0, steps.count = 0; });
        // The end is looked at only between bursts, so the last one may run past the ten seconds.
        for (const auto end = Steps::Clock::now() + std::chrono::seconds(10); Steps::Clock::now() < end;) {
            if (where == Nowhere) {
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
                continue;
            }
            constexpr int AtOnce = 2000;  // with more that nobody has heard yet he would be cut off
            for (int i = 0; i < AtOnce; ++i) stranger.Shout(packet, said);
            // The ping parts one burst from the next, so that unheard words don't pile up beyond
            // AtOnce. It isn't counted in words.
            stranger.Say(NET_PING);
            words += AtOnce;
        }
        ask([&state](const Steps& steps) {
            state.counters["longest_ms"] = steps.longest;
            state.counters["busiest_ms"] = steps.busiest;
            state.counters["steps"] = double(steps.count);
        });
    }
    state.counters["words"] = double(words);
    state.SetLabel(Names[where]);
}
BENCHMARK(StepsBesideAFlood)->ArgName("where")->DenseRange(0, 4)->Iterations(1)->Unit(benchmark::kSecond);

// The second number in statm is the resident memory in pages: 25,600 pages of 4096 bytes give
// about 104.9 MB. If the file can't be read, the result is 0.
double MemoryInMb() {
    std::ifstream file("/proc/self/statm");
    long all = 0, pages = 0;
    file >> all >> pages;
    return double(pages) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

/// What somebody does until it is over.
using Worst = void (*)(Sandbox& servers, const PlainTalker& liar, const std::atomic<bool>& isOver);
// Each run gets a thread of its own and must return soon after isOver becomes true, because the
// benchmark joins it. The index in this table is the benchmark's argument.
const struct {
    const char* name;
    Worst run;
} Worsts[] = {
    {"nothing", [](Sandbox&, const PlainTalker&, const std::atomic<bool>& isOver) { isOver.wait(false); }},
    {"words that no server knows",
     [](Sandbox& servers, const PlainTalker&, const std::atomic<bool>& isOver) {
    while (!isOver) {
        // When Say reports false, the inner loop ends and a new line is opened, so the words go on
        // until it is over.
        DeafLine line(servers.Live().Port());
        const std::string word = "\\nforged " + std::string(1000, 'x');
        while (!isOver && line.Say(word, "1")) {
        }
    }
}},
    {"rooms of the chat",
     [](Sandbox&, const PlainTalker& liar, const std::atomic<bool>& isOver) {
    // The number makes each room a new one: raid:0:1, raid:1:1 and so on.
    for (int i = 0; !isOver; ++i) liar.Look(liar.Room(ChatRoomType::Custom, Format("raid:{0}:1", i)));
}},
    {"40 companies that don't read",
     [](Sandbox& servers, const PlainTalker&, const std::atomic<bool>& isOver) {
    std::string all = "{\"requestKey\":\"" + std::string(20'000, 'x') + "\"}";
    // Declared after all, so that the threads are joined before the text they refer to is
    // destroyed. They take i by value, since the loop goes on changing it.
    std::vector<std::jthread> hands;
    for (int i = 0; i < 40; ++i)
        hands.emplace_back([&, i] {
            const PlainTalker guest(servers, Format("deaf{0}", i));
            while (!isOver) {
                const Ptr<const Json> desk = guest.Look(guest.Channel());
                const std::string_view address = (*desk)["roomInfo"]["addr"].Text();
                // Takes the port behind the colon: "host:7001" gives 7001. The view points into
                // desk, which has to stay alive until here.
                DeafLine line(std::atoi(std::string(address.substr(address.find(':') + 1)).c_str()));
                line.Say(ChatEvents::chatEnter, guest.Entering((*desk)["roomInfo"]["_id"].Text()));
                const std::string question = guest.Closed(all);
                while (!isOver && line.Say(ChatEvents::chatUserinfos, question)) {
                }
            }
        });
}},
};

/// Meanwhile another one signs in, talks, opens a raid and is paid for one: how long he waits at most, and what the servers need.
void OneAtHisWorst(benchmark::State& state) {
    const auto& worst = Worsts[state.range(0)];
    // Declared before the servers, so that it is there from their start until after their end.
    const LogCapture log;
    Weighed weighed(state);
    Sandbox& servers = *weighed.servers;
    Player anna(servers, "anna");
    servers.Change(anna.teamId, [](TeamSchema& team) { team.level = 40; });
    PlainTalker talker(servers, "talker");
    const PlainTalker liar(servers, "liar");
    std::atomic<int> heard = 0;
    talker.Enter(talker.Channel(), [&heard](const SocketPacket& packet) { heard += packet.name == ChatEvents::chatBmsg; });
    for (auto _ : state) {
        std::atomic<bool> isOver = false;
        std::thread other([&] { worst.run(servers, liar, isOver); });
        double longest = 0, memory = 0;
        // Keeps the longest of all waits, whatever was done. Memory is looked at only after each
        // act, so a peak in between can be missed.
        const auto wait = [&](const auto& act) {
            const auto begin = Steps::Clock::now();
            act();
            longest = std::max(longest, std::chrono::duration<double>(Steps::Clock::now() - begin).count());
            memory = std::max(memory, MemoryInMb());
        };
        int rounds = 0;
        for (const auto end = Steps::Clock::now() + std::chrono::seconds(30); Steps::Clock::now() < end; ++rounds) {
            wait([&] { Player(servers, "guest " + std::to_string(rounds)); });
            // The count is taken before talking. Read afterwards, it might already include the
            // answer, and the loop would wait for another one.
            wait([&, before = heard.load()] {
                talker.Say("Is anybody there?");
                while (heard == before) std::this_thread::yield();
            });
            std::this_thread::sleep_for(std::chrono::seconds(1));
        }
        wait([&] { BeginRaid(anna); });
        wait([&] {
            const auto card = anna.Ask<GameRequest::SearchRaidCard>({1, 1, false})->card;
            // SkipWithError marks the run as failed but doesn't leave the function, so the other
            // thread is still stopped and joined below.
            if (anna.Ask<GameRequest::SweepRaid>({card->id})->rewards.empty()) state.SkipWithError("a raid isn't paid");
        });
        isOver = true;
        // The load called "nothing" sleeps in isOver.wait(false) and needs this call to wake up;
        // without it join could wait forever. The store has to come first.
        isOver.notify_all();
        other.join();
        state.counters["longest_s"] = longest;
        state.counters["MB"] = memory;
        state.counters["log_MB"] = double(log.Text().size()) / 1e6;
    }
    state.SetLabel(worst.name);
}
BENCHMARK(OneAtHisWorst)->ArgName("worst")->DenseRange(0, std::ssize(Worsts) - 1)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game::live
