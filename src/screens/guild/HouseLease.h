#pragma once

#include "data/RewardRecords.h"
#include "screens/flow/RequestSequence.h"

namespace game {

/// Signs, yards and ornaments that the pub only lends.
struct HouseLease {
    /// When the house has it already and its time runs out: offers to keep it longer. False: it is bought as everything else.
    static bool Extend(const GameResourceData& product, RequestSequence::ResultCallback callback);
};

}  // namespace game
