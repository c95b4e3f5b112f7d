#pragma once

#include "battle/rules/actor/AnimationState.h"

namespace game {

/// She stands in her tent, behind her table and behind the cards.
struct Orrela {
    static constexpr int32_t RaceType = 25031;
    /// Seen by this camera of her stage; greets once she is there.
    static void Enter(int32_t camera, AnimationStateType greeting);
    static void Leave();
};

}  // namespace game
