#pragma once

#include <array>
#include <memory>

#include "battle/show/camera/ICameraStrategy.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/Tween.h"

namespace engine {
class SceneCamera;
}

namespace game {

class CameraTarget;
class IActor;

enum class StartCameraStateType : int32_t { Init, Playing, Done };
enum class CameraAnimationType : int32_t { Default, Boss, FlagPvp };
const EnumType* EnumNames(const CameraAnimationType*);

/// The main camera of a scene with actors, beside its SceneCamera. After everybody has moved, the current strategy or the animation of
/// a skill places it; then it shakes.
///
/// A battle begins when the start camera is Done.
class CameraController : public Component {
    COMPONENT(CameraController, Component)
public:
    /// The one made last; null in scenes without.
    static CameraController* Instance() { return instance.Get(); }
    SceneCamera& Eye() const;
    CameraContext& Context() { return _context; }

    // ---- strategies ----
    void ChangeType(CameraType type);
    ICameraStrategy* CurrentStrategy() const { return _currentStrategy; }
    template <class T>
    T* GetCameraStrategy(CameraType type) const {
        return dynamic_cast<T*>(_cameraStrategies[size_t(type)].get());
    }
    void Invalidate();

    // ---- whom and where ----
    void AddTarget(CameraTarget& target);
    void RemoveTarget(CameraTarget& target) { _context.RemoveTarget(target); }
    void ChangeCameraArea(const CameraConfig& config, Vec3 center, bool canPlayStartAnim);
    void SetCameraDistanceMode(CameraDistanceModeType mode) { _context.SetCameraDistanceMode(mode); }
    StartCameraStateType StartCameraState() const { return _startCameraState; }
    Ref<GameObject> ForcedCameraTarget;  // followed before everybody else
    Vec3 Center;

    // ---- effects ----
    void Shake(float intensity, float decay, float duration);
    void SetFoVCurve(float from, float to, float duration, Ease ease);
    /// Of an actor's skill: degrees by seconds. Then it is as before.
    void SetFoVCurve(const IActor& actor, Curve degrees);
    bool ShouldUpdateFov() const;
    /// A bone of the actor carries the camera until his animation state changes. Not while something else has the player's attention.
    void StartCameraAnimation(IActor& actor, CameraAnimationType type, GameObject* animator, float fov, bool autoStop);
    void StopCameraAnimation(const IActor* actor);
    /// Whether a scene of the story has the picture: no skill takes it from there. Set by whoever plays scenes.
    static inline bool (*isSceneTold)() = [] { return false; };
    /// Whoever aims needs to see whom he leads, and at whom: no friend's moment takes the picture from him. Set by whoever leads.
    static inline bool (*isPlayerAiming)() = [] { return false; };
    bool IsPlayingCameraAnimation() const { return _animation.runs; }
    IActor* CameraAnimationTarget() const { return _animation.target.Get(); }

    Event<const CameraConfig&> CameraConfigChanged;
    Event<StartCameraStateType> StartCameraStateChanged;
    Event<IActor&, CameraAnimationType> CameraAnimationStarted;
    Event<IActor*, CameraAnimationType> CameraAnimationStopped;  // null: he has gone

    // ---- for strategies ----
    void Place(Vec3 position, Vec3 lookAt);
    void PlaceListener(Vec3 position);

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    struct Area {
        const CameraConfig* config = nullptr;
        Vec3 center;
    };
    void Apply(const CameraConfig& config);
    void StartDone();
    bool UpdateAnimation();
    void EndAnimation();
    void UpdateShake();

    static inline PerWorld<Ref<CameraController>> instance;
    mutable Ref<SceneCamera> _eye;
    CameraContext _context;
    std::array<std::unique_ptr<ICameraStrategy>, size_t(CameraType::Max)> _cameraStrategies;
    ICameraStrategy* _currentStrategy = nullptr;

    StartCameraStateType _startCameraState = StartCameraStateType::Init;
    Area _reserved;  // came while the start camera flew

    struct {
        float intensity = 0, decay = 0, duration = 0;
        Vec3 offset;  // of the last frame
    } _shake;
    struct Animation {
        bool runs = false, endMissed = false;  // it should have ended while a cutscene had the camera
        Ref<IActor> target;
        Ref<GameObject> animator;
        CameraAnimationType type = CameraAnimationType::Default;
        float fov = 0;
        bool autoStop = false;
        Quat turn;  // how a great foe stood before he turned to whoever looks
        Subscription stateChanged{};
    };
    Animation _animation;
    TweenHandle _fov;
    Ref<GameObject> _listener;
};

}  // namespace game
