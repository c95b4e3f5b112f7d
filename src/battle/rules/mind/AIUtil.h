#pragma once

#include <algorithm>
#include <optional>

#include "battle/rules/actor/AnimationState.h"
#include "engine/base/Math.h"

namespace game {

class IActor;
class Skill;

/// What minds ask before they act.
struct AIUtil {
    /// At whom a skill of this actor is best aimed now. Null: it would be wasted.
    ///
    /// Enemies are whoever it fights. Of friends, healing goes to the one who has least of his life left, and to nobody who is well;
    /// protection to one who is being attacked, and strength to the strongest.
    static IActor* GetTargetOfSkill(IActor& body, const Skill& skill);
    /// False for a skill that would lead him away from the post that his group holds. Without a target: the one whom he would choose.
    static bool CanUseSkillByKeepPoint(IActor& body, AnimationStateType state, const IActor* target);

    /// Nobody holds the way any more, nor does a switch.
    static bool CanMoveToNextWave(const IActor& actor);
    /// Where heroes who lead themselves go when nobody is left to fight: to a potion that lies there, then to where the next ones will
    /// come.
    static std::optional<Vec3> GetWayOn(const IActor& actor);

    /// Well inside a reach: a step of the target's doesn't matter.
    static float ModifyActionRange(float range) { return std::max(range * 0.8f, range - 1); }
    /// A hero who fights by himself, and would stay where he is although he can't reach anybody from there, moves on a little.
    static Vec3 GetAdjustSamplePosAtAutoMode(const IActor& actor, Vec3 place);
};

}  // namespace game
