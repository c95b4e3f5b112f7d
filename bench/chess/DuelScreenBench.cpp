#include <benchmark/benchmark.h>

#include "bench/startup/Visits.h"
#include "screens/chess/ChessBattleView.h"
#include "screens/chess/UIChessGameStepBattleStats.h"

namespace game {
namespace {

/// A duel on the screen: each frame a turn changes, with the numbers of both sides open and closed; and one that waits for a choice.
void LookAtADuel(benchmark::State& state) {
    for (auto _ : state) {
        Visits visits(state);
        visits.See("duel", [&] { visits.Play("chess 7 hand\nwait ChessBattleView 60"); }, "sleep 14");
        auto* stats = ViewLoader::Instance().CurrentView()->Object().GetInChildren<UIChessGameStepBattleStats>(true);
        if (!stats) throw std::runtime_error("there are no numbers");
        const auto turn = [stats](int) { stats->Renew(); };
        visits.Work("turns", 60, turn);
        stats->Toggle();
        visits.Work("turns, numbers open", 60, turn);
    }
}
BENCHMARK(LookAtADuel)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
