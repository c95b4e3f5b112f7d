/*
 * Keeps the camera's targets in the order they were added, without duplicates, so that the
 * earliest one that wants following wins.
 */
#include "battle/camera/CameraContext.h"

#include "battle/camera/CameraTarget.h"

namespace game {

bool CameraContext::AddTarget(CameraTarget& target) {
    for (const auto& known : _targets)
        if (known.Get() == &target) return false;
    // References to destroyed targets are dropped when a new one joins; until then readers must
    // skip the empty ones.
    std::erase_if(_targets, [](const auto& known) { return !known; });
    _targets.push_back(&target);
    return true;
}
bool CameraContext::RemoveTarget(CameraTarget& target) {
    return std::erase_if(_targets, [&](const auto& known) { return known.Get() == &target; }) > 0;
}
CameraTarget* CameraContext::Followed() const {
    for (const auto& target : _targets)
        if (target && target->ShouldFollow()) return target.Get();
    return nullptr;
}

}  // namespace game
