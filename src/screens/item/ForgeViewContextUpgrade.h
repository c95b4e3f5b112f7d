#pragma once

#include "screens/item/ForgeView.h"
#include "screens/parts/item/UIItemList.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

/// Raises a thing by one rarity: it begins anew at level 1, and can grow further than before.
class ForgeViewContextUpgrade : public ForgeViewContext {
    COMPONENT(ForgeViewContextUpgrade, ForgeViewContext)
public:
    void OnUpgrade();
    void FindMaterial(UIGameResourceListElem& elem);
    /// What the thing can do once it has grown as far as it then may.
    void LookAhead();
    void OnAccountChanged() override {
        if (_targetEquip) RenewForUpgradeMode();
    }

protected:
    void ResetPrivateVariables() override { _targetEquip = nullptr; }
    void OnEnter() override;
    void OnExit() override;

private:
    void Upgrade();
    bool CanUpgrade() const;
    GameResources Costs() const;
    /// One rarity higher, or as it is where there is none.
    Ptr<ItemSchema> Upgraded() const;
    void RenewForUpgradeMode();

    Ref<UIGameResourceList> listUpgradeMaterial;
    Ref<UIItemInfo> infoUpgradeTargetEquip, infoAfterUpgradeTargetEquip;
    Ref<UILabel> labelUpgradeCostGold, labelRequiredLevel;
    Ptr<UISwitcherByBool> switcherCanUpgrade, switcherHasEnoughLevel;

    Ptr<ItemSchema> _targetEquip;
};
class ForgeViewContextRuneUpgrade : public ForgeViewContextUpgrade {
    COMPONENT(ForgeViewContextRuneUpgrade, ForgeViewContextUpgrade)
};

}  // namespace game
