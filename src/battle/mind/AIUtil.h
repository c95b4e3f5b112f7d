#pragma once

namespace game {

class IActor;
class Skill;

/// What minds ask before they act.
struct AIUtil {
    /// At whom a skill of this actor is best aimed now. Null: it would be wasted.
    ///
    /// Enemies are whoever it fights. Of friends, healing goes to the one who has least of his life left, and to nobody who is well.
    static IActor* GetTargetOfSkill(IActor& body, const Skill& skill);
};

}  // namespace game
