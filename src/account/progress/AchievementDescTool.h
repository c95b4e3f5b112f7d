#pragma once

#include <cstdint>

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// What achievements are called and what they ask for: by words of their own, or by those of their kind.
struct AchievementDescTool {
    /// Both empty for an unknown one.
    static String BuildName(int32_t aid);
    static String BuildDesc(int32_t aid);
    /// Names of their own are jests; one of its kind tells with its numbers what was done, and the description says it again.
    static bool DoesNameTellAll(int32_t aid);
    static String BuildSetName(int32_t setType);
    static String BuildSetDesc(int32_t setType);
};

}  // namespace game
