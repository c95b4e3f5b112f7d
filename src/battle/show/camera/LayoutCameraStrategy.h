#pragma once

#include "battle/show/camera/ICameraStrategy.h"

namespace game {

/// Looks down on ground that is being planned: always from the same side, moved along by a finger, from near or far.
class LayoutCameraStrategy : public ICameraStrategy {
public:
    LayoutCameraStrategy(CameraController& camera, CameraType type) : ICameraStrategy(camera), type(type) {}
    CameraType Type() const override { return type; }
    /// The middle of the area that its layout has.
    void Reset() override;
    void ChangeCameraArea(const CameraConfig& config) override;
    void UpdateCamera() override;

    /// The ground goes along with the finger, as far as its box allows. In shares of the window.
    void Pan(Vec2 from, Vec2 to);
    /// To another part of the ground, which is its middle from then on. Without time it is there at once.
    void LookAt(Vec3 point, float seconds);
    /// Where a finger is on the ground. Nothing: it points at the sky.
    std::optional<Vec3> GroundUnder(Vec2 position) const;

private:
    CameraType type;
    Vec3 middle, moved;
    Vec3 behind;                // what it still has to go, when it set out
    float left = 0, takes = 1;  // seconds
};

}  // namespace game
