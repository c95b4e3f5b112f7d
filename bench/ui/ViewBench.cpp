/*
 * Measures what the player waits for between screens: changing kept views, opening a popup, a
 * frame at rest, and the power of heroes. Screens prepares two hidden views from one template,
 * hands them to the ViewLoader, pushes the first and lets frames pass until it stands. Changes
 * through the loader and through UIPopupBase are then set beside the bare work on the objects,
 * which shows what the management itself costs. HeroPower needs no screen and works on heroes
 * alone.
 */
#include <benchmark/benchmark.h>

#include "account/hero/ActorPower.h"
#include "data/RewardRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UIPanel.h"
#include "tests/battle/BattleRunner.h"
#include "ui/LoadingScreen.h"
#include "ui/UILoader.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"
#include "ui/WideScreenAlignedObject.h"

namespace game {
namespace {

struct BenchParam : ViewParam {};
class BenchView : public ViewBaseEx<BenchParam> {
    COMPONENT(BenchView, ViewBaseEx<BenchParam>)
public:
    // The return type is qualified because within this class the plain name means this method.
    game::ViewType ViewType() const override { return type; }
    // A field, since one class stands in for two screens. It has to be set before the loader gets
    // the view, which otherwise answers NoView.
    game::ViewType type = game::ViewType::NoView;
};
class BenchPopup : public UIPopupBase {
    COMPONENT(BenchPopup, UIPopupBase)
};
MEMBERS(BenchView)
MEMBERS(BenchPopup)

std::string Widgets(int count) {
    std::string text;
    for (int i = 0; i < count; ++i) text += std::string(i ? "," : "") + R"({"name":"Part","components":[{"type":"UIWidget","width":30}]})";
    return text;
}

/// A root with two screens of 200 widgets each, and a popup of 30 panels.
struct Screens {
    Screens() {
        // The cache and the loading screen are static and outlive a Screens, so each one starts by
        // resetting them.
        UILoader::ClearCache();
        LoadingScreen::Reset();
        AssetLoader<const Template>::load = [](const String& path) -> Ptr<const Template> {
            // A path that ends in View gets the screen, ui/popup/Bench gets the popup, and any
            // other gets null.
            const bool isView = path.ends_with("View");
            if (!isView && path != "ui/popup/Bench") return nullptr;
            std::string panels;
            // 30 panels with 5 widgets each: with its root the popup has 181 objects.
            for (int i = 0; i < 30; ++i)
                panels +=
                    std::string(i ? "," : "") + R"({"name":"Panel","components":[{"type":"UIPanel"}],"children":[)" + Widgets(5) + "]}";
            const std::string root = isView ? R"({"name":"View","components":[{"type":"BenchView"}],"children":[)" + Widgets(200) + "]}"
                                            : R"({"name":"Popup","components":[{"type":"BenchPopup"}],"children":[)" + panels + "]}";
            return Template::Read(Json::Parse(root), path);
        };
        // Comes after the loader is set, because it is the loader that makes this template.
        popup = LoadAsset<const Template>("ui/popup/Bench");
        const auto root =
            Template::Read(Json::Parse(R"({"name":"Root","layer":8,"components":[{"type":"UIRoot"},{"type":"ViewRoot"}]})"), "root");
        GameObject& made = root->Instantiate(app.GetWorld());
        app.GetWorld().Create("camera").Add<UICamera>();
        const Ptr<const Template> screen = LoadAsset<const Template>("ui/prefab/View");
        for (const ViewType type : {ViewType::HeroView, ViewType::BagView}) {
            auto* view = screen->Instantiate(app.GetWorld(), &made).Get<BenchView>();
            view->type = type;
            // Both views begin hidden. Which of them is shown is left to the Push below.
            view->Object().SetActive(false);
            ViewLoader::Instance().SetViewInstanceForce(*view);
            // The order is relied upon later: index 0 is the HeroView, index 1 the BagView.
            views.push_back(view);
        }
        ViewLoader::Instance().Push(ViewType::HeroView, std::make_shared<BenchParam>());
        // 20 frames of 0.016 seconds give the first change about a third of a second to finish
        // before anything is timed.
        Frames(20);
    }
    ~Screens() {
        AssetLoader<const Template>::load = nullptr;
        // The list of popups is static, so it is emptied here, while the world of those popups
        // still exists.
        UIPopupBase::Popups().clear();
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) app.Frame(0.016f);
    }

    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
    Ptr<const Template> popup;
    std::vector<BenchView*> views;
};

// From one kept screen to another, and back: through the loader, and by merely switching the objects.
void ChangeKeptViews(benchmark::State& state) {
    Screens screens;
    ViewLoader& loader = ViewLoader::Instance();
    for (auto _ : state) {
        // An iteration is two changes, there and back, so it ends on the screen where it began and
        // can be repeated.
        loader.Push(ViewType::BagView, std::make_shared<BenchParam>());
        loader.BackToPrev();
    }
    // If the changes were not completed, the times would mean nothing, so the run is marked as
    // failed.
    if (loader.CurrentViewType() != ViewType::HeroView) state.SkipWithError("the loader was still busy");
}
void SwitchObjects(benchmark::State& state) {
    Screens screens;
    for (auto _ : state)
        for (const int shown : {1, 0}) {
            // The first turn hides view 0 and shows view 1, the second does the reverse. That
            // makes two changes, as in ChangeKeptViews.
            screens.views[size_t(1 - shown)]->Object().SetActive(false);
            screens.views[size_t(shown)]->Object().SetActive(true);
        }
}
BENCHMARK(ChangeKeptViews)->Unit(benchmark::kMicrosecond);
BENCHMARK(SwitchObjects)->Unit(benchmark::kMicrosecond);

// A popup with 30 panels, opened and closed, and its template made and destroyed.
void OpenPopup(benchmark::State& state) {
    Screens screens;
    for (auto _ : state) {
        UIPopupBase::Show<BenchPopup>("Ui/Popup/Bench");
        UIPopupBase::ForceDestroyAllPopup();
        // Swept here and in InstancePopup alike, so both times include getting rid of the objects.
        screens.app.GetWorld().Sweep();
    }
}
void InstancePopup(benchmark::State& state) {
    Screens screens;
    for (auto _ : state) {
        screens.popup->Instantiate(screens.app.GetWorld()).Destroy();
        screens.app.GetWorld().Sweep();
    }
}
BENCHMARK(OpenPopup)->Unit(benchmark::kMicrosecond);
BENCHMARK(InstancePopup)->Unit(benchmark::kMicrosecond);

// A screen of 300 widgets at rest under five cameras: plain, and with all of them aligned to the window and 50 tweens.
void IdleFrame(benchmark::State& state) {
    Screens screens;
    World& world = screens.app.GetWorld();
    // The masks are 2, 4, 8 and 16. With the camera that Screens made, there are five.
    for (int i = 0; i < 4; ++i) world.Create("camera").Add<UICamera>().mask = 2 << i;
    for (int i = 0; i < 300; ++i) {
        // The parent is the view that was pushed, so the widgets belong to the screen in front.
        GameObject& object = world.Create("widget", &screens.views[0]->Object());
        object.Add<UIWidget>();
        if (state.range(0)) object.Add<WideScreenAlignedObject>();
        // A million seconds is more than eleven days, so no tween ends during the measurement. Its
        // callback does nothing, which leaves the cost of running it.
        if (state.range(0) && i < 50) world.GetTweens().Run(&object, 0, 1, {.seconds = 1e6f}, [](float) {});
    }
    // What new objects cost in their first frames is over before the loop begins.
    screens.Frames(3);
    for (auto _ : state) screens.Frames(1);
}
BENCHMARK(IdleFrame)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// The battle power that the top bar shows at each change of screen, of one hero and of 300.
void HeroPower(benchmark::State& state) {
    const BattleContent content;
    std::vector<Ptr<ActorSchema>> heroes;
    for (int i = 0; i < int(state.range(0)); ++i) {
        const auto hero = std::make_shared<ActorSchema>();
        hero->race = i % 12 + 1;
        hero->level = 40;
        heroes.push_back(hero);
    }
    // The time covers the whole group: with 300 heroes, 600 microseconds would be 2 for each.
    for (auto _ : state)
        for (const auto& hero : heroes) benchmark::DoNotOptimize(ActorPower::current->CalcActorBattlePower(*hero, {}));
}
BENCHMARK(HeroPower)->Arg(1)->Arg(300)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
