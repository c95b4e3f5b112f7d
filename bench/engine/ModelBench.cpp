/*
 * Times animated figures at three depths: state machines alone, state machines with bone matrices,
 * and whole figures as objects of a world, drawn or not. The first two step a Crowd of players
 * directly; the last leaves the stepping to the world. They share one cast of models, made at the
 * first call of Cast.
 */
#include <benchmark/benchmark.h>

#include "engine/device/Window.h"
#include "engine/model/Figure.h"
#include "engine/model/Pose.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "tools/content/model/MakeModels.h"

using namespace engine;

namespace {

const std::vector<Ptr<const Model>>& Cast() {
    // Made once and kept until the program ends. Players hold bare pointers to these models, so
    // the list must outlive each Crowd. The path is relative, so the working directory has to
    // contain "content".
    static const std::vector<Ptr<const Model>> cast = [] {
        const content::ModelMaker maker("content");
        std::vector<Ptr<const Model>> made;
        for (const char* name : {"dovan", "fletta", "cressa", "tallo", "scrapling", "fluehound", "rosehead", "foldwing"})
            made.push_back(std::make_shared<const Model>(maker.Make(name)));
        return made;
    }();
    return cast;
}

/// Everybody does something, and now and then something else.
struct Crowd {
    std::vector<StatePlayer> players;
    int steps = 0;

    explicit Crowd(int count) {
        for (int i = 0; i < count; ++i) players.emplace_back(Cast()[size_t(i) % Cast().size()].get());
    }
    void Step() {
        static constexpr const char* States[] = {"attack1", "run1", "damage1", "stay1"};
        struct : AnimationListener {
        } nobody;
        ++steps;
        for (size_t i = 0; i < players.size(); ++i) {
            // Each player changes state every 50 steps, which is a second at 0.02, and the 7
            // staggers them: of 100 players two change in a step. Player 1 does so at step 43, to
            // (0 + 1) % 4, "run1", and at step 93 to "damage1".
            if ((size_t(steps) + i * 7) % 50 == 0) players[i].CrossFade(States[(size_t(steps) / 50 + i) % 4]);
            players[i].Step(0.02f);
            players[i].Tell(nobody);
        }
    }
};

void StepUndrawn(benchmark::State& state) {
    Crowd crowd(100);
    for (auto _ : state) crowd.Step();
}
BENCHMARK(StepUndrawn)->Unit(benchmark::kMicrosecond);

void StepAndPose(benchmark::State& state) {
    Crowd crowd(40);
    std::vector<Mat4> bones(MostBones);
    // Room for the largest model, used again for each player; a model with more than MostBones
    // bones would overrun it.
    BonePlace places[MostBones];
    for (auto _ : state) {
        crowd.Step();
        for (const StatePlayer& player : crowd.players) {
            PlaceBones(player, player.GetModel()->costumes[0], places);
            for (size_t b = 0; b < player.GetModel()->bones.size(); ++b) bones[b] = places[b].Matrix();
            benchmark::DoNotOptimize(bones.data());
        }
    }
}
BENCHMARK(StepAndPose)->Unit(benchmark::kMicrosecond);

/// As objects of a world, with the children that follow their bones; `drawn` by an offscreen window, shadows included.
void World40(benchmark::State& state, bool drawn) {
    World world;
    GameObject& eye = world.Create("eye");
    eye.SetPosition({0, 8, 12});
    eye.SetLocalAngles({-33, 0, 0});
    if (drawn) eye.Add<SceneCamera>();
    eye.Add<SceneLighting>().light.sun = true;
    for (int i = 0; i < 40; ++i) {
        GameObject& object = world.Create("figure");
        object.SetPosition({float(i % 8) * 1.5f - 5, 0, float(i / 8) * -1.5f});
        object.Add<Figure>().SetModel(Cast()[size_t(i) % Cast().size()]);
    }
    // Stays null when nothing is drawn; the continue in the loop keeps it from being used then.
    Renderer* renderer = drawn ? &Window::Open({.visible = false}).Draw() : nullptr;
    for (auto _ : state) {
        world.Step(0.016f);
        if (!drawn) continue;
        world.Service<SceneSystem>().Draw(*renderer);
        renderer->Present();
        benchmark::DoNotOptimize(renderer->SizeOf({}));
    }
}
BENCHMARK_CAPTURE(World40, undrawn, false)->Unit(benchmark::kMicrosecond);
// Wall time, since processor time leaves out what the thread spends waiting while a picture is
// drawn and presented.
BENCHMARK_CAPTURE(World40, drawn, true)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
