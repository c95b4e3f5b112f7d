#pragma once

#include <vector>

#include "battle/show/camera/CameraConfig.h"
#include "engine/base/Hook.h"
#include "engine/object/Ref.h"

namespace engine {
class Figure;
}

namespace game {

class CameraTarget;
class IActor;

/// What the strategies of one camera share.
class CameraContext {
public:
    const CameraConfig* Config() const { return _config; }
    void SetCameraConfig(const CameraConfig* config) { _config = config; }
    bool IsCurrentCameraArea(const CameraConfig& config) const { return _config == &config; }
    CameraDistanceModeType DistanceType() const { return _distanceMode; }
    void SetCameraDistanceMode(CameraDistanceModeType mode) { _distanceMode = mode; }
    Vec3 GetCameraPos(Vec3 target) const { return _config->GetCameraPos(target, _distanceMode); }

    const std::vector<Ref<CameraTarget>>& Targets() const { return _targets; }
    bool AddTarget(CameraTarget& target);  // false: it was there
    bool RemoveTarget(CameraTarget& target);
    void ClearTarget() { _targets.clear(); }
    /// The first that wants to be followed.
    CameraTarget* Followed() const;
    /// A foe with a name of his own, or the rival in a duel, while he is near the leader: nobody is to lose sight of him. Null: none.
    static const IActor* NamedFoeOf(const IActor& leader);

    static constexpr float MinAlpha = 0.3f, AlphaFadeSpeed = 2;  // a second
    /// Somebody talks: before him not even a shadow of a tree is left.
    static inline Hook<bool()> isTold{"CameraContext::isTold", "speech"};
    /// Fades out what stands between the camera and its targets, and back in what no longer does.
    void UpdateWall(Vec3 eye, float seconds);
    void ClearWall();  // shows all of it at once

private:
    struct Wall {
        Ref<GameObject> object;
        std::vector<Ref<Figure>> figures;
        bool hide = true;
        float alpha = 1, minAlpha = MinAlpha;
        void SetAlpha(float value);
    };
    void FindWalls(Vec3 eye);

    const CameraConfig* _config = nullptr;
    CameraDistanceModeType _distanceMode = CameraDistanceModeType::Close;
    std::vector<Ref<CameraTarget>> _targets;
    std::vector<Wall> _walls;
    std::vector<Vec3> _chests;  // of the targets, in this frame
};

}  // namespace game
