#pragma once

#include "data/RecordBasics.h"

namespace game {

struct RaidCardDegreeData;
struct RewardGenData;

/// What leads to raids and great bosses, and what is asked before.
struct ArenaUtil {
    /// Without the lore that comes along.
    static List<Ptr<RewardGenData>> GetVisibleRewards(const RaidCardDegreeData& degree);
};

}  // namespace game
