/*
 * Holds the fast Overlap, Sweep and Raycast against answers found in another way. Thousands of
 * random pairs go through a slow distance measure whose sign tells whether they touch, and a table
 * of rays has its distances and normals worked out by hand. All of it rests on one form of shape:
 * a turned box with half sizes, grown by a radius, where zero half sizes leave a ball and a zero
 * radius leaves sharp edges.
 */
#include "engine/physics/Shape.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

using namespace engine;

namespace {

class Dice {
public:
    // Both ends can come up, so a size drawn from 0 may be exactly 0.
    float operator()(float from, float to) { return from + (to - from) * float(random()) / float(random.max()); }
    Vec3 Point(float reach) { return {(*this)(-reach, reach), (*this)(-reach, reach), (*this)(-reach, reach)}; }
    /// A box, ball, capsule or something between, some of them flat.
    Shape Any() {
        const Vec3 middle = Point(3);
        // Adding 2 to a y between -1 and 1 keeps it at 1 or more, so the axis never has length
        // zero when it is normalised.
        const Quat turn = AxisAngle(Normalized(Point(1) + Vec3{0, 2, 0}), (*this)(0, 360));
        Shape shape = Shape::Box(middle, {(*this)(0, 2), (*this)(0, 2), (*this)(0, 2)}, turn);
        switch (random() % 4) {
            case 0:
                return Shape::Sphere(middle, (*this)(0.1f, 2));
            case 1:
                return Shape::Capsule(middle, (*this)(0.1f, 1), (*this)(1, 4));
            case 2:
                shape.half.y = 0;
                return shape;
            default:
                // Half of these boxes stay sharp, so rounded and sharp ones are both met.
                shape.radius = random() % 2 ? (*this)(0, 1) : 0;
                return shape;
        }
    }

private:
    // The fixed seed makes a run repeatable: the index printed by a failure leads to the same pair
    // again.
    std::mt19937 random{7};
};

/// Slow and plain: from the one to the other's nearest point and back, until nothing changes.
double Gap(const Shape& a, const Shape& b) {
    struct Point {
        double x, y, z;
    };
    // Clamping along each axis by itself gives the nearest point because the axes stand at right
    // angles and have length 1.
    const auto nearest = [](const Shape& s, Point p) {
        const double d[] = {p.x - double(s.center.x), p.y - double(s.center.y), p.z - double(s.center.z)};
        Point at{double(s.center.x), double(s.center.y), double(s.center.z)};
        const std::pair<Vec3, float> axes[] = {{s.x, s.half.x}, {s.y, s.half.y}, {s.z, s.half.z}};
        for (const auto& [axis, half] : axes) {
            const double along =
                std::clamp(d[0] * double(axis.x) + d[1] * double(axis.y) + d[2] * double(axis.z), -double(half), double(half));
            at = {at.x + along * double(axis.x), at.y + along * double(axis.y), at.z + along * double(axis.z)};
        }
        return at;
    };
    Point on{double(a.center.x), double(a.center.y), double(a.center.z)}, other{};
    double gap = 1e9, before;
    do {
        before = gap;
        // Each round goes to b and back to a, and leaves the pair in other and on. Eight rounds
        // between two checks keep a slow approach from being taken for the end.
        for (int i = 0; i < 8; ++i) on = nearest(a, other = nearest(b, on));
        gap = std::hypot(on.x - other.x, on.y - other.y, on.z - other.z);
    } while (before - gap > 1e-7);
    return gap - double(a.radius) - double(b.radius);
}

}  // namespace

TEST(Shape, OverlapsExactlyWhatItTouches) {
    Dice dice;
    int touching = 0;
    for (int i = 0; i < 2000; ++i) {
        const Shape a = dice.Any(), b = dice.Any();
        const double gap = Gap(a, b);
        if (std::abs(gap) < 0.005) continue;  // the slow way isn't that exact
        touching += gap < 0;
        ASSERT_EQ(Overlap(a, b), gap < 0) << i << ": " << gap;
    }
    // Without enough touching pairs the comparison could pass on shapes that are merely far apart.
    EXPECT_GT(touching, 200);
}

TEST(Shape, StopsWhereItFirstTouches) {
    Dice dice;
    int touched = 0;
    for (int i = 0; i < 2000; ++i) {
        Shape moving = dice.Any();
        const Shape still = dice.Any();
        // Aimed up to 1.5 beside the other's centre on each axis, so that many sweeps hit, some
        // graze and some miss.
        const Vec3 from = moving.center, way = Normalized(still.center + dice.Point(1.5f) - from);
        const bool isInside = Gap(moving, still) < -0.005;
        Touch touch;
        const bool met = Sweep(moving, way, 20, still, touch);
        // Walks the way in small steps to see that nothing was passed through before the reported
        // distance. A start inside has distance 0, so the bound is -0.02 and no step is taken.
        for (float along = 0; along < (met ? touch.distance - 0.02f : 20); along += 0.05f) {
            moving.center = from + way * along;
            ASSERT_GT(Gap(moving, still), -0.005) << i << " went through at " << along;
            // A miss has the whole 20 to walk, so its steps are 0.25 instead of 0.05.
            if (!met) along += 0.2f;
        }
        if (!met) continue;
        ++touched;
        if (isInside) ASSERT_EQ(touch.distance, 0) << i;
        moving.center = from + way * touch.distance;
        if (!isInside) ASSERT_NEAR(Gap(moving, still), 0, 0.01) << i;
        // A ball of radius 0 is a point, so this measures how far the reported point is from the
        // still shape's surface.
        if (!isInside) ASSERT_NEAR(Gap(Shape::Sphere(touch.point, 0), still), 0, 0.01) << i;
    }
    EXPECT_GT(touched, 800);
}

TEST(Shape, RaysMeetSurfacesFromOutside) {
    // Turned a quarter about y, the half length 4 lies along x: from -9 the ray meets the face at
    // -4 after 5, while at z = 1.5 it passes the half width of 1.
    const Quat turned = AxisAngle({0, 1, 0}, 90);
    // A ray that starts inside misses, whereas a sweep that starts inside reports distance 0. A
    // capsule's height counts its round ends: 2 high around y = 1 it reaches from 0 to 2, so from
    // y = 9 its head is met after 7.
    const struct {
        const char* what;
        Shape shape;
        Vec3 from, way;
        float distance;  // below 0: missed
        Vec3 normal;
    } cases[] = {
        {"the floor, from above", Shape::Box({0, -0.5f, 0}, {50, 0.5f, 50}), {3, 100, 4}, {0, -1, 0}, 100, {0, 1, 0}},
        {"a turned box's long side", Shape::Box({0, 0, 0}, {1, 1, 4}, turned), {-9, 0, 0.5f}, {1, 0, 0}, 5, {-1, 0, 0}},
        {"beside it", Shape::Box({0, 0, 0}, {1, 1, 4}, turned), {-9, 0, 1.5f}, {1, 0, 0}, -1, {}},
        {"from inside", Shape::Box({0, 0, 0}, {1, 1, 1}), {0, 0, 0}, {1, 0, 0}, -1, {}},
        {"behind", Shape::Sphere({0, 0, 0}, 1), {0, 0, 5}, {0, 0, 1}, -1, {}},
        {"a body's side", Shape::Capsule({0, 1, 0}, 0.5f, 2), {0, 1, 5}, {0, 0, -1}, 4.5f, {0, 0, 1}},
        {"a body's foot", Shape::Capsule({0, 1, 0}, 0.5f, 2), {0, 0, 5}, {0, 0, -1}, 5, {0, -1, 0}},
        {"a body's head, from above", Shape::Capsule({0, 1, 0}, 0.5f, 2), {0, 9, 0}, {0, -1, 0}, 7, {0, 1, 0}},
        {"a ball", Shape::Sphere({0, 0, 0}, 1), {0, 0, 5}, {0, 0, -1}, 4, {0, 0, 1}},
        {"a rounded box", {{}, {1, 1, 1}, 1}, {0, 9, 0}, {0, -1, 0}, 7, {0, 1, 0}},
    };
    for (const auto& c : cases) {
        Touch touch;
        const bool met = Raycast(c.from, c.way, 200, c.shape, touch);
        ASSERT_EQ(met, c.distance >= 0) << c.what;
        if (!met) continue;
        EXPECT_NEAR(touch.distance, c.distance, 1e-3) << c.what;
        EXPECT_LT(Length(touch.normal - c.normal), 1e-3) << c.what;
        // Comes last because it hands in the same touch again, whose values are checked above.
        EXPECT_FALSE(Raycast(c.from, c.way, c.distance - 0.1f, c.shape, touch)) << c.what << " lies too far";
    }
}
