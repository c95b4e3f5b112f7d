#include <benchmark/benchmark.h>

#include "battle/rules/actor/ModelLoader.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/PlainBattle.h"

using namespace game;

namespace {

/// Above the whole field.
void AddCamera() {
    GameObject& object = Application::Instance()->GetWorld().Create("Camera");
    object.Add<SceneCamera>();
    object.SetPosition({0, 14, 0});
    object.SetRotation(LookRotation({0, -1, 0.01f}));
}

/// Whole battles of the first road. The argument is how many frames a second the application makes around them, with everything that
/// a camera sees made ready for a graphics card; 0: the battle alone.
void FightOnTheFirstRoad(benchmark::State& state) {
    const BattleContent content;
    const float frame = state.range(0) ? 1 / float(state.range(0)) : 0;
    int32_t seed = 0;
    double seconds = 0;
    for (auto _ : state) {
        BattleRunner battle(101110, ++seed);
        if (frame > 0) AddCamera();
        while (battle.Result() == BattleResult::None && battle.Seconds() < 300) frame > 0 ? battle.Frame(frame) : battle.Step();
        seconds += double(battle.Seconds());
    }
    state.counters["battle seconds a second"] = benchmark::Counter(seconds, benchmark::Counter::kIsRate);
}
BENCHMARK(FightOnTheFirstRoad)->Arg(0)->Arg(60)->Unit(benchmark::kMillisecond)->MinTime(2);

/// Five against five. The first argument is the seed; with the second nobody can die, and the battle has 4,500 steps. The label is the
/// battle's hash: equal on all machines.
void PlayLeagueBattle(benchmark::State& state) {
    constexpr int WholeBattle = 4500;
    const bool endures = state.range(1);
    const PlainContent content(endures ? 1000 : 10, 70);
    uint64_t steps = 0, hash = 0;
    for (auto _ : state) {
        LeagueBattle battle(int32_t(state.range(0)));
        while (battle.Result() == BattleResult::None && battle.Steps() < WholeBattle) battle.Step();
        steps += uint64_t(battle.Steps());
        hash = battle.Hash();
    }
    state.counters["steps a second"] = benchmark::Counter(double(steps), benchmark::Counter::kIsRate);
    state.SetLabel(std::to_string(hash));
}
BENCHMARK(PlayLeagueBattle)->ArgNames({"seed", "endures"})->ArgsProduct({{1, 2, 987654321}, {0, 1}})->Unit(benchmark::kMillisecond);

/// 500 figures come and go, as in a long fight: taken from the pool and put back, or made anew each time.
void SpawnModels(benchmark::State& state) {
    const bool pooled = state.range(0);
    const BattleContent content;
    const std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app(*renderer);
    app.GetWorld().AddScene("Battle");
    ModelLoader& loader = ModelLoader::Instance();
    std::vector<GameObject*> figures(500);
    for (auto _ : state) {
        for (GameObject*& figure : figures) figure = loader.SpawnByModelName("scrapling");
        for (GameObject* figure : figures) pooled ? loader.Despawn(figure) : figure->Destroy();
        app.GetWorld().Sweep();
    }
    state.SetItemsProcessed(state.iterations() * int64_t(figures.size()));
}
BENCHMARK(SpawnModels)->ArgName("pooled")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
