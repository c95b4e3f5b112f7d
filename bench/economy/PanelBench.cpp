/*
 * Times the renewal of a long resource list and the frames of a popup screen, inside a whole game
 * driven by a short script. Each benchmark opens its own gallery and puts its load in place before
 * the timed loop starts.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "bench/startup/Road.h"
#include "engine/object/Template.h"
#include "ui/UIPopupBase.h"
#include "ui/resource/UIGameResourceList.h"

using namespace game;

namespace {

/// The gallery of panels over the camp, with its purses and red dots.
class PanelGallery : public WholeGame {
public:
    PanelGallery() { Play("signin\nopen UIResourceGalleryPopup\nsleep 3"); }
    // Counts on the constructor's script having opened the popup, since the last popup is used
    // without a check.
    GameObject& Popup() const { return UIPopupBase::GetLastPopup()->Object(); }
};

/// As many panels of resources as ListBench has plain ones.
void RenewResourcePanels(benchmark::State& state) {
    constexpr size_t Count = 300;
    const PanelGallery gallery;
    UIGameResourceList& list = *gallery.Popup().GetInChildren<UIGameResourceList>();
    // Repeats the list's own sources in turn until there are 300: with 7 of them, entry 7 is
    // source 0 again. The list must start with at least one.
    GameResources many = Empty;
    while (many.size() < Count) many.push_back(list.Sources()[many.size() % list.Sources().size()]);
    // The first renewal with the new sources stays outside the timing; the loop then renews an
    // unchanged list.
    list.SetSourceList(many).Renew();
    for (auto _ : state) list.Renew();
}
BENCHMARK(RenewResourcePanels)->Unit(benchmark::kMillisecond);

/// Frames of a screen on which nothing happens: with 12 heroes and 40 effects, and without.
void ScreenWithFigures(benchmark::State& state) {
    constexpr int Viewers = 12, Effects = 40;
    PanelGallery gallery;
    std::string parts;
    const auto add = [&parts](int x, int y, const std::string& component) {
        parts += (parts.empty() ? "" : ",") + (R"({"name":"Part","position":[)" + std::to_string(x) + "," + std::to_string(y)) +
                 R"(,0],"components":[{"type":"UIWidget","width":100,"height":150},)" + component + "]}";
    };
    for (int i = 0; i < Viewers; ++i)
        add(i * 100 - 550, 100, R"({"type":"UIModelViewer","defaultActorType":)" + std::to_string(i + 1) + "}");
    for (int i = 0; i < Effects; ++i) add(i * 30 - 600, -150, R"({"type":"UIEffectSpawn","prefabPath":"Effect/Ui/RewardGlow"})");
    const auto crowd = Template::Read(Json::Parse(R"({"name":"Crowd","children":[)" + parts + "]}"), "Crowd");
    // The crowd is read in both cases, but only argument 1 puts it on the screen.
    if (state.range(0)) crowd->Instantiate(gallery.Popup().GetWorld(), &gallery.Popup());
    gallery.DrawOneOf(100);
    // These frames let the new figures settle before the count of allocations is taken.
    for (int i = 0; i < 300; ++i) gallery.Frame();
    gallery.DrawOneOf(1);
    const uint64_t before = allocations;
    for (auto _ : state) gallery.Frame();
    state.counters["allocations a frame"] = double(allocations - before) / double(state.iterations());
}
BENCHMARK(ScreenWithFigures)->ArgName("figures")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(60);

}  // namespace
