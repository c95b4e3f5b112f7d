#pragma once

#include <cstdint>

namespace game {

struct ItemData;

/// Everybody has one thing by which he is known: Cressa her lantern, Hewin his axe.
struct OwnWeapon {
    /// Null for whoever is known by nothing.
    static const ItemData* Of(int32_t race);
    /// Whether a weapon has the shape of that thing. What nobody is known by has everybody's shape.
    static bool HasShapeOf(const ItemData& weapon, int32_t race);
};

}  // namespace game
