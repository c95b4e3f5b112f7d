/*
 * Names the members by which the battle tables are read, and answers lookups in them: effects,
 * floating texts, rim light and skill aiming. Text skins and skill controls are found through an
 * index from key to row position, built on demand and cached in the table; the smaller lists are
 * searched row by row. Aiming adds a step of its own: an indicator may name a variable of its
 * skill or a shared preset, which is resolved at the time of asking.
 */
#include "data/tables/BattleTables.h"

#include <cstdlib>

#include "data/Rows.h"
#include "engine/base/LetterCase.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(EffectAttachPosition, None, HeadTop, BodyCenter, Ground, Spine)
RECORD_ENUM(WarningMarkEffectType, Default, Yellow)
RECORD_ENUM(SkillControlType, Instant, AutoPosition, FreePosition, Direction)
RECORD_ENUM(SkillDefaultDirectionType, NearestTarget, MarkedTarget, Forward, PreviousForward, PreviousBackward, LowestHpTarget,
            FarthestTarget)
RECORD_ENUM(SkillIndicatorType, Line, Circle, Sector, Donut, DonutSector, Preset, Rectangle)
RECORD_ENUM(SkillIndicatorColorType, Default, Dark)
RECORD_ENUM(SkillShotDonutIndicatorAligmentType, Center, Inner, Outer)

RECORD(BattleEffectSpawner, attachPosition, offset, prefabPath, worldSpace, follow, loop, autoScale, alignToActorDir, minAutoScale,
       maxAutoScale, preloadCount)
RECORD_IN(BattleEffectTable, WarningMarkEffect, eftType, circle, line)
RECORD(ConditionEffect, type, loopingEffect, loopingEffectLayer, endEffect, endEffectLayer)
RECORD(StackEffect, type, loopingEffect, endEffect)
RECORD(BattleEffectTable, meleeHit, rangeHit, meleeStackHit, rangeStackHit, heal, groundTarget, controlPlayerCircle, targetCircle,
       potionUse, moveSpeedBoost, moveSpeedDown, buffMark, debuffMark, spawnDefault, spawnBreakIntoIn, spawnBreakIntoOut, warningMarks,
       conditionEffects, stackEffects, defaultStackEffect, diceOfDice)
RECORD(DamageTextColorConfig, isMono, monoColor, multiColorCurve, startColor, endColor)
RECORD(DamageTextSkin, fontSize, textColorConfig, spacingX, spacingY, sprColorConfig, sprOffsetX, sprOffsetY, sprWeightXByTextWidth,
       sprFollowFontScale, offsetY, uniqueId, stack, offsetCurve, horzWeightCurve, scaleCurve, alphaCurve, scaleForController,
       scaleForNonController)
RECORD(DamageTextSkinData, show, type, prefabName, skin)
RECORD(DamageTextSkinTable, datas)
RECORD(HudTextSkin, groupId, fontSize, color, followDuration, stayDuration, useOffsetHeight, useFlow, spacingX, spacingY, offsetCurve,
       scaleCurve, alphaCurve, horzOffsetCurve, isLoop)
RECORD(HudTextSkinData, type, skin)
RECORD(HudTextSkinTable, datas)
RECORD(DissolveConfig, type, duration, emissionColor, maskTexture, from, to)
RECORD(EliteRimConfig, raceType, color, intensity)
RECORD(RimConfig, type, color, duration)
RECORD(ShaderConfigTable, datas, eliteRimDefaultConfig, eliteRimSpecificConfigs, eliteRimAnim, hitRim, healRim, stealthModeColor,
       actorFadeOutSpeed, lutTextures, lutMasktextures, pauseStateLut, blackAndWhiteLut, pauseStateLutBlendAmount,
       skillIndicatorNormalColor, skillIndicatorCancelColor, skillIndicatorDarkNormalColor, skillIndicatorDarkCancelColor)
RECORD(SkillIndicator, indicatorType, presetKey, value1, value2, value3, useValue1Ref, useValue2Ref, useValue3Ref, value1Ref, value2Ref,
       value3Ref, uvScaleX, uvScaleY, colorType, alignment, followTarget, useFollowTargetRef, followTargetRef, offset, useOffsetXRef,
       offsetXRef, useOffsetZRef, offsetZRef, useActorSpaceOffset, rotation, useRotationRef, rotationRef, materialName)
RECORD(SkillVariable, Key, Value)
RECORD(SkillControlData, modelName, animState, controlType, targetType, defaultDirectionType, useOppositeDirInDefault, useOppositeLook,
       indicators, variables)
RECORD(SkillIndicatorPreset, key, indicators)
RECORD(SkillControlDataTable, skillControlDatas, skillIndicatorPresets)

namespace {

/// Where each key stands; the first row of a key counts.
template <class Row, class KeyOf>
Dict<String, int32_t> IndexOf(const List<Row>& rows, KeyOf keyOf) {
    // Holds positions and not pointers, so each lookup goes through the list itself. Keys a, b, a
    // give a at 0 and b at 1.
    Dict<String, int32_t> index;
    for (size_t i = 0; i < rows.size(); ++i) index.Add(keyOf(rows[i]), int32_t(i));
    return index;
}

}  // namespace

// ---- effects ----

List<const BattleEffectSpawner*> BattleEffectTable::GetSpawnersToPreload() const {
    // A new effect must be named here to be preloaded; the circles of player and target, potions,
    // dice, conditions and stacks are left out. The pointers lead into this table, those of the
    // marks into its list, so they mustn't be kept across a reload.
    List<const BattleEffectSpawner*> spawners = {&meleeHit,          &rangeHit,       &meleeStackHit, &rangeStackHit, &heal,
                                                 &groundTarget,      &buffMark,       &debuffMark,    &spawnDefault,  &spawnBreakIntoIn,
                                                 &spawnBreakIntoOut, &moveSpeedBoost, &moveSpeedDown};
    for (const WarningMarkEffect& mark : warningMarks) {
        spawners.push_back(&mark.circle);
        spawners.push_back(&mark.line);
    }
    // Drops effects without a prefab, which have nothing to load.
    std::erase_if(spawners, [](const BattleEffectSpawner* spawner) { return spawner->prefabPath.empty(); });
    return spawners;
}
const BattleEffectTable::WarningMarkEffect* BattleEffectTable::GetWarningMarkEffect(WarningMarkEffectType eftType) const {
    return FindRow(warningMarks, &WarningMarkEffect::eftType, eftType);
}
const ConditionEffect* BattleEffectTable::GetConditionEffect(ActorConditionType type) const {
    return FindRow(conditionEffects, &ConditionEffect::type, type);
}
const StackEffect& BattleEffectTable::GetStackEffect(ActorStackType type) const {
    const StackEffect* row = FindRow(stackEffects, &StackEffect::type, type);
    // Unlike the lookup for conditions, this one has a fallback row, so callers needn't check for
    // null.
    return row ? *row : defaultStackEffect;
}
const BattleEffectSpawner* BattleEffectTable::GetHitEffectSpawner(int32_t hitType, int32_t dmgType) const {
    // Melee is tested first, so a hitType of 6, with both bits set, counts as melee. A hitType of
    // 4 with a dmgType of 65 gives rangeStackHit, as 65 contains the 64; a hitType of 1 gives
    // null.
    constexpr int32_t Melee = 2, Ranged = 4, Stack = 64;
    const bool isStack = (dmgType & Stack) != 0;
    if (hitType & Melee) return isStack ? &meleeStackHit : &meleeHit;
    if (hitType & Ranged) return isStack ? &rangeStackHit : &rangeHit;
    return nullptr;
}

// ---- floating texts ----

Curve CurveThrough(std::initializer_list<Vec2> points) {
    Curve curve;
    const Vec2* before = nullptr;
    for (const Vec2& point : points) {
        // Each stretch has the same slope at both its ends, which makes it straight: from (0, 0)
        // to (0.25, 1) the first key leaves with 4 and the second arrives with 4. The points must
        // come with rising x, as two at the same x would divide by zero.
        const float slope = before ? (point.y - before->y) / (point.x - before->x) : 0;
        if (before) curve.keys.back().out = slope;
        curve.keys.push_back({point.x, point.y, slope, 0});
        before = &point;
    }
    return curve;
}

const DamageTextSkinData* DamageTextSkinTable::Find(std::string_view type) const {
    // The rows' types are lowered for the index but the asked type is not, so callers must pass it
    // in lower case.
    const auto& known = rows.Get([this] { return IndexOf(datas, [](const DamageTextSkinData& row) { return Lower(row.type); }); });
    const int32_t* row = type.empty() ? nullptr : known.Find(type);
    return row ? datas.At(*row) : nullptr;
}
bool DamageTextSkinTable::ShouldShowSkin(std::string_view type) {
    const DamageTextSkinData* row = Instance().Find(type);
    return row && row->show;
}
const DamageTextSkin* DamageTextSkinTable::GetSkin(std::string_view type) {
    const DamageTextSkinData* row = Instance().Find(type);
    // Gives the skin even of a row whose show is off; whoever draws has to ask ShouldShowSkin as
    // well.
    return row ? &row->skin : nullptr;
}
String DamageTextSkinTable::GetPath(std::string_view type) {
    const DamageTextSkinData* row = Instance().Find(type);
    // A prefabName of "Crit" gives "Ui/Prefab/DamageText/damagetext_crit".
    return row ? "Ui/Prefab/DamageText/damagetext_" + Lower(row->prefabName) : String();
}

const HudTextSkin* HudTextSkinTable::GetSkin(std::string_view type) {
    const HudTextSkinTable& table = Instance();
    // The index belongs to the table object, so a reload, which replaces that object, also
    // discards the index of the old rows. As with damage texts, the asked type must be in lower
    // case.
    const auto& known = table.rows.Get([&] { return IndexOf(table.datas, [](const HudTextSkinData& row) { return Lower(row.type); }); });
    const int32_t* row = type.empty() ? nullptr : known.Find(type);
    return row ? &table.datas[size_t(*row)].skin : nullptr;
}

// ---- light on figures ----

const DissolveConfig* ShaderConfigTable::FindDissolove(std::string_view type) const { return FindRow(datas, &DissolveConfig::type, type); }
const EliteRimConfig& ShaderConfigTable::GetEliteRimConfig(int32_t raceType) const {
    // A race without a row of its own gets the default, so the answer can be used unchecked.
    const EliteRimConfig* row = FindRow(eliteRimSpecificConfigs, &EliteRimConfig::raceType, raceType);
    return row ? *row : eliteRimDefaultConfig;
}

// ---- aiming ----

namespace {

/// "name:neg" asks for the opposite.
struct Reference {
    std::string_view name;
    bool isNegated;
    // The name must stay declared before the flag, whose value is worked out from the name's
    // length. "range:neg" splits into "range" and ":neg"; "range" alone leaves an empty rest and
    // isn't negated. Any other ending is cut off without negating. The name is a view into the
    // key, which has to outlive it.
    explicit Reference(std::string_view key) : name(key.substr(0, key.find(':'))), isNegated(key.substr(name.size()) == ":neg") {}
};

}  // namespace

String SkillControlData::GetVariable(std::string_view key) const {
    // The first match in row order wins, even if a later key fits exactly: with "startangle"
    // before "angle", asking for "angle" returns the value of "startangle". The key is searched
    // for as given; the two readers below cut off ":neg" before they call.
    for (const SkillVariable& variable : variables)
        if (variable.Key.find(key) != std::string::npos) return variable.Value;  // part of its name is enough
    return Empty;
}
float SkillControlData::GetVariableAsFloat(std::string_view key) const {
    const Reference reference(key);
    // Reads the number at the front of the text, so "3m" is 3, and text that doesn't begin with
    // one is 0. With ":neg", "2.5" becomes -2.5.
    const float value = std::strtof(GetVariable(reference.name).c_str(), nullptr);
    return reference.isNegated ? -value : value;
}
bool SkillControlData::GetVariableAsBool(std::string_view key) const {
    const Reference reference(key);
    // The inequality flips the result when negated. Only "true", in whatever case, counts as true,
    // so "1" is false, and a variable that doesn't exist reads as true when asked for with ":neg".
    return (Lower(GetVariable(reference.name)) == "true") != reference.isNegated;
}

const SkillControlData* SkillControlDataTable::GetSkillControlData(std::string_view modelName, std::string_view animState) const {
    // Model and state are joined into one key, as in "knight/skill1". Nothing is lowered here, so
    // both must match the row's spelling exactly.
    const auto keyOf = [](std::string_view model, std::string_view state) { return String(model) + "/" + String(state); };
    const auto& known = rows.Get(
        [&] { return IndexOf(skillControlDatas, [&](const SkillControlData& row) { return keyOf(row.modelName, row.animState); }); });
    const int32_t* row = known.Find(keyOf(modelName, animState));
    return row ? &skillControlDatas[size_t(*row)] : nullptr;
}
const SkillIndicatorPreset* SkillControlDataTable::GetSkillIndicatorPreset(std::string_view key) const {
    // An indicator without a presetKey thus finds nothing, even if some preset has an empty key.
    return key.empty() ? nullptr : FindRow(skillIndicatorPresets, &SkillIndicatorPreset::key, key);
}
bool SkillControlDataTable::HasFollowTarget(std::string_view modelName, std::string_view animState) const {
    const SkillControlData* control = GetSkillControlData(modelName, animState);
    // Starts at depth 0 with the skill's own indicators; each preset entered adds one.
    return control && HasFollowTarget(*control, control->indicators, 0);
}
bool SkillControlDataTable::HasFollowTarget(const SkillControlData& control, const List<SkillIndicator>& indicators, size_t depth) const {
    // A chain that repeats no preset can't be longer than the number of presets, so going deeper
    // means a circle. With two that name each other, depths 1 and 2 visit both and depth 3 stops.
    if (depth > skillIndicatorPresets.size()) return false;  // presets that name each other
    for (const SkillIndicator& indicator : indicators) {
        // A preset entry counts only through what it contains; its own followTarget is not looked
        // at. The skill's control is handed down, so references inside a shared preset read the
        // variables of the skill that uses it, and the same preset may follow in one skill and not
        // in another.
        if (indicator.indicatorType == SkillIndicatorType::Preset) {
            const SkillIndicatorPreset* preset = GetSkillIndicatorPreset(indicator.presetKey);
            if (preset && HasFollowTarget(control, preset->indicators, depth + 1)) return true;
        } else if (indicator.useFollowTargetRef ? control.GetVariableAsBool(indicator.followTargetRef) : indicator.followTarget) {
            return true;
        }
    }
    return false;
}

}  // namespace game
