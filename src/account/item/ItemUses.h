#pragma once

#include <cstdint>

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// What a material is for, read off the rows of those who take it: so no material is left without a word.
struct ItemUses {
    /// "For the forge, gifts at the inn." What nobody takes can still be sold.
    static String Words(int32_t itemType);
};

}  // namespace game
