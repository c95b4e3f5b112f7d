#pragma once

#include "battle/rules/skill/ActionSystem.h"

namespace game {

/// Of whoever shows his actions to an author: each step runs as often as its time comes, whether he was told to strike or not.
class ActionEditorActionSystem : public ActionSystem {
public:
    bool HasValidActionTargetFor(AnimationStateType) const override { return true; }
    bool IsActionExecutedInCurrentState(const ActionArg::Header&) const override { return false; }
};

}  // namespace game
