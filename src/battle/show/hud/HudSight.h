#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"

namespace engine {
class World;
}

namespace game {

/// How places of the world lie on the screen in this frame. Worked out once for everything that follows one.
class HudSight {
public:
    /// False: nobody looks, or there is no interface on that layer.
    bool Look(World& world, int uiLayer);
    /// Where a place lies in the interface. `distance` is from the camera; below 0 it is behind.
    Vec3 Place(Vec3 world, float* distance = nullptr) const;
    /// The same as a share of the picture, from its upper left corner.
    Vec2 Share(Vec3 world, float* distance = nullptr) const;
    /// On the ground, the way that leads down the screen.
    Vec3 TowardsEye() const { return towardsEye; }
    bool IsInside(Vec3 world) const;
    /// The whole picture, in the interface; upwards from its lower left corner.
    Rect Picture() const { return {corner.x, corner.y + down.y, right.x, -down.y}; }
    /// The nearest place for a box at which all of it is seen.
    Vec2 Inside(Rect box) const;

private:
    Mat4 view, projection;
    Vec3 corner, right, down;  // of the picture in the interface
    Vec3 towardsEye{0, 0, 1};
};

}  // namespace game
