#pragma once

#include <optional>

#include "data/tables/AssetTable.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/object/Ease.h"

namespace engine {
class GameObject;
}

namespace game {

// How things are shown: curves, light, and how close a camera stands to whom.

enum class CurveType : int32_t { None, PopupBattlePowerScaleDown };
const EnumType* EnumNames(const CurveType*);

struct CurveConfig {
    CurveType type = CurveType::None;
    Curve curve;
    float delay = 0;     // seconds before it begins
    float duration = 0;  // seconds

    /// Runs for the object and ends with it. `onUpdate` gets the curve's values; either may be null.
    void StartTween(GameObject& object, Func<void(float)> onUpdate, Func<void()> onComplete = nullptr) const;
    static const RecordType Type;
};
struct CurveTable : AssetTable<CurveTable> {
    static constexpr const char* AssetName = "CurveTable";
    List<CurveConfig> datas;
    const CurveConfig* GetConfig(CurveType curveType) const;
    static const RecordType Type;
};

struct FontConfig {
    String languageCode;
    float spacingXOffset = 0;
    float spacingYOffset = 0;
    static const RecordType Type;
};
/// How much wider or narrower a language's texts are set.
struct FontConfigTable : AssetTable<FontConfigTable> {
    static constexpr const char* AssetName = "FontConfigTable";
    List<FontConfig> configs;
    /// Sets all labels as the language asks. The row of a short code also holds for longer ones, like "zh" for "zh-tw".
    void ApplyFontConfig(std::string_view languageCode) const;
    static const RecordType Type;
};

struct BloomConfig {
    float threshold = 0;
    float exposure = 0;
    float intensity = 0;
    static const RecordType Type;
};
struct NamedBloomConfig : BloomConfig {
    String name;  // part of a scene's
    static const RecordType Type;
};
struct BloomConfigTable : AssetTable<BloomConfigTable> {
    static constexpr const char* AssetName = "BloomConfigTable";
    BloomConfig modelViewerConfig;
    BloomConfig defaultLevelConfig;
    List<NamedBloomConfig> levelConfigs;
    const BloomConfig& FindBloomConfig(std::string_view levelName) const;
    static const RecordType Type;
};

struct SkillButtonEffectColorConfig {
    int32_t type = 0;  // of a skill
    Color flowColor;
    Color outlineColor;
    static const RecordType Type;
};
struct SkillButtonEffectColorTable : AssetTable<SkillButtonEffectColorTable> {
    static constexpr const char* AssetName = "SkillButtonEffectColorTable";
    List<SkillButtonEffectColorConfig> datas;
    const SkillButtonEffectColorConfig* GetColor(int32_t skillType) const;
    static const RecordType Type;
};

enum class InheritanceType : int32_t {
    Override,  // own value, else the default row's, else the parent's
    Offset     // the default row's value on top of the parent's
};
const EnumType* EnumNames(const InheritanceType*);

/// One hero's place before the camera. Race 0 is everybody else's.
struct ActorCameraConfig {
    int32_t raceType = 0;
    float actorAngle = 0;  // degrees
    float cameraDist = 0;
    Vec2 cameraOffset;   // from the feet to what is looked at
    float camPitch = 0;  // degrees
    static const RecordType Type;
};
struct ActorCameraContextConfig {
    String name;
    InheritanceType inheritanceType = InheritanceType::Override;
    String parentName;
    float camSmoothTime = 0;
    float camPinchSmoothTime = 0;
    List<ActorCameraConfig> actorDatas;
    static const RecordType Type;
};
/// How a screen frames a hero, by the screen's context. An unknown context frames with zeros.
struct ActorCameraConfigTable : AssetTable<ActorCameraConfigTable> {
    static constexpr const char* AssetName = "ActorCameraConfigTable";
    List<ActorCameraContextConfig> contextConfigs;

    const ActorCameraContextConfig& GetContextConfig(std::string_view cfgName) const;
    static float GetActorAngle(std::string_view cfgName, int32_t raceType);
    static float GetCameraDist(std::string_view cfgName, int32_t raceType);
    static float GetPitch(std::string_view cfgName, int32_t raceType);
    static Vec2 GetCameraOffset(std::string_view cfgName, int32_t raceType);
    static float GetCamSmoothTime(std::string_view cfgName) { return Instance().GetContextConfig(cfgName).camSmoothTime; }
    static float GetCamPinchSmoothTime(std::string_view cfgName) { return Instance().GetContextConfig(cfgName).camPinchSmoothTime; }

    struct Zoom {
        Vec3 cameraPosition, characterPosition;
    };
    /// Between two contexts: 0 is all the way out, 1 all the way in.
    static Zoom GetCamZoomPosition(std::string_view zoomInCfgName, std::string_view zoomOutCfgName, int32_t actorRace, Vec3 actorPos,
                                   Vec3 camDir, float zoomRate, float pitch);
    static const RecordType Type;
};

struct PortraitBorderConfig {
    int32_t raceType = 0;
    float borderOffsetX = 0;
    float borderOffsetY = 0;
    static const RecordType Type;
};
struct PortraitBorderContextConfig {
    String name;
    InheritanceType inheritanceType = InheritanceType::Override;
    String parentName;
    List<PortraitBorderConfig> configs;
    static const RecordType Type;
};
struct PortraitBorderConfigTable : AssetTable<PortraitBorderConfigTable> {
    static constexpr const char* AssetName = "PortraitBorderConfigTable";
    List<PortraitBorderContextConfig> contextConfigs;
    static float GetBorderOffsetX(std::string_view configName, int32_t raceType);
    static float GetBorderOffsetY(std::string_view configName, int32_t raceType);
    static const RecordType Type;
};

struct IllustTransformConfig {
    String category;
    int32_t type = 0;  // race
    Vec2 offset;
    Vec2 orgSize;
    float scale = 0;
    static const RecordType Type;
};
struct IllustTransformTable : AssetTable<IllustTransformTable> {
    static constexpr const char* AssetName = "IllustTransformTable";
    List<IllustTransformConfig> configs;
    /// The race's row for that category, else its first.
    const IllustTransformConfig* GetTransformConfig(std::string_view category, int32_t raceType) const;
    static const RecordType Type;
};

}  // namespace game
