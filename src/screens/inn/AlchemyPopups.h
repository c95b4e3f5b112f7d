#pragma once

#include "screens/inn/UIAlchemyInfo.h"
#include "screens/parts/flow/RequestSequence.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIGameResourceList.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

/// Who stirs at a kettle's place: those who would add the most come first.
struct UIAlchemyActorSlotPopup {
    static void Show(int32_t slotIdx, int32_t actorSlotIdx, RequestSequence::ResultCallback callback);
};

/// What a kettle shall brew. Yes: it has been changed.
class UIAlchemyRecipePopup : public UIPopupBase {
    COMPONENT(UIAlchemyRecipePopup, UIPopupBase)
public:
    static void Show(int32_t slotIdx, UIPopupCallback callback, const AlchemyData* wanted = nullptr);
    void OnSelectedRecipeList(UIAlchemyRecipeListElem& elem);
    void OnSelectedGameResource(UIGameResourceListElem& elem);
    void SelectRecipe();
    void RemoveRecipe();

private:
    void Init(int32_t slotIdx, const AlchemyData* wanted);
    void ShowSelected();
    bool IsReady(const AlchemyData& recipe) const;
    /// The key of the words that say why not. Null: it can be chosen.
    const char* WhyNot() const;

    Ref<UIAlchemyRecipeList> listRecipes;
    Ref<UIAlchemyRecipeInfo> infoSelectedRecipe;
    Ref<UIGameResourceList> listCosts;
    Ref<UILabel> labelWhyNot, labelGoldCost;
    Ref<GameObject> rootGoldCost;
    Ptr<UISwitcherByBool> switcherCanSelected, switcherCanRemove, switcherTakesThings, switcherHasReady;
    Ptr<UISwitcherByBool> switcherHasCosts;  // a kettle may have its recipe before there is what it takes

    const AlchemyData* _selected = nullptr;
    int32_t _selectedSlotIdx = 0;
};

/// Lights all kettles that wait for it. Yes: it was tried.
class UIAlchemyAllStartPopup : public UIPopupBase {
    COMPONENT(UIAlchemyAllStartPopup, UIPopupBase)
public:
    static void Show(const List<int32_t>& targetSlotIdxs, UIPopupCallback callback);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;
    void StartAllAlchemy();
    void OnSelectedGameResource(UIGameResourceListElem& elem);

private:
    Ref<UILabel> labelMsg, labelGoldCost;
    Ref<UIGameResourceList> listCosts;
    void ShowCosts();

    Ref<UIAlchemyRecipeList> listKettles;  // what each takes, and what it makes
    List<Ptr<AlchemyData>> _recipes;       // as whoever stirs there makes them
    Ptr<UISwitcherByBool> switcherCanStart, switcherTakesThings;
    List<int32_t> _targetAlchemies;
    GameResources costs;
};

/// Pays for what is left of the time. Yes: it is done.
class UIAlchemyImmediatePopup : public UIPopupBase {
    COMPONENT(UIAlchemyImmediatePopup, UIPopupBase)
public:
    static void Show(int32_t slotIdx, UIPopupCallback callback);
    void ImmeidateCraft();

private:
    void ShowPrice();

    Ref<UILabel> labelName, labelDesc;
    int32_t _slotIdx = 0, _costPoint = 0;
};

/// More kettle lore.
class UIAlchemyLevelUpPopup : public UIPopupBase {
    COMPONENT(UIAlchemyLevelUpPopup, UIPopupBase)
public:
    /// `oldLevel`: before what was just taken out, which may have brought several.
    static void Show(int32_t oldLevel);

private:
    Ref<UILabel> labelAlchemistLv, labelNews;
    Ref<UIGameResourceList> listNews;  // what can be brewed now
};

/// What has just been put on the fire, in passing.
class UIAlchemyAlert : public Component {
    COMPONENT(UIAlchemyAlert, Component)
public:
    static void Show(const AlchemyData& recipe);

private:
    Ref<UIRewardGenInfo> infoReward;
    Ref<UILabel> labelItemName;
};

}  // namespace game
