#pragma once

#include "battle/rules/actor/AnimationState.h"

namespace game {

class IActor;

/// Whoever is looked at is glad or winces, once, with his face as well; then he stands as before.
void React(IActor& figure, AnimationStateType gesture, bool isGlad);

}  // namespace game
