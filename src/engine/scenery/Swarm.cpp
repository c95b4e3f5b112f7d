/*
 * Scatters spots in a box once, then works out their places for any moment from the time alone,
 * without keeping state between frames. Scatter has to come first, else At returns an empty mesh.
 */
#include "engine/scenery/Swarm.h"

#include <cmath>
#include <numbers>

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

const MeshData& Swarm::At(double seconds) {
    constexpr float Sway = 0.12f;
    constexpr double Round = 2 * std::numbers::pi;
    mesh.vertices.clear();
    mesh.indices.clear();
    // Each by its own turn: after days, a float of all seconds would move in jerks.
    const float height = to.y - from.y, risen = height > 0 ? float(std::fmod(double(rise) * seconds, double(height))) : 0;
    const float aside = float(std::fmod(seconds * 0.7, Round)), up = float(std::fmod(seconds * 0.5, Round));
    for (const Spot& spot : spots) {
        Vec3 place = spot.place;
        const float moved = place.y - from.y + risen;
        // Wraps the height into the box in both directions. With a box from 0 to 4, moved = 5
        // becomes 1, and moved = -1 becomes 3, since floor rounds down below zero too.
        if (height > 0) place.y = from.y + moved - std::floor(moved / height) * height;
        place += Vec3{exact::Sin(aside + spot.phase), exact::Sin(up + spot.phase * 2) * 0.6f, 0} * Sway;
        AddSpot(mesh, place, {spot.size, spot.size}, color);
    }
    return mesh;
}

}  // namespace engine
