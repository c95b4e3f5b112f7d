/*
 * Tints what a camera shows through a look-up texture and later gives the picture its own colours
 * back. The static calls find a camera, load the textures and hand them to a component on that
 * camera's object, which is added at the first use. A run fades in, holds for a while or until it
 * is stopped, fades out, and then empties the camera's effect slots. Init has to come first: until
 * then isSupported is false, and both Play and Stop do nothing.
 */
#include "battle/show/camera/ColorCorrectionEffect.h"

#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/FocusCamera.h"
#include "core/MemoryUtility.h"
#include "data/tables/BattleTables.h"
#include "engine/object/Asset.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISprite.h"

namespace game {

namespace {

bool isSupported = false;

/// Stands beside a camera and fades its look-up in and out.
class ColorCorrection : public Component {
    COMPONENT(ColorCorrection, Component)
public:
    void Play(SceneCamera& of, Ptr<TextureAsset> lut, Ptr<TextureAsset> mask, const ColorCorrectionEffect::Course& course) {
        // The first one wins, whatever the numbers: while one of priority 1 plays, even one of 999
        // is turned away.
        if (_priority > 0) return;
        _priority = course.priority;
        _camera = &of;
        _lut = std::move(lut);
        _mask = std::move(mask);
        of.effects.lookUp = _lut->texture;
        of.effects.lookUpMask = _mask ? _mask->texture : Texture();
        // Also while a pause has stopped the game's time.
        Fade(1, course.blendAmount, course.fadeInDuration, TweenClock::Unscaled, [this, course] {
            // With 0 or less nothing is scheduled, and the look-up stays until FadeOut is called.
            if (course.duration > 0)
                GetWorld().GetTweens().After(this, course.duration, [this, course] { FadeOut(course.fadeOutDuration); });
        });
    }
    void FadeOut(float seconds) {
        // Starts from the value reached so far, so a stop in the middle of the fade-in, say at
        // 0.4, goes on from 0.4 to 1 without a jump. Once End has run, the priority is 0 and a
        // late call does nothing.
        if (_priority > 0) Fade(_blendAmount, 1, seconds, TweenClock::Scaled, [this] { End(); });
    }

protected:
    void OnDisable() override { End(); }

private:
    void Fade(float from, float to, float seconds, TweenClock clock, Func<void()> done) {
        Tweens& tweens = GetWorld().GetTweens();
        // A new fade takes over from a running one; otherwise both would write _blendAmount.
        tweens.CancelAllOf(this);
        TweenOptions options;
        options.seconds = seconds;
        options.clock = clock;
        options.done = std::move(done);
        tweens.Run(this, from, to, options, [this](float value) {
            _blendAmount = value;
            // The two count in opposite ways: a blend amount of 0.25 keeps a quarter of the
            // picture's own colours, so the look-up gets 0.75.
            if (_camera) _camera->effects.lookUpShare = 1 - value;
        });
    }
    void End() {
        // Priority 0 lets the next Play in. The camera's slots are emptied before the textures are
        // let go.
        _priority = 0;
        if (_camera) _camera->effects.lookUp = _camera->effects.lookUpMask = {};
        _lut = _mask = nullptr;
    }

    Ref<SceneCamera> _camera;
    Ptr<TextureAsset> _lut, _mask;
    int32_t _priority = 0;  // 0: nothing plays
    float _blendAmount = 1;
};
MEMBERS(ColorCorrection)

}  // namespace

static const Subscription bursts = ColorCorrectionInfo::Burst.Add([](const ColorCorrectionInfo& info) {
    // The smallest priority that plays at all, since Play turns down 0.
    constexpr int32_t Least = 1;
    ColorCorrectionEffect::Play(info.targetCameraType, info.lutTextureIndex, info.maskTextureIndex,
                                {info.blendAmount, info.fadeInDuration, info.fadeOutDuration, info.duration, Least});
});

void ColorCorrectionEffect::Init() { isSupported = !MemoryUtility::IsLowMemory(); }
bool ColorCorrectionEffect::IsSupported() { return isSupported; }

SceneCamera* ColorCorrectionEffect::GetCamera(ColorCorrectionCameraType type) {
    // Eye() is null while the focus camera is off, so an effect asked for then is dropped.
    if (type == ColorCorrectionCameraType::Focus) return FocusCamera::HasInstance() ? FocusCamera::Instance().Eye() : nullptr;
    const CameraController* main = CameraController::Instance();
    return main ? &main->Eye() : nullptr;
}

void ColorCorrectionEffect::Play(ColorCorrectionCameraType type, int32_t lutTextureIndex, int32_t maskTextureIndex, const Course& course) {
    const ShaderConfigTable& table = ShaderConfigTable::Instance();
    Play(GetCamera(type), table.GetLutTexture(lutTextureIndex), table.GetLutMaskTexture(maskTextureIndex), course);
}
void ColorCorrectionEffect::Play(SceneCamera* camera, const String& lutTexture, const String& maskTexture, const Course& course) {
    if (!isSupported || !camera || course.priority == 0) return;
    Ptr<TextureAsset> lut = LoadAsset<TextureAsset>(lutTexture);
    // The component is added only once the look-up has loaded. The mask may be null, which Play
    // turns into an empty texture.
    if (lut) camera->Object().GetOrAdd<ColorCorrection>().Play(*camera, std::move(lut), LoadAsset<TextureAsset>(maskTexture), course);
}
void ColorCorrectionEffect::Stop(ColorCorrectionCameraType type, float fadeOutDuration) {
    SceneCamera* camera = isSupported ? GetCamera(type) : nullptr;
    // Get instead of GetOrAdd: a camera that has had no effect doesn't receive a component just to
    // be stopped.
    if (ColorCorrection* playing = camera ? camera->Object().Get<ColorCorrection>() : nullptr) playing->FadeOut(fadeOutDuration);
}

// Leaves the duration at -1, so it holds until StopBlackAndWhite, which brings its own fade-out
// time.
void ColorCorrectionEffect::StartBlackAndWhite() {
    Play(GetCamera(ColorCorrectionCameraType::Main), ShaderConfigTable::Instance().blackAndWhiteLut, {},
         {.blendAmount = 0, .fadeInDuration = 0.5f, .priority = 999});
}
void ColorCorrectionEffect::StopBlackAndWhite() { Stop(ColorCorrectionCameraType::Main, 0.5f); }

}  // namespace game
