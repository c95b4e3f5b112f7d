// Where one can walk, and what stands in the way.

#include <algorithm>
#include <cmath>

#include "core/VantorHelper.h"
#include "tools/content/made/PlayWords.h"

namespace content {
namespace {

using namespace engine;

constexpr float Thick = 0.2f, High = 4;

/// Boxes [x, z, width, depth] and discs [x, z, radius], which together are the ground.
const PlayWord walk("walk", PlayWord::Place, [](const Json& said, Played& place) {
    constexpr float Around = 10, Width = 80, Depth = 60;  // of the floor, which is seen and shot at beyond the walls
    constexpr int Sides = 6;                              // boxes that make a disc, each turned a little further
    Thing walk{.name = "Walk"};
    const auto add = [&walk](Vec3 middle, float width, float depth, float turn = 0) {
        walk.Add({.name = "Area", .at = middle, .turn = turn, .layer = game::LayerNavMesh, .components = {Box(width, Thick, depth)}});
    };
    float west = 1e9f, east = -1e9f, north = 1e9f, south = -1e9f;
    for (const Json& area : said) {
        const bool isDisc = area.size() == 3;
        const Vec3 middle = Point(area, -Thick / 2);
        const float width = area[2].Float() * (isDisc ? 2 : 1), depth = isDisc ? width : area[3].Float();
        if (!isDisc) add(middle, width, depth);
        for (int i = 0; isDisc && i < Sides; ++i)
            add(middle, width * std::cos(Pi / 2 / Sides), width * std::sin(Pi / 2 / Sides), 180.0f / Sides * float(i));
        west = std::min(west, middle.x - width / 2);
        east = std::max(east, middle.x + width / 2);
        north = std::min(north, middle.z - depth / 2);
        south = std::max(south, middle.z + depth / 2);
    }
    const float left = std::min(-Width / 2, west - Around), right = std::max(Width / 2, east + Around);
    const float far = std::min(-Depth / 2, north - Around), near = std::max(Depth / 2, south + Around);
    place.thing.Add({.name = "Floor",
                     .at = {(left + right) / 2, -0.5f, (far + near) / 2},
                     .layer = game::LayerFloor,
                     .components = {Box(right - left, 1, near - far)}});
    place.thing.Add(std::move(walk));

    // What flies ends here.
    Thing& sides = place.thing.Add({.name = "Sides"});
    const float x = (west + east) / 2, z = (north + south) / 2, wide = east - west + 4, deep = south - north + 4;
    const auto wall = [&](const char* name, Vec3 at, float width, float depth) {
        sides.Add({.name = name, .at = at, .layer = game::LayerWall, .components = {Box(width, High, depth)}});
    };
    wall("North", {x, High / 2, north - 1}, wide, 2);
    wall("South", {x, High / 2, south + 1}, wide, 2);
    wall("West", {west - 1, High / 2, z}, 2, deep);
    wall("East", {east + 1, High / 2, z}, 2, deep);
});

/// "circle" [x, z, radius] or "box" [x, z, width, depth, turn].
const PlayWord blocked("blocked", PlayWord::Place, [](const Json& said, Played& place) {
    Thing& things = place.thing.Add({.name = "Things"});
    for (const Json& thing : said) {
        const Json &circle = thing["circle"], &box = thing["box"];
        const std::string round = Component("Collider", ",\"size\":[0," + Number(High) + ",0],\"radius\":" + Number(circle[2].Double()));
        things.Add({.name = "Thing",
                    .at = Point(thing.Has("circle") ? circle : box, High / 2),
                    .turn = box[4].Float(),
                    .layer = game::LayerWall,
                    .components = {thing.Has("circle") ? round : Box(box[2].Double(), High, box[3].Double())}});
    }
});

}  // namespace
}  // namespace content
