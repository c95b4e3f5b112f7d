#include <benchmark/benchmark.h>

#include <algorithm>
#include <string>

#include "bench/startup/Road.h"
#include "engine/app/Application.h"
#include "screens/minigame/MiniGameView.h"
#include "ui/ViewLoader.h"

using namespace game;

namespace {

/// A game ten times by the same hands, which take so many hundredths of a second to find the next thing and err in so many of a hundred
/// touches. The label says what it brought them. So speeds, times and scores are set: newcomers win something, and get better.
void PlayStall(benchmark::State& state) {
    constexpr int Plays = 10;
    WholeGame game;
    Application& app = *Application::Instance();
    app.drawnOf = 1000;  // nobody looks on
    const auto run = [&](const std::string& steps) {
        Driver hands(app);
        hands.Load(steps);
        while (hands.Step()) game.Frame();
        if (!hands.Error().empty()) throw std::runtime_error(hands.Error());
    };
    game.Play("wait \"This one\"");
    std::vector<int32_t> scores;
    int won = 0;
    double seconds = 0;
    for (auto _ : state)
        for (int i = 0; i < Plays; ++i) {
            run("game " + std::to_string(state.range(0)) + "\nsleep 2");
            run("hand " + std::to_string(double(state.range(1)) / 100) + " " + std::to_string(state.range(2)));
            const auto& view = dynamic_cast<const MiniGameView&>(*ViewLoader::Instance().CurrentView());
            scores.push_back(view.Score());
            won += view.IsWon();
            seconds += view.Mode()->PlayTime() / Plays;
        }
    std::ranges::sort(scores);
    std::string all;
    for (const int32_t score : scores) all += " " + std::to_string(score);
    state.SetLabel(std::to_string(won) + " of " + std::to_string(Plays) + " won in " + std::to_string(int(seconds)) + " s;" + all);
}
BENCHMARK(PlayStall)
    ->ArgNames({"game", "hundredths", "misses"})
    ->ArgsProduct({{10, 11, 12, 13}, {100}, {12}})
    ->ArgsProduct({{10, 11, 12, 13}, {60}, {6}})
    ->ArgsProduct({{10, 11, 12, 13}, {40}, {2}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
