/*
 * Works out a hero's figures in two or three states, writes the differences into labels and
 * arrows, and runs the detail sheet, tooltip and popup that show him. A comparison begins as a
 * source object holding the states, some of them clones altered for the purpose; the compare
 * widget then turns each state into stats and subtracts figure by figure. The detail sheet
 * remembers its hero and param, so a change of tab can fill the new page without being given them
 * again. Widgets may be missing from a layout, hence the checks before use.
 */
#include "screens/parts/hero/UIActorInfoDetailPopup.h"

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "ui/OptionalParts.h"

namespace game {

using Compare = UIActorAbilityCompareInfo;

RECORD_ENUM_NAMED(Compare::DisplayType, "DisplayType", Variance, Absoulte, Both)
MEMBERS(UIActorAbilityCompareInfo, compareAbils, displayType, labelFormatters, switchers)
MEMBERS(UIActorAtkFactorInfo, labelNormalAtkHpFactor, labelNormalAtkAtkFactor, labelNormalAtkPhyDefFactor, labelNormalAtkMagDefFactor,
        labelSkillAtkHpFactor, labelSkillAtkAtkFactor, labelSkillAtkPhyDefFactor, labelSkillAtkMagDefFactor)
MEMBERS(UIActorDetailInfo, infoAll, infoEquip, infoRole, listSkill, infoAtkFactor, infoEquipCompare, tabMode, switcherActorDetailPopupTab)
MAY_LACK(UIActorDetailInfo, infoEquip, infoRole, listSkill, infoAtkFactor, switcherActorDetailPopupTab)
METHODS(UIActorDetailInfo, ChangeActorDetailMode, Hide)
MEMBERS(UIActorInfoTooltip, actorInfo, switcherIsKnown)
MEMBERS(UIActorInfoDetailPopup, basicInfo, detailInfo, basicSkillList)
METHODS(UIActorInfoDetailPopup, SwitchMode)

// ---- side by side ----

Ptr<UIActorAbilityCompareInfoSource> UIActorAbilityCompareInfoSource::OfOutfit(const Ptr<ActorSchema>& hero, int32_t presetIdx) {
    const auto source = std::make_shared<UIActorAbilityCompareInfoSource>();
    source->sourceActorSchema = hero->Clone();
    // The default outfit is emptied along with the shown one. Stats are later worked out with
    // fallback flag 15, so items left in preset 0 would fill the empty places and the hero would
    // not count as bare. With presetIdx 0 the same outfit is just cleared twice.
    for (const int32_t preset : {presetIdx, 0})
        if (auto* worn = source->sourceActorSchema->GetPresetEquips(preset)) worn->clear();
    // The caller's own hero, not a clone: his outfit must stay untouched here. He stands on the
    // compare side, so arrows point up where the outfit makes him stronger.
    source->compareActorSchema = hero;
    source->ignoreAttackDamageType = true;
    source->equipPresetIdx = presetIdx;
    return source;
}

Ptr<UIActorAbilityCompareInfoSource> UIActorAbilityCompareInfoSource::OfAttribute(const ActorSchema& hero, int32_t attrType,
                                                                                  int32_t level) {
    const auto preview = [&](int32_t type, int32_t at) {
        const Ptr<ActorSchema> shown = hero.Clone();
        ActorSchemaUtil::MakeForAttrPreview(*shown, type, at);
        return shown;
    };
    const auto source = std::make_shared<UIActorAbilityCompareInfoSource>();
    // Type 0 at level 0 is the common starting point: subtracting it from the other two leaves
    // what the attribute itself gives.
    source->initialActorSchema = preview(0, 0);
    source->sourceActorSchema = preview(attrType, level);
    const ActorAttrData* attr = hero.CachedRaceData() ? hero.CachedRaceData()->FindAttrData(attrType) : nullptr;
    // The next level stops at the highest: at level 5 of 5, min(6, 5) gives 5, both sides are
    // equal and no further gain shows. The same happens when the race has no data for this
    // attribute.
    source->compareActorSchema = preview(attrType, attr ? std::min(level + 1, attr->maxLevel) : level);
    source->ignoreAttackDamageType = true;
    return source;
}

// Subtracts between all three states, so it suits a source made by OfAttribute; OfOutfit leaves
// initialActorSchema empty.
void UIActorAbilityCompareInfoSource::ShowGains(const Ref<UIItemBuffOpList>& list, const ActorAttrData& attr) const {
    using DisplayType = UIItemBuffOpInfoParam::DisplayType;
    if (!list) return;
    const auto statsOf = [](const Ptr<ActorSchema>& hero) {
        return UIActorInfo::CreateParameterByApplyFlagType(hero, ActorParameterBase::All, 0, 15);
    };
    const auto before = statsOf(initialActorSchema), now = statsOf(sourceActorSchema), next = statsOf(compareActorSchema);
    List<Ptr<ItemBuffOpResultData>> gains = Empty;
    std::map<int32_t, Ptr<UIItemBuffOpInfoParam>> given;
    for (const auto& row : attr.abilityDatas) {
        const auto type = ActorAbilityType(row->abilityType);
        const float held = now->GetFinalAbility(type) - before->GetFinalAbility(type);
        const float more = next->GetFinalAbility(type) - now->GetFinalAbility(type);
        const auto gain = std::make_shared<ItemBuffOpResultData>();
        gain->abilityType = row->abilityType;
        // With 100 at the start, 130 now and 145 at the next level, held is 30 and more is 15: the
        // line carries 15 as its amount and 30 as its absolute value. Once the next level adds
        // nothing, the amount is the 30 already held, shown as a single number.
        gain->amount = more > 0 ? more : held;
        gains.push_back(gain);
        const auto about = given[row->abilityType] = std::make_shared<UIItemBuffOpInfoParam>();
        about->displayType = more > 0 ? DisplayType::Both : DisplayType::Single;
        about->absoulteValue = held;
    }
    // The map is captured by value because the list keeps this hook after the call returns. Its
    // keys come from the same rows as the gains, so at() finds an entry for each line.
    list->postProcessor = [given](UIItemBuffOpListElem& line) { line.SetParamOnly(given.at(line.Source()->abilityType)); };
    list->SetSourceList(gains).Renew();
}

// The sign comes from the pattern, so the number goes in without its own: 50 gives "+50", -50
// gives "-50", and zero a bare dash.
static String WithSign(int32_t value) { return value == 0 ? String("-") : Format(value > 0 ? "+{0:N0}" : "-{0:N0}", std::abs(value)); }

void UIActorAbilityCompareInfo::OnRefresh() {
    // With either side missing, labels and arrows stay as they were.
    if (!Source() || !Source()->sourceActorSchema || !Source()->compareActorSchema) return;
    const UIActorAbilityCompareInfoSource& about = *Source();
    const auto statsOf = [&](const Ptr<ActorSchema>& hero) {
        return UIActorInfo::CreateParameterByApplyFlagType(hero, ActorParameterBase::All, about.equipPresetIdx, 15);
    };
    const auto source = statsOf(about.sourceActorSchema), compare = statsOf(about.compareActorSchema);
    // Stays null for Variance, which has no use for a starting point, and for sources without one;
    // the whole figure is then shown instead of the part gained.
    const auto initial = displayType != DisplayType::Variance && about.initialActorSchema ? statsOf(about.initialActorSchema) : nullptr;
    const auto figure = [](UIAbilityType type, const ActorParameterBase& stats) {
        return type == UIAbilityType::BattlePower ? BattleRows().CalcActorBattlePower(stats, true)
                                                  : UIActorInfo::CalcAbility(type, stats, false);
    };
    for (const auto& row : compareAbils) {
        const int32_t from = figure(row->abilityType, *source), to = figure(row->abilityType, *compare);
        if (row->sprUpArrow) row->sprUpArrow->Object().SetActive(to > from);
        if (row->sprDownArrow) row->sprDownArrow->Object().SetActive(to < from);
        if (row->labelName)
            row->labelName->SetText(UIActorInfo::GetAbilityName(about.sourceActorSchema->CachedRaceData(), row->abilityType));
        if (!row->labelValue) continue;
        // With 100 at the start, 130 in source and 145 in compare, own is 30: Absoulte writes "30"
        // and Both writes "30 (+15)". If compare were also 130, Both would leave out the brackets.
        const int32_t own = initial ? from - figure(row->abilityType, *initial) : from;
        row->labelValue->SetText(displayType == DisplayType::Variance   ? WithSign(from - to)
                                 : displayType == DisplayType::Absoulte ? Format("{0:N0}", own)
                                 : to == from                           ? Format("{0}", own)
                                                                        : Format("{0} ({1})", own, WithSign(to - from)));
    }
    const auto holds = [](LabelFormatterConditionType condition) { return condition == LabelFormatterConditionType::Always; };
    ProcessLabelFormatters(labelFormatters, [&](LabelFormatterValueType value) -> FormatValue {
        const bool isSameDamage = source->DamageType() == compare->DamageType() || about.ignoreAttackDamageType;
        // A strike and a cast are not comparable as attacks, so the value stays empty unless the
        // source says to ignore the damage type.
        if (value == LabelFormatterValueType::Attack && !isSameDamage) return {};
        // The cast relies on this class's LAYOUT_ASKS values having the same numbers as
        // UIAbilityType, such as Attack = 2 and FinalNormalAttack = 10. Change both together.
        const auto type = UIAbilityType(value);
        return Format("{0:N0}", figure(type, *compare) - figure(type, *source));
    }, holds);
    ProcessSwitchers(switchers, holds);
}

void UIActorAtkFactorInfo::OnRefresh() {
    const RaceData* race = Source() ? Source()->CachedRaceData() : nullptr;
    if (!race) return;
    // Nearly all strike with their attack alone: that needs no telling.
    Object().SetActive(race->normalAtkAtkFactor < 1 || race->skillAtkAtkFactor < 1 || race->skillAtkHpFactor > 0 ||
                       race->skillAtkPhyDefFactor > 0 || race->skillAtkMagDefFactor > 0);
    // Most strike with one ability alone: what doesn't count leaves the line.
    const auto write = [](const Ref<UILabel>& label, float factor) {
        if (!label) return;
        // Adding a half before the cut rounds to the nearest percent: 0.456 becomes 46.1 and then
        // "46%". A factor of 0.004 reads "0%" yet stays visible, since the next line tests the
        // factor and not the text.
        label->SetText(Format("{0:N0}%", int32_t(factor * 100 + 0.5f)));
        // The parent is switched, so whatever stands beside the number goes with it, and the table
        // then closes the gap.
        label->Object().Parent()->SetActive(factor > 0);
        if (auto* line = label->Object().GetInParent<UITable>()) line->RepositionLater();
    };
    write(labelNormalAtkHpFactor, race->normalAtkHpFactor);
    write(labelNormalAtkAtkFactor, race->normalAtkAtkFactor);
    write(labelNormalAtkPhyDefFactor, race->normalAtkPhyDefFactor);
    write(labelNormalAtkMagDefFactor, race->normalAtkMagDefFactor);
    write(labelSkillAtkHpFactor, race->skillAtkHpFactor);
    write(labelSkillAtkAtkFactor, race->skillAtkAtkFactor);
    write(labelSkillAtkPhyDefFactor, race->skillAtkPhyDefFactor);
    write(labelSkillAtkMagDefFactor, race->skillAtkMagDefFactor);
}

// ---- the whole sheet ----

void UIActorDetailInfo::Refresh(const Ptr<ActorSchema>& actor) {
    // Kept before the early returns, because ChangeActorDetailMode calls Refresh with this hero
    // again. The param is read from its field, so SetActorInfoParamOnly has to come first: it
    // stores without refreshing.
    _actor = actor;
    if (!_actor) return;
    // A layout without tabs counts as "All". An empty tab means none is chosen yet, and filling
    // waits for the next Refresh.
    const String tab = tabMode ? tabMode->Source() : String("All");
    if (tab.empty()) return;
    Switch(switcherActorDetailPopupTab, tab);
    if (tab == "All" && infoAll) infoAll->SetSource(_actor, _actorInfoParam);
    if (tab == "All" && listSkill) listSkill->SetSourceListFromActorSchema(_actor);
    if (tab == "Role") {
        if (infoRole) infoRole->SetSource(_actor, _actorInfoParam);
        if (infoAtkFactor) infoAtkFactor->SetSource(_actor);
    }
    if (tab != "Equip") return;
    if (infoEquip) {
        // The tag counts from the next refresh on, so it must be set before SetSource.
        infoEquip->ChangeAblityTag("Equip");
        infoEquip->SetSource(_actor, _actorInfoParam);
    }
    if (infoEquipCompare)
        infoEquipCompare->SetSource(
            UIActorAbilityCompareInfoSource::OfOutfit(_actor, _actorInfoParam ? _actorInfoParam->targetPresetIdx : 0));
}
void UIActorDetailInfo::InitTabMode(const String& tab) {
    if (tabMode) tabMode->Init(tab);
}
void UIActorDetailInfo::Hide() {
    // Hides nothing by itself: the owner decides through the callback, and without one the button
    // does nothing.
    if (OnHideBtnPressed) OnHideBtnPressed();
}

// ---- small ones ----

void UIActorInfoTooltip::SetSource(const Ptr<ActorSchema>& hero, const Ptr<UIParam>& param) {
    if (actorInfo) actorInfo->SetSource(hero, param);
    // Level 0 stands for a hero whose level is unknown. The hero himself must not be null here.
    Switch(switcherIsKnown, hero->level > 0);
}

void UIActorInfoDetailPopup::Show(const UIActorInfo& info) {
    if (auto* popup = UIPopupBase::Show<UIActorInfoDetailPopup>("Ui/Popup/ActorInfoDetailPopup")) popup->Init(info);
}
/// In the outfit that he wears there: before a league's battle, not the one for the road.
void UIActorInfoDetailPopup::Init(const UIActorInfo& info) {
    // Both pages are filled at once, so switching sides later only changes which is visible.
    for (const auto& page : {basicInfo, detailInfo})
        if (page) page->SetSource(info.Source(), info.Param());
    if (basicSkillList) basicSkillList->SetSourceListFromActorSchema(info.Source());
    // SwitchMode flips the flag first, so starting from false opens the popup on the basic side,
    // even if it was left on the other.
    _isBasic = false;
    SwitchMode();
    RefreshDepth();
}
void UIActorInfoDetailPopup::SwitchMode() {
    _isBasic = !_isBasic;
    if (basicInfo) basicInfo->Object().SetActive(_isBasic);
    if (detailInfo) detailInfo->Object().SetActive(!_isBasic);
    // Leaving the basic side drops its skill selection, so none is still marked on coming back.
    if (!_isBasic && basicSkillList) basicSkillList->UnselectAll();
}

}  // namespace game
