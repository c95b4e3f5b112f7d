/*
 * Moves a target about its resting place by a routine that picks a new random direction each
 * frame, with a reach from CalcIntensity, and puts it back when it ends or is stopped.
 */
#include "battle/show/camera/CameraShake.h"

#include "core/MersenneTwister.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(CameraShake, target, intensity, increaseTime, keepTime, decreaseTime)
METHODS(CameraShake, StartShake, StopShake)

void CameraShake::StartShake() {
    // Puts a target still shaking back first, or _startPos would be read from a shaken position.
    StopShake();
    if (!target) return;
    _startPos = target->LocalPosition();
    _shaking = GetWorld().Start(*this, Shake());
}
void CameraShake::StopShake() {
    if (!_shaking.IsRunning()) return;
    _shaking.Stop();
    if (target) target->SetLocalPosition(_startPos);
}

float CameraShake::CalcIntensity(float elapsed) const {
    // With intensity 10 and increaseTime 0.2, it is 5 after 0.1 seconds. An increaseTime of 0
    // never gets to this division.
    if (elapsed < increaseTime) return intensity * elapsed / increaseTime;
    const float falls = elapsed - increaseTime - keepTime;
    if (falls <= 0) return intensity;
    return falls < decreaseTime ? intensity * (1 - falls / decreaseTime) : 0;
}

Routine CameraShake::Shake() {
    const double began = GetWorld().Clock().time;
    const auto either = [] { return MersenneTwister::Instance().NextFloat() * 2 - 1; };
    // The target is asked for again after each wait, as it may have gone meanwhile.
    for (float elapsed = 0; target && elapsed <= increaseTime + keepTime + decreaseTime;) {
        const Vec3 way{either(), either(), either()};
        target->SetLocalPosition(_startPos + Normalized(way) * CalcIntensity(elapsed));
        co_await NextFrame();
        elapsed = float(GetWorld().Clock().time - began);
    }
    if (target) target->SetLocalPosition(_startPos);
}

}  // namespace game
