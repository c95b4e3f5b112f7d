/*
 * Appends paper sheets, flat pictures and camera-facing spots to a mesh that may already hold
 * others. New indices therefore count from the number of vertices found on entry, which has to be
 * read before anything is added. A sheet is built from a triangulated front and a strip of cut
 * edge around its outline and holes.
 */
#include "engine/scenery/PaperSheet.h"

#include "engine/render/Renderer.h"

#include <algorithm>

namespace engine {
namespace {

uint8_t Share(float v) { return uint8_t(Clamp01(v) * 255 + 0.5f); }

}  // namespace

void AddSheet(MeshData& mesh, const PaperSheet& sheet, const Mat4& place) {
    // Fewer than three points enclose nothing, so nothing is added.
    if (sheet.outline.size() < 3) return;
    float foot = sheet.footAt, top = sheet.topAt;
    if (foot == top) {
        const auto [low, high] = std::minmax_element(sheet.outline.begin(), sheet.outline.end(), [](Vec2 a, Vec2 b) { return a.y < b.y; });
        foot = low->y;
        top = high->y;
    }
    const float half = sheet.thickness / 2;
    const std::array<uint8_t, 4> surface{Share(sheet.glow), Share(sheet.grain), 0, 0};
    const auto add = [&](Vec2 p, float z, Vec3 normal, uint32_t color) {
        mesh.vertices.push_back({place.Point({p.x, p.y, z}), Normalized(place.Direction(normal)), color, {}, {}, {255, 0, 0, 0}, surface});
    };

    const uint32_t first = uint32_t(mesh.vertices.size());
    const auto front = [&](const Outline& points) {
        for (const Vec2 p : points)
            add(p, half, {0, 0, 1}, Lerp(sheet.foot, sheet.top, Clamp01((p.y - foot) / std::max(top - foot, 1e-4f))).Packed());
    };
    // The outline goes first and then the holes in their order, because the indices from
    // Triangulate are used as counting the points that way.
    front(sheet.outline);
    for (const Outline& hole : sheet.holes) front(hole);
    for (const uint32_t index : Triangulate(sheet.outline, sheet.holes)) mesh.indices.push_back(first + index);

    const uint32_t edge = sheet.edge.Packed();
    const auto cut = [&](const Outline& points, bool hole) {
        // An outline has to run with positive area and a hole with negative; otherwise the ends of
        // each piece are swapped, so that the normal points away from the paper.
        const bool turned = (SignedArea(points) > 0) == hole;  // the paper lies on the left of each piece
        for (size_t i = 0; i < points.size(); ++i) {
            Vec2 a = points[i], b = points[(i + 1) % points.size()];
            if (turned) std::swap(a, b);
            const Vec3 normal = Normalized(Vec3{b.y - a.y, a.x - b.x, 0});
            // Each piece gets four vertices of its own, since neighbours differ in their normals.
            const uint32_t corner = uint32_t(mesh.vertices.size());
            add(a, -half, normal, edge);
            add(b, -half, normal, edge);
            add(b, half, normal, edge);
            add(a, half, normal, edge);
            for (const uint32_t k : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.indices.push_back(corner + k);
        }
    };
    cut(sheet.outline, false);
    for (const Outline& hole : sheet.holes) cut(hole, true);
}

void AddQuad(MeshData& mesh, Vec2 size, Color color, const Mat4& place) {
    const uint32_t first = uint32_t(mesh.vertices.size());
    const Vec3 normal = Normalized(place.Direction({0, 0, 1}));
    // The picture's y runs down and the quad's up, so y 1 belongs to the lower corners.
    for (const Vec2 c : {Vec2{0, 1}, {1, 1}, {1, 0}, {0, 0}})
        mesh.vertices.push_back(
            {place.Point({(c.x - 0.5f) * size.x, (0.5f - c.y) * size.y, 0}), normal, color.Packed(), c, {}, {255, 0, 0, 0}, {}});
    for (const uint32_t k : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.indices.push_back(first + k);
}

void AddSpot(MeshData& mesh, Vec3 place, Vec2 size, Color color) {
    const uint32_t first = uint32_t(mesh.vertices.size());
    // All four vertices share one place; the offset of each corner travels where other vertices
    // keep their normal, so it must not be normalized.
    for (const Vec2 c : {Vec2{0, 1}, {1, 1}, {1, 0}, {0, 0}})
        mesh.vertices.push_back({place, {(c.x - 0.5f) * size.x, (0.5f - c.y) * size.y, 0}, color.Packed(), c, {}, {255, 0, 0, 0}, {}});
    for (const uint32_t k : {0u, 1u, 2u, 0u, 2u, 3u}) mesh.indices.push_back(first + k);
}

}  // namespace engine
