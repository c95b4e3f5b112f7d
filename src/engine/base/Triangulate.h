#pragma once

#include <span>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

using Outline = std::vector<Vec2>;

/// Twice the area; positive when the points run counter-clockwise (y up).
float SignedArea(std::span<const Vec2> points);

/// Cuts an area with holes into counter-clockwise triangles, three indexes each. Indexes count through the outline first, then
/// through the holes in their order. The points may run either way round; an outline that crosses itself is filled roughly.
std::vector<uint32_t> Triangulate(std::span<const Vec2> outline, std::span<const Outline> holes = {});

}  // namespace engine
