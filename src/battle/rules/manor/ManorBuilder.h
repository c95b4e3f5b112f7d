#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"

namespace game {

class Tower;
struct ManorData;
struct ManorLayoutSchema;

/// Puts a manor's towers on the grid of its stage, for its battle as for whoever plans it.
struct ManorBuilder {
    /// All of a layout, in place of those that stood there.
    static void Load(const ManorData& manor, const ManorLayoutSchema& layout, bool fights);
    /// It holds no cells yet. Null: there is no such tower, or no figure for it.
    static Tower* CreateTower(int32_t type, int32_t upgradeCnt, Vec3 pos, float angle, bool fights);
};

}  // namespace game
