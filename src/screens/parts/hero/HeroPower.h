#pragma once

#include "data/RewardRecords.h"

namespace game {

/// Battle power as lists and labels ask for it: worked out once, and again only after the hero or what he wears has changed.
struct HeroPower {
    static int32_t Of(const ActorSchema& hero, int32_t presetIdx = 0, int32_t equipPresetApplyFlag = 15);
    /// Of the company's strongest together, without those who rest.
    static int32_t OfBest(size_t heroes, int32_t presetIdx = 0, const List<String>& resting = Empty);
};

}  // namespace game
