#pragma once

#include <deque>

#include "battle/show/camera/ICameraStrategy.h"
#include "data/tables/AssetTable.h"

namespace game {

class IActor;

/// How one watches a battle in which nobody is led.
struct FlagPvpCameraStrategyConfig : AssetTable<FlagPvpCameraStrategyConfig> {
    static constexpr const char* AssetName = "FlagPvpCameraStrategyConfig";
    struct NormalConfig {
        float minDist = 8, distWeight = 0.95f, smoothTime = 0.5f;
        float zoomStartThreshold = 2, zoomEndThreshold = 0.5f;  // it comes nearer only when that is worth it
        float rotSpeed = 5;                                     // degrees a second, around everybody
        float offsetMinY = 0, offsetMaxY = 0;
        static const RecordType Type;
    };
    /// A look at whoever has fallen.
    struct DeadConfig {
        bool enableCamera = true, applyToFriend = true, applyToEnemy = true;
        float duration = 2, shortDuration = 1;  // the shorter when more wait
        float smoothTime = 0.3f, zoomDist = 15;
        bool enableEffect = true;
        float effectDelay = 0;
        static const RecordType Type;
    };
    NormalConfig normal;
    DeadConfig dead;
    static const RecordType Type;
};

/// Keeps all heroes of both sides in the picture, walks slowly around them, and looks at those who fall.
class FlagPvpCameraStrategy : public ICameraStrategy {
public:
    explicit FlagPvpCameraStrategy(CameraController& camera) : ICameraStrategy(camera) {}
    CameraType Type() const override { return CameraType::FlagPvp; }
    void Reset() override;
    void Invalidate() override { _snaps = true; }
    void UpdateCamera() override;
    void ChangeCameraArea(const CameraConfig& config) override;
    void SetMoveEndCallback(Func<void()> callback) override { _moveEnded = std::move(callback); }

private:
    struct Framing {
        Vec3 point;
        float distance = 0;
        bool hasAnybody = false;
    };
    struct Opening {
        float seconds = 0;
        Vec3 fromEye, fromPoint, eye, point;  // of the flight; and as last placed
    };
    struct Fallen {
        Ref<IActor> actor;
        float seconds = 0;
        Vec3 velocity;
    };
    Framing Frame();
    void UpdateOpening(float seconds);
    void UpdateNormal(float seconds);
    void UpdateFallen(float seconds);
    void OnActorDied(IActor& actor);
    void ShowDeath(IActor& actor);

    bool _listens = false, _snaps = false, _isOpening = false, _zooms = false;
    Opening _opening;
    float _maxDist = 0, _curDist = 0, _desiredDist = 0, _distVelocity = 0, _rotSpeed = 0, _rotVelocity = 0;
    Vec3 _velocity;
    std::deque<Fallen> _fallen;
    Func<void()> _moveEnded;
};

}  // namespace game
