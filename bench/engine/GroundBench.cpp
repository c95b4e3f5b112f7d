/*
 * Times collision queries and navigation queries under movement. Two benchmarks build the same
 * yard of wandering bodies: one puts its questions to the world's collision service, the other
 * tests shapes one by one, which gives the service a plain loop to be judged against. The third
 * works on a bare navigation mesh with obstacles and needs no world. Places are drawn anew for
 * nearly each question, and results go through DoNotOptimize or into kept objects.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/navigation/NavMesh.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/scenery/Outlines.h"

using namespace engine;

namespace {

// Masks with one bit for a layer: 1 << 10 fits the layer 10 that Yard gives its bodies, 1 << 13
// the layer 13 of its floor. Whoever changes a layer there must change the mask here.
constexpr uint32_t Bodies = 1 << 10, Floors = 1 << 13;
constexpr float Half = 15;

/// A hundred bodies that walk about on a floor of 25 pieces.
struct Yard {
    World world;
    std::vector<Collider*> bodies;
    Chance chance{5};

    Yard() {
        // Centres run from -12 to 12 in steps of 6, the width of a piece, so the floor reaches
        // from -15 to 15, which is Half. Piece 7 lies at x = 0, z = -6.
        for (int i = 0; i < 25; ++i) Add(13, {float(i % 5) * 6 - 12, -0.5f, float(i / 5) * 6 - 12}).Set({}, {6, 1, 6}, 0);
        for (int i = 0; i < 100; ++i) {
            bodies.push_back(&Add(10, Somewhere()));
            // The centre is at 0.9, half the height of 1.8, which puts the feet at the object's
            // own place on the ground.
            bodies.back()->SetCapsule({0, 0.9f, 0}, 0.5f, 1.8f);
        }
    }
    Collider& Add(int layer, Vec3 place) {
        GameObject& object = world.Create("Thing");
        object.SetLayer(layer);
        object.SetPosition(place);
        return object.Add<Collider>();
    }
    Vec3 Somewhere() { return {chance.Around(Half), 0, chance.Around(Half)}; }
    void Walk() {
        for (Collider* body : bodies)
            body->Object().SetPosition(body->Object().Position() + Vec3{chance.Around(0.1f), 0, chance.Around(0.1f)});
    }
};

/// What a busy step asks: 100 shots, 300 heights and 50 areas, while everybody moves.
void AskCollisions(benchmark::State& state) {
    Yard yard;
    const Collisions& collisions = yard.world.Service<Collisions>();
    std::vector<Contacts> areas(50);
    std::vector<Vec3> places;
    for (size_t i = 0; i < areas.size(); ++i) places.push_back(yard.Somewhere());
    // Bodies move before anything is asked, so the service has to answer for changed places in
    // each step.
    const auto step = [&] {
        yard.Walk();
        CollisionHit hits[32];
        for (int i = 0; i < 100; ++i)
            benchmark::DoNotOptimize(collisions.Sweep(Shape::Box(yard.Somewhere(), {0.5f, 5, 0.5f}), {0, 0, 1}, 0.3f, Bodies, hits));
        // From 100 above, a ray of 200 meets the floor halfway. One hit is wanted, and the first
        // slot of the sweep's array takes it.
        for (int i = 0; i < 300; ++i)
            benchmark::DoNotOptimize(collisions.Raycast(yard.Somewhere() + Vec3{0, 100, 0}, {0, -1, 0}, 200, Floors, hits[0]));
        // Each area keeps its Contacts and its place from step to step; what changes between two
        // updates is the bodies.
        for (size_t i = 0; i < areas.size(); ++i) areas[i].Update(collisions, Shape::Capsule(places[i], 2, 10), Bodies);
    };
    // Steps before the count begins, so that memory taken once, while buffers grow, isn't charged
    // to the measured steps.
    for (int i = 0; i < 200; ++i) step();
    const uint64_t before = allocations;
    for (auto _ : state) step();
    state.counters["allocations a step"] = double(allocations - before) / double(state.iterations());
}
BENCHMARK(AskCollisions)->Unit(benchmark::kMicrosecond);

/// The same questions put to every shape in turn, without the order of the answers.
void AskEveryShape(benchmark::State& state) {
    Yard yard;
    const auto count = [&](auto test) {
        int met = 0;
        for (const Collider* body : yard.bodies) met += test(body->GetShape());
        benchmark::DoNotOptimize(met);
    };
    for (auto _ : state) {
        yard.Walk();
        Touch touch;
        for (int i = 0; i < 100; ++i)
            count([&, moving = Shape::Box(yard.Somewhere(), {0.5f, 5, 0.5f})](const Shape& s) {
                return Sweep(moving, {0, 0, 1}, 0.3f, s, touch);
            });
        for (int i = 0; i < 300; ++i)
            count([&, from = yard.Somewhere() + Vec3{0, 100, 0}](const Shape& s) { return Raycast(from, {0, -1, 0}, 200, s, touch); });
        for (int i = 0; i < 50; ++i) count([area = Shape::Capsule(yard.Somewhere(), 2, 10)](const Shape& s) { return Overlap(area, s); });
    }
}
BENCHMARK(AskEveryShape)->Unit(benchmark::kMicrosecond);

/// 100 paths, nearest points and edges among obstacles, of which the second argument says how many move before each round.
void AskTheWay(benchmark::State& state) {
    const Vec3 a{-Half, 0, -Half}, b{-Half, 0, Half}, c{Half, 0, Half}, d{Half, 0, -Half};
    // Two triangles that share the edge from a to c and together make a square of 30 by 30.
    NavMesh mesh({{a, b, c}, {a, c, d}});
    Chance chance(9);
    // Stays one unit inside the border, within 14 of the middle.
    const auto somewhere = [&] { return Vec3{chance.Around(Half - 1), 0, chance.Around(Half - 1)}; };
    const auto crate = [&] { return NavMesh::Obstacle{somewhere(), {0.8f, 1, 0.8f}, chance() * 90, 0}; };
    std::vector<uint32_t> crates;
    for (int i = 0; i < state.range(0); ++i) crates.push_back(mesh.AddObstacle(crate()));
    NavPath path;
    NavHit hit;
    for (auto _ : state) {
        // Moves the first crates of the list, so the second argument must not be greater than the
        // first.
        for (int i = 0; i < state.range(1); ++i) mesh.MoveObstacle(crates[size_t(i)], crate());
        for (int i = 0; i < 100; ++i) {
            benchmark::DoNotOptimize(mesh.FindPath(somewhere(), somewhere(), path));
            benchmark::DoNotOptimize(mesh.FindNearest(somewhere(), 3, hit));
            benchmark::DoNotOptimize(mesh.FindClosestEdge(somewhere(), hit));
        }
    }
}
// A bare mesh, 20 obstacles at rest, and the same 20 all moved before each round. The last two
// differ by the cost of moving.
BENCHMARK(AskTheWay)->ArgNames({"obstacles", "moving"})->Args({0, 0})->Args({20, 0})->Args({20, 20})->Unit(benchmark::kMicrosecond);

}  // namespace
