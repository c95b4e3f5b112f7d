/*
 * Tells whether a target lies on the ground a sensor covers: a sector is measured flat around the
 * base side, a strip runs along the current forward direction.
 */
#include "battle/rules/manor/Facing.h"

namespace game {

bool Sight::Sees(Vec3 from, const Facing& facing, Vec3 forward, Vec3 target, float targetRadius) const {
    if (type == TowerSensorType::Sector) {
        const Vec3 way = (target - from) * Vec3{1, 0, 1};
        const float distance = Length(way);
        if (distance > radius) return false;
        if (distance == 0) return true;
        const float bearing = exact::Atan2(way.x, way.z) * 180 / Pi;
        // The difference is wrapped before it is compared: from base 170 to bearing -170 it is 20
        // degrees, not 340.
        return std::abs(MathHelper::WrapAngle(bearing - facing.base)) <= angle / 2;
    }
    if (type == TowerSensorType::Rect) {
        const Vec3 aside = Vec3{-forward.z, 0, forward.x} * (width / 2), near = from + forward * offset;
        return MathHelper::OverlapCircleAndRectangle(target, targetRadius, near + aside, near - aside, near + aside + forward * length);
    }
    return true;
}

}  // namespace game
