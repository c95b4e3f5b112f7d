#pragma once

#include "battle/show/camera/ICameraStrategy.h"

namespace game {

/// Slides without turning until what it looks at is the target, then tells so. The target may change on the way.
class CutsceneCameraStrategy : public ICameraStrategy {
public:
    using ICameraStrategy::ICameraStrategy;
    CameraType Type() const override { return CameraType::Cutscene; }
    void Reset() override { _isMoving = false; }
    /// Sets off from the ground that it looks at; where there is none, from where it last was.
    void Invalidate() override;
    void UpdateCamera() override;
    void ChangeCameraArea(const CameraConfig&) override {}
    void SetMoveEndCallback(Func<void()> callback) override { _callback = std::move(callback); }
    void SetTarget(GameObject* target) override;
    bool IsArrived() const { return !_isMoving; }

private:
    CameraConfig _defaultConfig;
    Vec3 _cameraTarget, _prevCameraTargetPos, _cameraPosOffset;
    bool _isMoving = false;
    Func<void()> _callback;
};

}  // namespace game
