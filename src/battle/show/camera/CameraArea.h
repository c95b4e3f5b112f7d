#pragma once

#include "battle/show/camera/CameraConfig.h"
#include "engine/object/Component.h"

namespace game {

/// A part of the ground in which the battle's camera frames whom it follows in a way of its own. Areas belong to a layout; only those of
/// the active one count.
class CameraArea : public Component {
    COMPONENT(CameraArea, Component)
public:
    CameraConfig config;

    static void ActivateCameraAreaLayout(CameraLayoutId layoutId, bool canPlayStartAnim);
    static void OnEnteredToCameraArea(CameraArea& area);
    static CameraArea* FindCameraAreaByLayoutId(CameraLayoutId layoutId);
    /// The one that the camera flies through first; null when there is none.
    static CameraArea* StartCameraArea();
    static CameraLayoutId ActiveLayout();

    bool Contains(Vec3 position) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    void Apply(bool canPlayStartAnim);

    Vec3 extents{20, 0, 20};       // half its sides, along its own axes; at any height
    const void* inside = nullptr;  // whom it holds now, to be told of once
};

/// Keeps what a kind of camera looks at within a box, or softly a little outside.
class CameraAreaConstraint : public Component {
    COMPONENT(CameraAreaConstraint, Component)
public:
    static Vec3 MakePositionInContraints(Vec3 position, int32_t cameraType);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    int32_t cameraType = 0;
    Vec3 extents;
};

}  // namespace game
