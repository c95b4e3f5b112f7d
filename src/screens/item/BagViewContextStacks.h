#pragma once

#include "screens/item/BagView.h"
#include "screens/parts/item/UIItemAllInOneInfo.h"

namespace game {

/// The bag's tabs of what stacks: food and polish, materials, heroes' cards, emblems and emoticons, festival things. They differ by what
/// they list.
class BagViewContextStacks : public BagViewContext {
    COMPONENT(BagViewContextStacks, BagViewContext)
public:
    void ChangeFilter(const String& tab) override;
    void OnSelectedItem(UIItemListElem& elem) override { ShowTooltip(&elem); }
    void OnUnselectedItem(UIItemListElem&) override { ShowTooltip(nullptr); }
    void OnAccountChanged() override;
    void ShowWanted() override;
    void ShowFilterPopup();
    void ShowSellPopup();
    /// Jars and food lead to the heroes, tickets are used at once.
    void OnUseItem() { Use(1); }
    void OnUseAllItems() { Use(CountToUse()); }
    /// Where more of it can be got.
    void FindMore();
    /// What a draw's ticket can bring.
    void ShowChances();

protected:
    void ResetPrivateVariables() override { _selectedItem = nullptr; }
    void OnEnter() override;
    void OnExit() override;
    void Remember() override;

private:
    String& StartupId() const;
    String FirstChip() const;
    void TurnToChip(const String& chip);
    void RenewList();
    void RenewAround(const String& id);
    void RenewAroundChoice();
    void RememberSeen() const;
    void ShowTooltip(UIItemListElem* elem);
    void RefreshUse();
    /// So many tickets may be used together; 1 where each is a choice.
    int32_t CountToUse() const;
    /// The draw that the chosen ticket opens; null for everything else.
    const GotchaData* Draw() const;
    const GotchaData* DrawOfChances() const;
    void Use(int32_t count);
    void UseGrowTicket(const ItemSchema& ticket);
    void Changed();

    Ref<GameObject> rootTooltip;
    Ref<UIItemAllInOneInfo> infoTooltip;
    Ptr<UISwitcherByBool> switcherHasLocation, switcherCanSell, switcherCanUse, switcherIsOfUse, switcherAllOpenButtons,
        switcherShowGotchaInfo;
    Ref<UILabel> labelMultipleGotchaCntOn;
    Ref<UIItemListElem> _selectedItem;
    bool isEntering = false;
};
class BagViewContextConsumable : public BagViewContextStacks {
    COMPONENT(BagViewContextConsumable, BagViewContextStacks)
};
class BagViewContextMaterial : public BagViewContextStacks {
    COMPONENT(BagViewContextMaterial, BagViewContextStacks)
};
class BagViewContextEmoticon : public BagViewContextStacks {
    COMPONENT(BagViewContextEmoticon, BagViewContextStacks)
};
class BagViewContextEvent : public BagViewContextStacks {
    COMPONENT(BagViewContextEvent, BagViewContextStacks)
};

}  // namespace game
