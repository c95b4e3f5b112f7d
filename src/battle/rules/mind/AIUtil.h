#pragma once

#include <algorithm>

#include "core/Game.h"
#include "engine/base/Math.h"

namespace game {

class IActor;
class Skill;

/// What minds ask before they act.
struct AIUtil {
    /// At whom a skill of this actor is best aimed now. Null: it would be wasted.
    ///
    /// Enemies are whoever it fights. Of friends, healing goes to the one who has least of his life left, and to nobody who is well.
    static IActor* GetTargetOfSkill(IActor& body, const Skill& skill);

    /// Somebody stands there already.
    static bool IsOverlappedPos(const IActor& actor, Vec3 place);

    /// Well inside a reach: a step of the target's doesn't matter.
    static float ModifyActionRange(float range) { return std::max(range * 0.8f, range - 1); }
    /// A spot where nobody stands, so far from a centre: in that direction, or turned by steps to either side. Where all are taken the
    /// first will do; where none can be reached he stays.
    static Vec3 GetNotOverlappedPos(const IActor& actor, Vec3 curPos, Vec3 tarCenter, Vec3 dir, float dist, float unitAngle,
                                    float maxAngle);
};

}  // namespace game
