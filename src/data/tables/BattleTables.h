#pragma once

#include "data/Cached.h"
#include "data/SkillRecords.h"
#include "data/tables/AssetTable.h"
#include "data/tables/ColorTable.h"
#include "engine/base/Dict.h"
#include "engine/object/Ease.h"

namespace game {

// How battles are shown and steered: effects, floating texts, light on figures, how skills are aimed.

// ---- effects ----

enum class EffectAttachPosition : int32_t { None = -1, HeadTop, BodyCenter, Ground, Spine };
const EnumType* EnumNames(const EffectAttachPosition*);

/// One effect, and where on an actor it stands.
struct BattleEffectSpawner {
    EffectAttachPosition attachPosition = EffectAttachPosition::None;
    Vec3 offset;
    String prefabPath = Empty;  // empty: nothing is shown
    bool worldSpace = false;
    bool follow = false;  // in world space, to where the actor goes
    bool loop = false;
    bool autoScale = false;  // by the actor's radius, within the two bounds
    bool alignToActorDir = false;
    float minAutoScale = 0;
    float maxAutoScale = 0;
    int32_t preloadCount = 10;
    static const RecordType Type;
};

enum class WarningMarkEffectType : int32_t { Default, Yellow };
const EnumType* EnumNames(const WarningMarkEffectType*);
struct ConditionEffect {
    ActorConditionType type = ActorConditionType::None;
    BattleEffectSpawner loopingEffect;
    int32_t loopingEffectLayer = 11;
    BattleEffectSpawner endEffect;
    int32_t endEffectLayer = 11;
    static const RecordType Type;
};
struct StackEffect {
    ActorStackType type = ActorStackType();
    BattleEffectSpawner loopingEffect, endEffect;
    static const RecordType Type;
};

/// Effects that belong to no skill.
struct BattleEffectTable : AssetTable<BattleEffectTable> {
    static constexpr const char* AssetName = "BattleEffectTable";
    struct WarningMarkEffect {
        WarningMarkEffectType eftType = WarningMarkEffectType::Default;
        BattleEffectSpawner circle, line;
        static const RecordType Type;
    };
    BattleEffectSpawner meleeHit, rangeHit, meleeStackHit, rangeStackHit, heal, groundTarget, controlPlayerCircle, targetCircle, potionUse,
        moveSpeedBoost, moveSpeedDown, buffMark, debuffMark, spawnDefault, spawnBreakIntoIn, spawnBreakIntoOut;
    List<WarningMarkEffect> warningMarks = Empty;
    List<ConditionEffect> conditionEffects = Empty;
    List<StackEffect> stackEffects = Empty;
    StackEffect defaultStackEffect;
    BattleEffectSpawner diceOfDice;

    /// What most battles need, so that the first blow doesn't wait for its picture.
    List<const BattleEffectSpawner*> GetSpawnersToPreload() const;
    const WarningMarkEffect* GetWarningMarkEffect(WarningMarkEffectType eftType) const;
    const ConditionEffect* GetConditionEffect(ActorConditionType type) const;
    const StackEffect& GetStackEffect(ActorStackType type) const;
    /// Null for blows that are neither struck nor shot. `hitType` and `dmgType` are bits.
    const BattleEffectSpawner* GetHitEffectSpawner(int32_t hitType, int32_t dmgType) const;
    static const RecordType Type;
};

// ---- floating texts; kinds are named in lower case, like "enemy_normaldmg" ----

/// Straight from point to point: a value at a time.
Curve CurveThrough(std::initializer_list<Vec2> points);

struct DamageTextColorConfig {
    bool isMono = true;
    Color monoColor;
    Curve multiColorCurve = Curve::Line();
    Color startColor, endColor;
    static const RecordType Type;
};
struct DamageTextSkin {
    int32_t fontSize = 20;
    DamageTextColorConfig textColorConfig;
    int32_t spacingX = 0;
    float spacingY = 0;  // by which older texts make room
    DamageTextColorConfig sprColorConfig;
    float sprOffsetX = 0, sprOffsetY = 0, sprWeightXByTextWidth = 0;
    bool sprFollowFontScale = false;
    float offsetY = 0;
    int32_t uniqueId = 0;  // above 0: one at a time
    bool stack = true;
    // By seconds.
    Curve offsetCurve = CurveThrough({{0, 0}, {3, 40}}), horzWeightCurve = CurveThrough({{0, 0}, {3, 0}}),
          scaleCurve = CurveThrough({{0, 0}, {0.25f, 1}}), alphaCurve = CurveThrough({{1, 1}, {3, 0}});
    float scaleForController = 1, scaleForNonController = 0.7f;
    static const RecordType Type;
};
struct DamageTextSkinData {
    bool show = false;
    String type;
    String prefabName;
    DamageTextSkin skin;
    static const RecordType Type;
};
struct DamageTextSkinTable : AssetTable<DamageTextSkinTable> {
    static constexpr const char* AssetName = "DamageTextSkinTable";
    List<DamageTextSkinData> datas = Empty;

    static bool ShouldShowSkin(std::string_view type);
    static const DamageTextSkin* GetSkin(std::string_view type);
    static String GetPath(std::string_view type);  // of the text's template; null without a row
    static const RecordType Type;

private:
    const DamageTextSkinData* Find(std::string_view type) const;
    Cached<Dict<String, int32_t>> rows;
};

struct HudTextSkin {
    int32_t groupId = 0;  // texts of a group stand above each other; 0: alone
    int32_t fontSize = 20;
    ColorType color = ColorType::None;
    float followDuration = 0.3f, stayDuration = 0.5f;  // seconds
    bool useOffsetHeight = true;                       // else half the height
    bool useFlow = false;                              // drifts aside, left and right in turn
    int32_t spacingX = 0, spacingY = 0;
    // By seconds.
    Curve offsetCurve = CurveThrough({{0, 0}, {3, 40}}), scaleCurve = CurveThrough({{0, 0}, {0.25f, 1}}),
          alphaCurve = CurveThrough({{1, 1}, {3, 0}}), horzOffsetCurve = CurveThrough({{0, 0}, {1, 0}});
    bool isLoop = false;
    static const RecordType Type;
};
struct HudTextSkinData {
    String type;
    HudTextSkin skin;
    static const RecordType Type;
};
struct HudTextSkinTable : AssetTable<HudTextSkinTable> {
    static constexpr const char* AssetName = "HudTextSkinTable";
    List<HudTextSkinData> datas = Empty;
    static const HudTextSkin* GetSkin(std::string_view type);
    static const RecordType Type;

private:
    Cached<Dict<String, int32_t>> rows;
};

// ---- light on figures ----

struct DissolveConfig {
    String type;
    float duration = 0;               // seconds
    Color emissionColor{0, 0, 0, 0};  // of the edges meanwhile
    String maskTexture;
    float from = 0, to = 0;
    static const RecordType Type;
};
struct EliteRimConfig {
    int32_t raceType = 0;
    Color color;
    float intensity = 0;
    static const RecordType Type;
};
struct RimConfig {
    int32_t type = 0;
    Color color;
    float duration = 0;  // seconds
    static const RecordType Type;
};
/// What figures share in how they are lit and painted for a moment. The light itself belongs to each place.
struct ShaderConfigTable : AssetTable<ShaderConfigTable> {
    static constexpr const char* AssetName = "ShaderConfigTable";
    List<DissolveConfig> datas = Empty;
    EliteRimConfig eliteRimDefaultConfig;
    List<EliteRimConfig> eliteRimSpecificConfigs;
    Curve eliteRimAnim;  // how strong their rim is, over and over; always the same without
    RimConfig hitRim, healRim;
    Color stealthModeColor;
    float actorFadeOutSpeed = 5;
    List<String> lutTextures, lutMasktextures;  // paths
    String pauseStateLut, blackAndWhiteLut;
    float pauseStateLutBlendAmount = 0;
    Color skillIndicatorNormalColor, skillIndicatorCancelColor, skillIndicatorDarkNormalColor, skillIndicatorDarkCancelColor;

    const DissolveConfig* FindDissolove(std::string_view type) const;
    String GetLutTexture(int32_t idx) const { return lutTextures.ValueAt(idx); }
    String GetLutMaskTexture(int32_t idx) const { return lutMasktextures.ValueAt(idx); }
    const EliteRimConfig& GetEliteRimConfig(int32_t raceType) const;
    static const RecordType Type;
};

// ---- aiming ----

enum class SkillControlType : int32_t { Instant, AutoPosition, FreePosition, Direction };
const EnumType* EnumNames(const SkillControlType*);
enum class SkillDefaultDirectionType : int32_t {
    NearestTarget,
    MarkedTarget,
    Forward,
    PreviousForward,
    PreviousBackward,
    LowestHpTarget,
    FarthestTarget
};
const EnumType* EnumNames(const SkillDefaultDirectionType*);
enum class SkillIndicatorType : int32_t { Line, Circle, Sector, Donut, DonutSector, Preset, Rectangle };
const EnumType* EnumNames(const SkillIndicatorType*);
enum class SkillIndicatorColorType : int32_t { Default, Dark };
const EnumType* EnumNames(const SkillIndicatorColorType*);
enum class SkillShotDonutIndicatorAligmentType : int32_t { Center, Inner, Outer };
const EnumType* EnumNames(const SkillShotDonutIndicatorAligmentType*);

/// A shape on the ground. A member with its flag set is read from the skill's variable that the text beside it names.
struct SkillIndicator {
    SkillIndicatorType indicatorType = SkillIndicatorType::Line;
    String presetKey = Empty;
    float value1 = 1, value2 = 1, value3 = 1;
    bool useValue1Ref = false, useValue2Ref = false, useValue3Ref = false;
    String value1Ref = Empty, value2Ref = Empty, value3Ref = Empty;
    float uvScaleX = 1, uvScaleY = 1;
    SkillIndicatorColorType colorType = SkillIndicatorColorType::Default;
    SkillShotDonutIndicatorAligmentType alignment = SkillShotDonutIndicatorAligmentType::Center;
    bool followTarget = false, useFollowTargetRef = false;
    String followTargetRef = Empty;
    Vec3 offset;
    bool useOffsetXRef = false;
    String offsetXRef = Empty;
    bool useOffsetZRef = false;
    String offsetZRef = Empty;
    bool useActorSpaceOffset = false;
    float rotation = 0;
    bool useRotationRef = false;
    String rotationRef = Empty;
    String materialName = Empty;
    static const RecordType Type;
};
struct SkillVariable {
    String Key, Value;
    static const RecordType Type;
};
/// How the skill of one model's animation is aimed.
struct SkillControlData {
    String modelName = Empty, animState = Empty;
    SkillControlType controlType = SkillControlType::Instant;
    TargetType targetType = TargetType::Enemy;
    SkillDefaultDirectionType defaultDirectionType = SkillDefaultDirectionType::NearestTarget;
    bool useOppositeDirInDefault = false, useOppositeLook = false;
    List<SkillIndicator> indicators = Empty;
    List<SkillVariable> variables = Empty;

    /// "name", or "name:neg" for the opposite. What isn't there is empty, 0 and false.
    String GetVariable(std::string_view key) const;
    float GetVariableAsFloat(std::string_view key) const;
    bool GetVariableAsBool(std::string_view key) const;
    static const RecordType Type;
};
struct SkillIndicatorPreset {
    String key;
    List<SkillIndicator> indicators = Empty;
    static const RecordType Type;
};
struct SkillControlDataTable : AssetTable<SkillControlDataTable> {
    static constexpr const char* AssetName = "SkillControlDataTable";
    List<SkillControlData> skillControlDatas = Empty;
    List<SkillIndicatorPreset> skillIndicatorPresets = Empty;

    /// `animState` as animations are named, like "skill1".
    const SkillControlData* GetSkillControlData(std::string_view modelName, std::string_view animState) const;
    const SkillIndicatorPreset* GetSkillIndicatorPreset(std::string_view key) const;
    bool HasFollowTarget(std::string_view modelName, std::string_view animState) const;
    static const RecordType Type;

private:
    bool HasFollowTarget(const SkillControlData& control, const List<SkillIndicator>& indicators, size_t depth) const;
    Cached<Dict<String, int32_t>> rows;
};

}  // namespace game
