/*
 * Times drawing through the renderer of a window that is not shown: an interface of many sprites,
 * and whole places with their casts. Both draw into a target of 1280 by 720 and end each pass with
 * a Finish, since a drawing call may return before the picture is done. Real time is measured,
 * because processor time would leave out the waiting.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/device/Window.h"
#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/PlaceLook.h"
#include "engine/scenery/Scenery.h"
#include "tools/content/scenery/Cast.h"

using namespace engine;

namespace {

constexpr int Width = 1280, Height = 720;

// Asked for again at each use; targets made through one call are drawn to through another, so each
// call has to give the same renderer.
Renderer& Draw() { return Window::Open({.visible = false}).Draw(); }

/// Waits until a picture is drawn, as a window's swap would: one pixel that needs it is drawn and read.
class Finish {
public:
    explicit Finish(Target picture) {
        // One quad over the whole pixel with the whole picture on it, in opaque white so that
        // colours stay as they are.
        list.vertices = {{0, 0, 0, 0, ~0u}, {1, 0, 1, 0, ~0u}, {1, 1, 1, 1, ~0u}, {0, 1, 0, 1, ~0u}};
        list.size = {1, 1};
        list.batches = {{Draw().TextureOf(picture), UiShader::Picture, {}, {}, 0, 4, nullptr}};
    }
    // Gives back its own pixel only. The picture belongs to the caller and must last as long as
    // the object is called.
    ~Finish() { Draw().Release(pixel); }
    void operator()() {
        Draw().DrawUi(pixel, list);
        // Reading the pixel back is what forces the wait: it cannot be known until the picture it
        // samples is drawn.
        benchmark::DoNotOptimize(Draw().Capture(pixel));
    }

private:
    Target pixel = Draw().CreateTarget(1, 1);
    UiList list;
};

/// 2,000 sprites, the quads of 300 labels of 12 letters and 20 clipped panels.
void BM_InterfaceOf2000Sprites(benchmark::State& state) {
    Renderer& draw = Draw();
    const Target target = draw.CreateTarget(Width, Height);
    Pixels atlas(256, 256);
    std::fill(atlas.data.begin(), atlas.data.end(), uint8_t(200));
    const Texture texture = draw.CreateTexture(atlas);
    Finish finish(target);
    UiList list;
    for (auto _ : state) {
        // The list is filled again in each pass, so the time covers building the quads as well as
        // drawing them.
        list.Clear();
        const auto quad = [&](float x, float y, float w, float h) {
            const uint32_t color = Color{1, 1, 1, 0.8f}.Packed();
            list.vertices.insert(list.vertices.end(),
                                 {{x, y, 0, 0, color}, {x + w, y, 1, 0, color}, {x + w, y + h, 1, 1, color}, {x, y + h, 0, 1, color}});
        };
        // Panels stand in a grid of 5 by 4, each 256 by 180, which fills the target exactly.
        for (int panel = 0; panel < 20; ++panel) {
            const uint32_t first = uint32_t(list.vertices.size());
            const float left = float(panel % 5) * 256, top = float(panel / 5) * 180;
            // Ten rows of ten. The last row reaches from 162 to 179 and is cut by the panel's clip
            // at 175.
            for (int i = 0; i < 100; ++i) quad(left + float(i % 10) * 25, top + float(i / 10) * 18, 24, 17);
            for (int i = 0; i < 15 * 12; ++i) quad(left + float(i % 12) * 9, top + float(i / 12) * 12, 8, 11);
            // One batch a panel with (100 + 180) * 4 = 1,120 vertices, so the second panel starts
            // at vertex 1,120.
            list.batches.push_back(
                {texture, UiShader::Picture, {left, top, 250, 175}, {0, 8}, first, uint32_t(list.vertices.size()) - first, nullptr});
        }
        draw.DrawUi(target, list);
        finish();
    }
    draw.Release(texture);
    draw.Release(target);
}
BENCHMARK(BM_InterfaceOf2000Sprites)->Unit(benchmark::kMillisecond)->UseRealTime();

/// A frame of a place; `still`: under a resting camera, `blooms`: its lights spill over.
void BM_Place(benchmark::State& state, const char* name, bool still, bool blooms) {
    Renderer& draw = Draw();
    const auto places = Json::Load("content/look/places.json"), things = Json::Load("content/look/figures.json");
    // The paths are relative to the working folder. This has to come before the files are used, as
    // they are dereferenced below without another check.
    if (!places || !things) return state.SkipWithError("run it from the project's folder");
    const Scenery scenery(draw, (*places)[name], *things);
    const PlaceLook look((*places)[name]);
    const Target target = draw.CreateTarget(Width, Height);
    Finish finish(target);
    SceneView view;
    view.camera = look.Camera(float(Width) / Height);
    if (blooms) view.camera.effects.bloom = {0.75f, 2.5f, 0.5f};
    view.light = look.Light();
    const content::ModelMaker maker("content");
    const content::Cast cast(draw, maker, (*places)[name]["cast"]);
    // A copy, because the cast's items are added to it.
    std::vector<DrawItem> items = scenery.Items();
    items.insert(items.end(), cast.Items().begin(), cast.Items().end());
    view.items = items;
    view.stillCamera = still;
    draw.SetQuality({.smoothWhileMoving = !draw.DrawsInSoftware()});        // as the client does
    for (int i = 0; i < 10; ++i) draw.DrawScene(target, view, look.grade);  // until shaders are made, and what stands is kept
    // Waits for the warm-up frames, or their remaining work would fall into the first timed one.
    finish();
    for (auto _ : state) {
        draw.DrawScene(target, view, look.grade);
        finish();
    }
    draw.Release(target);
}
// The first name is only a label; the values after it are the place's key, `still` and `blooms`.
BENCHMARK_CAPTURE(BM_Place, camp_resting, "camp", true, false)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(BM_Place, camp_moving, "camp", false, false)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(BM_Place, battle_resting, "battle", true, false)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(BM_Place, battle_moving, "battle", false, false)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(BM_Place, login_resting, "login", true, false)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(BM_Place, login_moving, "login", false, false)->Unit(benchmark::kMillisecond)->UseRealTime();
// Differs from camp_resting in the bloom alone, so the gap between the two is what bloom costs.
BENCHMARK_CAPTURE(BM_Place, camp_resting_with_bloom, "camp", true, true)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
