#pragma once

#include "battle/show/camera/GameCameraStrategy.h"
#include "engine/base/PerWorld.h"

namespace game {

/// Follows the party on the road. Somebody whom the camera is to look at is reached at a pace of his own.
class AdventureCameraStrategy : public GameCameraStrategy {
public:
    using GameCameraStrategy::GameCameraStrategy;
    CameraType Type() const override { return CameraType::Adventure; }
    void Reset() override;

    /// Units a second, for so long; then back to its own within a second. 0 seconds: until it has caught up. 1: its own.
    static void SetCustomFollowTargetSpeedScale(float scale, float duration);
    /// Where the camera comes to rest for whom it follows now.
    Vec3 GetFinalCameraPosition() const;

protected:
    Vec3 CalcCameraTargetPos(Vec3 last, Vec3 wanted, float seconds) const override;

private:
    struct Pace {
        float speed = 1;
        double start = 0, end = 0;  // on the game's clock
    };
    static inline PerWorld<Pace> pace;
};

}  // namespace game
