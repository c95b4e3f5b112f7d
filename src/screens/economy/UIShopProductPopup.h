#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIGameResourceList.h"

namespace engine {
class UISlider;
}

namespace game {

struct ShopData;

/// One thing at a counter: how many, for whom, and what that costs. Yes buys.
///
/// The record that it is given changes with the player's choices. Whoever opened the popup sends what he finds in it.
class UIShopProductPopup : public UIPopupBase {
    COMPONENT(UIShopProductPopup, UIPopupBase)
public:
    using Callback = Func<void(UIPopupResult result, int32_t count, int32_t race)>;
    /// The popup for this kind of goods. `race`: whom a draw is for, when that is known already. `onViewChange` hears when the player
    /// leaves to make room in his bag.
    static UIShopProductPopup* Show(int32_t shopType, const Ptr<GameResourceData>& product, int32_t race, Callback callback,
                                    Func<void()> onViewChange);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

    // Bound to the template.
    void SetBuyAmount();
    void IncreaseProgressValue() { SetCount(_curCount + 1); }
    void DecreaseProgressValue() { SetCount(_curCount - 1); }
    void OnSelectHeroBonusBtn();
    void OnSelectActorCardBtn();
    /// All that a piece of gear may turn out to do, or what a yard looks like.
    void ShowOptions();
    /// The house has one already, which the pub would take back some day.
    void ExtendExpireTime();

private:
    void Init(int32_t shopType, const Ptr<GameResourceData>& product, int32_t race, Func<void()> onViewChange);
    const ShopData& Data() const;
    String StockText() const;
    int32_t CalcMaxBuyableCount() const;
    void SetCount(int32_t count);
    void CountTogether();
    void ShowProduct();
    /// Of a thing that gets dearer with each purchase. Empty for all others.
    String NextPriceText() const;
    String LockText() const;  // what it waits for; empty: nothing that can be told
    void CountDownSale();
    void CountDownDiscount();
    void ChooseHero(int32_t heroBonusType, int32_t race);
    int32_t PotentialTable() const;  // -1: none
    /// Of a piece of gear, in thousandths; -1, -1: anything.
    Tuple2 PotentialRange() const;
    /// Says what stands in the way; empty: nothing does.
    String WhyNot() const;
    GameResources Lacking() const;  // of the price
    void CheckResources(const Func<void(bool)>& answer);
    void Confirm(const Func<void(bool)>& answer);

    Ref<UIGameResourceInfo> gameResourceInfo;
    Ref<UILabel> labelRemainedStock, labelSelectedRuneActorName, labelTotal, labelOwned, labelUse, labelNext, labelWhen;
    Ref<UISlider> sliderAmount;
    Ptr<UISwitcherByBool> switcherCanSelectEquipOps, switcherBonusOpsSelected, switcherCanSelectActorCard, switcherHasOptions,
        switcherCanBuyMore, switcherIsLent, switcherCanBuy;

    int32_t _shopType = 0;
    Ptr<GameResourceData> _orgProduct, _product;
    int32_t _curCount = 1, _selectedRaceType = 0;
    bool _ignoreConfirmPopup = false;  // the hero was chosen for a draw before this one
    Func<void()> _onViewChange;
};

/// New goods now, for a price.
class UIShopResetPopup : public UIPopupBase {
    COMPONENT(UIShopResetPopup, UIPopupBase)
public:
    /// No at once for a shop that can't be reset by hand.
    static void Show(int32_t shopType, int32_t resetCnt, UIPopupCallback callback);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    Ref<UIGameResourceInfo> infoPrice;
    Ref<UILabel> labelRemainedResetCnt;
    Ptr<UISwitcherByBool> switcherRamainedResetCount;
    Ptr<GameResourceData> _price;
};

}  // namespace game
