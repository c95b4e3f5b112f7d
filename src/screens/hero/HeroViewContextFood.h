#pragma once

#include "screens/hero/HeroView.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

struct ConsumableFoodData;

/// A meal that a hero knows.
struct UIConsumableFoodInfoParam : UIParam {
    Ptr<ActorSchema> actor;
};

class UIConsumableFoodInfo : public UIInfo<const ConsumableFoodData> {
    COMPONENT(UIConsumableFoodInfo, UIInfo<const ConsumableFoodData>)
    LAYOUT_ASKS((None, MinIncAmount, MaxIncAmount, MinIncSatiety, MaxIncSatiety, SuccessRate, AbilName, Room, Gain, Filling),
                (Always, IfHelpsNow))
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

/// What eating has given a hero of one ability, and how far that goes with his present palate.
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
    Ref<UILabel> npcSpeech, labelAsleep;
    Ptr<UISwitcherByBool> switcherHasSelectedFood, switcherCanEat, switcherHasDish, switcherIsAwake, switcherIsMedicine, switcherIsGrown;
    bool isChoosing = false;  // for the player
};

}  // namespace game
