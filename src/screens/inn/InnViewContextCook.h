#pragma once

#include "engine/object/Routine.h"
#include "screens/inn/InnView.h"
#include "screens/item/UIItemCraftInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UITab.h"
#include "ui/resource/UIGameResourceList.h"

namespace engine {
class UIProgressBar;
class UISlider;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

/// Posset's kitchen: all meals that the company can cook, or will be able to.
class InnViewContextCook : public InnViewContext {
    COMPONENT(InnViewContextCook, InnViewContext)
public:
    void OnTabFilter(const String& tab);
    void OnSelectedCookList(UIItemCraftListElem& elem);

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    void RenewCookList(const String& tab);
    /// Since the player was last here, the company has learned how to cook it.
    static bool IsNew(const ItemCraftData& recipe);
    void RefreshCookInfo();

    Ref<UITabString> tabFilter;
    Ref<UIItemCraftList> listCook;
    Ref<UILabel> labelLevel, labelExp;
    Ref<UIProgressBar> barExp;
    Ptr<UISwitcherByBool> switcherIsMaxLevel, siwtcherHasCook, switcherHasReady;
};

/// One meal: what it takes, and how many of it.
class UIFoodCraftPopup : public UIPopupBase {
    COMPONENT(UIFoodCraftPopup, UIPopupBase)
public:
    /// `cooked` hears after each pot. `startupMaterialType`: what the player had gone to get, -1: nothing.
    static void Show(const ItemCraftData& data, Func<void()> cooked, int32_t startupMaterialType, UIPopupCallback callback);
    /// How many the company's stores are good for, at least one.
    static int32_t CalcMaxCraftCount(const ItemCraftData& data, const TeamSchema& team, int64_t now);

    void SetCraftCount();
    void IncreaseProgressValue() { SetCount(_curCount + 1); }
    void DecreaseProgressValue() { SetCount(_curCount - 1); }
    void CraftItem();
    void OnSelectedGameResource(UIGameResourceListElem& elem);

private:
    /// But the money, which the price on the button tells of.
    bool HasAllForOne() const;
    void SetCount(int32_t count);
    void RefreshAll();
    void ShowEaters();
    engine::Routine Cook(Ptr<GameResourceData> reward, int32_t oldLevel);
    void Cooked(const Ptr<GameResourceData>& reward, int32_t oldLevel);

    Ref<UIItemCraftInfo> infoItemCraft;
    Ref<UILabel> labelTeamItemCount, labelFoodCategory, labelGoldCost, labelCraftCount, labelAtOnce;
    Ref<UIGameResourceList> listMaterial;
    Ref<UISlider> sliderCraftCount;
    List<Ref<UITexture>> eaters;  // whom the meal is for
    List<Ref<UILabel>> eaterNames;
    Ref<GameObject> pan;  // on the fire while it cooks
    Ptr<UISwitcherByBool> switcherCanCraft;
    float craftEffSec = 0.9f;  // while it cooks

    const ItemCraftData* _data = nullptr;
    Func<void()> _onCraftItemCallback;
    int32_t _curCount = 1;
};

/// There is something new to cook, or for the kettle.
class UICraftItemRecipeUpgradeAlert : public Component {
    COMPONENT(UICraftItemRecipeUpgradeAlert, Component)
public:
    static void Show(const ItemCraftData& recipe);

private:
    Ref<UISprite> spriteIcon;
    Ref<UILabel> labelItemName, labelDesc;
};

/// More kitchen lore.
class UICookLevelUpPopup : public UIPopupBase {
    COMPONENT(UICookLevelUpPopup, UIPopupBase)
public:
    /// `oldLevel`: before what was just cooked, which may have brought several.
    static void Show(int32_t oldLevel);

private:
    Ref<UILabel> labelCookLv, labelNews;
    Ref<UIGameResourceList> listNews;  // what can be cooked now
};

}  // namespace game
