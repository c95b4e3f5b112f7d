/*
 * Builds walkable meshes from a square field of two triangles and asks them for paths, nearest
 * points, edges and rays. Obstacles are added, moved and removed between the questions, and the
 * answers must follow at once. Expected places keep a walker's radius of about 0.3 from the
 * field's rim and from obstacles, and the tolerances leave room for an inexact outline.
 */
#include "engine/navigation/NavMesh.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

/// 20 by 20 around the origin, at a height that may rise along x.
std::vector<NavMesh::Triangle> Field(float slope = 0) {
    const Vec3 a{-10, -10 * slope, -10}, b{-10, -10 * slope, 10}, c{10, 10 * slope, 10}, d{10, 10 * slope, -10};
    // Both triangles run the same way round, so that (b - a) x (c - a) points up, (0, 400, 0) on
    // flat ground. Swapping two corners would turn a face down.
    return {{a, b, c}, {a, c, d}};
}
/// Across the middle, with a gap of 2 at the far end.
constexpr NavMesh::Obstacle Wall{{0, 1, -1}, {0.25f, 1, 9}};

TEST(NavMesh, APathGoesStraightOverOpenGroundAndBendsAroundAWall) {
    NavMesh mesh(Field());
    NavPath path;
    ASSERT_TRUE(mesh.FindPath({-5, 0, 0}, {5, 0, 0}, path));
    EXPECT_EQ(path.status, NavPathStatus::Complete);
    ASSERT_EQ(path.corners.size(), 2u);
    EXPECT_LT(Length(path.corners[1] - Vec3{5, 0, 0}), 0.15f);

    // The wall's centre is at z = -1 and it reaches 9 to each side, from -10 to 8, which leaves 8
    // to 10 open.
    const uint32_t wall = mesh.AddObstacle(Wall);
    ASSERT_TRUE(mesh.FindPath({-5, 0, 0}, {5, 0, 0}, path));
    EXPECT_EQ(path.status, NavPathStatus::Complete);
    ASSERT_GE(path.corners.size(), 3u);
    EXPECT_GT(path.corners[1].z, 8.05f) << "it rounds the end of the wall, a walker's radius away";
    EXPECT_LT(path.corners[1].z, 8.8f);

    // Reaching from -11 to 11, it now sticks out of the field on both sides. A partial path still
    // counts as found and ends on the near side.
    mesh.MoveObstacle(wall, {{0, 1, 0}, {0.25f, 1, 11}});
    ASSERT_TRUE(mesh.FindPath({-5, 0, 0}, {5, 0, 0}, path));
    EXPECT_EQ(path.status, NavPathStatus::Partial) << "no gap is left";
    EXPECT_LT(path.corners.back().x, 0);

    mesh.RemoveObstacle(wall);
    ASSERT_TRUE(mesh.FindPath({-5, 0, 0}, {5, 0, 0}, path));
    EXPECT_EQ(path.corners.size(), 2u);
    EXPECT_FALSE(mesh.FindPath({-5, 0, 0}, {15, 0, 0}, path)) << "far off the mesh";
    EXPECT_EQ(path.status, NavPathStatus::Invalid);
}

TEST(NavMesh, AWrittenMeshServesTheSameGroundAndNoOther) {
    NavMesh first(Field());
    first.AddObstacle(Wall);
    const std::string bytes = first.Write();
    NavPath built, read;
    ASSERT_TRUE(first.FindPath({-5, 0, 0}, {5, 0, 0}, built));

    NavMesh again(Field());
    // The bytes fit only the ground they were written for, obstacles included.
    EXPECT_FALSE(again.Read(bytes)) << "the wall is missing";
    const uint32_t wall = again.AddObstacle(Wall);
    EXPECT_FALSE(again.Read(std::string_view(bytes).substr(0, bytes.size() - 8))) << "torn off";
    // The refused attempts before must have left the mesh fit to read the right bytes.
    ASSERT_TRUE(again.Read(bytes));
    ASSERT_TRUE(again.FindPath({-5, 0, 0}, {5, 0, 0}, read));
    EXPECT_EQ(read.corners, built.corners);
    again.RemoveObstacle(wall);
    ASSERT_TRUE(again.FindPath({-5, 0, 0}, {5, 0, 0}, read));
    EXPECT_EQ(read.corners.size(), 2u) << "what changes later is built as ever";
}

TEST(NavMesh, TheNearestPointIsFoundFromAnywhere) {
    NavMesh mesh(Field());
    mesh.AddObstacle({{4, 1, 4}, {0, 1, 0}, 0, 2});
    struct {
        Vec3 from;
        float range;
        bool found;
        Vec3 point;
    } cases[] = {
        {{3, 0, -3}, 1, true, {3, 0, -3}},     {{14, 0, 0}, 2, false, {}},
        {{14, 0, 0}, 5, true, {9.7f, 0, 0}},   {{1e6f, 0, 0}, 3.4028235e38f, true, {9.7f, 0, 0}},
        {{5.5f, 0, 4}, 3, true, {6.3f, 0, 4}},  // out of the round hole by the shortest way
    };
    // 9.7 is the rim at 10 less the walker's radius. From 14 that is 4.3 away, out of reach for a
    // range of 2 but not for 5. The largest float as a range must work too, although its square is
    // infinite. The hole's radius of 2 around x = 4 grows to 2.3, hence 6.3.
    for (const auto& c : cases) {
        NavHit hit;
        ASSERT_EQ(mesh.FindNearest(c.from, c.range, hit), c.found) << c.from.x;
        if (c.found) EXPECT_LT(Length(hit.position - c.point), 0.25f) << c.from.x << ": " << hit.position.x << " " << hit.position.z;
    }
}

TEST(NavMesh, EdgesAndRaysTellWhereTheGroundEnds) {
    NavMesh mesh(Field());
    mesh.AddObstacle(Wall);
    NavHit hit;
    ASSERT_TRUE(mesh.FindClosestEdge({-1, 0, 0}, hit));
    EXPECT_NEAR(hit.distance, 0.45f, 0.12f);  // 1 less half the wall and the walker's radius
    EXPECT_LT(hit.normal.x, -0.99f);
    const Vec3 rim = hit.position;
    // The distance is 0 here, so the normal can't come from the line between the two points.
    ASSERT_TRUE(mesh.FindClosestEdge(rim, hit));
    EXPECT_LT(hit.normal.x, -0.9f) << "also from the very edge it points back onto the mesh";

    // True means that the ray was stopped, at the wall's side of -0.25 less the radius. The ray
    // further down ends before the wall and gives false.
    EXPECT_TRUE(mesh.Raycast({-5, 0, 0}, {5, 0, 0}, hit));
    EXPECT_NEAR(hit.position.x, -0.55f, 0.12f);
    EXPECT_LT(hit.normal.x, -0.99f);
    EXPECT_FALSE(mesh.Raycast({-5, 0, 0}, {-2, 0, 5}, hit));
}

TEST(NavMesh, FollowsTheHeightOfTheGround) {
    NavMesh mesh(Field(0.5f));
    NavPath path;
    ASSERT_TRUE(mesh.FindPath({-8, -4, 0}, {8, 4, 0}, path));
    EXPECT_EQ(path.status, NavPathStatus::Complete);
    EXPECT_NEAR(path.corners.back().y, 4, 0.3f);
    NavMesh cliff(Field(2));
    // A rise of 2 on 1 is about 63 degrees, while the 0.5 above is about 27.
    EXPECT_FALSE(cliff.FindPath({0, 0, 0}, {1, 2, 0}, path)) << "too steep to stand on";
}

}  // namespace
}  // namespace engine
