#pragma once

#include "screens/hero/HeroView.h"
#include "screens/parts/hero/UISkillInfo.h"

namespace game {

class AwkSkillSelectionTooltipWidget;

/// What the hero can do, and what he has learned by waking.
class HeroViewContextSkill : public HeroViewContext {
    COMPONENT(HeroViewContextSkill, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override;
    void OnTabSkill(const String& tab);
    void OnSelectedSkill(UISkillListElem& element);
    void OnSelectedEquippedAwkSkill(UISkillListElem& element);
    void OnSkillLevelUp() { LevelUp(1); }
    void OnAllSkillLevelUp() { LevelUp(CountPayable()); }
    void ShowAwkSkillSelectionTooltipWidget();
    void RefreshByTutorialReward() { Refresh(); }
    bool OnWhenBackCallback() override;

    /// One of the two buttons: so many levels, and what they take. The one for all stands there while it leads further than the other.
    struct Offer {
        Ref<UILabel> labelGoldCost, labelActorCardCost, labelActorCardCnt, labelNextLevel;
        Ptr<UISwitcherByBool> switcherRequireActorCard, switcherLeadsFurther;
        static const RecordType Type;
    };

protected:
    void OnStartup() override;
    void OnEnter() override;
    void OnExit() override;
    void OnCleanup() override;

private:
    void RenewSkills();
    void RenewAwkSkills();
    void Refresh();
    int32_t CountPayable() const;
    void LevelUp(int32_t count);

    Ptr<Offer> one, all;
    bool Show(const Ptr<Offer>& offer, int32_t count) const;

    Ref<UIActorSkillList> listActorSkill, listEquippedAwkSkill;
    Ref<UISkillInfo> infoSkillTooltip;
    Ref<UITabString> tabSkill;
    Ref<UILabel> labelSkillSelect, labelAwkSkillUnlockCond, labelMaxLevel;
    Ref<AwkSkillSelectionTooltipWidget> awkSkillSelection;
    Ptr<UISwitcherByBool> switcherCanSkillLevelUp, switcherCanAllSkillLevelUp, switcherIsMaxLevel, switcherIsUnlocked,
        switcherAwkSkillUnlocked, switcherIsFixedAwkSkill, switcherIsChoosing;

    int32_t selectedSkillIdx = 0;  // the same place for the next hero
    Ptr<UnifiedSkillSchema> skill;
};

/// Awakening skills are of some kinds. A hero has one of each at most.
class UIAwkSkillCategoryInfo : public UIInfo<const AwkSkillCategoryData> {
    COMPONENT(UIAwkSkillCategoryInfo, UIInfo<const AwkSkillCategoryData>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelDesc;
};
class UIAwkSkillCategoryListElem : public UIAwkSkillCategoryInfo {
    COMPONENT(UIAwkSkillCategoryListElem, UIAwkSkillCategoryInfo)
};
class UIAwkSkillCategoryList : public UIList<UIAwkSkillCategoryListElem, const AwkSkillCategoryData> {
    COMPONENT(UIAwkSkillCategoryList, UIList<UIAwkSkillCategoryListElem, const AwkSkillCategoryData>)
};

/// Chooses the awakening skill for one place.
class AwkSkillSelectionTooltipWidget : public Component {
    COMPONENT(AwkSkillSelectionTooltipWidget, Component)
public:
    void Show(int32_t sid, const Ptr<ActorSchema>& actor);
    void Hide();
    void SelectAwkSkill();
    void OnAwkCategorySelected(UIAwkSkillCategoryListElem& element);
    void OnCandidateAwkSkillSelected(UISkillListElem& element);

    Func<void(UISkillListElem&)> OnCandidateAwkElemSelected;
    Func<void()> OnHide, OnSelected, OnOtherKind;

private:
    bool IsInPlace(int32_t skillType) const;

    Ref<UIAwkSkillCategoryList> listAwkCategory;
    Ref<UIActorSkillList> listCandidateAwkSkill;
    Ref<UIAwkSkillCategoryInfo> infoSelectedAwkCategory;
    Ptr<UISwitcherByBool> switcherIsSlotUnlocked, switcherHasChoice;
    int32_t _selectedSid = 0;
    Ptr<ActorSchema> _selectedActor;
};

}  // namespace game
