#pragma once

#include "battle/show/camera/ICameraStrategy.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"

namespace engine {
class SceneCamera;
}

namespace game {

/// A viewpoint in a scene: a camera that never draws by itself, but lends another one its place and settings.
class FreeCamera : public Component {
    COMPONENT(FreeCamera, Component)
public:
    void ApplyToCamera(SceneCamera& camera) const;

protected:
    void OnCreate() override;
};

/// Has the viewpoints of a scene, of which the first is chosen.
class FreeCameraManager : public Component {
    COMPONENT(FreeCameraManager, Component)
public:
    struct CameraDesc {
        Ref<FreeCamera> camera;
        int32_t keyCode = 0;  // for tools
        static const RecordType Type;
    };
    static FreeCameraManager* Instance() { return _instance.Get(); }
    /// Remains the same one, whatever happens to the list. Null when there is none.
    static FreeCamera* SelectedFreeCamera();

    List<CameraDesc> descs;

protected:
    void OnCreate() override;

private:
    static inline PerWorld<Ref<FreeCameraManager>> _instance;
    Ref<FreeCamera> _selected;
};

/// Looks from the chosen viewpoint, and leaves the camera alone from then on.
class FreeCameraStrategy : public ICameraStrategy {
public:
    using ICameraStrategy::ICameraStrategy;
    CameraType Type() const override { return CameraType::Free; }
    void Reset() override;
    void UpdateCamera() override {}
    void ChangeCameraArea(const CameraConfig&) override {}
};

}  // namespace game
