/*
 * Measures lookups in a large tree of objects and the moving of many objects at once, with a
 * renderer that draws nothing. The trees are written as JSON text, parsed and instantiated before
 * the timing starts. A lesson's search for a missing target is set beside one plain walk over the
 * same tree. Timeline and tweens move equal things the same way, so the two arguments of that
 * benchmark can be compared directly.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/app/Application.h"
#include "engine/json/Json.h"
#include "engine/object/Template.h"
#include "engine/render/Renderer.h"
#include "engine/timeline/Timeline.h"
#include "screens/lesson/TutorialData.h"
#include "screens/lesson/TutorialManager.h"

using namespace game;

namespace {

constexpr int Panels = 100, Parts = 100;

/// A screen of 10,000 objects.
struct LargeScreen {
    LargeScreen() {
        std::string panels;
        for (int i = 0; i < Panels; ++i) {
            std::string parts;
            // One part fewer than a hundred, because the panel itself is an object too: 100 panels
            // with 99 parts each make 10,000. Commas go before each entry but the first, as JSON
            // allows none at the end.
            for (int j = 0; j < Parts - 1; ++j) parts += std::string(j ? "," : "") + R"({"name":"Part"})";
            panels += std::string(i ? "," : "") + R"({"name":"Panel)" + std::to_string(i) + R"(","children":[)" + parts + "]}";
        }
        screen =
            &Template::Read(Json::Parse(R"({"name":"Screen","components":[{"type":"UIRoot"}],"children":[{"name":"List","children":[)" +
                                        panels + "]}]}"),
                            "Screen")
                 ->Instantiate(app.GetWorld());
        // Called here so that whatever the first call does falls outside the timing.
        TutorialManager::Instance();
    }
    // The object itself counts as well, so the screen gives 10,002: the panels and parts, the list
    // and the screen.
    static int Count(const GameObject& object) {
        int count = 1;
        for (const auto& child : object.Children()) count += Count(*child);
        return count;
    }

    // The order of these members matters: app is built on the renderer, so it must come after it,
    // and it is destroyed first. The pointer to the screen owns nothing.
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
    GameObject* screen = nullptr;
};

/// What a lesson points at, by four names, the last of which isn't there yet: so it looks everywhere. Beside one walk over all.
void FindWhatALessonPointsAt(benchmark::State& state) {
    LargeScreen large;
    const Ptr<const Json> json = Json::Parse(
        R"({"actionType":"ShowGuide","guideType":"Highlight","targetType":"GameObject","targetVar":"Screen.List.Panel99.Button"})");
    // The action is made, updated once and dropped in each pass, so its creation is timed too.
    for (auto _ : state) Tutorial::Action::Create(*json)->Update();
}
void WalkOver10000Objects(benchmark::State& state) {
    LargeScreen large;
    int count = 0;
    for (auto _ : state) benchmark::DoNotOptimize(count = LargeScreen::Count(*large.screen));
    state.counters["objects"] = count;
}
BENCHMARK(FindWhatALessonPointsAt)->Unit(benchmark::kMicrosecond);
BENCHMARK(WalkOver10000Objects)->Unit(benchmark::kMicrosecond);

/// 500 things go somewhere for as long as it lasts: by a timeline, or by as many tweens.
void Move500Things(benchmark::State& state) {
    constexpr int Things = 500;
    // The movement lasts 100,000 seconds, the same number as the duration in the JSON below. At 60
    // steps a second that is 6,000,000 steps, so it doesn't run out during the measurement.
    constexpr float Hours = 1e5f, Step = 1 / 60.0f;
    const std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app(*renderer);
    World& world = app.GetWorld();
    std::string things;
    for (int i = 0; i < Things; ++i) {
        const std::string name = "Thing" + std::to_string(i);
        things += (i ? R"(,{"name":")" : R"({"name":")") + name + R"(","components":[{"type":"MoveAction","target":")" + name +
                  R"(","duration":100000,"points":[[100,0,0]]}]})";
    }
    GameObject& scene =
        Template::Read(Json::Parse(R"({"name":"Scene","components":[{"type":"Timeline"}],"children":[)" + things + "]}"), "Scene")
            ->Instantiate(world);
    // The scene holds the timeline and its actions in both cases; without Play, the tweens do the
    // moving.
    if (state.range(0)) {
        scene.Get<Timeline>()->Play();
    } else {
        for (const auto& thing : scene.Children()) world.GetTweens().Move(*thing, {100, 0, 0}, {.seconds = Hours});
    }
    // Ten steps go by first, so that the costs of starting aren't counted.
    for (int i = 0; i < 10; ++i) world.Step(Step);
    const float from = scene.Children().back()->LocalPosition().x;
    const uint64_t before = allocations;
    for (auto _ : state) world.Step(Step);
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    // Guards against timing a scene that stands still: the last thing must have come further along
    // x since the warm-up.
    if (scene.Children().back()->LocalPosition().x <= from) state.SkipWithError("nothing moves");
}
BENCHMARK(Move500Things)->ArgName("timeline")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
