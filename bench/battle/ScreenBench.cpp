/*
 * Measures a crowded battle screen, with running figures, looping effects, gauges and changing
 * numbers, both with a null renderer and with a hidden window. FullScreen builds the scene once,
 * and its Frame then moves the interface parts and runs the application. One benchmark reports
 * time, allocations and draw calls; the other compares frames with and without outlines on 30 of
 * the figures. Both run 60 frames before they measure.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "battle/show/hud/HudSight.h"
#include "bench/Allocations.h"
#include "engine/app/Application.h"
#include "engine/device/Window.h"
#include "engine/effects/GrowingShape.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/json/Json.h"
#include "engine/model/Figure.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "tools/content/model/MakeModels.h"

using namespace game;

namespace {

/// The fullest screen that a battle may have: 40 figures that run, 200 effects, 60 gauges over heads and 40 numbers that change.
struct FullScreen {
    explicit FullScreen(Renderer& renderer) : app(renderer) {
        const auto json = Json::Parse(R"({"pages": ["a"], "sprites": {"bar": {"page": 0, "at": [0, 0, 32, 32], "size": [16, 16]}}})");
        atlas = Atlas::Read("bench", *json, {Pixels(64, 64)});
        atlas->Upload(app.Pages());
        SceneCamera& eye = world.Create("Eye").Add<SceneCamera>();
        eye.usage = "Battle";
        eye.Object().SetPosition({0, 10, 11});
        eye.Object().SetLocalAngles({-42, 0, 0});
        world.Create("Light").Add<SceneLighting>().light.sun = true;
        world.Create("Screen").Add<UICamera>();
        GameObject& root = world.Create("Hud");
        root.Add<UIRoot>();
        root.Add<UIPanel>();
        root.SetLayer(8);

        const content::ModelMaker maker("content");
        std::vector<Ptr<const Model>> cast;
        // Eight models are made once and shared, so each serves five of the 40 figures.
        for (const char* name : {"dovan", "fletta", "cressa", "tallo", "scrapling", "fluehound", "rosehead", "foldwing"})
            cast.push_back(std::make_shared<const Model>(maker.Make(name)));
        for (int i = 0; i < 40; ++i) {
            Figure& figure = Put(i, 40).Add<Figure>();
            figure.SetModel(cast[size_t(i) % cast.size()]);
            figure.GetAnimator().CrossFade("run1");
            figures.push_back(&figure);
        }
        // Odd places get a growing shape and even ones a particle system. Both loop, so the load
        // does not die away during a long measurement.
        for (int i = 0; i < 200; ++i) {
            GameObject& object = Put(i, 200);
            if (i % 2) {
                object.Add<GrowingShape>().loops = true;
            } else {
                auto& particles = object.Add<ParticleSystem>();
                particles.loops = true;
                particles.rate = 20;
            }
        }
        for (int i = 0; i < 60; ++i) {
            GameObject& hud = Follower(root, i, 60);
            // Three bars lie on one another in each gauge, which makes 180 sprites for the 60 of
            // them.
            for (const float width : {60.0f, 58.0f, 40.0f}) {
                UISprite& bar = Child(hud).Add<UISprite>();
                bar.SetAtlas(atlas);
                bar.SetSprite("bar");
                bar.SetSize(width, 8);
            }
        }
        for (int i = 0; i < 40; ++i) {
            UILabel& text = Child(Follower(root, i, 40)).Add<UILabel>();
            text.SetSize(100, 30);
            texts.push_back(&text);
        }
    }
    // This runs before the members are destroyed, while the application can still hand over what
    // the atlas needs for its release.
    ~FullScreen() { atlas->Release(app.Draw()); }

    /// The i-th of so many places on the field.
    GameObject& Put(int i, int count) {
        GameObject& object = world.Create("Thing");
        // Ten to a row, with the depth of a row fitted to the count so that every group covers
        // about the same field: 40 things stand in 4 rows 2 apart, 200 in 20 rows 0.4 apart, both
        // from z = -4.
        object.SetPosition({float(i % 10) * 1.2f - 5.4f, 0, float(i / 10) * 80 / float(count) - 4});
        return object;
    }
    GameObject& Child(GameObject& parent) {
        GameObject& object = world.Create("Part", &parent);
        object.SetLayer(8);
        return object;
    }
    GameObject& Follower(GameObject& root, int i, int count) {
        GameObject& object = Child(root);
        // The same grid as in Put, but 1.8 higher, so with a count of 40 these are over the
        // figures. The place in the world is kept, and Frame turns it into a place on the screen
        // each time.
        followers.push_back({&object, {float(i % 10) * 1.2f - 5.4f, 1.8f, float(i / 10) * 80 / float(count) - 4}});
        return object;
    }
    void Frame() {
        ++frames;
        // Each text changes once in 20 frames, and the index shifts its turn, so two of the 40
        // change in every frame instead of all at once.
        for (size_t i = 0; i < texts.size(); ++i)
            if ((frames + i) % 20 == 0) texts[i]->SetText(std::to_string(frames * 37 + i));
        // If Look fails, the followers stay where they were.
        if (sight.Look(world, 8))
            for (const auto& [object, place] : followers) object->SetPosition(sight.Place(place));
        app.Frame(0.016f);
    }

    // The application comes first because the world is taken from it, and it is also the last of
    // these to be destroyed.
    Application app;
    World& world = app.GetWorld();
    Ptr<Atlas> atlas;
    std::vector<Figure*> figures;
    std::vector<UILabel*> texts;
    std::vector<std::pair<GameObject*, Vec3>> followers;
    HudSight sight;
    size_t frames = 0;
};

/// `drawn` by an offscreen window; else everything is only made ready for a graphics card.
void FullBattleScreen(benchmark::State& state, bool drawn) {
    // The null renderer is made in both cases and outlives the screen, so the reference below
    // stays valid whichever is chosen.
    const std::unique_ptr<Renderer> nobody = MakeNullRenderer();
    Renderer& renderer = drawn ? Window::Open({.visible = false}).Draw() : *nobody;
    renderer.SetQuality({.smoothWhileMoving = !renderer.DrawsInSoftware()});  // as the game does
    FullScreen screen(renderer);
    for (int i = 0; i < 60; ++i) screen.Frame();
    const uint64_t before = allocations;
    for (auto _ : state) {
        screen.Frame();
        benchmark::DoNotOptimize(renderer.SizeOf({}));
    }
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    // Counted once after the timing: the calls collected for the scene's drawables, plus the
    // batches in each layer of the interface.
    std::vector<Drawable*> seen;
    for (const auto& root : screen.world.ActiveScene().Roots()) root->GetAllInChildren(seen);
    SceneItems items;
    size_t calls = SceneSystem::Collect(items, renderer, seen).size();
    for (const auto& layer : screen.app.Ui().Layers()) calls += layer.list.batches.size();
    state.counters["draw calls"] = double(calls);
}
BENCHMARK_CAPTURE(FullBattleScreen, undrawn, false)->Unit(benchmark::kMicrosecond);
// Wall-clock time is used since processor time would leave out any waiting for the graphics card.
BENCHMARK_CAPTURE(FullBattleScreen, drawn, true)->Unit(benchmark::kMillisecond)->UseRealTime();

/// What it costs that 30 fighters show as shapes, as those do who stand behind a tree. Frames with and without take turns, so that a busy
/// machine slows both.
void OutlinesOf30(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    Renderer& renderer = Window::Open({.visible = false}).Draw();
    renderer.SetQuality({.smoothWhileMoving = !renderer.DrawsInSoftware()});  // as the game does
    FullScreen screen(renderer);
    const auto frame = [&](bool outlined) {
        // The colour is set before the clock starts, so only the frame itself is timed. Figures 30
        // to 39 are never outlined.
        for (size_t i = 0; i < 30; ++i) screen.figures[i]->outline = outlined ? Color{0.86f, 0.34f, 0.26f, 1} : Color{0, 0, 0, 0};
        const Clock::time_point begin = Clock::now();
        screen.Frame();
        benchmark::DoNotOptimize(renderer.SizeOf({}));
        return std::chrono::duration<double, std::milli>(Clock::now() - begin).count();
    };
    // The warm-up alternates too, so that both kinds of frame have been drawn before the first is
    // measured.
    for (int i = 0; i < 60; ++i) frame(i % 2);
    double plain = 0, outlined = 0;
    for (auto _ : state) {
        // One iteration is a pair of frames, so the library's own time covers both, and the
        // counters tell them apart.
        plain += frame(false);
        outlined += frame(true);
    }
    state.counters["ms without"] = plain / double(state.iterations());
    state.counters["ms with"] = outlined / double(state.iterations());
    // With 5 ms without and 6 ms with outlines this gives (6 / 5 - 1) * 100 = 20.
    state.counters["% longer"] = (outlined / plain - 1) * 100;
}
BENCHMARK(OutlinesOf30)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
