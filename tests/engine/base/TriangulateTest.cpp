/*
 * Triangulates walls, windows, leaves and crowns and checks the result by its area. ExpectFilled
 * adds up the triangles and compares the sum with the outline less its holes: overlaps would make
 * it too large, gaps too small.
 */
#include <gtest/gtest.h>

#include "engine/base/Triangulate.h"
#include "engine/scenery/Outlines.h"

using namespace engine;

namespace {

/// Every triangle must run counter-clockwise, keep out of the holes, and all together must fill the area once.
void ExpectFilled(const Outline& outline, const std::vector<Outline>& holes) {
    // Triangles refer to one numbering that runs through the outline first and then through the
    // holes in their order.
    std::vector<Vec2> points = outline;
    float area = std::abs(SignedArea(outline));
    for (const Outline& hole : holes) {
        points.insert(points.end(), hole.begin(), hole.end());
        area -= std::abs(SignedArea(hole));
    }
    float sum = 0;
    const std::vector<uint32_t> triangles = Triangulate(outline, holes);
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const Vec2 a = points[triangles[i]], b = points[triangles[i + 1]], c = points[triangles[i + 2]];
        const float part = SignedArea(std::vector<Vec2>{a, b, c});
        EXPECT_GE(part, 0);
        sum += part;
        // The middle of a sliver can fall onto the edge of a hole by rounding, so its place says
        // nothing.
        if (part < 1e-4f) continue;
        for (const Outline& hole : holes) EXPECT_FALSE(Contains(hole, (a + b + c) * (1 / 3.0f)));
    }
    EXPECT_NEAR(sum, area, area * 1e-4f);
}

Outline Box(float x0, float y0, float x1, float y1) { return {{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}}; }

}  // namespace

TEST(Triangulate, FillsAreasWithHolesOnceWhicheverWayTheyRun) {
    // The same wall with its corners in reverse order; the triangles must still run
    // counter-clockwise.
    const Outline wall = Box(-13, -1, 13, 8.6f), turned(wall.rbegin(), wall.rend());
    std::vector<Outline> windows, grid;
    for (int i = -2; i <= 2; ++i) windows.push_back(Arch({float(i) * 2.75f, 2}, 1.25f, 2.9f));
    // Twelve squares in rows and columns share many coordinates, which puts corners of different
    // holes on one line.
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 4; ++x) grid.push_back(Box(float(x) * 2 - 4, float(y) * 2, float(x) * 2 - 3, float(y) * 2 + 1));
    ExpectFilled(wall, {});
    ExpectFilled(wall, windows);
    ExpectFilled(turned, windows);
    ExpectFilled(wall, grid);
    Chance chance(5);
    for (int i = 0; i < 20; ++i) {
        std::vector<Outline> leaves;
        // 1.256 is about a fifth of a full turn, so the five leaves stand evenly on a circle of
        // radius 0.8.
        for (int k = 0; k < 5; ++k)
            leaves.push_back(LeafHole(Vec2{exact::Cos(float(k) * 1.256f), exact::Sin(float(k) * 1.256f)} * 0.8f, chance() * 6, 0.15f));
        ExpectFilled(Crown(chance, 4, 3, 12), leaves);
        ExpectFilled(Spruce(chance, 5, 3, 6), {});
    }
}
