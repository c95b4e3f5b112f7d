#pragma once

#include "screens/hero/CollectionView.h"
#include "screens/inn/UIInnRelationInfo.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/hero/UIActorRaceTagInfo.h"

namespace engine {
class UISlider;
}

namespace game {

/// A hero tried out: at any level, with any star, whether the company has him or not.
///
/// He is the collection's own record, so nothing of it reaches the company's hero. His skills begin anew with each page and each hero; how
/// far he has grown stays as the player has set it.
class CollectionViewContextHeroInfo : public CollectionViewContext {
    COMPONENT(CollectionViewContextHeroInfo, CollectionViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnChangedInfoTab(const String& tab);
    void OpenActorDetailPopup() { View()->OpenActorDetailPopup(); }
    void OnClickedActorRaceTagListElem(UIActorRaceTagListElem& element);

    // ---- how far he has grown ----
    void NextLevel() { OffsetLevel(1); }
    void PreLevel() { OffsetLevel(-1); }
    void OnSliderLevel();
    void NextGrade() { OffsetGrade(1); }
    void PreGrade() { OffsetGrade(-1); }
    void NextEnchantAndAwakeningLev();
    void PreEnchantAndAwakeningLev();

    // ---- one of his skills, or what he is at heart ----
    void OnSelectedSkill(UISkillListElem& element);
    void OnSelectedAttrMonster();
    void NextSkillLevel() { OffsetSkillLevel(1); }
    void PreSkillLevel() { OffsetSkillLevel(-1); }
    void OnSliderSkillLevel();
    void OnSelectedAwkSkill(UISkillListElem& element);

protected:
    void OnEnter() override;
    void OnExit() override;
    void OnCleanup() override;

private:
    void RefreshUi();
    void OffsetLevel(int32_t offset);
    void OffsetGrade(int32_t offset);
    void OffsetSkillLevel(int32_t offset);
    void SetSkillLevel(int32_t level);
    void HasGrown();
    bool CanWake() const;
    void RefreshSkills();
    void RefreshSkillLevel();
    void RefreshAwkSkills();
    /// The attribute that is shown; null while it is a plain skill.
    const ActorAttrData* Attribute() const;
    int32_t SkillLevel() const;
    int32_t SkillCap() const;

    Ref<UITabString> tabInfo;
    Ref<UIActorInfo> actorInfo;
    Ref<UIActorAtkFactorInfo> infoAtkFactor;
    Ref<UIActorRaceTagList> listAttrTagForAbility;
    Ref<UISlider> barSelectedActorLevel, barSelectedSkillLevel;
    Ref<UIActorSkillList> listActorSkill, listFixedAwkSkill;
    Ref<UISkillInfo> skillDesc, awkSkillDesc;
    Ref<UILabel> labelRefined, labelSkillLevel, labelAttrMonsterName, labelAttrMonsterDesc, labelAwkSkillUnlockCond;
    Ref<UIActorAbilityCompareInfo> infoCompareAttribute;
    Ref<UIItemBuffOpList> listAttrMonsterBuff;
    Ref<UIInnRelationConditionList> listInnRelationCondtion;
    Ptr<UISwitcherByBool> switcherHasRelationData, switcherIsAttribute, switcherIsAttrMonster;

    Ptr<ActorSchema> hero;
    int32_t selectedAttrType = -1;  // an ActorAttrType; -1: a plain skill
    bool isSettingBar = false;      // bars report what code sets, too
};

}  // namespace game
