#pragma once

#include "data/RewardRecords.h"
#include "screens/parts/flow/RequestSequence.h"

namespace game {

/// Signs, yards and ornaments: some are the house's for good, others the pub only lends.
struct HouseLease {
    /// When the house has no use for another one: offers to keep it longer, or says why not. False: it is bought as everything else.
    static bool Extend(const GameResourceData& product, RequestSequence::ResultCallback callback);
    /// It is in the house for a time.
    static bool IsLent(const GameResourceData& product);
    /// It was, and waits to be kept longer.
    static bool IsOver(const GameResourceData& product);
    /// For how long such a thing comes, and what keeps it longer. Empty for what isn't for a house.
    static String Words(const GameResourceData& product);
    /// That is nearly over.
    static bool CanExtend(const GameResourceData& product);
    /// Asks for the next while, or tells that enough is left.
    static void Ask(const GameResourceData& product, RequestSequence::ResultCallback callback);
};

}  // namespace game
