#pragma once

#include <cstdint>

namespace game {

struct ItemSchema;

/// What holds a trait as it is. None: a try is possible. Of several reasons the one that lasts longest, so that nobody pays for mending a
/// thing that can't be tried afterwards either. The later a reason stands here, the more can be done about it.
enum class TraitLimit : int32_t {
    None,
    Never,    // such traits don't change
    Pending,  // the last change waits for its answer
    Fixed,    // another one was taken from a change
    WornOut,  // too little durability, and it can't be mended any more
    Best,     // no potential is higher
    Rarity,   // the thing has to be of a higher rarity, or more awake
    Awakening,
    Worn,  // too little durability
};

struct TraitLimits {
    /// Of its potential.
    static TraitLimit OfPotential(const ItemSchema& item, int32_t targetIdx);
    /// Of a change into another one, which the player chooses.
    static TraitLimit OfChange(const ItemSchema& item, int32_t changeIdx);
};

}  // namespace game
