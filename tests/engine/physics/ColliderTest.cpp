/*
 * Checks that ray casts, overlaps, sweeps and area contacts answer from what the objects in a
 * World are at that moment. Each test fills a World of its own with balls of radius 0.5, and the
 * order in which it makes them is their age, which settles ties. Most answers are read back
 * through a ray from the origin along +x, so a ball is moved off the axis or onto it to vanish or
 * appear.
 */
#include "engine/physics/Collider.h"

#include <gtest/gtest.h>

#include "engine/object/World.h"

using namespace engine;

namespace {

// Objects take a layer's number, queries take a mask with that bit set: layer 10 is asked for as 1
// << 10.
constexpr int Body = 10, Wall = 14;
constexpr uint32_t Bodies = 1 << Body, Walls = 1 << Wall;

class ColliderTest : public testing::Test {
protected:
    Collider& Ball(Vec3 position, int layer = Body, GameObject* parent = nullptr) {
        GameObject& object = world.Create("Ball", parent);
        object.SetLayer(layer);
        object.SetLocalPosition(position);
        Collider& made = object.Add<Collider>();
        made.Set({}, {}, 0.5f);
        return made;
    }
    // The span's length is what limits the answer, so most must not exceed the 8 places behind it.
    std::vector<Collider*> Met(uint32_t layers, size_t most = 8) {
        CollisionHit hits[8];
        const size_t count = collisions.Raycast({0, 0, 0}, {1, 0, 0}, 100, layers, std::span(hits, most));
        std::vector<Collider*> met;
        for (size_t i = 0; i < count; ++i) met.push_back(hits[i].collider);
        return met;
    }
    using All = std::vector<Collider*>;

    World world;
    // Must stand after world, since members are initialised in the order of their declaration.
    Collisions& collisions = world.Service<Collisions>();
};

TEST_F(ColliderTest, AnswersByDistanceThenAgeAndKeepsTheFirst) {
    Collider &far = Ball({9, 0, 0}), &twin = Ball({5, 0, 0}), &wall = Ball({3, 0, 0}, Wall), &other = Ball({5, 0, 0}),
             &near = Ball({2, 0, 0});
    EXPECT_EQ(Met(Bodies), (All{&near, &twin, &other, &far}));
    EXPECT_EQ(Met(Bodies | Walls), (All{&near, &wall, &twin, &other, &far}));
    // With room for two, the nearest two stay, not the two oldest, which would be far and twin.
    EXPECT_EQ(Met(Bodies, 2), (All{&near, &twin}));

    Collider* found[3];
    // The sphere takes in all five balls, but the count stops at the three places given.
    ASSERT_EQ(collisions.Overlap(Shape::Sphere({4, 0, 0}, 20), Walls | Bodies, found), 3u);
    EXPECT_EQ((All{found, found + 3}), (All{&far, &twin, &wall})) << "by age, whatever the layer";
}

TEST_F(ColliderTest, SeesEverythingWhereAndWhatItIsNow) {
    GameObject& cart = world.Create("Cart");
    Collider &loaded = Ball({5, 0, 0}, Body, &cart), &doomed = Ball({8, 0, 0});
    EXPECT_EQ(Met(Bodies), (All{&loaded, &doomed}));
    cart.SetPosition({0, 0, 7});
    EXPECT_EQ(Met(Bodies), All{&doomed});
    // A quarter turn about y carries the child's local (5, 0, 0) to (0, 0, -5), so with the cart
    // at (3, 0, 5) it lies at (3, 0, 0), now before doomed at 8.
    cart.SetLocalAngles({0, 90, 0});
    cart.SetPosition({3, 0, 5});
    EXPECT_EQ(Met(Bodies), (All{&loaded, &doomed})) << "turned, it lies ahead";
    loaded.Object().SetLayer(Wall);
    EXPECT_EQ(Met(Bodies), All{&doomed});
    EXPECT_EQ(Met(Walls), All{&loaded});
    // Switching off the parent is enough to take the child's collider out of the answers.
    cart.SetActive(false);
    EXPECT_EQ(Met(Walls), All{});
    doomed.Object().Destroy();
    EXPECT_EQ(Met(Bodies), All{}) << "gone from the moment on, not from the frame's end";
}

TEST_F(ColliderTest, GrowsWithItsObject) {
    Collider& ball = Ball({5, 0, 0});
    ball.Object().SetLocalScale(3);
    CollisionHit hit;
    ASSERT_TRUE(collisions.Raycast({}, {1, 0, 0}, 100, Bodies, hit));
    // Scale 3 makes the radius 1.5, so the surface is met at 5 - 1.5.
    EXPECT_NEAR(hit.distance, 3.5f, 1e-4);
}

TEST_F(ColliderTest, SweepsMeetWhatTheyOverlapFromTheStart) {
    // The box reaches 0.5 to the side: far is 0.4 beyond that and within its radius, beside is 1.0
    // beyond it and missed.
    Collider &far = Ball({4, 0, 0.9f}), &around = Ball({0, 0, 0}), &beside = Ball({4, 0, 1.5f});
    CollisionHit hits[4];
    ASSERT_EQ(collisions.Sweep(Shape::Box({}, {0.1f, 1, 0.5f}), {1, 0, 0}, 10, Bodies, hits), 2u);
    EXPECT_EQ(hits[0].collider, &around);
    EXPECT_EQ(hits[0].distance, 0);
    EXPECT_EQ(hits[1].collider, &far);
    EXPECT_NE(hits[1].collider, &beside);
    // The ball's surface at 0.4 off its centre lies sqrt(0.25 - 0.16) = 0.3 before it, which gives
    // 4 - 0.1 - 0.3 = 3.6.
    EXPECT_NEAR(hits[1].distance, 4 - 0.1f - std::sqrt(0.25f - 0.16f), 1e-3);
}

TEST_F(ColliderTest, AreasTellOfWhoComesAndGoes) {
    Contacts contacts;
    // Entered and Left tell the difference to the look before, so every change needs a new look
    // before they are read.
    const auto look = [&] { contacts.Update(collisions, Shape::Sphere({0, 0, 0}, 2), Bodies); };
    const auto list = [](std::span<const Ref<Collider>> all) {
        All list;
        for (const auto& one : all) list.push_back(one.Get());
        return list;
    };
    Collider &first = Ball({0, 0, 0}), &second = Ball({1, 0, 0}), &third = Ball({9, 0, 0});
    look();
    EXPECT_EQ(list(contacts.Entered()), (All{&first, &second})) << "also who was there before the area";
    third.Object().SetPosition({0, 0, 1});
    second.Object().SetPosition({0, 0, 5});
    look();
    EXPECT_EQ(list(contacts.Entered()), All{&third});
    EXPECT_EQ(list(contacts.Left()), All{&second});
    EXPECT_EQ(list(contacts.Inside()), (All{&first, &third}));
    // A destroyed collider drops out of Inside without being told in Left, so nobody may wait
    // there for it.
    first.Object().Destroy();
    world.Sweep();
    look();
    EXPECT_EQ(list(contacts.Left()), All{});
    EXPECT_EQ(list(contacts.Inside()), All{&third});
}

}  // namespace
