#include <benchmark/benchmark.h>

#include <array>
#include <cmath>
#include <cstdio>
#include <map>
#include <span>
#include <sstream>

#include "bench/arena/RealClients.h"
#include "core/MersenneTwister.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"

namespace game::real {
namespace {

/// Every second something may happen to a line.
class Weather {
public:
    Weather(int32_t seed, std::vector<BadLine*> lines) : luck(seed), lines(std::move(lines)), until(this->lines.size()) {}
    ~Weather() {
        for (BadLine* line : lines) line->isFrozen = line->isDown = false;
    }
    std::string Step() {
        std::string told;
        for (size_t i = 0; i < lines.size(); ++i) {
            if (Clock::now() < until[i]) continue;
            lines[i]->isFrozen = lines[i]->isDown = false;
            const int32_t what = luck.Next(0, 59);
            int seconds = 0;
            const char* word = nullptr;
            if (what < 3) lines[i]->Cut(), word = "cut";
            else if (what < 5) lines[i]->isFrozen = true, seconds = 5, word = "frozen";
            else if (what == 5) lines[i]->isFrozen = true, seconds = 50, word = "frozen long";
            else if (what == 6) lines[i]->isDown = true, lines[i]->Cut(), seconds = luck.Next(10, 40), word = "lost";
            if (word) told += std::string(" ") + word + " " + std::to_string(i);
            until[i] = Clock::now() + std::chrono::seconds(seconds);
        }
        return told;
    }

private:
    MersenneTwister luck;
    const std::vector<BadLine*> lines;
    std::vector<Clock::time_point> until;
};

struct Kind {
    const char *name, *opens, *room, *loads;
    bool asks = false;    // whoever comes late
    bool isHard = false;  // for companies as they come
};
constexpr std::array Kinds{Kind{"raid", "live open", "open RaidRoomView", "LoadingScreenContextRaid", true},
                           Kind{"lamps", "live open lamps", "open DominionRoomView", "LoadingScreenContextDominion"},
                           Kind{"duel", "live open duel", "open DuelRoomView", "LoadingScreenContextDuel"},
                           Kind{"boss", "live open boss", "open WorldBossRoomView", "LoadingScreenContextWorldBoss", true, true}};

/// What holds up the second one. Gone: his line freezes while he waits in the room; he signs in anew when the battle has begun, and goes
/// back in. Slow: his program stands still before it loads the field, for longer than the others wait.
enum class Delay { None, Gone, Slow };

/// Some in one game, each in a client of his own, who play by themselves. The first is the host, and the second may be held up.
struct Game {
    Game(benchmark::State& state, const Kind& kind, Delay delay = Delay::None, int people = 2)
        : home(fs::temp_directory_path() / ("lantern-storms-" + std::to_string(getpid()))), state(state), servers(home) {
        for (int i = 1; i <= people; ++i) {
            players.push_back(std::make_unique<Player>(servers, "workbench-" + std::to_string(i)));
            if (i == 1) players[0]->Look();  // the first company of its kind is called as below
            if (kind.isHard) players.back()->Do("grow");
        }
        const std::span guests = std::span(players).subspan(1);
        players[0]->Do(kind.opens);
        for (const auto& one : guests) one->Do("live join Lamplighter");
        for (const auto& one : players) one->Do(kind.room);
        for (const auto& one : guests) {
            one->Do("sleep 3");  // the room chooses heroes for him first
            one->Do("live ready");
        }
        for (const auto& one : guests)
            if (one->Look().empty()) throw std::runtime_error("nobody comes to the room");
        if (delay == Delay::Gone) players[1]->line.isFrozen = true;
        if (delay == Delay::Slow) players[1]->Do(std::string("wait ") + kind.loads + " 60"), players[1]->Do("still");
        players[0]->Do("live ready");
        Play(*players[0]);
        if (delay == Delay::Gone) ComeBack(*players[1]);
        if (delay == Delay::Slow) {
            std::this_thread::sleep_for(std::chrono::seconds(45));
            players[1]->Do("still off");
            if (kind.asks) players[1]->Do("wait \"Go in\" 60"), players[1]->Do("tap \"Go in\"");
        }
        for (const auto& one : guests) Play(*one);
    }
    void Play(Player& one) {
        one.Do("wait BattleView 60");
        one.Do("live watch");
        before.push_back(one.Company());
    }
    void ComeBack(Player& one) {
        one.program->Kill();
        one.line.Cut();
        one.line.isFrozen = false;
        one.SignIn(servers);
        for (const char* words : {"Tap to go back in", "Back in"}) {
            one.Do("wait \"" + std::string(words) + "\" 60");
            one.Do("sleep 1");
            one.Do("tap \"" + std::string(words) + "\"");
        }
    }
    ~Game() {
        state.SetLabel(told);
        for (const auto& one : players) one->program->Kill();
        servers.Kill();
        if (!hasFailed) fs::remove_all(home);
    }
    void Fail(const std::string& what) {
        if (!std::exchange(hasFailed, true)) state.SkipWithError((what + ": " + home.string() + told).c_str());
    }
    /// Questions are answered with yes.
    bool IsOver() {
        for (const auto& one : players) {
            one->Do("live nod");
            const std::string sees = one->Look();
            if (sees.empty()) Fail(one->name + " has stopped");
            if (sees.find("in BattleView") != sees.npos) return hasFailed;
        }
        return true;
    }

    const fs::path home;
    benchmark::State& state;
    Servers servers;
    std::vector<std::unique_ptr<Player>> players;
    std::vector<Ptr<TeamState>> before;
    std::string told;
    bool hasFailed = false;
};

/// How much there is of all that can be counted, as reports call it.
std::map<std::string, int64_t> Purse(const TeamSchema& team, const TeamState& state) {
    std::map<std::string, int64_t> purse;
    for (int32_t type = int32_t(GameResourceType::Gold); type < int32_t(GameResourceType::TeamExp); ++type)
        if (EnumTypeOf<GameResourceType>()->NameOf(type)) purse[std::to_string(type)] = team.GetGameResourcePoint(GameResourceType(type));
    for (const auto& item : state.items) purse["item" + std::to_string(item->type)] += item->count;
    return purse;
}

/// What the report tells, and nothing else, has come into the account.
std::string WhatIsWrong(const TeamState& before, const TeamState& after, const std::string& report) {
    std::map<std::string, int64_t> more = Purse(*after.team, after);
    for (const auto& [what, count] : Purse(*before.team, before)) more[what] -= count;
    for (size_t at = 0; (at = report.find(' ', at)) != report.npos;) {
        ++at;
        const std::string word = report.substr(at, report.find(' ', at) - at);
        const size_t x = word.find('x');
        if (x != word.npos && more.contains(word.substr(0, x))) more[word.substr(0, x)] -= std::stoll(word.substr(x + 1));
    }
    std::string wrong;
    for (const auto& [what, count] : more)
        if (count != 0) wrong += " " + what + "x" + std::to_string(count);
    return wrong;
}

/// Both stand before the report of one game, and their accounts have what it says.
std::vector<std::string> EndAlike(Game& game, const Kind& kind) {
    std::vector<std::string> reports;
    for (const auto& one : game.players) game.told += "; " + reports.emplace_back(one->Look());
    for (const std::string& report : reports)
        if (!report.starts_with("report")) game.Fail("somebody stands before no report");
    if ((kind.name == std::string("raid") || kind.name == std::string("boss")) && reports[0].substr(0, 10) != reports[1].substr(0, 10))
        game.Fail("they don't see the same end");
    game.servers.Kill();
    const Accounts accounts(game.servers.State());
    for (size_t i = 0; i < reports.size(); ++i) {
        const Ptr<TeamState> after = accounts.Load(game.before[i]->team->_id);
        if (const std::string wrong = WhatIsWrong(*game.before[i], *after, reports[i]); !wrong.empty())
            game.Fail(game.players[i]->name + " has beside what his report says" + wrong);
    }
    return reports;
}

/// A game by two real clients while lines are cut, frozen and lost: both stand before its report in the end, and have what it says.
void Storms(benchmark::State& state) {
    const Kind& kind = Kinds[size_t(state.range(0))];
    for (auto _ : state) {
        Game game(state, kind);
        {
            Weather weather(int32_t(state.range(1)), {&game.players[0]->line, &game.players[1]->line});
            for (int second = 0; second < 600 && !game.IsOver(); ++second) {
                if (state.range(1) > 0) game.told += weather.Step();
                std::this_thread::sleep_for(std::chrono::seconds(1));
            }
        }
        EndAlike(game, kind);
    }
}

/// A guest's line dies in the room, and the host sets out: whoever comes back and helps to win has his share.
void LateGuests(benchmark::State& state) {
    const Kind& kind = Kinds[size_t(state.range(0))];
    for (auto _ : state) {
        Game game(state, kind, Delay::Gone);
        for (int second = 0; second < 600 && !game.IsOver(); ++second) std::this_thread::sleep_for(std::chrono::seconds(1));
        for (const std::string& report : EndAlike(game, kind))
            if (!report.starts_with("report won ")) game.Fail("somebody has nothing of it");
    }
}
BENCHMARK(LateGuests)->ArgNames({"game", "try"})->ArgsProduct({{0, 3}, {1, 2, 3}})->Iterations(1)->Unit(benchmark::kSecond);

/// What a machine tells of a battle.
struct Sight {
    struct Fighter {
        int race = 0, health = 0, x = 0, z = 0;
        bool isLed = false;  // by this machine
    };
    explicit Sight(Player& who) {
        constexpr int Creatures = 1000;  // their races begin there
        who.Do("live tell");
        std::istringstream told(who.program->Hear({"live "}, 60));
        for (std::string word; told >> word;) {
            int id = 0, led = 0;
            Fighter one;
            if (std::sscanf(word.c_str(), "%d/%d=%d%n", &id, &one.race, &one.health, &led) != 3) continue;
            one.isLed = word[size_t(led)] == '*';
            std::sscanf(word.c_str() + led + one.isLed, "@%d,%d", &one.x, &one.z);
            fighters[id] = one;
            if (one.race < Creatures) heroes += one.health;
            else if (one.health > boss.health) boss = one;
        }
    }
    /// How far from each other both see the one whom they see least alike.
    double Apart(const Sight& other) const {
        double most = 0;
        for (const auto& [id, here] : fighters)
            if (const auto there = other.fighters.find(id); there != other.fighters.end())
                most = std::max(most, std::hypot(here.x - there->second.x, here.z - there->second.z));
        return most;
    }
    std::map<int, Fighter> fighters;  // by their numbers
    Fighter boss;                     // whoever has most health
    int heroes = 0;                   // all their health
};

/// Twice the line of whoever leads the boss is silent for so many seconds: soon the boss goes on and strikes, and nobody fells him
/// meanwhile. Whoever was silent sees the others where they are. Tells how fast the boss lost health before and then.
void SilentHosts(benchmark::State& state) {
    for (auto _ : state) {
        Kind kind = Kinds[size_t(state.range(0))];
        kind.isHard = true;                                   // whoever has fallen isn't struck any more
        if (state.range(0) == 0) kind.opens = "live open 6";  // whom they don't fell in time
        Game game(state, kind, Delay::None, int(state.range(2)));
        const auto fight = [&](Player& guest, int64_t seconds) {
            const auto begun = Clock::now();
            const auto passed = [begun] { return std::chrono::duration<double>(Clock::now() - begun).count(); };
            const int boss = Sight(guest).boss.health;
            int heroes = 0, blows = 0;
            double last = 0, longest = 0;
            while (passed() < double(seconds)) {
                const Sight now(guest);
                if (now.boss.health == 0 || now.heroes == 0) break;  // one side has won
                if (now.heroes < std::exchange(heroes, now.heroes))
                    longest = std::max(longest, passed() - std::exchange(last, passed())), ++blows;
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
            }
            const double lasted = passed();
            longest = std::max(longest, lasted - last);
            char text[200];
            std::snprintf(text, sizeof text, "; in %.0f s %d of %d lost, %d blows, %.1f s without one", lasted,
                          boss - Sight(guest).boss.health, boss, blows, longest);
            game.told += text;
            return longest;
        };
        const auto leads = [](const auto& one) { return Sight(*one).boss.isLed; };
        auto isStruck = [&game, whole = 0]() mutable {
            const int health = Sight(*game.players[0]).boss.health;
            return health < std::exchange(whole, health);
        };
        while (!isStruck()) std::this_thread::sleep_for(std::chrono::milliseconds(100));
        const auto goesOn = [](Player& who) {  // a minute may be enough for either side
            const Sight now(who);
            return now.boss.health > 0 && now.heroes > 0;
        };
        for (int time = 0; time < 2 && goesOn(*game.players[0]); ++time) {
            auto leader = game.players.end();
            for (int tries = 0; leader == game.players.end(); ++tries) {
                if (tries == 100) return game.Fail("nobody leads the boss");
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
                leader = std::ranges::find_if(game.players, leads);
            }
            Player &silent = **leader, &guest = **std::ranges::find_if(game.players, [&](const auto& one) { return one != *leader; });
            fight(guest, 10);
            silent.line.isFrozen = true;
            const double quiet = fight(guest, state.range(1));
            silent.line.isFrozen = false;
            if (quiet > 8) game.Fail("the boss stands still");
            if (!goesOn(guest)) break;
            double apart = 1e9;  // they move while both are asked
            for (const auto end = Clock::now() + std::chrono::seconds(10); Clock::now() < end && apart > 2;)
                apart = std::min(apart, Sight(silent).Apart(Sight(guest)));
            game.told += "; then " + std::to_string(int(apart)) + " m apart";
            if (apart > 2) game.Fail("whoever was silent sees somebody elsewhere");
        }
    }
}
BENCHMARK(SilentHosts)
    ->ArgNames({"game", "seconds", "people"})
    ->ArgsProduct({{0, 3}, {10, 20, 60}, {2, 3}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

/// Somebody loads for longer than the others wait: he gets in all the same, and leads his hero there.
void SlowLoaders(benchmark::State& state) {
    const Kind& kind = Kinds[size_t(state.range(0))];
    for (auto _ : state) {
        Game game(state, kind, Delay::Slow);
        const auto leads = [&late = *game.players[1]] {
            late.Do("live tell");
            return late.program->Hear({"live "}, 60).find('*') != std::string::npos;
        };
        bool isIn = false;
        for (int second = 0; second < 600 && !game.IsOver(); ++second) {
            if (!isIn) isIn = leads();
            std::this_thread::sleep_for(std::chrono::seconds(1));
        }
        if (!isIn) game.Fail("he stands outside");
        EndAlike(game, kind);
    }
}
BENCHMARK(SlowLoaders)->ArgName("game")->DenseRange(0, 3)->Iterations(1)->Unit(benchmark::kSecond);

/// Somebody's program ends in the middle of a raid, and he stays at home: the sign of the battle goes with it, and he has his share there.
void GuestsAtHome(benchmark::State& state) {
    for (auto _ : state) {
        Game game(state, Kinds[0]);
        Player &host = *game.players[0], &guest = *game.players[1];
        guest.SignIn(game.servers);
        guest.Do("wait \"Tap to go back in\" 60");
        guest.Look();
        for (int second = 0; second < 300 && host.Look().find("in BattleView") != std::string::npos; ++second)
            std::this_thread::sleep_for(std::chrono::seconds(1));
        guest.Do("gone \"Tap to go back in\" 60");
        guest.Do("sleep 3");
        const Ptr<TeamState> told = guest.Company();
        game.told += guest.Look();
        game.servers.Kill();
        const Ptr<TeamState> after = Accounts(game.servers.State()).Load(told->team->_id);
        const std::string share = WhatIsWrong(*game.before[1], *after, "");
        game.told += "; his share:" + share;
        if (share.empty()) game.Fail("he has nothing of it");
        if (const std::string wrong = WhatIsWrong(*told, *after, ""); !wrong.empty()) game.Fail("he wasn't told of" + wrong);
    }
}
BENCHMARK(GuestsAtHome)->Iterations(1)->Unit(benchmark::kSecond);

/// Who would be paid if these servers started again now.
std::vector<bool> WhoHasWon(const Game& game) {
    const std::string copy = (game.home / "copy").string();
    fs::remove_all(copy);
    fs::copy(game.servers.State(), copy, fs::copy_options::recursive);
    Accounts accounts(copy);
    std::vector<bool> won;
    for (const auto& company : game.before) {
        const std::string word = accounts.TakeResult(company->team->_id, Empty, true);
        won.push_back(!word.empty() && (*Json::Parse(word))["state"].Int() == 1);
    }
    return won;
}

/// The servers end in the middle of a raid, the last time between the boss's death and the pay: whoever had won is paid, once.
void Killings(benchmark::State& state) {
    constexpr int Last = 10;
    MersenneTwister luck(int32_t(state.range(0)));
    for (auto _ : state) {
        Game game(state, Kinds[0]);
        Player& host = *game.players[0];
        const auto end = Clock::now() + std::chrono::seconds(state.range(0) == Last ? 600 : luck.Next(1, 60));
        while (Clock::now() < end && !host.Look().ends_with("after the boss")) std::this_thread::sleep_for(std::chrono::milliseconds(100));
        game.servers.Kill();
        const std::vector<bool> won = WhoHasWon(game);
        game.servers.Start();
        for (int second = 0; second < 300 && !game.IsOver(); ++second) std::this_thread::sleep_for(std::chrono::seconds(1));
        const auto gold = [&game](const Accounts& accounts, size_t i) { return accounts.Load(game.before[i]->team->_id)->team->gold; };
        std::vector<int32_t> paid;
        for (int time = 0; time < 2; ++time) {  // both sign in once more, and get nothing more
            for (const auto& one : game.players) {
                if (time > 0) one->SignIn(game.servers);
                for (int i = 0; i < 5; ++i) one->Do("live nod"), one->Do("sleep 1");
                one->Look();
            }
            game.servers.Kill();
            const Accounts accounts(game.servers.State());
            for (size_t i = 0; i < won.size(); ++i) paid.push_back(gold(accounts, i) - game.before[i]->team->gold);
            game.servers.Start();
        }
        for (size_t i = 0; i < won.size(); ++i) {
            game.told += std::string(won[i] ? " won " : " hadn't won ") + std::to_string(paid[i]);
            if ((paid[i] > 0) != won[i]) game.Fail(game.players[i]->name + " isn't paid as he should be");
            if (paid[i] != paid[i + won.size()]) game.Fail(game.players[i]->name + " is paid again");
        }
        if (state.range(0) == Last && !(won[0] && won[1])) game.Fail("the boss's death was forgotten");
    }
}
BENCHMARK(Killings)->ArgName("seed")->DenseRange(1, 10)->Iterations(1)->Unit(benchmark::kSecond);

BENCHMARK(Storms)
    ->ArgNames({"game", "seed"})
    ->ArgsProduct({{0, 1, 2, 3}, benchmark::CreateDenseRange(0, 20, 1)})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game::real
