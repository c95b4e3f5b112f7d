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
        visits.DrawOneOf(1'000'000);  // what a picture costs is another matter
        const auto time = [&](const char* what) {
            constexpr int Frames = 100;
            const double begin = ProcessorSeconds();
            for (int i = 0; i < Frames; ++i) {
                stats->Renew();
                visits.Frame();
            }
            visits.Tell(what, "ms a frame", (ProcessorSeconds() - begin) * 1000 / Frames);
        };
        time("turns");
        stats->Toggle();
        time("turns, numbers open");
    }
}
BENCHMARK(LookAtADuel)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
