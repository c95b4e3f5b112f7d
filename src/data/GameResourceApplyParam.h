#pragma once

#include "core/RecordBasics.h"

namespace game {

/// What a granted reward changed beside the rewards themselves.
struct GameResourceApplyParam {
    int32_t newEnergy = -1;
    int64_t newLastEnergyTime = 0;
    int32_t usedEnergy = 0;
    List<String> addedActorIds = Empty;
    List<String> addedItemIds = Empty;
    static const RecordType Type;
};

}  // namespace game
