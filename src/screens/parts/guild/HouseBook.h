#pragma once

#include "screens/parts/menu/Ways.h"

namespace game {

/// The book of what the player's house has done together.
struct HouseBook {
    /// At that deed, though its turn may come later.
    static inline Way<int32_t> openAt{"HouseBook::openAt", "guilds"};
};

}  // namespace game
