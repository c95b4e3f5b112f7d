#pragma once

#include "core/Game.h"
#include "engine/object/GameObject.h"

namespace game {

/// Layers that code asks for by number.
inline constexpr int LayerUi = 8, LayerKept = 18, LayerPopup = 22;

struct VantorHelper {
    /// The object and all below it; those on layer 18 keep theirs, their children don't.
    static void SetLayer(GameObject& object, int layer);
};

}  // namespace game
