#pragma once

#include "core/Game.h"

#include <cstdint>

#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace game {

struct GameResourceData;
struct RewardGenData;

/// In which order rewards of live games are shown: the dearest first. Compare gives what sorts ascending.
struct ArenaRewardSorter {
    static int32_t GetSortPriority(int32_t type, int32_t itemType);
    static int32_t Compare(const RewardGenData& a, const RewardGenData& b);
    static int32_t Compare(const GameResourceData& a, const GameResourceData& b);
    /// A great boss's seals come before all of it.
    static List<Ptr<RewardGenData>> DearestFirst(List<Ptr<RewardGenData>> rewards);
};

}  // namespace game
