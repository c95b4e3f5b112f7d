#pragma once

#include "screens/item/BagView.h"
#include "screens/parts/item/EquipFilterContext.h"

namespace engine {
class UIScrollView;
}

namespace game {

/// The bag's tabs of what heroes wear: gear, runes, el-stones and pets, each an object of its own.
///
/// The chosen thing is shown as it is, or as it could become. While several are being chosen for sale, worn and locked ones can't be.
class BagViewContextEquip : public BagViewContext {
    COMPONENT(BagViewContextEquip, BagViewContext)
public:
    enum class ModeType : int32_t { Normal, Sell };
    enum class TooltipModeType : int32_t { Normal, Potential };

    void ChangeFilter(const String& tab) override;
    void OnSelectedItem(UIItemListElem& elem) override;
    void OnUnselectedItem(UIItemListElem& elem) override;
    void OnAccountChanged() override;
    bool GoBack() override;

    // ---- the buttons ----
    void SwitchToNormalTooltip() { SwitchTooltip(TooltipModeType::Normal); }
    void SwitchToPotentialTooltip() { SwitchTooltip(TooltipModeType::Potential); }
    void SwitchToNormalMode();
    void SwitchToSellMode();
    void SellItem();
    void LockItem();
    void UseItem();
    void ShowFilterPopup();
    /// All that the chosen thing can do.
    void ShowSheet();

protected:
    void ResetPrivateVariables() override;
    void OnEnter() override;
    void OnExit() override;
    void Remember() override;

private:
    void EndSellOrder();
    static List<Ptr<ItemSchema>> Things();
    void RenewEquipList();
    void SetTags(UIItemListElem& elem) const;
    void RefreshEquipListTags();
    void SwitchTooltip(TooltipModeType mode);
    void SwitchMode(ModeType mode);
    void KeepLocked();
    void ResizeList();
    void ShowTooltip(UIItemListElem* elem);
    void RefreshSelection();
    void RefreshSellInfo();
    void MarkAsSeen() const;
    List<Ptr<ItemSchema>> ItemsToSell() const;

    Ref<GameObject> rootTooltip;
    Ref<UIItemInfo> infoNormalTooltip, infoPotentialTooltip;
    List<Ref<UIScrollView>> scrollViewsTooltip;
    Ref<UILabel> labelTotalSellPrice, labelSellEquipCount;
    Ptr<UISwitcherByBool> switcherLocked, switcherCanUse, switcherCanSell, switcherPotential;
    Ptr<UISwitcherByString> switcherByMode;
    Ref<UISprite> sprSellInfoBg;  // stands below the list while things are sold, which is so much lower then

    Ref<UIItemListElem> _selectedItem;
    Ptr<EquipFilterContext> _itemFilterCtx;
    ModeType _curModeType = ModeType::Normal;
    TooltipModeType _curTooltipModeType = TooltipModeType::Normal;
    List<String> _sellList = Empty;
    bool isEntering = false;  // the list is built once, though tabs report while they are set up
    struct Region {
        Vec2 center, size;
    };
    std::optional<Region> _itemListBaseRegion;
};

}  // namespace game
