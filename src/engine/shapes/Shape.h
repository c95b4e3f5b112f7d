#pragma once

#include <string_view>

#include "engine/base/Func.h"
#include "engine/render/Renderer.h"

namespace engine {

class Json;

/// What a vertex takes over from its material.
struct ShapeSurface {
    uint32_t color = 0xFFFFFFFF;
    std::array<uint8_t, 4> surface{};  // glow, grain, shine, as in Vertex
};
using ShapeSurfaces = Func<ShapeSurface(std::string_view material)>;

/// Where a shape stands: its "at", "rot" (degrees about y, x, z in this order) and "scale".
Mat4 ShapePlace(const Json& shape);
/// The same place on the other side of the body: x turned round.
Mat4 Mirrored(const Mat4& place);

/// Adds one carved, turned or cut thing to a mesh: a box, cylinder, cone, sphere, lathe or plate, as content/look/figures.json
/// describes them. Everything solid in the game is made of these.
///
/// Throws with the shape's kind or material when there is none such.
void AddShape(MeshData& mesh, const Json& shape, const Mat4& place, const ShapeSurfaces& surfaces, uint8_t bone = 0);

}  // namespace engine
