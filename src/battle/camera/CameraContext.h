/*
 * Holds the camera config, the distance mode and the targets in one place, so that whatever moves
 * the camera works from the same state.
 */
#pragma once

#include <vector>

#include "battle/camera/CameraConfig.h"
#include "engine/object/Ref.h"

namespace game {

class CameraTarget;

/// What the strategies of one camera share.
class CameraContext {
public:
    const CameraConfig* Config() const { return _config; }
    void SetCameraConfig(const CameraConfig* config) { _config = config; }
    // Compares addresses, not contents: two configs with equal values are still different areas.
    bool IsCurrentCameraArea(const CameraConfig& config) const { return _config == &config; }
    CameraDistanceModeType DistanceType() const { return _distanceMode; }
    void SetCameraDistanceMode(CameraDistanceModeType mode) { _distanceMode = mode; }
    // Needs a config that was set before, since this goes straight through the pointer, which
    // starts as null.
    Vec3 GetCameraPos(Vec3 target) const { return _config->GetCameraPos(target, _distanceMode); }

    const std::vector<Ref<CameraTarget>>& Targets() const { return _targets; }
    bool AddTarget(CameraTarget& target);  // false: it was there
    bool RemoveTarget(CameraTarget& target);
    void ClearTarget() { _targets.clear(); }
    /// The first that wants to be followed.
    CameraTarget* Followed() const;

private:
    // Not owned: it must outlive its use here.
    const CameraConfig* _config = nullptr;
    CameraDistanceModeType _distanceMode = CameraDistanceModeType::Close;
    std::vector<Ref<CameraTarget>> _targets;
};

}  // namespace game
