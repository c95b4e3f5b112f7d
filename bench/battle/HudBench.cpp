/*
 * Times frames of a battle with 100 fighters, to show what bars, damage numbers and pooled effects
 * add to them. Each benchmark builds a Crowd on a null renderer, changes something in it and then
 * runs the application's Frame. An argument of 0 or 1 chooses between a plainer counterpart and
 * the full feature, so the two results are meant to be read side by side. Those that report
 * allocations run in first, so that the count covers steady frames and not the start.
 */
#include <benchmark/benchmark.h>

#include "battle/rules/actor/ActorManager.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/hud/ActorHud.h"
#include "battle/show/hud/HudRoot.h"
#include "bench/Allocations.h"
#include "core/ResourceManager.h"
#include "data/tables/BattleTables.h"
#include "engine/app/Application.h"
#include "engine/json/Json.h"
#include "engine/object/Template.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "tests/battle/Fighter.h"
#include "ui/UILoader.h"

using namespace game;

namespace {

/// 100 fighters before a camera, with the interface's templates as the game draws them.
struct Crowd {
    static constexpr int Count = 100;

    explicit Crowd(bool hasHud) {
        // The caches and the loader outlive a Crowd, and the library may call a benchmark function
        // several times, so each Crowd starts by emptying both.
        UILoader::ClearCache();
        EffectLoader::ClearCache();
        AssetLoader<const Template>::load = [](const String& path) -> Ptr<const Template> {
            const char* text =
                path == "ui/prefab/ActorHud"
                    ?
                    R"({"name":"ActorHud","layer":8,"components":[{"type":"ActorHud","all":"all:UIWidget","bar":"all/bar:UIHpBar",
                        "labelName":"all/name:UILabel"}],"children":[{"name":"all","components":[{"type":"UIWidget"}],"children":[
                        {"name":"bar","components":[{"type":"UIHpBar","width":96,"height":14}]},
                        {"name":"name","components":[{"type":"UILabel","width":300,"height":24}]}]}]})"
                    : path == "ui/prefab/FloatingText"
                          ? R"({"name":"Text","layer":8,"components":[{"type":"FloatingText"},{"type":"UILabel","width":400,"height":60}]})"
                      : path == "Effect/Spark"
                          ? R"({"name":"Spark","components":[{"type":"GrowingShape","time":2.4},{"type":"ParticleSystem","burst":6,"life":[2,2]}]})"
                          : nullptr;
            // A path other than the three above gives null, without an attempt to parse.
            return text ? Template::Read(Json::Parse(text), path) : nullptr;
        };
        SceneCamera& eye = world.Create("Eye").Add<SceneCamera>();
        eye.usage = "Battle";
        eye.Object().SetPosition({0, 16, 16});
        eye.Object().SetLocalAngles({-45, 0, 0});
        world.Create("Screen").Add<UICamera>();
        GameObject& interface = world.Create("Interface");
        interface.Add<UIRoot>();
        interface.SetLayer(8);
        root = &world.Create("Hud", &interface);
        root->SetLayer(8);
        root->Add<UIPanel>();
        DamageTextSkinTable::Instance().datas = {{true, "enemy_normaldmg", {}, {}}};
        if (hasHud) hud = &root->Add<HudRoot>();
        for (int i = 0; i < Count; ++i) {
            Fighter& one = world.Create("Fighter").Add<Fighter>();
            // A grid of ten by ten, one unit apart and centred on the origin: fighter 37 stands at
            // x = 7 - 4.5 = 2.5 and z = 3 - 4.5 = -1.5.
            one.Object().SetPosition({float(i % 10) - 4.5f, 0, float(i / 10) - 4.5f});
            one.TeamFlag = TeamFlagType::Blue;
            one.FixedMaxHp = 1000;
            one.SetCurHp(700);
            ActorManager::Instance().Add(one);
            if (hasHud) hud->Attach(one);
            fighters.push_back(&one);
        }
    }
    ~Crowd() {
        // The members are destroyed only after this body, so the application still exists here.
        // The loader is static and would otherwise go on serving these templates after the Crowd
        // is gone.
        AssetLoader<const Template>::load = nullptr;
        DamageTextSkinTable::Forget();
    }
    // Raises the fighter's own damage event and takes no health itself. The index wraps: blow 250
    // reaches fighter 50 with an amount of 350. It must not be negative, or the cast would make a
    // huge index of the remainder.
    void Strike(int i) {
        DamageInfo blow;
        blow.amount = 100 + i;
        blow.hitType = 2;
        fighters[size_t(i % Count)]->Events().Damaged(*fighters[size_t(i % Count)], blow);
    }

    // Members are built in this order and destroyed in reverse: the application needs the
    // renderer, and the world belongs to the application.
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
    World& world = app.GetWorld();
    GameObject* root = nullptr;
    HudRoot* hud = nullptr;
    std::vector<Fighter*> fighters;
};

/// 100 bars that follow their fighters, and 100 numbers a second; beside as many plain pictures, moved.
void FollowAHundred(benchmark::State& state) {
    const bool hasHud = state.range(0);
    Crowd crowd(hasHud);
    std::vector<UISprite*> plain;
    // Two pictures for each fighter match its bar and its number. With the HUD the condition fails
    // at once and none are made.
    for (int i = 0; i < 2 * Crowd::Count && !hasHud; ++i) {
        GameObject& object = crowd.world.Create("Plain", crowd.root);
        object.SetLayer(8);
        plain.push_back(&object.Add<UISprite>());
    }
    HudSight sight;
    int frame = 0;
    const auto step = [&] {
        ++frame;
        if (hasHud) {
            // Five blows on every third frame make 100 a second at 60 frames. Frame 3 strikes
            // fighters 15 to 19, frame 6 strikes 30 to 34, and after 60 frames each fighter has
            // been struck once.
            for (int i = 0; i < 5; ++i)
                if (frame % 3 == 0) crowd.Strike(frame * 5 + i);
        } else if (sight.Look(crowd.world, 8)) {
            // Place is used only after Look has succeeded in this frame. Pictures 100 to 199 wrap
            // round to the same fighters as the first hundred.
            for (size_t i = 0; i < plain.size(); ++i)
                plain[i]->Object().SetPosition(sight.Place(crowd.fighters[i % crowd.fighters.size()]->Position()));
        }
        crowd.app.Frame(1 / 60.0f);
    };
    // Two seconds of frames go by first, so that what is allocated only at the start stays out of
    // the count.
    for (int i = 0; i < 120; ++i) step();
    const uint64_t before = allocations;
    for (auto _ : state) step();
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    size_t calls = 0;
    for (const auto& layer : crowd.app.Ui().Layers()) calls += layer.list.batches.size();
    state.counters["draw calls"] = double(calls);
}
BENCHMARK(FollowAHundred)->ArgName("hud")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// All in one frame.
void AThousandBlows(benchmark::State& state) {
    Crowd crowd(state.range(0));
    for (auto _ : state) {
        // Ten blows for each fighter, all before a single frame has to deal with them.
        for (int i = 0; i < 1000; ++i) crowd.Strike(i);
        crowd.app.Frame(1 / 60.0f);
        state.PauseTiming();
        for (int i = 0; i < 200; ++i) crowd.app.Frame(1 / 60.0f);  // the numbers rise and go
        state.ResumeTiming();
    }
}
// The count is fixed because the library would otherwise choose it by the timed part alone, and
// the 200 untimed frames of each round would make the run very long.
BENCHMARK(AThousandBlows)->ArgName("hud")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(20);

/// 200 a second, each of which lasts for two and a half; or their objects alone, taken and put back.
void TwoHundredEffectsASecond(benchmark::State& state) {
    const bool live = state.range(0);
    Crowd crowd(false);
    const Ptr<const Template> spark = EffectLoader::LoadPrefab("Effect/Spark");
    std::vector<GameObject*> taken;
    int frame = 0;
    const auto step = [&] {
        for (int i = 0; i < (++frame % 3 == 0 ? 4 : 3); ++i) {
            if (live) {
                EffectLoader::SpawnPoolingEffectByPrefab(spark);
                continue;
            }
            taken.push_back(ResourceManager::Instance().Spawn(spark));
            // Up to 500 objects stay out, which is 200 a second times 2.5 seconds. Beyond that the
            // oldest goes back for each new one.
            if (taken.size() <= 500) continue;
            ResourceManager::Despawn(taken.front());
            taken.erase(taken.begin());
        }
        crowd.app.Frame(1 / 60.0f);
    };
    // Five seconds are twice the life of an effect, so as many end as begin by the time the
    // counting starts.
    for (int i = 0; i < 300; ++i) step();
    const uint64_t before = allocations;
    for (auto _ : state) step();
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(TwoHundredEffectsASecond)->ArgName("live")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
