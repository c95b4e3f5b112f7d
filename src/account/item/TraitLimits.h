#pragma once

#include <cstdint>

namespace game {

struct ItemSchema;

/// What holds a trait as it is; the first reason that is true. None: a try is possible.
enum class TraitLimit : int32_t {
    None,
    Never,    // such traits don't change
    Pending,  // the last change waits for its answer
    Fixed,    // another one was taken from a change
    Worn,     // too little durability
    WornOut,  // and it can't be mended any more
    Best,     // no potential is higher
    Rarity,   // the thing has to be of a higher rarity, or more awake
    Awakening,
};

struct TraitLimits {
    /// Of its potential.
    static TraitLimit OfPotential(const ItemSchema& item, int32_t targetIdx);
    /// Of a change into another one, which the player chooses.
    static TraitLimit OfChange(const ItemSchema& item, int32_t changeIdx);
};

}  // namespace game
