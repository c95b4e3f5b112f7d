#pragma once

#include "core/ViewParam.h"
#include "screens/economy/UICashShopProductInfo.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

struct PackageShopViewParam : ViewParam {
    CashShopProductType startupType = CashShopProductType::Daily;
    String startupProductId;     // chosen from the start
    String startupRole = "All";  // of heroes, whose packages show first
};

/// Packages that cost money: one hangs there as large as a wall, with what is in it and its price; the others of its page beside it.
class PackageShopView : public ViewBaseEx<PackageShopViewParam> {
    COMPONENT(PackageShopView, ViewBaseEx<PackageShopViewParam>)
public:
    void OnChangeType(const String& tab);
    void OnChangeActorRoleType(const String& role);
    void OnCashShopProductListElemSelected(UICashShopProductListElem& elem);
    void Buy();
    void OnSpecialShop();
    /// To what customers get for all that they have bought.
    void OnThanks();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Invalidate();
    void WaitForNextSale();
    void ShowChosen(const CashShopProductData* product);
    bool IsForRole(const CashShopProductData& product) const;
    void RememberSeen() const;
    void SetBadges() const;

    Ref<UITabString> tabType, tabActorRoleType;
    Ref<UICashShopProductList> cashShopProductList;
    Ref<UICashShopProductInfo> infoChosen;
    Ptr<UISwitcherByBool> switcherIsListEmpty, switcherHasRoles, switcherHasThanks;
    Ref<UILabel> labelShopEvent;  // what comes on top of purchases just now

    String page, role;
    const CashShopProductData* chosen = nullptr;
};

}  // namespace game
