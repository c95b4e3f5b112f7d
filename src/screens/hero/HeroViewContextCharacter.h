#pragma once

#include "screens/hero/HeroView.h"
#include "screens/hero/UIActorCostumeInfo.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "screens/progress/UIAchievementInfo.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

struct ActorAttrData;
struct ActorAwakeningConditionData;
struct ActorFoodData;
struct ConsumableFoodData;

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
    void OnExit() override { Param()->startupActorAttrType = selectedAttrType; }

private:
    void Select(int32_t attrType);
    void Refresh();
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
    int32_t selectedAttrType = -1;
};

/// One thing that an awakening waits for; without `data`, that the hero is full-grown.
struct UIActorAwakeningConditionInfoSource {
    int32_t awkLevel = 0, actorRaceType = 0;
    const ActorAwakeningConditionData* data = nullptr;
    bool IsSatisfied() const;
};
class UIActorAwakeningConditionInfo : public UIInfo<UIActorAwakeningConditionInfoSource> {
    COMPONENT(UIActorAwakeningConditionInfo, UIInfo<UIActorAwakeningConditionInfoSource>)
protected:
    void OnRefresh() override;

private:
    String Words() const;
    Ref<UILabel> labelDesc;
    Ptr<UISwitcherByBool> switcherIsSatisfied;
};
class UIActorAwakeningConditionListElem : public UIActorAwakeningConditionInfo {
    COMPONENT(UIActorAwakeningConditionListElem, UIActorAwakeningConditionInfo)
};
class UIActorAwakeningConditionList : public UIList<UIActorAwakeningConditionListElem, UIActorAwakeningConditionInfoSource> {
    COMPONENT(UIActorAwakeningConditionList, UIList<UIActorAwakeningConditionListElem, UIActorAwakeningConditionInfoSource>)
};

/// The way to waking: conditions, then the temple, then a battle or only the price.
class HeroViewContextAwakening : public HeroViewContext {
    COMPONENT(HeroViewContextAwakening, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override { Refresh(); }
    bool ShowAppearAnim() const override { return false; }
    void OnOpenTemple();
    void OnLevelUp();
    void OnBattle();

private:
    void Refresh();

    Ref<UILabel> labelDegree, labelGoldCost, labelLevelUpGoldCost;  // of opening the way, and of a step that takes no battle
    Ref<UIActorAwakeningConditionList> listCondition;
    Ref<UIGameResourceList> listMaterialCost;
    Ptr<UISwitcherByBool> switcherCanOpenTemple, switcherCanLevelUp;
    Ptr<UISwitcherByString> switcherState;  // "Closed", "Open", "Paid": a step without a battle, "Max"
};

/// A meal that a hero knows.
struct UIConsumableFoodInfoParam : UIParam {
    Ptr<ActorSchema> actor;
};
class UIConsumableFoodInfo : public UIInfo<const ConsumableFoodData> {
    COMPONENT(UIConsumableFoodInfo, UIInfo<const ConsumableFoodData>)
    LAYOUT_ASKS((None, MinIncAmount, MaxIncAmount, MinIncSatiety, MaxIncSatiety, SuccessRate, AbilName, Room), (Always, IfHelpsNow))
protected:
    void OnRefresh() override;

private:
    FormatValue ValueOf(LabelFormatterValueType type) const;
    bool HelpsNow() const;  // a digestive, for whoever is full
    Ref<UIGameResourceInfo> infoGameResource;
};
class UIConsumableFoodListElem : public UIConsumableFoodInfo {
    COMPONENT(UIConsumableFoodListElem, UIConsumableFoodInfo)
};
class UIConsumableFoodList : public UIList<UIConsumableFoodListElem, const ConsumableFoodData> {
    COMPONENT(UIConsumableFoodList, UIList<UIConsumableFoodListElem, const ConsumableFoodData>)
};

/// What eating has given a hero of one ability, and how far it can go.
class UIFoodAbilInfo : public UIInfo<FoodAbilitySchema> {
    COMPONENT(UIFoodAbilInfo, UIInfo<FoodAbilitySchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelAmount;
    Ref<UIProgressBar> barAmount;
};
class UIFoodAbilListElem : public UIFoodAbilInfo {
    COMPONENT(UIFoodAbilListElem, UIFoodAbilInfo)
};
class UIFoodAbilList : public UIList<UIFoodAbilListElem, FoodAbilitySchema> {
    COMPONENT(UIFoodAbilList, UIList<UIFoodAbilListElem, FoodAbilitySchema>)
};

/// The kitchen: who is awake grows by what he likes to eat.
class HeroViewContextFood : public HeroViewContext {
    COMPONENT(HeroViewContextFood, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override { Refresh(); }
    void OnConsumableFoodSelected(UIConsumableFoodListElem& element);
    void OnEat();

protected:
    void OnExit() override;

private:
    void Refresh();
    /// Of a dish that isn't there. False: there is one.
    bool ShowWhereToGet(const ConsumableFoodData& food);
    void Say(const char* key, const String& food, int32_t variants);
    void ShowTaste(bool isGood);
    GameObject* GainOf(int32_t abilityType) const;

    Ref<UIActorInfo> infoActor;
    Ref<UIFoodAbilList> foodAbilList;
    Ref<UIConsumableFoodList> listConsumableFood;
    Ref<UIConsumableFoodInfo> infoSelectedConsumableFood;
    Ref<UILabel> npcSpeech;
    Ptr<UISwitcherByBool> switcherHasSelectedFood, switcherIsAwake, switcherIsMedicine;
    bool isChoosing = false;  // for the player
};

/// What hangs in the hero's wardrobe, tried on at once.
class HeroViewContextCostume : public HeroViewContext {
    COMPONENT(HeroViewContextCostume, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override;
    void OnChangeCostume();
    void OnBuyCostume() { BuyCostume(true); }
    /// As tall as the screen is wide.
    void ChangeOrientationPortrait();

protected:
    void OnStartup() override;
    void OnExit() override;
    void OnCleanup() override;

private:
    void TryOn();
    void BuyCostume(bool checkTime);
    void OpenPurchase();

    Ref<UICostumeWardrobe> wardrobe;
    Ptr<UISwitcherByBool> switcherIsWorn, switcherIsOwned, switcherBuyButton;
};

}  // namespace game
