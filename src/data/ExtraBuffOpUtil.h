#pragma once

#include <cstdint>

#include "core/Game.h"

namespace game {

/// An ability and an amount in one number, with one decimal. 0 is none.
struct ExtraBuffOpUtil {
    static int32_t MakeOpVal(int32_t abilityType, float abilityAmount);
    static constexpr int32_t GetAbilityType(int32_t opVal) { return opVal >> 24 & 0x7F; }
    static float GetAbilityAmount(int32_t opVal);
};

}  // namespace game
