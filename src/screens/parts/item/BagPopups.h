#pragma once

#include "screens/parts/item/UIItemAllInOneInfo.h"
#include "screens/parts/item/UIItemList.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
class UISlider;
}  // namespace engine

namespace game {

/// Is that the price for all that was chosen?
class UIItemSellPopup : public UIPopupBase {
    COMPONENT(UIItemSellPopup, UIPopupBase)
public:
    static void Show(int32_t price, const List<Ptr<ItemSchema>>& things, UIPopupCallback callback);

private:
    Ref<UILabel> labelPrice;
    Ref<UIItemList> listThings;
};

/// Somebody is using it: sell it all the same?
class UIItemSellWarningPopup : public UIPopupBase {
    COMPONENT(UIItemSellWarningPopup, UIPopupBase)
public:
    static void Show(const String& actorName, UIPopupCallback callback);

private:
    Ref<UILabel> labelWarningMsg;
};

/// How many of a stack to sell, and what that brings.
class UIBagSellPopup : public UIPopupBase {
    COMPONENT(UIBagSellPopup, UIPopupBase)
public:
    /// Yes once it is sold.
    static void Show(const Ptr<ItemSchema>& item, UIPopupCallback callback);
    /// So many of a stack a slider stands for: never none.
    static int32_t AmountAt(float slider, int32_t count);

    void SetSellAmount();
    void IncreaseProgressValue() { SetAmount(_curCount + 1); }
    void DecreaseProgressValue() { SetAmount(_curCount - 1); }
    void OnSellItem();

private:
    void SetAmount(int32_t amount);
    Ref<UIItemAllInOneInfo> infoItem;
    Ref<UISlider> sliderAmount;
    Ref<UILabel> labelAmount, labelMaxAmount, labelPrice, labelSell;
    Ptr<ItemSchema> _item;
    int32_t _curCount = 1;
};

/// One more step for a bag: how large it is and would be, and what that costs.
class UIExtendBagSizePopup : public UIPopupBase {
    COMPONENT(UIExtendBagSizePopup, UIPopupBase)
public:
    static void Show(const String& contextName, int32_t bagId, UIPopupCallback callback);

private:
    void Init(const String& contextName, int32_t bagId);
    Ref<UILabel> labelMsg, labelCurBagSize, labelNextBagSize, labelRemainedExtendCount, labelCost;
};

}  // namespace game
