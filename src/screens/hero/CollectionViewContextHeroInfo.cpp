/*
 * Lets the player try out how a hero grows, in level, stars, refining, waking and skills, by
 * changing the list's own sample of him. OnSelectedActor keeps the hero and RefreshUi fills the
 * open tab; buttons and bars then change the record and end in HasGrown or SetSkillLevel, which
 * redraw the page and have the view redraw its list and popup. selectedAttrType says which
 * attribute the skill part is about, -1 for a plain skill. Skills and attributes go back to their
 * beginnings when the hero or the tab changes or the page is left; the other growth stays.
 */
#include "screens/hero/CollectionViewContextHeroInfo.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/SkillDescTool.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/InnRecords.h"
#include "data/SkillRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UIScrollView.h"
#include "text/Localizer.h"
#include "ui/LessAndMore.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(CollectionViewContextHeroInfo, tabInfo, actorInfo, infoAtkFactor, listAttrTagForAbility, barSelectedActorLevel, labelRefined,
        barSelectedSkillLevel, listActorSkill, listFixedAwkSkill, skillDesc, awkSkillDesc, labelSkillLevel, labelAttrMonsterName,
        labelAttrMonsterDesc, labelAwkSkillUnlockCond, infoCompareAttribute, listAttrMonsterBuff, listInnRelationCondtion,
        switcherHasRelationData, switcherIsAttribute, switcherIsAttrMonster)
METHODS(CollectionViewContextHeroInfo, OnChangedInfoTab, OpenActorDetailPopup, OnClickedActorRaceTagListElem, NextLevel, PreLevel,
        OnSliderLevel, NextGrade, PreGrade, NextEnchantAndAwakeningLev, PreEnchantAndAwakeningLev, OnSelectedSkill, OnSelectedAttrMonster,
        NextSkillLevel, PreSkillLevel, OnSliderSkillLevel, OnSelectedAwkSkill)

namespace {

constexpr int32_t Monster = 2;  // ActorAttrType

/// Going on is refused at the end, and the player told. What stands beyond an end comes back to it.
bool Step(int32_t& value, int32_t offset, int32_t least, int32_t most) {
    const int32_t wanted = value + offset;
    // Just the end he moves towards is checked. With most at 10, going from 9 to 10 is fine and
    // from 10 to 11 is refused, leaving the value alone; a value of 12 going down gives 11, which
    // the clamp brings to 10.
    if (offset > 0 ? wanted > most : wanted < least) {
        UIAlert::Refuse(offset > 0 ? "code.collectionviewcontexthero.1" : "code.collectionviewcontexthero.2");
        return false;
    }
    value = std::clamp(wanted, least, most);
    return true;
}

/// What he can do, as he would join.
void ResetActorSkillAndAttribute(ActorSchema& hero) {
    const RaceData* race = hero.CachedRaceData();
    if (!race) return;
    // Skill records are changed in place, while the attributes below are replaced by new ones, so
    // no pointer to an old attribute may be kept across this. Level, grade, refining and waking
    // aren't touched.
    for (const auto& skill : hero.skills) skill->level = 1;
    hero.attrs = Empty;
    for (const auto& data : race->attrDatas) {
        const auto attr = std::make_shared<ActorAttrSchema>();
        attr->type = data->attrType;
        attr->level = data->defaultLevel;
        hero.attrs.push_back(attr);
    }
}

}  // namespace

void CollectionViewContextHeroInfo::OnEnter() {
    // OnExit has left no hero, so a tab change during Init does nothing; the page is filled once
    // OnSelectedActor brings one.
    selectedAttrType = -1;
    if (tabInfo) tabInfo->Init("Ability");
}
void CollectionViewContextHeroInfo::OnExit() {
    // The sample stays in the list after the page is left, so the tried skill levels are taken
    // back first.
    if (hero) ResetActorSkillAndAttribute(*hero);
    hero = nullptr;
}
void CollectionViewContextHeroInfo::OnCleanup() {
    if (listActorSkill) listActorSkill->Clear();
    if (listInnRelationCondtion) listInnRelationCondtion->Clear();
}

void CollectionViewContextHeroInfo::OnSelectedActor(const Ptr<ActorSchema>& chosen) {
    // Has to happen before the new hero takes his place, while the former one can still be
    // reached.
    if (hero) ResetActorSkillAndAttribute(*hero);
    hero = chosen;
    CollectionViewContext::OnSelectedActor(hero);
    RefreshUi();
}
void CollectionViewContextHeroInfo::OnChangedInfoTab(const String&) {
    if (!hero) return;
    ResetActorSkillAndAttribute(*hero);
    RefreshUi();
}

void CollectionViewContextHeroInfo::RefreshUi() {
    const String tab = tabInfo ? tabInfo->Source() : String(Empty);
    // Needed whatever the tab is. It also refreshes the skills when their tab is open, which is
    // why "Skill" has no branch below.
    HasGrown();
    if (tab == "Ability") {
        if (listAttrTagForAbility) listAttrTagForAbility->SetSourceList(UIActorRaceTagInfoSource::Of(hero->CachedRaceData()->tag)).Renew();
        if (infoAtkFactor) infoAtkFactor->SetSource(hero);
    } else if (tab == "AwkSkill") RefreshAwkSkills();
    else if (tab == "Relation") {
        const InnRelationData* relation = InnRows().FindRelationData(hero->race);
        if (switcherHasRelationData) switcherHasRelationData->Switch(relation && !relation->conds.empty());
        if (relation && listInnRelationCondtion) listInnRelationCondtion->SetSourceList(relation->conds).Renew();
    }
}

void CollectionViewContextHeroInfo::OnClickedActorRaceTagListElem(UIActorRaceTagListElem& element) {
    if (hero) UIActorStrongWeakPopup::Show(element.Source()->tag, hero->race, nullptr);
}

// ---- how far he has grown ----

void CollectionViewContextHeroInfo::HasGrown() {
    if (actorInfo) actorInfo->SetSource(hero);
    if (barSelectedActorLevel) {
        // Setting the bar may report a change just as a player's hand does. Without the flag
        // OnSliderLevel would work the level out again and call HasGrown from within itself.
        isSettingBar = true;
        barSelectedActorLevel->Set(float(hero->level) / float(hero->MaxLevel()));
        isSettingBar = false;
    }
    ShowEnds(Object(), hero->level > 1, hero->level < hero->MaxLevel(), "LevelDown", "LevelUp");
    ShowEnds(Object(), hero->grade > 1, hero->grade < ActorBalanceData::GetActorMaxGrade(), "StarDown", "StarUp");
    Write(labelRefined, hero->awkLevel > 0 ? Localizer::LTFormat("code.awakeningview.2", hero->awkLevel)
                                           : Localizer::LTFormat("ui.hero.refined", hero->encLevel));
    // The way up is measured by whichever step comes next. Once he is fully refined with all his
    // stars, that is waking, so the button stays although refining has reached its end.
    ShowEnds(Object(), hero->awkLevel > 0 || hero->encLevel > 0,
             CanWake() ? hero->awkLevel < ActorRows().maxAwakeningLevel : hero->encLevel < ActorRows().GetActorMaxEnchantLevel(hero->grade),
             "RefineDown", "RefineUp");
    if (View()) View()->RefreshSelectedActorRelatedInfos();
    if (tabInfo && tabInfo->Source() == "Skill") RefreshSkills();  // they go no further than he does
}

void CollectionViewContextHeroInfo::OffsetLevel(int32_t offset) {
    if (!hero || !Step(hero->level, offset, 1, hero->MaxLevel())) return;
    HasGrown();
}
void CollectionViewContextHeroInfo::OnSliderLevel() {
    if (isSettingBar || !hero) return;
    const int32_t most = hero->MaxLevel();
    // The fraction is cut off: of 60 levels, 0.5 gives 30 and 0.99 gives 59. An empty bar gives 0,
    // which is raised to 1.
    hero->level = std::clamp(int32_t(float(most) * barSelectedActorLevel->Value()), 1, most);
    HasGrown();
}

void CollectionViewContextHeroInfo::OffsetGrade(int32_t offset) {
    if (!hero || !Step(hero->grade, offset, 1, ActorBalanceData::GetActorMaxGrade())) return;
    // Waking needs the highest grade, and a step that succeeds either leaves that grade or starts
    // below it. Refining has a limit for each grade, so it is cut to the new one.
    hero->awkLevel = 0;
    hero->encLevel = std::min(hero->encLevel, ActorRows().GetActorMaxEnchantLevel(hero->grade));
    HasGrown();
}

/// First refining; who is refined to the full, with all his stars, wakes.
bool CollectionViewContextHeroInfo::CanWake() const {
    const int32_t mostGrade = ActorBalanceData::GetActorMaxGrade();
    return hero->grade >= mostGrade && hero->encLevel >= ActorRows().GetActorMaxEnchantLevel(mostGrade);
}
void CollectionViewContextHeroInfo::NextEnchantAndAwakeningLev() {
    if (!hero) return;
    // Up and down ask different questions on purpose. Fully refined but not yet awake, he goes up
    // to awakening 1 but down to one refining less; if the way down asked CanWake too, it would be
    // refused at awakening 0 and refining could not be lowered again.
    if (CanWake() ? Step(hero->awkLevel, 1, 0, ActorRows().maxAwakeningLevel)
                  : Step(hero->encLevel, 1, 0, ActorRows().GetActorMaxEnchantLevel(hero->grade)))
        HasGrown();
}
void CollectionViewContextHeroInfo::PreEnchantAndAwakeningLev() {
    if (!hero) return;
    if (hero->awkLevel > 0 ? Step(hero->awkLevel, -1, 0, ActorRows().maxAwakeningLevel)
                           : Step(hero->encLevel, -1, 0, ActorRows().GetActorMaxEnchantLevel(hero->grade)))
        HasGrown();
}

// ---- skills ----

void CollectionViewContextHeroInfo::RefreshSkills() {
    const RaceData* race = hero->CachedRaceData();
    // A level of 7 under a cap of 5 becomes 5, and a cap of 0 still leaves 1. What is cut here
    // doesn't come back when he grows again.
    for (const auto& skill : hero->skills)
        skill->level = std::min(skill->level, std::max(1, SkillSchemaUtil::GetMaxActorSkillLevel(skill->sid, *hero)));
    List<Ptr<UnifiedSkillSchema>> skills = UnifiedSkillSchemaUtil::ToUnified(hero->skills);
    for (const auto& attr : race->attrDatas)  // what he is at heart, as far as it is a skill
        if (const SkillData* skill = SkillRows().FindSkillData(attr->refSkillType))
            skills.push_back(UnifiedSkillSchemaUtil::ToUnified(
                SkillSchemaUtil::CreateSkillSchema(skill->skillId, ActorGrowth::GetAttrLevel(*hero, *attr))));
    if (!listActorSkill) return;
    // Taken before SetSkills replaces the list. The entries are new objects by then, so the former
    // choice is found again by sid; without one, the first is chosen.
    const Ptr<UnifiedSkillSchema> before = listActorSkill->Source();
    listActorSkill->SetSkills(hero, skills);
    // This attribute is chosen apart from the list, so no entry is looked for and its own handler
    // restores the choice.
    if (selectedAttrType == Monster) return OnSelectedAttrMonster();
    const auto sameAsBefore = std::ranges::find_if(skills, [&](const auto& skill) { return before && skill->sid() == before->sid(); });
    listActorSkill->SelectIndex(sameAsBefore == skills.end() ? 0 : int(sameAsBefore - skills.begin()));
}

void CollectionViewContextHeroInfo::OnSelectedSkill(UISkillListElem& element) {
    selectedAttrType = -1;
    // The first test keeps an attribute without a skill, whose refSkillType is 0, from matching an
    // element of type 0.
    for (const auto& attr : hero->CachedRaceData()->attrDatas)
        if (attr->refSkillType && attr->refSkillType == element.SkillType()) selectedAttrType = attr->attrType;
    if (skillDesc) {
        // Compared before the new source is set, or the two would be equal. The words scroll back
        // to the top for another skill, but keep their place when the same one is shown again.
        const bool isAnother = skillDesc->SkillType() != element.SkillType();
        skillDesc->SetSourceOf(&element);
        auto* words = isAnother ? skillDesc->Object().GetInChildren<UIScrollView>(true) : nullptr;
        if (words) words->ResetPosition();
    }
    RefreshSkillLevel();
}
void CollectionViewContextHeroInfo::OnSelectedAttrMonster() {
    if (!hero) return;
    selectedAttrType = Monster;
    if (listActorSkill) listActorSkill->UnselectAll();
    RefreshSkillLevel();
}

const ActorAttrData* CollectionViewContextHeroInfo::Attribute() const {
    return selectedAttrType == -1 ? nullptr : hero->CachedRaceData()->FindAttrData(selectedAttrType);
}
int32_t CollectionViewContextHeroInfo::SkillLevel() const {
    // An attribute's level is read from the hero, a plain skill's from the entry being described.
    // With neither the level is 0.
    if (const ActorAttrData* attr = Attribute()) return ActorGrowth::GetAttrLevel(*hero, *attr);
    return skillDesc && skillDesc->Source() ? skillDesc->Source()->level() : 0;
}
int32_t CollectionViewContextHeroInfo::SkillCap() const {
    // An attribute's cap stands in its row and doesn't depend on his growth; a plain skill's cap
    // is worked out from the hero as he is now.
    if (const ActorAttrData* attr = Attribute()) return attr->maxLevel;
    return skillDesc && skillDesc->Source() ? SkillSchemaUtil::GetMaxActorSkillLevel(skillDesc->Source()->sid(), *hero) : 0;
}

void CollectionViewContextHeroInfo::RefreshSkillLevel() {
    const ActorAttrData* attr = Attribute();
    Switch(switcherIsAttribute, attr != nullptr);
    Switch(switcherIsAttrMonster, selectedAttrType == Monster);
    const int32_t level = SkillLevel(), cap = SkillCap();
    Write(labelSkillLevel, Format("{0} / {1}", level, cap));
    ShowEnds(Object(), level > 1, level < cap, "SkillDown", "SkillUp");
    // With nothing chosen the cap is 0 and the division must not be made. Level 3 of 10 sets the
    // bar to 0.3, under the same flag as the level bar.
    if (barSelectedSkillLevel && cap > 0) {
        isSettingBar = true;
        barSelectedSkillLevel->Set(float(level) / float(cap));
        isSettingBar = false;
    }
    if (!attr) return;
    if (selectedAttrType == Monster) {
        // The mask leaves just the attribute bits of the race's tag for the description.
        const int32_t elements = hero->CachedRaceData()->tag & int32_t(RaceTag::AttrTagMask);
        if (labelAttrMonsterName)
            labelAttrMonsterName->SetText(
                Localizer::LTFormat("code.heroviewcontextattribute.6", level, ActorDescTool::GetActorName(hero->race)));
        Write(labelAttrMonsterDesc, ActorDescTool::BuildAttrAbilityDesc(elements));
    }
    const auto alone = UIActorAbilityCompareInfoSource::OfAttribute(*hero, selectedAttrType, level);
    if (infoCompareAttribute) infoCompareAttribute->SetSource(alone);
    if (selectedAttrType == Monster) alone->ShowGains(listAttrMonsterBuff, *attr);
}

void CollectionViewContextHeroInfo::SetSkillLevel(int32_t level) {
    // A plain skill is stored in its record alone, the Monster attribute in the hero's attributes
    // alone, and an attribute shown as a skill in both. Both places must agree, since SkillLevel
    // reads the one and the list shows the other.
    if (Attribute()) hero->FindAttr(selectedAttrType)->level = level;
    if (selectedAttrType != Monster) {
        skillDesc->Source()->SetLevel(level);  // the hero's own record
        skillDesc->Refresh();
    }
    if (listActorSkill) listActorSkill->RefreshAllElems();
    RefreshSkillLevel();
    if (View()) View()->RefreshSelectedActorRelatedInfos();
}
void CollectionViewContextHeroInfo::OffsetSkillLevel(int32_t offset) {
    // A cap below 1 means there is nothing to raise, so it ends here without the refusal that Step
    // would show.
    if (!hero || SkillCap() < 1) return;
    int32_t level = SkillLevel();
    if (Step(level, offset, 1, SkillCap())) SetSkillLevel(level);
}
void CollectionViewContextHeroInfo::OnSliderSkillLevel() {
    if (isSettingBar || !hero || SkillCap() < 1) return;
    // With a cap of 10, a bar at 0.35 gives level 3 and an empty bar gives 1.
    SetSkillLevel(std::clamp(int32_t(float(SkillCap()) * barSelectedSkillLevel->Value()), 1, SkillCap()));
}

/// Those that everybody of his kind learns by waking, told as if he were awake.
void CollectionViewContextHeroInfo::RefreshAwkSkills() {
    if (!listFixedAwkSkill) return;
    // A copy, because its awakening level is raised below and the hero being tried out must keep
    // his own.
    const Ptr<ActorSchema> awake = hero->Clone();
    List<Ptr<UnifiedSkillSchema>> skills = Empty;
    for (const auto& place : SkillRows().awkSkillUnlockDatas) {
        // A place that isn't fixed gets type 0, for no skill, and is passed over along with
        // deactivated skills.
        const int32_t type = place->isFixed ? hero->CachedRaceData()->GetDefaultAwkSkillType(place->sid) : 0;
        const SkillData* data = SkillRows().FindSkillData(type);
        if (!data || data->HasTag(int32_t(SkillTagType::Deactivate))) continue;
        const auto skill = std::make_shared<AwkSkillSchema>();
        skill->type = type;
        skill->sid = place->sid;
        // Ends at the highest level that the skills taken ask for: from 0, requirements of 1, 3
        // and 2 leave him at 3. The list is therefore filled after the loop.
        awake->awkLevel = std::max(awake->awkLevel, place->reqAwkLevel);
        skills.push_back(UnifiedSkillSchemaUtil::ToUnified(skill));
    }
    listFixedAwkSkill->SetSkills(awake, skills);
    listFixedAwkSkill->SelectIndex(0);
}
void CollectionViewContextHeroInfo::OnSelectedAwkSkill(UISkillListElem& element) {
    if (labelAwkSkillUnlockCond)
        labelAwkSkillUnlockCond->SetText(SkillDescTool::BuildAwkSkillUnlockCond(element.Source()->sid(), hero->race));
    if (awkSkillDesc) awkSkillDesc->SetSourceOf(&element);
}

}  // namespace game
