#pragma once

#include <cmath>

#include "battle/rules/ground/MathHelper.h"
#include "data/ManorRecords.h"

namespace game {

/// Which way something looks that stands fast: to one of four sides, and as far to the left and right of it as it can turn.
///
/// Angles are in degrees, as everywhere in play. Their limits are never compared by themselves, for half of a range may lie beyond 180.
struct Facing {
    float base = 0;
    float range = 0;  // from its left limit to its right one; 0: it never turns

    void SetBase(float angle) { base = MathHelper::WrapAngle(angle); }
    /// As near to that as it can turn.
    float Turned(float angle) const {
        return MathHelper::WrapAngle(base + Clamp(MathHelper::WrapAngle(angle - base), -range / 2, range / 2));
    }
    /// Of the four sides.
    static float GetNextAngle(float angle) {
        const int32_t quarter = int32_t(std::floor(angle) / 90) + 1;
        return quarter < 4 ? float(quarter) * 90 : 0;
    }
};

/// What it sees: part of a circle around it, or a strip before it. A strip turns with it; a sector stays where the thing was put to face.
struct Sight {
    TowerSensorType type = TowerSensorType::None;  // it sees everything
    float angle = 0, radius = 0;
    float offset = 0, width = 0, length = 0;

    /// Of a manor's towers and of a fort's.
    static Sight Of(const auto& sensor) {
        return {TowerSensorType(sensor.type), sensor.sectorAngle, sensor.sectorRadius,
                sensor.forwardOffset,         sensor.rectWidth,   sensor.rectHeight};
    }
    bool Sees(Vec3 from, const Facing& facing, Vec3 forward, Vec3 target, float targetRadius) const;
};

}  // namespace game
