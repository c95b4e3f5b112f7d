#pragma once

#include "core/GameOption.h"
#include "data/tables/AssetTable.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"

namespace game {

/// The kinds of framing that a scene may have areas for.
enum class CameraLayoutId : int32_t {
    None = -1,
    BattleManual,
    BattleSemiAuto,
    BattleFullAuto,
    Adventure = 10,
    IntroTutorial = 30,
    ManorTowerLayoutView = 40,
    ManorDefenseBattle,
    SurvivalPvp,
    GuildFortressLayout
};

/// Stored numbers. `easeInOutSine` runs like easeInOutExpo; scenes are tuned to it.
enum class CameraEaseType : int32_t {
    linear,
    easeInQuad,
    easeOutQuad,
    easeInOutQuad,
    easeInCubic,
    easeOutCubic,
    easeInOutCubic,
    easeInQuart,
    easeOutQuart,
    easeInOutQuart,
    easeInExpo,
    easeOutExpo,
    easeInOutExpo,
    easeInSine,
    easeOutSine,
    easeInOutSine
};

/// How a camera area frames whom it follows.
struct CameraConfig {
    static constexpr float FollowTargetSpeed = 6;

    bool isStartCamera = false;  // flown through before the first real area; always uses its own numbers
    int32_t layoutId = 0;
    int32_t angle = 138;            // from the point looked at to the camera, around the upright
    bool useDefaultSetting = true;  // distance, height and field of view are the layout's
    float cameraDistance = 14.2f, cameraHeight = 8.5f, fov = 25;
    float closeCameraDistance = 11.7f, closeCameraHeight = 7.2f, closeFov = 25;
    float easeDuration = 3;
    int32_t easeType = int32_t(CameraEaseType::easeInOutQuad);
    float targetEaseDuration = 0;
    int32_t targetEaseType = int32_t(CameraEaseType::linear);
    Vec3 targetOffset;

    float GetCameraDistance(CameraDistanceModeType mode) const;
    float GetCameraHeight(CameraDistanceModeType mode) const;
    float GetFov(CameraDistanceModeType mode) const;
    Vec3 GetCameraPos(Vec3 target, CameraDistanceModeType mode) const;
    Vec3 GetCameraTargetPos(Vec3 target) const;
    static float Ease(float share, int32_t type);

    static const RecordType Type;
};

/// The framing that areas of a layout share.
struct DefaultCameraAreaConfig : AssetTable<DefaultCameraAreaConfig> {
    static constexpr const char* AssetName = "DefaultCameraAreaConfig";
    List<CameraConfig> configs;
    static const CameraConfig* GetDefaultCameraConfig(int32_t layoutId);
    static const RecordType Type;
};

}  // namespace game
