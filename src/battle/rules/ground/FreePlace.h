#pragma once

#include "engine/base/Math.h"

namespace game {

class IActor;

/// Where somebody can stand beside all the others.
struct FreePlace {
    /// Somebody stands there already, or is on his way there and has come to the battle before this one.
    static bool IsOverlappedPos(const IActor& actor, Vec3 place);
    /// A spot where nobody stands, so far from a centre: in that direction, or turned by steps to either side. Where all are taken the
    /// first will do; where none can be reached he stays.
    static Vec3 GetNotOverlappedPos(const IActor& actor, Vec3 curPos, Vec3 tarCenter, Vec3 dir, float dist, float unitAngle,
                                    float maxAngle);
};

}  // namespace game
