/*
 * Declares the hero screen's page that lists a hero's attributes and raises the selected one. The
 * chosen attribute type is the state its methods share: both selection handlers go through Select,
 * which stores the type and redraws, and Selected looks up the matching data from it. The type
 * also travels through the view's parameter, so a choice survives leaving the page.
 */
#pragma once

#include "screens/hero/HeroView.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "screens/progress/UIAchievementInfo.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

class UIActorAttributeContextNotifier;
struct ActorAttrData;

/// A hero's character: what he is at heart grows by what he has done.
class HeroViewContextAttribute : public HeroViewContext {
    COMPONENT(HeroViewContextAttribute, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override;
    void OnSelectedAttribute(UISkillListElem& element);
    void OnSelectedAttrMonster();
    void OnLevelUp();

protected:
    // OnSelectedActor takes this value back out of the parameter and opens on that attribute.
    void OnExit() override { Param()->startupActorAttrType = selectedAttrType; }

private:
    void Select(int32_t attrType);
    void Refresh();
    void ShowElement(const ActorSchema& hero);
    void ListConditions(const ActorAttrData& attr, int32_t level);
    const ActorAttrData* Selected() const;

    Ref<UIActorSkillList> listAttribute;
    Ref<UISkillInfo> infoAttribute;
    Ref<UIActorAbilityCompareInfo> infoCompareAttribute;
    Ref<UIItemBuffOpList> listAttrMonsterBuff;
    Ref<UIAchievementList> listAttributeCondition;  // what he must have done first
    Ref<UIGameResourceList> listMaterial;
    Ref<UILabel> labelGoldCost, labelLevel, labelStory, labelAttrMonsterName, labelAttrMonsterDesc;
    Ptr<UISwitcherByBool> switcherCanAttributeLevelUp, switcherIsUnlocked, switcherIsMaxLevel, switcherIsMonster, switcherHasCondition;
    Ref<UIActorAttributeContextNotifier> attrMonsterNotifier;
    // -1 means that nothing is chosen yet, and OnLevelUp then does nothing.
    int32_t selectedAttrType = -1;
};

}  // namespace game
