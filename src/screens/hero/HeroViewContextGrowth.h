#pragma once

#include "screens/hero/HeroView.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

class UIItemInfo;

/// The hero's own cards refine him: level by level, and one of them in a while counts for more.
class HeroViewContextEnchant : public HeroViewContext {
    COMPONENT(HeroViewContextEnchant, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override { RefreshByChange(); }
    bool ShowAppearAnim() const override { return false; }
    bool UseActorSelectVoice() const override { return true; }
    void RefreshByTutorialReward() { RefreshByChange(); }
    void OnEnchant() { Enchant(false); }
    void OnEnchantAsMuchAsCanPay() { Enchant(true); }
    /// Where this hero's cards are found. Whoever comes back from there finds the same places open.
    void ShowCardPlaces();

    /// One of the two buttons: how many times, and what that takes.
    struct Offer {
        Ref<UILabel> labelGoldCost, labelActorCardCost, labelEnchantBtn;
        static const RecordType Type;
    };

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Enchant(bool asMuchAsCanPay);
    void RefreshByChange();

    Ptr<Offer> row, all;
    void Show(const Ptr<Offer>& offer, int32_t times) const;

    Ref<UIActorInfo> infoActor;
    Ref<UIProgressBar> barExp;
    Ref<UIGrid> gridLevel;
    Ref<UIItemInfo> infoActorCard;
    Ptr<UISwitcherByBool> switcherIsMaxLevel, switcherCanEnchant, switcherCanEnchantMore;  // more than one row of cards
    float levelWidth = 0;  // of the whole scale; the page is kept, and its marks stay where they were last
};

/// Another star, once the hero is fully refined.
class HeroViewContextEvolution : public HeroViewContext {
    COMPONENT(HeroViewContextEvolution, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override { RefreshByChange(); }
    bool UseActorSelectVoice() const override { return true; }
    void RefreshByTutorialReward() { RefreshByChange(); }
    void OnEvolve();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void RefreshByChange();
    void ShowGain(const ActorSchema& hero) const;
    /// He was otherwise before.
    Routine Celebrate(Ptr<ActorSchema> hero, int32_t oldGrade, int32_t oldEncLevel, int32_t oldCostume);
    Routine LightStars(int32_t oldGrade, int32_t newGrade);

    List<Ref<GameObject>> stars;  // of the row on the sheet
    Ref<UIActorInfo> infoActor;
    Ref<UIGameResourceList> listItemForEvolution;
    Ref<UILabel> labelCost, labelGain;
    Ptr<UISwitcherByBool> switcherIsMaxGrade, switcherIsMaxEnchant, switcherCanEvolution;
};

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

    /// One of the two buttons: so many levels, and what they take.
    struct Offer {
        Ref<UILabel> labelGoldCost, labelActorCardCost, labelNextLevel;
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
    Ref<UILabel> labelActorCardCnt, labelSkillSelect, labelAwkSkillUnlockCond;
    Ref<AwkSkillSelectionTooltipWidget> awkSkillSelection;
    Ptr<UISwitcherByBool> switcherCanSkillLevelUp, switcherCanAllSkillLevelUp, switcherIsMaxLevel, switcherIsUnlocked,
        switcherAwkSkillUnlocked, switcherIsFixedAwkSkill;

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
    Func<void()> OnHide, OnSelected;

private:
    Ref<UIAwkSkillCategoryList> listAwkCategory;
    Ref<UIActorSkillList> listCandidateAwkSkill;
    Ref<UIAwkSkillCategoryInfo> infoSelectedAwkCategory;
    Ptr<UISwitcherByBool> switcherIsSlotUnlocked;
    int32_t _selectedSid = 0;
    Ptr<ActorSchema> _selectedActor;
};

}  // namespace game
