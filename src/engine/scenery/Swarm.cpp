#include "engine/scenery/Swarm.h"

#include "engine/render/Renderer.h"
#include "engine/scenery/PaperSheet.h"

namespace engine {

void Swarm::Scatter(Chance& chance) {
    spots.clear();
    for (int i = 0; i < count; ++i) {
        const float x = chance(), y = chance(), z = chance();
        spots.push_back(
            {{Lerp(from.x, to.x, x), Lerp(from.y, to.y, y), Lerp(from.z, to.z, z)}, size * (0.7f + chance() * 0.6f), chance() * 2 * Pi});
    }
}

const MeshData& Swarm::At(float seconds) {
    constexpr float Sway = 0.12f;
    mesh.vertices.clear();
    mesh.indices.clear();
    const float height = to.y - from.y;
    for (const Spot& spot : spots) {
        Vec3 place = spot.place;
        const float moved = place.y - from.y + rise * seconds;
        if (height > 0) place.y = from.y + moved - std::floor(moved / height) * height;
        place += Vec3{exact::Sin(seconds * 0.7f + spot.phase), exact::Sin(seconds * 0.5f + spot.phase * 2) * 0.6f, 0} * Sway;
        AddSpot(mesh, place, {spot.size, spot.size}, color);
    }
    return mesh;
}

}  // namespace engine
