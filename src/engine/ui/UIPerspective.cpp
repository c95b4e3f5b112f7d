/*
 * Shows where an eye before a panel's middle sees a place: what comes nearer moves away from the
 * middle, what lies behind moves towards it.
 */
#include "engine/ui/UIPerspective.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/ui/UIWidget.h"

namespace engine {

MEMBERS(UIPerspective, distance)

Vec3 UIPerspective::See(Vec3 place) const {
    const Vec3 middle = Object().Position();
    // With the eye at 900, a place 300 ahead is scaled by 900 / 600 = 1.5. The limit of half the
    // distance keeps the scale at 2 or less.
    const float eye = distance / UnitsPerWorld, ahead = std::min(place.z - middle.z, eye / 2);
    const float scale = eye / (eye - ahead);
    return {middle.x + (place.x - middle.x) * scale, middle.y + (place.y - middle.y) * scale, middle.z};
}

}  // namespace engine
