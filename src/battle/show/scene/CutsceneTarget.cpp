/*
 * Moves an object from where it stood onto a followed one in unscaled time, and turns viewers by
 * the target's position, both in the late update.
 */
#include "battle/show/scene/CutsceneTarget.h"

#include <algorithm>

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(CutsceneTarget)
MEMBERS(CutsceneTargetViewer, target)

void CutsceneTarget::StartFollow(GameObject& trans, float interpolateTime) {
    _followTarget = &trans;
    _interpolateTime = interpolateTime;
    _startTime = GetWorld().Clock().unscaledTime;
    _startPosition = Object().Position();
}
void CutsceneTarget::OnLateUpdate() {
    if (!_followTarget) return;
    const float passed = float(GetWorld().Clock().unscaledTime - _startTime);
    // A time of zero or less puts it there at once. With 2 seconds, 0.5 passed gives 0.25; from 1
    // on it sits on him.
    const float share = _interpolateTime > 0 ? std::min(1.0f, passed / _interpolateTime) : 1;
    Object().SetPosition(Lerp(_startPosition, _followTarget->Position(), share));
}

void CutsceneTargetViewer::OnLateUpdate() {
    const Vec3 back = target ? Object().Position() - target->Object().Position() : Vec3();
    if (Length(back) > 0) Object().SetRotation(LookRotation(back));  // cameras look along -z
}

}  // namespace game
