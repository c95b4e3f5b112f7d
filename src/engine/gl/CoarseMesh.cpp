/*
 * Simplifies a mesh in two passes over a grid of cells. The first puts each corner into a cell and
 * sums up positions; the second rebuilds the triangles that still touch three different cells. A
 * cell gives one vertex for each look found in it, all at the same average position, so
 * differently coloured surfaces still meet.
 */
#include "engine/gl/CoarseMesh.h"

#include "engine/render/Renderer.h"

#include <cmath>
#include <unordered_map>

namespace engine {
namespace {

uint64_t Mixed(uint64_t a, uint64_t b) {
    a = (a ^ b) * 0x9E3779B97F4A7C15ull;
    return a ^ a >> 29;
}

/// Corners of one colour that face about the same way look alike.
uint64_t LookOf(const Vertex& v) {
    // A normal's part from -1 to 1 becomes 0 to 6 and fits the three bits it gets in LookOf.
    const auto side = [](float f) { return uint64_t(std::lround(f * 3) + 3); };
    uint64_t surface = 0;
    for (const uint8_t share : v.surface) surface = surface << 8 | share;
    return Mixed(uint64_t(v.color) << 9 | side(v.normal.x) << 6 | side(v.normal.y) << 3 | side(v.normal.z), surface);
}

}  // namespace

MeshData CoarseMesh(const MeshData& fine, float cell) {
    struct Place {
        Vec3 sum;
        float count = 0;
    };
    std::unordered_map<uint64_t, uint32_t> numbers;
    std::vector<Place> places;
    std::vector<uint32_t> placeOf;
    placeOf.reserve(fine.vertices.size());
    for (const Vertex& v : fine.vertices) {
        // Floor and mask keep 18 bits, so cell -1 becomes 0x3FFFF and stays apart from cell 0.
        // Three axes fill 54 bits, and the first bone takes the eight above.
        const auto at = [&](float f) { return uint64_t(int64_t(std::floor(f / cell)) & 0x3FFFF); };
        // What hangs on another bone moves by itself.
        const uint64_t key = at(v.position.x) | at(v.position.y) << 18 | at(v.position.z) << 36 | uint64_t(v.bones[0]) << 54;
        // A new key gets the next free number, which equals the size of places; that is how the
        // next line knows it must add one.
        const uint32_t place = numbers.try_emplace(key, uint32_t(places.size())).first->second;
        if (place == places.size()) places.emplace_back();
        places[place].sum += v.position;
        ++places[place].count;
        placeOf.push_back(place);
    }

    MeshData coarse;
    std::unordered_map<uint64_t, uint32_t> made;
    for (size_t i = 0; i + 2 < fine.indices.size(); i += 3) {
        const uint32_t a = placeOf[fine.indices[i]], b = placeOf[fine.indices[i + 1]], c = placeOf[fine.indices[i + 2]];
        // Two corners in one cell leave a line or a point, with nothing to fill.
        if (a == b || b == c || a == c) continue;
        for (size_t k = 0; k < 3; ++k) {
            const uint32_t from = fine.indices[i + k];
            const Place& place = places[placeOf[from]];
            const auto [found, isNew] =
                made.try_emplace(Mixed(LookOf(fine.vertices[from]), placeOf[from]), uint32_t(coarse.vertices.size()));
            if (isNew) {
                coarse.vertices.push_back(fine.vertices[from]);
                coarse.vertices.back().position = place.sum * (1 / place.count);
            }
            coarse.indices.push_back(found->second);
        }
    }
    return coarse;
}

}  // namespace engine
