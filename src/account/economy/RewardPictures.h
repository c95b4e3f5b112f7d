#pragma once

#include "data/RewardRecords.h"

namespace game {

/// The sprites of what is won, as lists of rewards show them.
struct RewardPictures {
    static String OfPoint(GameResourceType type);
    static String OfItem(int32_t itemType, int32_t rarity);
};

}  // namespace game
