#pragma once

#include "screens/economy/ShopView.h"

namespace game {

struct UIMonthlyShopSlotInfoSource {
    Ptr<MonthlyShopSlotSchema> slot;  // without a product until it is first filled
};

/// A shelf with one thing on it, its two prices, and what it takes to get another thing.
class UIMonthlyShopSlotListElem : public UIInfo<UIMonthlyShopSlotInfoSource> {
    COMPONENT(UIMonthlyShopSlotListElem, UIInfo<UIMonthlyShopSlotInfoSource>)
public:
    void SetExpireTimeLabel(const String& text);
    /// The shelf turns until there is something else on it, and long enough to be seen.
    void PlayEquipResetAnim();
    void ForceStopEquipResetAnim();
    void ReserveStopEquipResetAnim(Func<void()> callback);
    void OnResetByFreeBtnClicked();
    void OnResetByAdBtnClicked();
    void OnResetByCostBtnClicked();
    void OnBuyWithFirstCostBtnClicked();
    void OnBuyWithSecondCostBtnClicked();
    /// All about what lies there.
    void ShowItem();
    /// The other buttons are pale.
    void ShowWhatCanBePaid();

protected:
    void OnRefresh() override;

private:
    Ref<UIGameResourceInfo> infoItem, infoFirstCost, infoFirstOfTwo, infoSecondCost, infoResetCost;
    Ref<UILabel> labelName, labelExpireTime, labelFirstDiscount, labelFirstOfTwoDiscount, labelSecondDiscount, labelFreeResetLeft,
        labelResetLeft;
    Ptr<UISwitcherByBool> switcherHasProduct, switcherHasChoice, switcherCanResetByFree, switcherCanResetByAd, switcherCanResetByCost,
        switcherCanPayFirst, switcherCanPaySecond, switcherCanPayReset;
    double _equipResetAnimStartTime = 0;
};
class UIMonthlyShopSlotList : public UIList<UIMonthlyShopSlotListElem, UIMonthlyShopSlotInfoSource> {
    COMPONENT(UIMonthlyShopSlotList, UIList<UIMonthlyShopSlotListElem, UIMonthlyShopSlotInfoSource>)
};

/// The shelves of the month.
class ShopViewContextMonthlyShop : public ShopViewContext {
    COMPONENT(ShopViewContextMonthlyShop, ShopViewContext)
public:
    void OnResetByFree(UIMonthlyShopSlotListElem& info);
    void OnResetByAd(UIMonthlyShopSlotListElem& info);
    void OnResetByCost(UIMonthlyShopSlotListElem& info);
    void OnBuyWithFirstCost(UIMonthlyShopSlotListElem& info) { Buy(info, 0); }
    void OnBuyWithSecondCost(UIMonthlyShopSlotListElem& info) { Buy(info, 1); }

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    template <class Sequence>
    void Reset(UIMonthlyShopSlotListElem& info);
    void RenewSlotList();
    void FillShelves();
    void SetTimes();
    void RequestRefreshMonthlyShop();
    void Buy(const UIMonthlyShopSlotListElem& info, int32_t costId);

    Ref<UIMonthlyShopSlotList> listSlot;
    Ref<UILabel> labelMonthlyShopRefreshTime;
};

}  // namespace game
