#pragma once

#include "battle/rules/actor/IActor.h"

namespace game {

/// A hero or a monster: somebody with a face, who turns, falls and gets up again.
class Character : public IActor {
    COMPONENT(Character, IActor)
public:
    void UpdateByTime(float seconds) override;

    /// Puts him on the ground there, or as high above it as he flies. The height given doesn't count.
    void SetPosition(Vec3 position) override;
    float FlyHeight() const { return _flyHeight; }
    void SetFlyHeight(float height);
    Vec3 CenterPos() const override;
    /// At once, or within a moment. Never pitches.
    void LookAt(Vec3 position, bool force) override;
    void StopLookAt() { _doingLookAt = false; }
    bool IsDoingLookAt() const { return _doingLookAt; }
    virtual void SetAngle(float degrees);
    /// Wherever his target is: he can't turn to it.
    virtual bool ShootsStraightAhead() const { return false; }
    bool HasState(AnimationStateType type) const override;
    float MoveSpeed() const override;
    float GetAttackDelay(AnimationStateType state) const override;

    bool IsDead() const override { return _didDead; }
    void Dead(IActor* killer) override;
    void Revive(float hp) override;
    void DestroyActor(float delay) override;

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void Leave();

    bool _didDead = false, _destroyed = false, _left = false;
    float _destroyDelay = -1;  // below 0: not counting
    float _flyHeight = 0;
    bool _doingLookAt = false;
    float _lookElapsed = 0, _lookRotSpeed = 0;
    Vec3 _lookDir;
};

}  // namespace game
