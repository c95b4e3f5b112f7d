#pragma once

#include "engine/base/Triangulate.h"
#include "engine/render/Renderer.h"

namespace engine {

/// A sheet of thick paper: the colour runs from foot to top, the cut edge is lighter.
struct PaperSheet {
    Outline outline;
    std::vector<Outline> holes;
    Color foot, top, edge;
    float thickness = 0.05f;
    float glow = 0, grain = 0.35f;
    float footAt = 0, topAt = 0;  // heights of the two colours; equal: the outline's own
};

/// Adds the sheet to a mesh. It stands upright in the plane z = 0 and is seen from +z; its back is left out.
void AddSheet(MeshData& mesh, const PaperSheet& sheet, const Mat4& place);

/// A quad in the plane z = 0 around its middle, with the whole of a picture on it.
void AddQuad(MeshData& mesh, Vec2 size, Color color, const Mat4& place);

/// A spot of light or smoke that always faces the camera.
void AddSpot(MeshData& mesh, Vec3 place, Vec2 size, Color color);

}  // namespace engine
