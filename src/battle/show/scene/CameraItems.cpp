#include "battle/show/camera/CameraShake.h"
#include "battle/show/camera/ColorCorrectionEffect.h"
#include "battle/show/scene/CutsceneEvent.h"
#include "battle/show/scene/CutsceneTarget.h"
#include "engine/object/Asset.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISprite.h"

// What the camera of a scene can do beside standing somewhere.

namespace game {

/// From where it looks now, the camera turns to somebody and keeps him in its middle.
class AttachCutsceneCameraTarget : public TimelineItem {
    COMPONENT(AttachCutsceneCameraTarget, TimelineItem)
public:
    void Fire(Timeline&) override {
        if (!cutsceneTargetViewer || !cutsceneTargetViewer->target || !attachTo) return;
        CutsceneTarget& target = *cutsceneTargetViewer->target;
        const GameObject& eye = cutsceneTargetViewer->Object();
        if (!cutsceneTargetViewer->Enabled()) {
            const Vec3 ahead = Rotate(eye.Rotation(), {0, 0, -1});
            target.Object().SetPosition(eye.Position() + ahead * Length(attachTo->Position() - eye.Position()));
        }
        cutsceneTargetViewer->SetEnabled(true);
        target.StartFollow(*attachTo, interpolateTime);
    }

private:
    Ref<CutsceneTargetViewer> cutsceneTargetViewer;
    Ref<GameObject> attachTo;
    float interpolateTime = 0;
};
MEMBERS(AttachCutsceneCameraTarget, cutsceneTargetViewer, attachTo, interpolateTime)

/// The camera stays as it is, and the next picture can be taken from elsewhere.
class DetachCutsceneCameraTarget : public TimelineItem {
    COMPONENT(DetachCutsceneCameraTarget, TimelineItem)
public:
    void Fire(Timeline&) override {
        if (!cutsceneTargetViewer) return;
        if (cutsceneTargetViewer->target) cutsceneTargetViewer->target->StopFollow();
        cutsceneTargetViewer->SetEnabled(false);
    }

private:
    Ref<CutsceneTargetViewer> cutsceneTargetViewer;
};
MEMBERS(DetachCutsceneCameraTarget, cutsceneTargetViewer)

/// The camera trembles: it swells, stays, and dies away.
class CameraShakeEvent : public TimelineItem {
    COMPONENT(CameraShakeEvent, TimelineItem)
public:
    void Fire(Timeline&) override {
        if (!cutsceneCamera) return;
        CameraShake& shake = cutsceneCamera->Object().GetOrAdd<CameraShake>();
        shake.target = &cutsceneCamera->Object();
        shake.intensity = intensity;
        shake.increaseTime = increaseTime;
        shake.keepTime = keepTime;
        shake.decreaseTime = decreaseTime;
        shake.StartShake();
    }
    bool Lasts() const override { return false; }

private:
    Ref<CutsceneCamera> cutsceneCamera;
    float intensity = 0.05f, increaseTime = 0, keepTime = 0, decreaseTime = 0;
};
MEMBERS(CameraShakeEvent, cutsceneCamera, intensity, increaseTime, keepTime, decreaseTime)

/// The picture has other colours for a while, whichever camera takes it.
class ColorCorrectionAction : public TimelineAction {
    COMPONENT(ColorCorrectionAction, TimelineAction)
public:
    void Fire(Timeline&) override { _lut = ColorCorrectionEffect::IsSupported() ? LoadAsset<TextureAsset>(lutTexture) : nullptr; }
    void Process(Timeline&, float seconds) override {
        SceneCamera* now = _lut ? CutsceneCamera::LastEnabledCamera() : nullptr;
        if (now != _prevCam.Get()) GiveBack();
        _prevCam = now;
        if (!now) return;
        const float comes = fadeInDuration > 0 ? Clamp01(seconds / fadeInDuration) : 1;
        const float goes = fadeOutDuration > 0 ? Clamp01((duration - seconds) / fadeOutDuration) : 1;
        now->effects.lookUp = _lut->texture;
        now->effects.lookUpShare = (1 - blendAmount) * std::min(comes, goes);
    }
    void End(Timeline&) override { GiveBack(); }

protected:
    void OnDisable() override { GiveBack(); }

private:
    void GiveBack() {
        if (_prevCam) _prevCam->effects.lookUp = {};
        _prevCam = nullptr;
    }

    String lutTexture;                                                     // made from look/gradings.json
    float blendAmount = 0, fadeInDuration = 0.5f, fadeOutDuration = 0.5f;  // what is left of the picture's own colours: 1 changes nothing
    Ref<SceneCamera> _prevCam;
    Ptr<TextureAsset> _lut;
};
MEMBERS(ColorCorrectionAction, lutTexture, blendAmount, fadeInDuration, fadeOutDuration)

}  // namespace game
