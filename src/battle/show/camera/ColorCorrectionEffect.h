#pragma once

#include "battle/rules/skill/ActionArg.h"
#include "engine/base/String.h"
#include "engine/record/Type.h"

namespace engine {
class SceneCamera;
}

namespace game {

/// Other colours for all that a camera shows, for a while: in a great skill, in a pause, after a defeat. The look-up pictures that give
/// them are in the ShaderConfigTable.
///
/// One that plays is never replaced. It lives with its camera, so a battle's end ends it too.
struct ColorCorrectionEffect {
    struct Course {
        float blendAmount = 0;  // what is left of the picture's own colours: 1 changes nothing
        float fadeInDuration = 0, fadeOutDuration = 0;
        float duration = -1;   // between the fades; 0 or less: until it is stopped
        int32_t priority = 0;  // 0: doesn't play
    };

    /// When a battle begins. Devices with little memory do without.
    static void Init();
    static bool IsSupported();
    /// Null when there is no such camera.
    static SceneCamera* GetCamera(ColorCorrectionCameraType type);

    /// By the table's numbers. Without such a look-up picture nothing plays; without such a mask it counts everywhere.
    static void Play(ColorCorrectionCameraType type, int32_t lutTextureIndex, int32_t maskTextureIndex, const Course& course);
    /// By paths.
    static void Play(SceneCamera* camera, const String& lutTexture, const String& maskTexture, const Course& course);
    static void Stop(ColorCorrectionCameraType type, float fadeOutDuration);

    static void StartBlackAndWhite();
    static void StopBlackAndWhite();
};

}  // namespace game
