/*
 * Picks a spot beside a thing on the field by trying twelve directions around it and scoring those
 * that are walkable and don't line up with it as we see them.
 */
#include "screens/adventure/field/PlaceBeside.h"

#include <cmath>

#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"

namespace game {

static bool HasRoom(Vec3 place) {
    constexpr float Room = 0.45f, OnTheGround = 0.3f;
    NavHit hit;
    // Room means ground within 0.3 of the point and no edge of it nearer than 0.45; where no edge
    // is found, there is room.
    return PathFinder::SamplePosition(place, hit, OnTheGround) &&
           !(PathFinder::FindClosestEdge(place, hit) && MathHelper::Distance2D(hit.position, place) < Room);
}

std::optional<PlaceBeside> PlaceBeside::Find(Vec3 thing, std::optional<Vec3> from) {
    constexpr float Away = 1.5f, Behind = 1.5f, Ways = 12, BestDepth = 0.45f, ForTheWay = 0.7f;
    const Vec3 toUs{0, 0, 1};
    std::optional<PlaceBeside> found;
    float best = 0;
    for (float way = 0; way < Ways; ++way) {
        const Vec3 aside = MathHelper::RotateVector(toUs, way * 360 / Ways), place = thing + aside * Away;
        const Vec3 ahead = Normalized(toUs * 2.0f - aside * Away), right = MathHelper::RotateVector(ahead, 90);
        // At 1.5 away the depth is within what Hides allows, so the width decides: 30 degrees
        // aside gives 0.75 and drops out, 60 gives 1.3 and stays.
        if (Hides(place, thing) || !HasRoom(place)) continue;
        float worth = 3 - std::abs(aside.z - BestDepth);
        for (const float friends : {-Behind, 0.0f, Behind}) worth += HasRoom(place - ahead * Behind + right * friends);
        if (from) worth -= ForTheWay * MathHelper::Distance2D(*from, place);
        // `found` is asked first, since a long way can push the worth below 0.
        if (found && worth <= best) continue;
        best = worth;
        found = PlaceBeside{place, ahead};
    }
    return found;
}

bool PlaceBeside::Hides(Vec3 somebody, Vec3 thing) {
    constexpr float Wide = 1, Far = 2.2f;
    return std::abs(somebody.x - thing.x) < Wide && std::abs(somebody.z - thing.z) < Far;
}

}  // namespace game
