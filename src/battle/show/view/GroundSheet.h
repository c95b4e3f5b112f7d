/*
 * Gathers coloured triangles in one see-through mesh that takes no light, shadow or fog and shows
 * from both sides. The constructor gets the mesh from the scene's items, and the shapes append
 * their corners and indices to it. The sheet keeps a bare pointer, so it is meant for use within
 * one collecting of items.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "battle/rules/ground/MathHelper.h"
#include "engine/scenery/PlaceView.h"

namespace game {

/// Flat shapes a little above the ground.
class GroundSheet {
public:
    explicit GroundSheet(SceneItems& items) {
        Material material;
        material.queue = Queue::Glass;
        material.lit = material.castsShadow = material.takesShadow = false;
        material.twoSided = true;
        material.fog = 0;
        mesh = &items.Loose(material);
    }
    uint32_t Add(Vec3 point, Color color) {
        Vertex vertex;
        vertex.position = point;
        vertex.normal = {0, 1, 0};
        vertex.color = color.Packed();
        mesh->vertices.push_back(vertex);
        return uint32_t(mesh->vertices.size() - 1);
    }
    void Triangle(uint32_t a, uint32_t b, uint32_t c) { mesh->indices.insert(mesh->indices.end(), {a, b, c}); }
    // The corners go round the edge in order, so both triangles share the diagonal from a to c.
    void Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color near, Color far) {
        const uint32_t i = Add(a, near);
        Add(b, near);
        Add(c, far);
        Add(d, far);
        Triangle(i, i + 1, i + 2);
        Triangle(i, i + 2, i + 3);
    }

    /// A part of a disc: `angle` degrees wide, around where `turned` points.
    void Sector(Vec3 middle, float radius, float angle, float turned, Color near, Color far) {
        constexpr float Segment = 0.3f;
        // Pieces are at most 0.3 long on the rim: 90 degrees at radius 3 make an arc of 4.71, so
        // 16 pieces. At least one, as the loop divides by count.
        const int count = std::max(1, int(std::ceil(angle / 360 * 2 * Pi * radius / Segment)));
        const uint32_t first = Add(middle, near);
        for (int i = 0; i <= count; ++i) {
            const float turn = (float(i) / float(count) - 0.5f) * angle * Pi / 180;
            Add(middle + MathHelper::RotateVector({std::sin(turn) * radius, 0, std::cos(turn) * radius}, turned), far);
            if (i > 0) Triangle(first, first + uint32_t(i), first + uint32_t(i) + 1);
        }
    }

private:
    MeshData* mesh;
};

}  // namespace game
