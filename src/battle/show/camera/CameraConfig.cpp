/*
 * Works out the numbers by which a camera frames its target: distance, height, field of view,
 * position and easing. Each area has its own CameraConfig, but may take the shared one of its
 * layout instead; Value makes that choice for the three getters, and GetCameraPos builds on them.
 */
#include "battle/show/camera/CameraConfig.h"

#include "engine/object/Ease.h"
#include "engine/record/Record.h"

namespace game {

RECORD(CameraConfig, isStartCamera, layoutId, angle, useDefaultSetting, cameraDistance, cameraHeight, fov, closeCameraDistance,
       closeCameraHeight, closeFov, easeDuration, easeType, targetEaseDuration, targetEaseType, targetOffset)
RECORD(DefaultCameraAreaConfig, configs)

const CameraConfig* DefaultCameraAreaConfig::GetDefaultCameraConfig(int32_t layoutId) {
    // The first entry wins if a layout is listed twice.
    for (const CameraConfig& config : Instance().configs)
        if (config.layoutId == layoutId) return &config;
    return nullptr;
}

static float Value(const CameraConfig& config, CameraDistanceModeType mode, float CameraConfig::* normal, float CameraConfig::* close) {
    // An area's own numbers are used in their normal form even in close mode; the close ones are
    // read only from the shared config.
    if (config.isStartCamera || !config.useDefaultSetting) return config.*normal;
    const CameraConfig* shared = DefaultCameraAreaConfig::GetDefaultCameraConfig(config.layoutId);
    if (!shared) return config.*normal;
    return shared->*(mode == CameraDistanceModeType::Default ? normal : close);
}
float CameraConfig::GetCameraDistance(CameraDistanceModeType mode) const {
    return Value(*this, mode, &CameraConfig::cameraDistance, &CameraConfig::closeCameraDistance);
}
float CameraConfig::GetCameraHeight(CameraDistanceModeType mode) const {
    return Value(*this, mode, &CameraConfig::cameraHeight, &CameraConfig::closeCameraHeight);
}
float CameraConfig::GetFov(CameraDistanceModeType mode) const { return Value(*this, mode, &CameraConfig::fov, &CameraConfig::closeFov); }

Vec3 CameraConfig::GetCameraPos(Vec3 target, CameraDistanceModeType mode) const {
    // With the defaults, 138 degrees and 14.2 units, the camera stands about 10.55 units towards
    // negative x, 9.5 towards negative z and 8.5 above the target.
    const float distance = GetCameraDistance(mode), radians = float(angle) * Pi / 180;
    return target + Vec3{distance * exact::Cos(radians), GetCameraHeight(mode), -distance * exact::Sin(radians)};
}
Vec3 CameraConfig::GetCameraTargetPos(Vec3 target) const {
    // Both offsets add up, whether or not useDefaultSetting is set.
    const CameraConfig* shared = DefaultCameraAreaConfig::GetDefaultCameraConfig(layoutId);
    return target + targetOffset + (shared ? shared->targetOffset : Vec3{});
}

float CameraConfig::Ease(float share, int32_t type) {
    using enum engine::Ease;
    // Indexed by the stored CameraEaseType number, so the order must match that enum. Type 0 and
    // numbers outside the table leave the share as it is, which is linear.
    static constexpr engine::Ease Curves[] = {Linear,   InQuad,     OutQuad, InOutQuad, InCubic,   OutCubic, InOutCubic, InQuart,
                                              OutQuart, InOutQuart, InExpo,  OutExpo,   InOutExpo, InSine,   OutSine,    InOutExpo};
    return type > 0 && size_t(type) < std::size(Curves) ? EaseAt(Curves[type], share) : share;
}

}  // namespace game
