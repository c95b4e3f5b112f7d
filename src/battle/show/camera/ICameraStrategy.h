#pragma once

#include <optional>

#include "battle/show/camera/CameraContext.h"
#include "engine/base/Func.h"

namespace engine {
class GameObject;
}

namespace game {

enum class CameraType : int32_t {
    Game,
    Cutscene,
    ActionEditor,
    PvP,
    Victory,
    Free,
    FlagPvp,
    ManorTowerLayout,
    GuildFortressLayout,
    Adventure,
    Max
};

class CameraController;

/// Decides frame by frame where the main camera of a scene with actors stands. One at a time is current.
class ICameraStrategy {
public:
    explicit ICameraStrategy(CameraController& camera) : camera(camera) {}
    virtual ~ICameraStrategy() = default;

    virtual CameraType Type() const = 0;
    /// Begins again from where the camera stands.
    virtual void Reset() {}
    /// The next placement doesn't glide.
    virtual void Invalidate() {}
    virtual void UpdateCamera() = 0;
    virtual void ChangeCameraArea(const CameraConfig& config);
    /// Told in every frame in which no glide of its own runs.
    virtual void SetMoveEndCallback(Func<void()>) {}
    virtual void SetTarget(GameObject*) {}

    bool Enabled = false;
    void Preview(Vec3 target, const CameraConfig& config);
    void SaveCameraView();
    /// Once for each time that it was saved.
    void LoadCameraView();

protected:
    CameraContext& Context() const;

    CameraController& camera;

private:
    struct ViewState {
        Vec3 pos;
        Quat rot;
        float fov;
    };
    std::optional<ViewState> _savedViewState;
};

}  // namespace game
