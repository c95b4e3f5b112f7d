#pragma once

#include "engine/base/Math.h"

namespace engine {

class GameObject;

/// A rectangle that grows to hold others; empty at first.
struct UIBounds {
    Vec2 min, max;
    bool empty = true;

    void Add(Vec2 point);
    Vec2 Size() const { return max - min; }
    Vec2 Center() const { return (min + max) * 0.5f; }
};

/// What all active widgets on and below an object cover, measured below `relativeTo`. Exact in the very call in which texts and sizes
/// change.
UIBounds BoundsOf(const GameObject& object, const GameObject& relativeTo, bool withInactive = false);
inline UIBounds BoundsOf(const GameObject& object) { return BoundsOf(object, object); }

}  // namespace engine
