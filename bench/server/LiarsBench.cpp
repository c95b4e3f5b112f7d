/*
 * Puts load on a sandbox server that runs in this process. The benchmarks ask how long an honest
 * player waits beside a hundred threads of costly requests, what founding a company takes when
 * many exist, and what share of a battle report's answer goes into checks. Each builds its own
 * Servers, which starts from an empty state directory and deletes it at the end. The first also
 * restarts the server from that directory, to count the companies that didn't survive.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>
#include <vector>

#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "sandbox/Battles.h"
#include "sandbox/Sandbox.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/TeamRequests.h"
#include "tests/sandbox/PlainSession.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

double Since(Clock::time_point begin) { return std::chrono::duration<double>(Clock::now() - begin).count(); }
// The second number in statm is the resident memory in pages, taken as 4,096 bytes each: 25,000
// pages are 102.4 MB. Where there is no such file the result is 0.
double MemoryInMb() {
    long pages = 0;
    if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%*d %ld", &pages) != 1) pages = 0;
        std::fclose(file);
    }
    return double(pages) * 4096 / 1e6;
}

/// The servers with what `content make` has built, and an empty disk.
struct Servers {
    Servers() {
        // A run that was cut short may have left its files behind.
        fs::remove_all(home);
        Start();
    }
    ~Servers() {
        // The sandbox goes first, so it no longer works in the directory when that is deleted.
        sandbox = nullptr;
        fs::remove_all(home);
    }
    void Start() {
        // Ends the old sandbox before the next is made. With the assignment below alone, the new
        // one would be built while the old one still used the same state.
        sandbox = nullptr;
        sandbox = std::make_unique<Sandbox>(Sandbox::Options{.state = home.string()});
        ServerSettings::Instance().UseLocalPorts(sandbox->Ports());
    }
    const fs::path home = fs::temp_directory_path() / "lantern-liars";
    std::unique_ptr<Sandbox> sandbox;
};

// The name goes into the JSON as it is, so it mustn't hold quotes or backslashes.
std::string Login(const std::string& name) { return R"({"authType":2,"authId":")" + name + R"(","authToken":"secret"})"; }

/// All that somebody can send who wants to keep others waiting, or to fill what they need.
std::string Lie(std::atomic<uint32_t>& turn, std::string& request) {
    // Built once for all threads and only read afterwards. The second is the list from 0 to 1899.
    static const std::string letters(90'000, 'x'), numbers = [] {
        std::string all = "0";
        for (int i = 1; i < 1900; ++i) all += "," + std::to_string(i);
        return all;
    }();
    // All liars share the counter, so together they go through the nine kinds in turn. Number 1003
    // leaves 4 and sends CompleteTutorial with tid 3.
    const uint32_t number = turn++;
    const std::string other = std::to_string(number % 1000);
    switch (number % 9) {
        case 0:
            request = "GetArenaUserInfos";
            return R"({"teamIds":[)" + numbers + "]}";
        case 1:
            request = "ChangeTeamName";
            return R"({"name":")" + letters + "\"}";
        case 2:
            request = "SyncAdventure";
            return R"({"syncContext":{"remEntityIds":[)" + numbers + R"(],"addEntities":[{"eid":)" + other + R"(,"flag":1}]}})";
        case 3:
            request = "ChatReport";
            return R"({"targetTeamId":")" + other + "\"}";
        case 4:
            request = "CompleteTutorial";
            return R"({"tid":)" + other + "}";
        case 5:
            request = "EndMissionBattle";
            return R"({"battleSeed":1,"stageRank":7,"actorRaces":[)" + numbers + "]}";
        case 6:
            request = "ChangeTeamDesc";
            return R"({"desc":")" + letters.substr(0, 80) + "\"}";
        case 7:
            request = "GetFriends";
            return "{}";
        // 9 and 1,000 have no common divisor, so over 9,000 turns this signs in under a thousand
        // different names.
        default:
            request = "LoginTeam";
            return Login("liar " + other);
    }
}

/// A hundred liars at once, for as long as --benchmark_min_time says (300s), and one honest player beside them.
void AHundredLiars(benchmark::State& state) {
    constexpr int Liars = 100;
    const LogCapture quiet;
    Servers servers;
    // The honest player ends a battle almost as soon as he has begun it.
    Battles::shortest = 0;
    PlainSession honest;
    honest.Connect();
    // The first request after connecting carries 3, for him as for the liars, and each later one
    // the next number.
    int32_t number = 2;
    const std::string team = honest.Ask("LoginTeam", ++number, Login("honest"));
    const std::string hero(Json::Parse(team)->operator[]("actors")[0]["_id"].Text());
    const double before = MemoryInMb();

    std::atomic<bool> isOver = false;
    std::atomic<uint32_t> turn = 0;
    std::vector<std::thread> liars;
    for (int i = 0; i < Liars; ++i)
        liars.emplace_back([&, i] {
            PlainSession liar;
            // A liar who can't connect leaves at once. His company is never founded, so the count
            // at the end takes it for a lost one.
            if (!liar.Connect()) return;
            liar.Ask("LoginTeam", 3, Login("guest " + std::to_string(i)));
            std::string request;
            for (int32_t each = 4; !isOver; ++each) {
                // A statement of its own, because Lie also fills in the request that Ask needs
                // next.
                const std::string sent = Lie(turn, request);
                liar.Ask(request, each, sent);
            }
        });
    double longest = 0, all = 0;
    int asked = 0;
    std::string refused;
    const auto ask = [&](const char* request, const std::string& data) {
        // The pause comes before the clock, so it isn't part of the waiting, though the
        // iteration's own time includes it.
        std::this_thread::sleep_for(std::chrono::milliseconds(200));  // he reads what he sees
        const auto begin = Clock::now();
        const std::string answer = honest.Ask(request, ++number, data);
        const double waited = Since(begin);
        longest = std::max(longest, waited);
        all += waited;
        ++asked;
        // An answer that isn't a JSON object counts as a refusal and ends up in the label, with
        // the request's name before it.
        if (!answer.starts_with('{')) refused += std::string(" ") + request + ": " + answer;
        return answer;
    };
    int battles = 3;  // of a day
    for (auto _ : state) {
        ask("EnterMainViews", "{}");
        ask("GetFriends", "{}");
        // After three battles an iteration asks only the first two questions: five iterations make
        // 3 * 4 + 2 * 2 = 16 requests.
        if (battles == 0) continue;
        --battles;
        const std::string begun = ask("StartMissionBattle", R"({"missionType":2,"stageId":300023})");
        const Ptr<const Json> battle = Json::Parse(begun);
        // Without a battle there is no seed to end it with.
        if (!battle) continue;
        ask("EndMissionBattle", R"({"battleSeed":)" + std::to_string((*battle)["battleSeed"].Int()) + R"(,"actorIds":[")" + hero + "\"]}");
    }
    // The threads use variables of this function by reference, so all must be joined before it
    // returns, and before the lies are counted.
    isOver = true;
    for (std::thread& liar : liars) liar.join();
    state.counters["lies"] = turn.load();
    state.counters["asked"] = asked;
    state.counters["longest ms"] = longest * 1000;
    state.counters["mean ms"] = all / std::max(1, asked) * 1000;
    state.SetLabel(refused.empty() ? "nothing refused" : refused);
    state.counters["MB before"] = before;
    state.counters["MB after"] = MemoryInMb();

    // A new server knows only what the old one left on the disk.
    servers.Start();
    int missing = 0;
    // -1 stands for the honest player, 0 to 99 for the guests. Only a sign-in that finds its
    // company already there counts as kept; a failed connection counts as missing.
    for (int i = -1; i < Liars; ++i) {
        PlainSession back;
        missing += !back.Connect() ||
                   !back.Ask("LoginTeam", 3, Login(i < 0 ? "honest" : "guest " + std::to_string(i))).starts_with(R"({"isCreated":false)");
    }
    state.counters["lost companies"] = missing;
}
// This thread mostly sleeps and waits. Measured by processor time, the run would go on far longer
// than the minimum asked for.
BENCHMARK(AHundredLiars)->Unit(benchmark::kMillisecond)->UseRealTime();

/// So many companies without a name are there already.
void FoundACompany(benchmark::State& state) {
    const LogCapture quiet;
    Servers servers;
    Accounts& accounts = servers.sandbox->GetAccounts();
    // All companies are saved in one call of Together. The loop ends one short of the argument: 1
    // saves none and 10,000 saves 9,999, so the first guest founds the last of that number.
    accounts.Together([&] {
        for (int64_t i = 1; i < state.range(0); ++i) {
            TeamSchema team;
            team._id = std::to_string(i);
            team.name = i > 1 ? "Lamplighter " + std::to_string(i) : "Lamplighter";
            // The spaces give every company 20,000 characters of stored data.
            accounts.Save(team, std::string(20'000, ' '));
        }
    });
    int guest = 0;
    // A new id each time, so no sign-in finds a company of its own. The number of companies grows
    // by one with every iteration.
    for (auto _ : state)
        servers.sandbox->Ask("LoginTeam", Empty, ToJson(GameRequest::LoginTeam::RequestData{2, std::to_string(++guest), "secret", "", ""}));
}
BENCHMARK(FoundACompany)->Unit(benchmark::kMillisecond)->ArgName("companies")->Arg(1)->Arg(10'000);

// Makes the Read of the base callable from outside, so that it can be timed alone.
struct Reading : AnswerBase {
    using AnswerBase::Read;
};

/// The largest report that clients send: how long its answer takes, and how much of that the checks are.
void AnswerAReport(benchmark::State& state) {
    constexpr int32_t Lamp = 101, Stage = 101010;
    const LogCapture quiet;
    Servers servers;
    Battles::shortest = 0;
    Sandbox& sandbox = *servers.sandbox;
    const auto team = FromJson<GameRequest::LoginTeam::ResponseData>(
        sandbox.Ask("LoginTeam", Empty, ToJson(GameRequest::LoginTeam::RequestData{2, "honest", "secret", "", ""})));
    using Report = GameRequest::EndAdventureBattle::RequestData;
    Report report;
    report.actorIds = {team->actors[0]->_id};
    report.actorRaces = {team->actors[0]->race};
    // Twenty kinds from 10001 to 10020 with five kills each, 100 in all.
    for (int32_t kind = 0; kind < 20; ++kind) report.enemyKillDescs.push_back(std::make_shared<KillDesc>(KillDesc{10001 + kind, 5}));
    // Each report ends a battle, so every one needs a battle begun before it. The energy is set
    // again each time, or repeated starts would use it up, and the new seed goes into the report.
    const auto begin = [&] {
        sandbox.Change(team->team->_id, [](TeamSchema& own) { own.energy = 100; });
        const std::string begun =
            sandbox.Ask("StartAdventureBattle", team->team->_id, ToJson(GameRequest::StartAdventureBattle::RequestData{Lamp, Stage}));
        report.battleSeed = (*Json::Parse(begun))["battleSeed"].Int();
    };
    double answers = 0, checks = 0;
    const auto time = [](double& sum, const auto& work) {
        const auto before = Clock::now();
        work();
        sum += Since(before);
    };
    for (auto _ : state) {
        state.PauseTiming();
        begin();
        const std::string sent = ToJson(report);
        state.ResumeTiming();
        time(answers, [&] { sandbox.Ask("EndAdventureBattle", team->team->_id, sent); });
        state.PauseTiming();
        // The answer has ended the first battle, and the check below needs one that is still
        // running.
        begin();
        const Ptr<const Json> json = Json::Parse(sent);
        double unchecked = 0;
        // Reads the same JSON with and without checks. If that takes 30 and 20 microseconds, 10 go
        // to the checks.
        time(checks, [&] { Reading::Read(*json, Report::Type, &report); });
        time(unchecked, [&] { ReadJson(*json, Report::Type, &report); });
        checks -= unchecked;
        sandbox.Do([&](Caller& caller) {
            caller.SignIn(team->team->_id);
            BattleReport told{false, report.actorIds, Empty, report.actorRaces, report.enemyKillDescs};
            // The seed comes from the running battle, because sent was written before that one
            // began and still holds the seed of the one before.
            time(checks, [&] { Battles::Fought(caller, caller.CurrentBattle().seed, told); });
        });
        state.ResumeTiming();
    }
    // A share of the sums over all iterations, so longer answers weigh more than they would in a
    // mean of shares.
    state.counters["% checks"] = checks / answers * 100;
}
BENCHMARK(AnswerAReport)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
