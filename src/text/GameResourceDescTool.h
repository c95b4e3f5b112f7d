#pragma once

#include <cstdint>

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

enum class GameResourceType : int32_t;

enum class GameResourceDescOption : int32_t {
    Default,   // in full
    Locale,    // as the player's language counts large sums
    Standard,  // shortened with K and M once it grows long
};

/// Amounts of money and points, their names, and their pictures.
struct GameResourceDescTool {
    using Option = GameResourceDescOption;
    static String Point(int32_t value, Option option = Option::Default);
    static String Energy(int32_t current, int32_t maximum = -1, Option option = Option::Default);
    static String GCoin(int64_t value);
    static String BuildName(GameResourceType type);
    static String BuildDesc(GameResourceType type);  // what it is for; empty for what isn't counted in points
    static String BuildGoldSprName(int32_t amount);
    /// Empty for what has no picture.
    static String BuildPointSprName(GameResourceType type, int32_t amount);
    static String BuildPointSmallSprName(GameResourceType type);
    /// Whose picture that is; None for those of things.
    static GameResourceType TypeOfPointSpr(const String& sprite);
};

}  // namespace game
