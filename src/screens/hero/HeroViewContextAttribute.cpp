/*
 * Shows the attributes of the chosen hero, lets the player pick one and raises its level. Choosing
 * a hero fills the list and picks an attribute; a pick from the list or of Monster ends in Select,
 * which stores the type and has Refresh draw level, costs, conditions and gains from it. The
 * stored type is the state the methods share, and the attribute's data is looked up anew from the
 * present hero each time. After a change to the account the same path runs again, with the stored
 * type handed over through the view's parameter.
 */
#include "screens/hero/HeroViewContextAttribute.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "engine/object/Members.h"
#include "screens/hero/HeroSequences.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(HeroViewContextAttribute, listAttribute, infoAttribute, infoCompareAttribute, listAttrMonsterBuff, listAttributeCondition,
        listMaterial, labelGoldCost, labelLevel, labelStory, labelAttrMonsterName, labelAttrMonsterDesc, switcherCanAttributeLevelUp,
        switcherIsUnlocked, switcherIsMaxLevel, switcherIsMonster, switcherHasCondition, attrMonsterNotifier)
METHODS(HeroViewContextAttribute, OnSelectedAttribute, OnSelectedAttrMonster, OnLevelUp)

constexpr int32_t Friendship = int32_t(ActorAttrType::Friendship), Monster = int32_t(ActorAttrType::Monster);

// Null when there is no hero, no race data or no attribute of the stored type, so a non-null
// result also proves that Hero() is there.
const ActorAttrData* HeroViewContextAttribute::Selected() const {
    const Ptr<ActorSchema> hero = Hero();
    const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
    return race ? race->FindAttrData(selectedAttrType) : nullptr;
}

void HeroViewContextAttribute::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    const RaceData* race = hero->CachedRaceData();
    if (!race) return;
    Write(labelStory, ActorDescTool::BuildActorShortStory(hero->race));
    List<Ptr<UnifiedSkillSchema>> skills = Empty;
    List<int32_t> types = Empty;
    for (const auto& attr : race->attrDatas) {
        const SkillData* skill = RowOf::Skill(attr->refSkillType);
        if (!skill) continue;
        const Ptr<SkillSchema> own = hero->FindSkillById(skill->skillId);
        // A skill the hero doesn't have yet is made up at the attribute's present level, so that
        // its row can be shown too.
        skills.push_back(UnifiedSkillSchemaUtil::ToUnified(
            own ? own : SkillSchemaUtil::CreateSkillSchema(skill->skillId, ActorGrowth::GetAttrLevel(*hero, *attr))));
        // Grows in step with skills, since the position found here is used as the row in the list.
        // With types 3, 5 and 7 and no skill record for 5, type 7 is at index 1 in both.
        types.push_back(attr->attrType);
    }
    if (listAttribute) listAttribute->SetSkills(hero, skills);
    Write(labelAttrMonsterDesc, ActorDescTool::BuildAttrAbilityDesc(race->tag & int32_t(RaceTag::AttrTagMask)));
    ShowElement(*hero);

    // The wish is taken once: resetting it to -1 lets the next hero open on Friendship. A type
    // without a row falls back to the first row, but Monster, or an empty list, goes to
    // OnSelectedAttrMonster.
    const int32_t wanted = std::exchange(Param()->startupActorAttrType, -1);
    const int32_t type = wanted != -1 ? wanted : Friendship;
    const auto at = std::ranges::find(types, type);
    if (listAttribute && at != types.end()) listAttribute->SelectIndex(int(at - types.begin()));
    else if (listAttribute && type != Monster && !types.empty()) listAttribute->SelectIndex(0);
    else OnSelectedAttrMonster();
}

void HeroViewContextAttribute::OnSelectedAttribute(UISkillListElem& element) {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    for (const auto& attr : hero->CachedRaceData()->attrDatas)
        if (attr->refSkillType == element.SkillType()) {
            // The row becomes the source of the info panel before Select redraws the rest.
            if (infoAttribute) infoAttribute->SetSourceOf(&element);
            return Select(attr->attrType);
        }
}

void HeroViewContextAttribute::OnSelectedAttrMonster() {
    if (listAttribute) listAttribute->UnselectAll();
    Select(Monster);
}

void HeroViewContextAttribute::Select(int32_t attrType) {
    selectedAttrType = attrType;
    Switch(switcherIsMonster, attrType == Monster);
    Refresh();
}

void HeroViewContextAttribute::Refresh() {
    const ActorAttrData* attr = Selected();
    const Ptr<ActorSchema> hero = Hero();
    // Switched off before the early return, so that no level-up is offered while nothing valid is
    // selected.
    Switch(switcherCanAttributeLevelUp, false);
    if (!attr) return;
    const int32_t level = ActorGrowth::GetAttrLevel(*hero, *attr);
    const GameResources& costs = attr->GetCosts(level);
    const bool isUnlocked = attr->IsUnlocked(hero->race, hero->grade, hero->level);
    Write(labelLevel, Format("{0}", level));
    Switch(switcherIsUnlocked, isUnlocked);
    Switch(switcherIsMaxLevel, level >= attr->maxLevel);
    // Two things must hold: ToLevelUpAttr reports no obstacle, and the costs of the present level
    // can be paid.
    Switch(switcherCanAttributeLevelUp, !ActorGrowth::ToLevelUpAttr(*hero, selectedAttrType, Team()) && HasThings(costs));
    ListCosts(listMaterial, costs);
    WriteGoldCost(labelGoldCost, costs);
    ListConditions(*attr, level);
    // A locked attribute is compared as level 0, though the label above still tells its stored
    // level: locked at 3, it reads 3 and compares as 0.
    const auto alone = UIActorAbilityCompareInfoSource::OfAttribute(*hero, selectedAttrType, isUnlocked ? level : 0);
    if (infoCompareAttribute) infoCompareAttribute->SetSource(alone);
    if (selectedAttrType == Monster) alone->ShowGains(listAttrMonsterBuff, *attr);
}

/// The way to the element says how far that has grown, and whether it can go on, whatever is chosen.
void HeroViewContextAttribute::ShowElement(const ActorSchema& hero) {
    // Relies on the race data that OnSelectedActor has checked before calling.
    const ActorAttrData* element = hero.CachedRaceData()->FindAttrData(Monster);
    if (!element) return;
    Write(labelAttrMonsterName, Localizer::LTFormat("code.heroviewcontextattribute.6", ActorGrowth::GetAttrLevel(hero, *element),
                                                    ActorDescTool::GetActorName(hero.race)));
    if (!attrMonsterNotifier) return;
    const auto about = std::make_shared<ActorAttributeContext>();
    about->actor = Hero();
    about->attributeType = Monster;
    attrMonsterNotifier->SetContext(about);
}

void HeroViewContextAttribute::ListConditions(const ActorAttrData& attr, int32_t level) {
    AchievementSources conditions = Empty;
    for (const int32_t aid : attr.GetReqAids(level))
        if (const AchievementData* deed = RowOf::Achievement(aid)) conditions.push_back(UIAchievementInfoSource::OfTeam(*deed));
    // Counts the conditions whose record was found, so unknown ids alone leave the section off.
    // The list is set even when empty, which clears the rows of the attribute shown before.
    Switch(switcherHasCondition, !conditions.empty());
    if (listAttributeCondition) listAttributeCondition->SetSourceList(conditions).Renew();
}

void HeroViewContextAttribute::OnLevelUp() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero || selectedAttrType == -1) return;
    LevelUpActorAttrSequence::Run(hero, selectedAttrType, {this, [this](bool done) {
        // The label is captured by itself and tested again inside, because the place is asked for
        // later, once the page has been redrawn.
        if (done && View() && labelLevel) Celebrate([label = labelLevel] { return label ? &label->Object() : nullptr; });
    }});
}

void HeroViewContextAttribute::OnAccountChanged() {
    // Without this, OnSelectedActor would find -1 and jump back to Friendship after each level
    // gained.
    Param()->startupActorAttrType = selectedAttrType;
    if (const Ptr<ActorSchema> hero = Hero()) OnSelectedActor(hero);
}

}  // namespace game
