/*
 * Looks up how things are shown: tween curves, letter spacing, bloom, button colours, hero cameras
 * and hero pictures. Camera and portrait numbers share one path, Resolve, which starts at a named
 * context and climbs to its parents until a value is settled. Each number climbs on its own, so
 * the parts of one camera may come from different contexts. The other tables are searched
 * directly, and GetCamZoomPosition blends two resolved cameras into one position.
 */
#include "data/tables/LookTables.h"

#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "engine/base/LetterCase.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/TextSpacing.h"

namespace game {

RECORD_ENUM(CurveType, None, PopupBattlePowerScaleDown)
RECORD_ENUM(InheritanceType, Override, Offset)
RECORD(CurveConfig, type, curve, delay, duration)
RECORD(CurveTable, datas)
RECORD(FontConfig, languageCode, spacingXOffset, spacingYOffset)
RECORD(FontConfigTable, configs)
RECORD(BloomConfig, threshold, exposure, intensity)
RECORD_OF(NamedBloomConfig, BloomConfig, name)
RECORD(BloomConfigTable, modelViewerConfig, defaultLevelConfig, levelConfigs)
RECORD(SkillButtonEffectColorConfig, type, flowColor, outlineColor)
RECORD(SkillButtonEffectColorTable, datas)
RECORD(ActorCameraConfig, raceType, actorAngle, cameraDist, cameraOffset, camPitch)
RECORD(ActorCameraContextConfig, name, inheritanceType, parentName, camSmoothTime, camPinchSmoothTime, actorDatas)
RECORD(ActorCameraConfigTable, contextConfigs)
RECORD(PortraitBorderConfig, raceType, borderOffsetX, borderOffsetY)
RECORD(PortraitBorderContextConfig, name, inheritanceType, parentName, configs)
RECORD(PortraitBorderConfigTable, contextConfigs)
RECORD(IllustTransformConfig, category, type, offset, orgSize, scale)
RECORD(IllustTransformTable, configs)

namespace {

// Ignores case: "Boss" is part of "stage_boss_01". An empty part is found in every text, so a row
// with an empty name matches whatever is asked and hides the rows after it.
bool IsPartOf(const String& part, std::string_view whole) { return Lower(whole).find(Lower(part)) != std::string::npos; }

/// A value of (context, race), going up to the parents where a context says so. `value` reads it from a row.
template <class Context, class Row, class Value>
float Resolve(const List<Context>& contexts, std::string_view name, int32_t raceType, List<Row> Context::* rows, Value value) {
    float sum = 0;
    for (size_t steps = 0; steps <= contexts.size(); ++steps) {  // parents that go in a circle give what was found so far
        const Context* context = FindRow(contexts, &Context::name, name);
        if (!context) return sum;
        const Row *own = nullptr, *byDefault = nullptr, *fallback = nullptr;
        for (const Row& row : context->*rows) {
            // The first row for the race wins, and so does the first default one, race 0. With
            // defaults 3 and then 4, a race without a row gets 4 from an Override context, while
            // an Offset context adds 3.
            if (!own && row.raceType == raceType) own = &row;
            if (!byDefault && row.raceType == 0) byDefault = &row;
            if (row.raceType == 0) fallback = &row;  // whoever has no row takes the last default one
        }
        if (!own) own = fallback;
        const float v = own ? value(*own) : 0, d = byDefault ? value(*byDefault) : 0;
        // An Offset context adds its default row, whatever the race, and leaves the rest to the
        // parent. If it holds 2 and its Override parent has 5 for the race, the result is 7.
        if (context->inheritanceType == InheritanceType::Offset) sum += d;
        else if (context->inheritanceType != InheritanceType::Override) return sum;
        else if (v != 0 || d != 0) return sum + (v != 0 ? v : d);
        if (context->parentName.empty()) return sum;
        // The view points into a context in the list, which stays in place during the call.
        name = context->parentName.View();
    }
    return sum;
}

// A race may borrow another's model, and its camera must then fit that model. Only one step is
// taken: the borrowed race's own override isn't followed. Portrait borders skip this and use the
// race as given.
int32_t ModelRace(int32_t raceType) {
    const RaceData* race = RowOf::Race(raceType);
    return race && race->overrideModelRaceType != 0 ? race->overrideModelRaceType : raceType;
}
template <class Value>
float CameraValue(std::string_view cfgName, int32_t raceType, Value value) {
    return Resolve(ActorCameraConfigTable::Instance().contextConfigs, cfgName, ModelRace(raceType), &ActorCameraContextConfig::actorDatas,
                   value);
}

}  // namespace

const CurveConfig* CurveTable::GetConfig(CurveType type) const { return FindRow(datas, &CurveConfig::type, type); }

void CurveConfig::StartTween(GameObject& object, Func<void(float)> onUpdate, Func<void()> onComplete) const {
    TweenOptions options;
    options.seconds = duration;
    options.delay = delay;
    options.done = std::move(onComplete);
    // The tween runs evenly from 0 to 1 and the curve shapes that value before it reaches
    // onUpdate. The curve is copied into the lambda, so the running tween doesn't need this row to
    // stay alive. onUpdate may be empty.
    object.GetWorld().GetTweens().Run(&object, 0, 1, options, [curve = curve, onUpdate = std::move(onUpdate)](float at) {
        if (onUpdate) onUpdate(curve.At(at));
    });
}

// The row's code has to be part of the asked one, so "zh" also serves "zh-CN". The first match
// wins; put the more specific codes first.
void FontConfigTable::ApplyFontConfig(std::string_view languageCode) const {
    for (const FontConfig& row : configs)
        if (IsPartOf(row.languageCode, languageCode)) return TextSpacing::Set(row.spacingXOffset, row.spacingYOffset);
    // Without a row the spacing goes back to 0, or that of the language before would remain.
    TextSpacing::Set(0, 0);
}

// The first row whose name is part of the level's name wins, so longer names belong before shorter
// ones they contain.
const BloomConfig& BloomConfigTable::FindBloomConfig(std::string_view levelName) const {
    for (const NamedBloomConfig& row : levelConfigs)
        if (IsPartOf(row.name, levelName)) return row;
    return defaultLevelConfig;
}

const SkillButtonEffectColorConfig* SkillButtonEffectColorTable::GetColor(int32_t skillType) const {
    return FindRow(datas, &SkillButtonEffectColorConfig::type, skillType);
}

// ---- cameras ----

const ActorCameraContextConfig& ActorCameraConfigTable::GetContextConfig(std::string_view cfgName) const {
    // Static, so that the returned reference outlives the call. All unknown names share this one
    // object with its default values.
    static const ActorCameraContextConfig none;
    const ActorCameraContextConfig* context = FindRow(contextConfigs, &ActorCameraContextConfig::name, cfgName);
    return context ? *context : none;
}
float ActorCameraConfigTable::GetActorAngle(std::string_view cfgName, int32_t raceType) {
    return CameraValue(cfgName, raceType, [](const ActorCameraConfig& row) { return row.actorAngle; });
}
float ActorCameraConfigTable::GetCameraDist(std::string_view cfgName, int32_t raceType) {
    return CameraValue(cfgName, raceType, [](const ActorCameraConfig& row) { return row.cameraDist; });
}
float ActorCameraConfigTable::GetPitch(std::string_view cfgName, int32_t raceType) {
    return CameraValue(cfgName, raceType, [](const ActorCameraConfig& row) { return row.camPitch; });
}
// x and y are resolved separately. A context that sets x and leaves y at 0 gets its y from a
// parent.
Vec2 ActorCameraConfigTable::GetCameraOffset(std::string_view cfgName, int32_t raceType) {
    return {CameraValue(cfgName, raceType, [](const ActorCameraConfig& row) { return row.cameraOffset.x; }),
            CameraValue(cfgName, raceType, [](const ActorCameraConfig& row) { return row.cameraOffset.y; })};
}

ActorCameraConfigTable::Zoom ActorCameraConfigTable::GetCamZoomPosition(std::string_view in, std::string_view out, int32_t race,
                                                                        Vec3 actorPos, Vec3 camDir, float zoomRate, float pitch) {
    // 0 is fully out and 1 fully in; anything beyond is clamped. With a distance of 10 out and 4
    // in, a rate of 0.5 gives 7.
    const float rate = Clamp01(zoomRate);
    const Vec2 offset = Lerp(GetCameraOffset(out, race), GetCameraOffset(in, race), rate);
    const Vec3 character = actorPos + Vec3{offset.x, offset.y, 0};
    const float distance = Lerp(GetCameraDist(out, race), GetCameraDist(in, race), rate);
    // camDir runs from the camera towards the character, hence the minus to step back from it. The
    // pitch comes from the `out` context plus the caller's share and isn't blended with the rate.
    return {character + Rotate(AxisAngle({1, 0, 0}, GetPitch(out, race) + pitch), camDir * -distance), character};
}

// ---- pictures of heroes ----

float PortraitBorderConfigTable::GetBorderOffsetX(std::string_view configName, int32_t raceType) {
    return Resolve(Instance().contextConfigs, configName, raceType, &PortraitBorderContextConfig::configs,
                   [](const PortraitBorderConfig& row) { return row.borderOffsetX; });
}
float PortraitBorderConfigTable::GetBorderOffsetY(std::string_view configName, int32_t raceType) {
    return Resolve(Instance().contextConfigs, configName, raceType, &PortraitBorderContextConfig::configs,
                   [](const PortraitBorderConfig& row) { return row.borderOffsetY; });
}

// A row for both race and category comes first; failing that, one for the race in another category
// will do. Null when the race has no row at all.
const IllustTransformConfig* IllustTransformTable::GetTransformConfig(std::string_view category, int32_t raceType) const {
    for (const IllustTransformConfig& row : configs)
        if (row.type == raceType && row.category == category) return &row;
    return FindRow(configs, &IllustTransformConfig::type, raceType);
}

}  // namespace game
