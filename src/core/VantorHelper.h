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

    /// Below `parent`, in its middle, upright, in its own size and on the parent's layer; what is below it keeps its layers.
    static void AddChild(GameObject& parent, GameObject& object);
    static void DestroyAllChilds(GameObject& parent);

    /// By name in any case: one of the object's own children before all that are deeper. The object itself for "" and "None".
    static GameObject* FindChildRecursive(GameObject& object, std::string_view childName);
    /// By a part of the name, whose case counts.
    static GameObject* FindChildRecursiveContainsString(GameObject& object, std::string_view str);
};

}  // namespace game
