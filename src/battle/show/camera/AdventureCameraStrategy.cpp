/*
 * Replaces the usual following of the camera's target by a fixed speed for a while. The pace is
 * kept per world and not per strategy, so the static setter needs no camera; CalcCameraTargetPos
 * reads it in each call and sets the speed back to 1, which stands for no custom pace.
 */
#include "battle/show/camera/AdventureCameraStrategy.h"

#include "battle/show/camera/CameraController.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

static double Now() { return Application::Instance()->GetWorld().Clock().time; }

void AdventureCameraStrategy::Reset() {
    GameCameraStrategy::Reset();
    *pace = {};
}
void AdventureCameraStrategy::SetCustomFollowTargetSpeedScale(float scale, float duration) { *pace = {scale, Now(), Now() + duration}; }

Vec3 AdventureCameraStrategy::CalcCameraTargetPos(Vec3 last, Vec3 wanted, float seconds) const {
    constexpr double LeastTime = 0.5, BlendsFor = 1;
    const Vec3 own = GameCameraStrategy::CalcCameraTargetPos(last, wanted, seconds);
    auto& [speed, start, end] = *pace;
    if (speed == 1) return own;
    const Vec3 way = wanted - last;
    const bool hasCaughtUp = Length(way) < speed * seconds;
    const Vec3 paced = hasCaughtUp ? wanted : last + Normalized(way) * (speed * seconds);
    // Being close ends the pace only after half a second, so a target that is near at the start
    // doesn't cancel it at once.
    if (hasCaughtUp && Now() >= start + LeastTime) speed = 1;
    if (end <= start || Now() < end) return paced;
    // With a duration of 2, the position at 2.25 seconds is a quarter of the way from the paced
    // one to the usual one; from 3 seconds on it is the usual one.
    const double since = Now() - end;
    if (since >= BlendsFor) speed = 1;
    return Lerp(paced, own, float(std::min(since / BlendsFor, 1.0)));
}

Vec3 AdventureCameraStrategy::GetFinalCameraPosition() const {
    const GameObject* forced = camera.ForcedCameraTarget.Get();
    const CameraConfig* config = Context().Config();
    return config ? Context().GetCameraPos(config->GetCameraTargetPos(forced ? forced->Position() : camera.Center)) - config->targetOffset
                  : camera.Eye().Object().Position();
}

}  // namespace game
