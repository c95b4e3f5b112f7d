#include <benchmark/benchmark.h>

#include "battle/rules/league/FirstTargets.h"
#include "battle/rules/league/FlagPvpBattle.h"
#include "battle/rules/league/GameMode_FlagPvp.h"
#include "bench/startup/Visits.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "engine/object/Asset.h"
#include "sandbox/Fights.h"
#include "sandbox/Rivals.h"
#include "screens/parts/pvp/FlagPvpViewParam.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

FlagPvpBattle::Side SideOf(size_t company) {
    const Ptr<TeamSchema>& team = Rivals::All()[company].team;
    return {team, nullptr, {team->GetSquad(SquadSchema::FlagPvpDefXSquadIdx)}};
}

/// Clients have them from a file; here each would be put together from its sources in the middle of the first fight that needs it.
void MakeAllFigures() {
    for (const auto& [type, race] : ActorRows().raceDataMap) LoadAsset<const Model>(race->modelName);
}

/// Ten heroes with skills and gear, undrawn. PlayLeagueBattle is beside it: ten with neither.
void FightOnTheGreatStage(benchmark::State& state) {
    const BattleContent content;
    MakeAllFigures();
    constexpr double WholeBattle = 90;
    int32_t seed = 0;
    double fought = 0, took = 0;
    for (auto _ : state) {
        const auto battle = std::make_shared<FlagPvpBattle>();
        battle->red = SideOf(100 + size_t(seed));
        battle->blue = SideOf(101 + size_t(seed));
        const Ptr<BattleViewParam> param = FlagPvpBattle::ParamOf(battle);
        param->battleSeed = ++seed;
        BattleRunner runner(param, "FlagPvp");
        const double begin = ProcessorSeconds();
        while (runner.Result() == BattleResult::None && runner.Seconds() < WholeBattle + 10) runner.Step();
        took += ProcessorSeconds() - begin;
        fought += double(runner.Seconds());
    }
    state.counters["ms for 90 s"] = took / fought * WholeBattle * 1000;
}
BENCHMARK(FightOnTheGreatStage)->Unit(benchmark::kMillisecond)->Iterations(20);

/// The first evening of a tournament at the servers, and one of its games.
void DecideGames(benchmark::State& state) {
    const BattleContent content;
    std::vector<std::string> fights;
    for (size_t i = 0; i < size_t(state.range(0)); ++i) {
        const FlagPvpBattle::Side red = SideOf(i * 2), blue = SideOf(i * 2 + 1);
        fights.push_back(Fights::Write({{red.team, red.squads[0]}, {blue.team, blue.squads[0]}, int32_t(i) + 1}));
    }
    for (auto _ : state) benchmark::DoNotOptimize(Fights::Decide(fights, "build/content", {}));
}
BENCHMARK(DecideGames)->ArgName("games")->Arg(1)->Arg(32)->Unit(benchmark::kMillisecond)->Iterations(1)->UseRealTime();

/// Ten new targets, as after each cell over which a hero is carried; the board's marks come on top ("carried" below).
void ReckonFirstTargets(benchmark::State& state) {
    const BattleContent content;
    const FlagPvpBattle::Side red = SideOf(100), blue = SideOf(101);
    FirstTargets targets;
    targets.SetSide(TeamFlagType::Red, *red.team, *red.squads[0]);
    targets.SetSide(TeamFlagType::Blue, *blue.team, *blue.squads[0]);
    for (auto _ : state) targets.Reckon();
}
BENCHMARK(ReckonFirstTargets)->Unit(benchmark::kMicrosecond);

/// The tournament, the league, the board on which a hero is carried about, and a battle with its panel and camera.
void LookAtTheLeague(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.Play(
            "squads 11\nwait \"Fill all\" 20\nsleep 1\ntap \"Fill all\"\nsleep 1\ntap \"Defence\"\nsleep 1\ntap \"Fill all\"\nsleep 1\n"
            "tap \"Ready\"\nwait CampView 20\nsleep 1\nleague\nwait \"Light it\" 20\nsleep 1\ntap \"Light it\"\nwait \"Go up\" 20\nsleep "
            "2\n"
            "tap \"Go up\"\nwait \"Fight\" 20\nsleep 1");
        player.See("tournament", ViewType::TournamentView);
        const auto league = std::make_shared<FlagPvpViewParam>();
        league->type = FlagPvpType::Normal;
        player.See("league", ViewType::FlagPvpView, league);
        player.See("board", [&player] { player.Play("tap \"Fight\"\nwait FlagPvpMatchingView 20"); });
        player.See("carried", [] {}, "drag 230 500 560 300 1\nsleep 1");
        player.See("battle", [&player] { player.Play("tap \"Fight\"\nwait BattleView 20"); }, "sleep 6");
    }
}
BENCHMARK(LookAtTheLeague)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
}  // namespace game
