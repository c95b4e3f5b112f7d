#pragma once

#include "core/Game.h"
#include "engine/object/GameObject.h"

namespace game {

/// Layers that code asks for by number: of the interface, of what stands in the world, and of shapes that only queries see.
inline constexpr int LayerUi = 8, LayerPopup = 22;
inline constexpr int LayerActor = 10, LayerFocus = 11, LayerBackground = 12, LayerFloor = 13, LayerWall = 14, LayerGround = 17,
                     LayerProp = 20,
                     LayerShowcase = 21;  // heroes and stages behind screens, apart from the world that still stands there
inline constexpr int LayerNavMesh = 15, LayerPicking = 18;

struct VantorHelper {
    /// The object and all below it; those on layer 18 keep theirs, their children don't.
    static void SetLayer(GameObject& object, int layer);
};

}  // namespace game
