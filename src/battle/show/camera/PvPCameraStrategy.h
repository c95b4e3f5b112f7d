#pragma once

#include "battle/show/camera/ICameraStrategy.h"

namespace game {

/// Watches a stage from its layout's first camera point and never turns. Asked to, it leans a fifth of the way towards somebody, and back.
class PvPCameraStrategy : public ICameraStrategy {
public:
    using ICameraStrategy::ICameraStrategy;
    CameraType Type() const override { return CameraType::PvP; }
    void UpdateCamera() override;
    void ChangeCameraArea(const CameraConfig& config) override;
    /// Null: it goes home.
    void SetTarget(GameObject* target) override;

private:
    enum class FocusTargetState { None, ZoomIn, ZoomOut };

    Vec3 _orgCameraPos, _desiredCameraPos, _velocity;
    FocusTargetState _focusTargetState = FocusTargetState::None;
};

}  // namespace game
