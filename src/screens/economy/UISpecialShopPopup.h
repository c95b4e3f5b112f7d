#pragma once

#include "data/ShopRecords.h"
#include "screens/parts/flow/RequestSequence.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

/// One heap of money for sale: for Amber, or for another counter's money, or for real.
struct UISpecialShopProductInfoSource {
    enum class ProductType : int32_t { CashShopProduct, ShopRewardGroup };
    ProductType type = ProductType::CashShopProduct;
    const CashShopProductData* cashShopProductData = nullptr;
    Ptr<SpecialShopPackageProductData> specialShopPackageProductData;
    const ShopRewardGroupData* shopRewardGroupData = nullptr;
    int32_t shopType = 0;  // the counter that it comes from
    Ptr<GameResourceData> product;
};

class UISpecialShopProductListElem : public UIInfo<UISpecialShopProductInfoSource> {
    COMPONENT(UISpecialShopProductListElem, UIInfo<UISpecialShopProductInfoSource>)
public:
    void SetRemainedNextResetTimeLabel(const String& time);
    void SetRemainedBuyableTimeLabel(const String& time);

protected:
    void OnRefresh() override;

private:
    void ShowGroup();
    void ShowPackage();
    void SetSoldOut(bool isSoldOut);

    Ref<UISprite> sprMainIcon;
    Ref<UITexture> texPoster;  // of what costs money
    Ref<UIGameResourceInfo> infoPrice;
    Ref<UILabel> labelAmount, labelBonus, labelName, labelStock, labelPrice, labelRemainedNextResetTime, labelRemainedBuyableTime;
    Ref<GameObject> rootBonus;
};
class UISpecialShopProductList : public UIList<UISpecialShopProductListElem, UISpecialShopProductInfoSource> {
    COMPONENT(UISpecialShopProductList, UIList<UISpecialShopProductListElem, UISpecialShopProductInfoSource>)
};

/// Behind the plus beside every purse: heaps of that money, the larger the dearer.
class UISpecialShopPopup : public UIPopupBase {
    COMPONENT(UISpecialShopPopup, UIPopupBase)
public:
    /// "Crystal", "Gold", "Energy" or "CostumeCoin".
    static void Show(const String& productType, UIPopupCallback callback);
    static Event<>& OnBuyProduct();

    void OnChangeProductTab(const String& tab);
    void OnProductSelected(UISpecialShopProductListElem& elem);

private:
    using Source = Ptr<UISpecialShopProductInfoSource>;
    enum Page { Repurchase = -99, Costume = -2, Crystal = -1 };  // others are a ShopType

    void Init(const String& productType);
    void Refresh();
    void RenewShopRewardGroup();
    void AddGroups(List<Source>& sources) const;
    void AddPackages(List<Source>& sources) const;
    void SetTimes();
    void RefreshBanner();
    static void RequestRefreshShops(List<int32_t> shopTypes, OwnedCallback<bool> callback);

    Ref<UITabString> tabProductType;
    Ref<UISpecialShopProductList> listShopProduct;
    Ref<UILabel> labelMoreOil;
    Ref<UITexture> texEventBanner;
    Ptr<UISwitcherByBool> switcherIsRepurchaseMode, switcherCashShopEventBanner;
    int32_t _curShopType = Crystal;
};

/// What can be had for watching an advert.
class UIAdmobShopPopup : public UIPopupBase {
    COMPONENT(UIAdmobShopPopup, UIPopupBase)
public:
    /// Whether any is offered to this company that gives such a money; without one, of any kind. Buttons that lead here ask.
    static bool HasOffers(GameResourceType type = GameResourceType::None);
    /// Hands over what the watched advert pays for.
    static inline Hook<void(const String& productId, Func<void(bool)> done)> claim{"UIAdmobShopPopup::claim", "adverts"};
    static void Show(UIPopupCallback callback);
    void OnProductSelected(UISpecialShopProductListElem& elem);

private:
    void Init();
    Ref<UISpecialShopProductList> listShopProduct;
};

}  // namespace game
