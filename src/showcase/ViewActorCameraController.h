#pragma once

#include "battle/rules/actor/Character.h"
#include "engine/object/Routine.h"
#include "engine/scene/SceneCamera.h"

namespace game {

struct ViewActorCameraControllerCreatorParam {
    Ref<SceneCamera> camera;    // without one, the first of the current background
    float dragSensitivity = 1;  // degrees for each unit of a drag
    /// Names of ActorCameraConfigTable, asked for every frame: the framing follows the screen's tabs.
    Func<String()> getCameraZoomOutConfigNameFunc, getCameraZoomInConfigNameFunc;
    bool canControlPitch = false;
    float pitchThreshold = 25;   // degrees that a tilt comes near and never reaches
    float pitchZoomRate = 0.5f;  // how far a full tilt comes closer
};

/// Frames one hero behind a screen. A drag turns him, and tilts the view where the screen allows it; two fingers or a button come closer,
/// and a touch makes him strike his pose. The camera stays on its side: he turns.
class ViewActorCameraController : public Component {
    COMPONENT(ViewActorCameraController, Component)
public:
    /// On an object of its own, which the caller destroys with its screen.
    static ViewActorCameraController& Create(const ViewActorCameraControllerCreatorParam& param);

    void ChangeActor(IActor& actor);
    bool IsStarted() const { return _isStarted; }
    void ChangeMainCamera(SceneCamera& camera) { _mainCamera = &camera; }
    /// Degrees: the whole picture lies on its side.
    void SetCameraRollOffset(float offset) { _cameraRollOffset = offset; }
    void SetCustomSmoothTime(bool use, float smoothTime) { _useCustomSmoothTime = use, _customSmoothTime = smoothTime; }

    // ---- nothing before the first hero; `callback` hears once when the camera has arrived ----
    void ZoomIn(Func<void()> callback = nullptr) { ZoomTo(1, std::move(callback)); }
    void ZoomOut(Func<void()> callback = nullptr) { ZoomTo(0, std::move(callback)); }
    void OnToggleZoom() { ZoomTo(_curZoomRate < 0.5f ? 1.0f : 0.0f, nullptr); }
    float ZoomRate() const { return _curZoomRate; }
    void RefreshZoom(bool immediately) { _camDestImmediately = immediately; }
    void ResetRotate();

    // ---- touches ----
    void OnTouchEnter() { _act = true; }
    void OnTouchExit();
    void OnDrag(Vec2 delta);
    void OnZoom(float delta);
    /// The tilt towards which an endless drag leads, and back.
    static float PitchOf(float desiredPitch, float threshold);
    static float DesiredPitchOf(float pitch, float threshold);

private:
    Routine Zoom();
    void FollowPitch(float smoothTime, float delta);
    void MoveCamera(float smoothTime, float delta);
    void TurnActor(float smoothTime, float delta);
    void ZoomTo(float rate, Func<void()> callback);
    float Facing() const;  // the heading that shows the hero as he is turned now
    String ZoomedOut() const { return _names.getCameraZoomOutConfigNameFunc(); }
    String ZoomedIn() const { return _names.getCameraZoomInConfigNameFunc(); }

    ViewActorCameraControllerCreatorParam _names;
    Ref<SceneCamera> _mainCamera;
    Ref<IActor> _actor;
    Func<void()> _zoomCallback;
    Vec3 _camVelocity, _lastCamDest, _camRotVelocity;
    float _rotateVelocity = 0, _rotateDest = 0;  // away from facing the camera, clockwise
    float _curZoomRate = 0;                      // 0 far, 1 near
    float _cameraRollOffset = 0, _customSmoothTime = 0;
    float _desiredPitch = 0, _curPitch = 0, _pitchVelocity = 0;
    bool _isStarted = false;
    bool _act = false;                 // a touch that hasn't moved yet
    bool _immediately = false;         // a drag is going on: nothing lags behind the finger
    bool _camDestImmediately = false;  // smooths as for two fingers
    bool _useCustomSmoothTime = false;
};

}  // namespace game
