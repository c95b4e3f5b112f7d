/*
 * Shows a tower, alone or as an element of a list. OnRefresh sets the pictures, cost marks and
 * race tags itself and leaves texts and conditions to the layout, which asks for them through
 * ValueOf and Holds. Both read the current source, so they rely on OnRefresh having found one.
 * Feature provides the line about what the tower earns or does, computing damage from a temporary
 * actor built out of the tower's data.
 */
#include "screens/manor/TowerWidgets.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "battle/rules/actor/ActorParameter.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ManorDataUtil.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/tables/IconTables.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/hero/UIActorRaceTagInfo.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UITowerInfo, labelFormatters, switchers, modelViewer, sprIcon, listStrongTag, listWeakTag, costMarks,
        modelViewerRotationSensitivity)
MAY_LACK(UITowerInfo, modelViewer, sprIcon, costMarks)
METHODS(UITowerInfo, OnDragModelViewer)
MEMBERS(UITowerListElem)
MEMBERS(UITowerList)

bool UITowerInfoSource::IsCostOver() const {
    // A placed tower is never over the limit, as its cost is already in the sum. With a limit of
    // 10 and 8 in use, a cost of 2 still fits and 3 doesn't. Without a manor or layout there is no
    // limit to exceed.
    return manor && layout && !IsPlaced() && layout->GetCurrentCost() + data->cost > ManorDataUtil::GetMaxCost(*manor, layout->degree);
}

void UITowerInfo::OnRefresh() {
    // An element without a source keeps what it showed before; everything below dereferences it.
    if (!Source()) return;
    const TowerData& data = *Source()->data;
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); },
                 [this](LabelFormatterConditionType condition) { return Holds(condition); });
    if (sprIcon) sprIcon->SetSprite(TowerIconTable::Instance().GetSpriteName(data.type));
    // With five marks and a cost of 3, marks 0 to 2 are on and the other two off. The marks are
    // switched both ways because an element can be given another tower.
    for (size_t i = 0; i < costMarks.size(); ++i) costMarks[i]->SetActive(int32_t(i) < data.cost);
    // Without a row for the race both tag lists are built from 0.
    const RaceData* race = RowOf::Race(data.raceType);
    if (listStrongTag) listStrongTag->SetSourceList(UIActorRaceTagInfoSource::Of(race ? race->StrongTag() : 0)).Renew();
    if (listWeakTag) listWeakTag->SetSourceList(UIActorRaceTagInfoSource::Of(race ? race->WeakTag() : 0)).Renew();
    const float room = data.width > 1 ? 1.3f : 2.2f;  // posts stand far above what can be hit of them
    if (modelViewer) modelViewer->SetActorRaceType(data.raceType, 0).SetActorScale(room).UseOriginalScale().RefreshInternal();
}

/// At which it is offered first, at any manor.
static int32_t FirstStepOf(const TowerData& tower) {
    // Starts at the greatest value so that the first step found replaces it. The result is one
    // above the degree: a tower offered at degree 4 of one manor and degree 2 of another gives 3.
    int32_t first = INT32_MAX;
    for (const auto& manor : ManorDefenseRows().manors)
        for (const auto& step : manor->degrees)
            if (std::ranges::any_of(step->towers, [&tower](const auto& kind) { return kind->x == tower.type; }))
                first = std::min(first, step->degree + 1);
    return first;
}

FormatValue UITowerInfo::ValueOf(LabelFormatterValueType value) const {
    const UITowerInfoSource& tower = *Source();
    switch (value) {
        case LabelFormatterValueType::NameWithLevel:
            // Levels are shown from 1, upgrades count from 0: a tower never upgraded is Lv.1.
            return Format("Lv.{0} {1}", tower.upgradeCount + 1, ActorDescTool::GetActorName(tower.data->raceType));
        case LabelFormatterValueType::Cost:
            return tower.data->cost;
        case LabelFormatterValueType::Size:
            return Format("{0}×{1}", tower.data->width, tower.data->height);
        case LabelFormatterValueType::Desc:
            return ManorDefenseDescTool::BuildTowerDesc(tower.data->raceType);
        case LabelFormatterValueType::Level:
            return tower.upgradeCount + 1;
        case LabelFormatterValueType::Name:
            return ActorDescTool::GetActorName(tower.data->raceType);
        case LabelFormatterValueType::FeatureTitle:
            return Feature(true);
        case LabelFormatterValueType::FeatureDesc:
            return Feature(false);
        case LabelFormatterValueType::DisableReason:
            // The order of the two tests doesn't matter, since IsCostOver is false for a placed
            // tower. One that is neither gets an empty reason.
            return tower.IsCostOver() ? Localizer::LT("code.uitowerlistelem.1")
                   : tower.IsPlaced() ? Localizer::LT("code.uitowerlistelem.2")
                                      : String("");
        case LabelFormatterValueType::FirstStep:
            return Localizer::LTFormat("ui.manor.from", FirstStepOf(*tower.data));
        case LabelFormatterValueType::None:
            break;
    }
    return String("");
}
bool UITowerInfo::Holds(LabelFormatterConditionType condition) const {
    switch (condition) {
        case LabelFormatterConditionType::IsPlaced:
            return Source()->IsPlaced();
        case LabelFormatterConditionType::IsDisabled:
            return !Source()->IsPlaceable();
        case LabelFormatterConditionType::HasFeature:
            // Asks for the very text that FeatureDesc shows, so the condition and the text can't
            // disagree.
            return !Feature(false).empty();
        case LabelFormatterConditionType::Always:
            break;
    }
    return true;
}

/// What a blow takes from somebody without any defence; 0 for skills that don't hit, or hinder more than they hurt: words tell of that.
static int32_t DamageOf(const ActorSchema& tower, int32_t skillType, int32_t level) {
    const SkillData* skill = RowOf::Skill(skillType);
    // Only the first damage of the first group is looked at. The 0 returned here makes Feature
    // fall back on the skill's own words.
    if (!skill || skill->HasTag(int32_t(SkillTagType::Debuff)) || skill->opGroups.empty() || skill->opGroups.front()->damageOp.empty())
        return 0;
    const SkillDamageOpData& blow = *skill->opGroups.front()->damageOp.front();
    const auto stats = UIActorInfo::CreateParameterByApplyFlagType(std::make_shared<ActorSchema>(tower), ActorParameterBase::All, 0, 15);
    const int32_t attack = BattleRows().CalcAttack(*stats, blow.damageType, false, true, false, 0, nullptr);
    // The weight is a percentage that grows with each level after the first: attack 200, weight
    // 150 and increase 10 at level 3 give 200 × 170 / 100 = 340. Fractions are cut off.
    return int32_t(float(attack) * (blow.damageWeight + float(level - 1) * blow.damageInc) / 100);
}

/// What it earns, or else what its blows do.
String UITowerInfo::Feature(bool title) const {
    const UITowerInfoSource& tower = *Source();
    // Earnings go before blows: a tower that earns anything shows no skill. The title names the
    // interval and the description the amount.
    if (const int32_t earns = ManorDataUtil::GetBpBoostAmount(*tower.data, tower.upgradeCount); earns > 0)
        return title ? Localizer::LTFormat("code.uitowerinfo.1", tower.data->bpBoostInterval) : Format("+{0}", earns);
    const RaceData* race = RowOf::Race(tower.data->raceType);
    // Title and description are both empty then, and HasFeature turns false.
    if (!race || race->actorSkillList.empty()) return "";
    ActorSchema body;
    body.race = tower.data->raceType;
    body.grade = 1;
    // The actor's level comes from the balance data, while the skill's level below is the number
    // of upgrades plus one; the two need not be equal.
    body.level = ManorDataUtil::GetLevel(*tower.data, tower.upgradeCount);
    const SkillOwner owner(body);
    const int32_t skill = race->actorSkillList.front()->skillType, level = tower.upgradeCount + 1;
    if (title) return SkillDescTool::BuildTowerSkillDesc_Left(&owner, skill, level);
    const int32_t damage = DamageOf(body, skill, level);
    return damage > 0 ? Format("{0:N0}", damage) : SkillDescTool::BuildTowerSkillDesc_Right(&owner, skill, level);
}

void UITowerInfo::OnDragModelViewer(Vec2 delta) {
    // Only the sideways part of the drag turns the model; up and down has no effect.
    if (modelViewer) modelViewer->RotateModel(delta.x * modelViewerRotationSensitivity, false);
}

}  // namespace game
