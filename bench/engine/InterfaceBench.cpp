/*
 * Times frames of a crowded interface without a graphics device. Each benchmark builds its own
 * Screen, which owns a null renderer, the application and a world full of panels, sprites, labels
 * and colliders, and then runs frames while nothing changes, while tweens run, while panels move
 * or while texts change. The last one picks at moving points instead of running frames. Three of
 * them end in Report, which needs the allocation count read after the Screen was built.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/app/Application.h"
#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"

using namespace engine;

namespace {

/// 20 clipped panels with 100 sprites and 15 labels each, every label over sprites.
struct Screen {
    Screen() {
        const auto json = Json::Parse(
            R"({"pages": ["a"], "sprites": {"tile": {"page": 0, "at": [0, 0, 32, 32], "size": [16, 16], "border": [4, 4, 4, 4]}}})");
        atlas = Atlas::Read("bench", *json, {Pixels(64, 64)});
        atlas->Upload(app.Pages());
        GameObject& root = world.Create("root");
        root.Add<UIRoot>();
        root.SetLayer(8);
        world.Create("camera").Add<UICamera>();
        for (int p = 0; p < 20; ++p) {
            // Five columns 250 apart and four rows 175 apart, a little more than the clip of 240
            // by 170. Panel 7 lands at x = 0, y = -85.
            GameObject& object = Child(root, p % 5 * 250 - 500, p / 5 * 175 - 260);
            UIPanel& panel = object.Add<UIPanel>();
            panel.SetDepth(p);
            panel.SetClips(true);
            panel.SetClip({}, {240, 170});
            panels.push_back(&object);
            for (int i = 0; i < 100; ++i) {
                UISprite& sprite = Child(object, i % 10 * 24 - 108, i / 10 * 17 - 76).Add<UISprite>();
                sprite.SetAtlas(atlas);
                sprite.SetSprite("tile");
                sprite.SetSize(22, 15);
                colliders.push_back(&sprite.Object().Add<UICollider>());
                // Lets 0, 7, 14 and so on to 98 through: 15 labels a panel, 300 on the screen.
                if (i % 7) continue;
                UILabel& label = Child(sprite.Object(), 0, 0).Add<UILabel>();
                label.SetSize(100, 20);
                label.SetDepth(1);
                label.SetText("Lantern " + std::to_string(i));
                labels.push_back(&label);
            }
        }
        // The first frames have everything to build; they run here to keep that out of the
        // measurements.
        Frame();
        Frame();
    }
    // Members are still alive while this body runs, so the atlas can be released through the
    // application's renderer.
    ~Screen() { atlas->Release(app.Draw()); }

    GameObject& Child(GameObject& parent, int x, int y) {
        GameObject& object = world.Create("part", &parent);
        object.SetLayer(8);
        object.SetLocalPosition({float(x), float(y), 0});
        return object;
    }
    void Frame() { app.Frame(0.016f); }

    // The order of these members matters: the application is built on the renderer and the world
    // comes from the application. Destruction goes the other way round.
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
    World& world = app.GetWorld();
    Ptr<Atlas> atlas;
    std::vector<GameObject*> panels;
    std::vector<UILabel*> labels;
    std::vector<UICollider*> colliders;
};

// The allocations are divided by the number of iterations, while the batches are those of the
// first layer as the last frame left it.
void Report(benchmark::State& state, Screen& screen, uint64_t before) {
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    state.counters["batches"] = double(screen.app.Ui().Layers()[0].list.batches.size());
}

void IdleScreen(benchmark::State& state) {
    Screen screen;
    const uint64_t before = allocations;
    for (auto _ : state) screen.Frame();
    Report(state, screen, before);
}
BENCHMARK(IdleScreen)->Unit(benchmark::kMicrosecond);

void ScreenWithTweens(benchmark::State& state) {  // 50 pictures that breathe, on the same screen
    Screen screen;
    for (size_t i = 0; i < 50; ++i) {
        // Every 40th of 2,000 colliders, which spreads the 50 over the panels: number 3 is
        // collider 120, the sprite 20 of panel 1. The collider sits on the sprite's own object,
        // hence the way through Object().
        UIWidget* widget = screen.colliders[i * 40]->Object().widget;
        screen.world.GetTweens().Run(nullptr, 0.5f, 1, {.seconds = 0.7f, .times = 0, .thereAndBack = true},
                                     [widget](float alpha) { widget->SetAlpha(alpha); });
    }
    // Lets the new tweens have a frame before allocations are counted.
    screen.Frame();
    const uint64_t before = allocations;
    for (auto _ : state) screen.Frame();
    Report(state, screen, before);
}
BENCHMARK(ScreenWithTweens)->Unit(benchmark::kMicrosecond);

void ScrollingScreen(benchmark::State& state) {
    Screen screen;
    const uint64_t before = allocations;
    float y = 0;
    for (auto _ : state) {
        // Runs up to 51 and starts again at 0, so the panels have a new place in each frame.
        y = y > 50 ? 0 : y + 1;
        for (GameObject* panel : screen.panels) panel->SetLocalPosition({panel->LocalPosition().x, y, 0});
        screen.Frame();
    }
    Report(state, screen, before);
}
BENCHMARK(ScrollingScreen)->Unit(benchmark::kMicrosecond);

void CountingLabels(benchmark::State& state) {  // 300 numbers that change each frame
    Screen screen;
    int n = 0;
    for (auto _ : state) {
        // The number goes on across labels and frames: 1 to 300 in the first, 301 to 600 in the
        // second. No label gets the text it already has.
        for (UILabel* label : screen.labels) label->SetText(std::to_string(++n));
        screen.Frame();
    }
}
BENCHMARK(CountingLabels)->Unit(benchmark::kMicrosecond);

void Picking(benchmark::State& state) {  // among 2,000
    Screen screen;
    float x = 0;
    // Wanders to the right in steps of 0.01 and jumps back to 0.1 once past 0.9, so that one point
    // isn't asked over and over.
    for (auto _ : state) benchmark::DoNotOptimize(screen.app.Ui().Pick({x = x > 0.9f ? 0.1f : x + 0.01f, 0.5f}));
}
BENCHMARK(Picking)->Unit(benchmark::kMicrosecond);

}  // namespace
