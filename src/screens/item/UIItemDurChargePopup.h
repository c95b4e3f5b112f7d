#pragma once

#include "data/ItemRecords.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
class UIProgressBar;
}  // namespace engine

namespace game {

class UIItemInfo;

/// Tries wear a thing out. How far it has come, how often it can still be mended, and what that costs.
class UIItemDurChargePopup : public UIPopupBase {
    COMPONENT(UIItemDurChargePopup, UIPopupBase)
public:
    enum class Wear : int32_t { ByOptionChanges, ByPotential };
    /// Ok once it is mended.
    static void Show(const Ptr<ItemSchema>& item, Wear wear, UIPopupCallback callback);
    /// Nothing is to be mended.
    static bool IsWhole(const ItemSchema& item, Wear wear);
    void OnChargeBtn();

private:
    void Init();

    Ref<UILabel> curDurLabel, maxDurLabel, remainedChargeCntLabel, pointRewardCostLabel;
    Ref<UIItemInfo> infoItem;
    Ref<UIProgressBar> barDur;
    Ptr<UISwitcherByBool> canChargeSwitcher, switcherIsByPotential;

    Ptr<ItemSchema> _item;
    Wear _wear{};
};

}  // namespace game
