/*
 * Runs the sorting minigame without a window and reports its longest frame, its allocations and
 * its right answers. The forest is loaded from its content file and gets a camera; then the game
 * is started anew in each pass and driven frame by frame. Presses come at even intervals and are
 * always answered with the kind that the scene is waiting for.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "bench/Allocations.h"
#include "data/BalanceManager.h"
#include "engine/app/Application.h"
#include "engine/object/Template.h"
#include "engine/scene/SceneCamera.h"
#include "screens/minigame/MobDivisionScene.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

/// A minute of Sorting Night, sixty frames a second, with everything that its camera sees made ready for a graphics card. The argument:
/// how many presses a second; 0: nobody touches it.
void SortForAMinute(benchmark::State& state) {
    constexpr int Frames = 3600, Rate = 60;
    const BattleContent content;
    const std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app(*renderer);
    World& world = app.GetWorld();
    world.AddScene("Forest");
    String error;
    const Ptr<const Json> forest = Json::Load("content/template/minigame/Forest.json", &error);
    Template::Read(forest, "Forest", LoadAsset<const Template>)->Instantiate(world, nullptr);
    GameObject& camera = world.Create("Camera");
    camera.Add<SceneCamera>();
    camera.SetPosition({0, 2.3f, 9.4f});
    MobDivisionScene& scene = *MobDivisionScene::Instance();
    double longest = 0, made = 0;
    int64_t sorted = 0;
    for (auto _ : state) {
        scene.Init(*MiniGameRows().mobDivision);
        // A second of play goes by before allocations and longest frame are recorded. The
        // benchmark's own time still includes it, so a pass covers 3,660 frames.
        for (int i = 0; i < Rate; ++i) app.Frame(1.0f / Rate);
        const uint64_t before = allocations;
        for (int i = 0; i < Frames; ++i) {
            const auto start = std::chrono::steady_clock::now();
            MobDivisionKindType kind{};
            // Six presses a second mean one try every 60 / 6 = 10 frames. Zero is tested first, or
            // the division would fail; more than 60 would make the interval zero. IsWaiting comes
            // last and fills in the kind.
            if (state.range(0) && i % (Rate / int(state.range(0))) == 0 && scene.IsWaiting(kind))
                sorted += scene.ExecuteKeyEvent(kind) == MobDivisionScene::Answer::Right;
            app.Frame(1.0f / Rate);
            // The clock covers the press as well as the frame it falls in.
            longest = std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
        // Overwritten in each pass, so the last one is reported, while the longest frame is taken
        // over all of them.
        made = double(allocations - before) / Frames;
    }
    state.counters["longest frame ms"] = longest;
    state.counters["allocations a frame"] = made;
    state.counters["sorted"] = benchmark::Counter(double(sorted), benchmark::Counter::kAvgIterations);
}
BENCHMARK(SortForAMinute)->ArgName("presses")->Arg(0)->Arg(6)->Unit(benchmark::kMillisecond);

}  // namespace
