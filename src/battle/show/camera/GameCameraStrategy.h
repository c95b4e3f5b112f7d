#pragma once

#include "battle/show/camera/ClearView.h"
#include "battle/show/camera/ICameraStrategy.h"

namespace game {

class IActor;

/// Follows whoever leads, framed as the camera area wants it, and glides from one area's framing to the next.
class GameCameraStrategy : public ICameraStrategy {
public:
    using ICameraStrategy::ICameraStrategy;
    CameraType Type() const override { return CameraType::Game; }
    void Reset() override;
    void Invalidate() override { _follows = false; }
    void UpdateCamera() override;
    void ChangeCameraArea(const CameraConfig& config) override;
    void SetMoveEndCallback(Func<void()> callback) override { _moveEndCallback = std::move(callback); }

    /// Stands there and looks there until it is told to follow again.
    void SetOverrideCameraPos(Vec3 cameraPos, Vec3 cameraTargetPos) { _override = Framing{cameraPos, cameraTargetPos}; }
    void UnsetOverrideCameraPos() { _override.reset(); }
    void SetEase(float easeDuration, int32_t easeType, float targetEaseDuration, int32_t targetEaseType);

protected:
    virtual Vec3 CalcCameraTargetPos(Vec3 last, Vec3 wanted, float seconds) const;

private:
    struct Framing {
        Vec3 eye, target;
    };
    struct Glide {
        bool running = false;
        float time = 0, duration = 0;
        int32_t type = 0;
        Vec3 from;
        /// Share of the way after `seconds` more; nothing when it isn't running.
        std::optional<float> Step(float seconds, Vec3 last);
    };
    Vec3 FollowedPoint();
    Vec3 RoomForFoes(const IActor& leader) const;
    Vec3 RoomForBoss(const IActor& leader) const;
    Vec3 RoomForNamed(const IActor& leader, Vec3 looked);
    const IActor* WhoHasHisMoment() const;
    struct Moment {
        Vec3 ahead;
        float zoom = 1;
    };
    static Moment FrameMoment(const IActor& star);
    /// A leader without orders may stand aside while his companions fight: then one sees the nearest of them, until the leader stirs.
    IActor* WhoFightsWithout(IActor* leader);
    /// The point between the leader and the fight, as long as both are in the picture from there, else the fighter's own.
    Vec3 BesideLeader(const IActor& fighter, const IActor& leader);
    void UpdateView(Vec3 followed);

    Glide _eyeGlide, _targetGlide;
    Framing _last;
    std::optional<Framing> _override;
    float _zoom = 1, _wide = 1;        // wide: for a named foe, who stands too far away
    float _idle = 0, _sinceFight = 0;  // seconds: the leader has had nothing to do, and whoever is watched in his place
    Ref<IActor> _watched;
    ClearView _clear;
    bool _hasBeenLed = false, _seesLeader = false;
    bool _follows = false;  // false: the next frame takes what it finds
    Func<void()> _moveEndCallback;
};

}  // namespace game
