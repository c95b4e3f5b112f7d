#pragma once

#include "core/Game.h"

namespace game {

struct ItemSchema;

/// Remarkable gear that the player finds, draws, makes or improves is told to his whole channel. Each reader's client finds the words.
struct ChatNotifierItemOptain {
    enum class ItemOptainType : int32_t { Optain, Upgrade };
    static void CheckAndNotify(const ItemSchema& item, ItemOptainType type);
};

}  // namespace game
