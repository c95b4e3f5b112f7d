#pragma once

#include "data/PlanRecords.h"
#include "screens/economy/UICashShopProductInfo.h"
#include "ui/UISwitcher.h"

namespace game {

/// What is on in the market: a poster with a few words, or a package, and one button that leads there.
class UIPromoPopup : public UIPopupBase {
    COMPONENT(UIPromoPopup, UIPopupBase)
public:
    /// One after the other, as long as each is closed with Yes. `callback` hears when nothing more comes.
    static void ShowSequentially(const List<Ptr<PromoActionData>>& promos, Func<void(bool)> callback);

    void OnAction();
    void OnClickHideToday();

private:
    static void ShowFrom(const Ptr<List<Ptr<PromoActionData>>>& promos, size_t index, const Func<void(bool)>& callback);
    void Init(const Ptr<PromoActionData>& promo);

    Ref<UITexture> texImage;
    Ref<UICashShopProductInfo> infoCashShopProduct;
    List<Ref<UILabel>> labelTitles, labelSubTitles;
    Ref<UILabel> labelEndTime;
    Ptr<UISwitcherByBool> switcherIsProduct;
    Ptr<PromoActionData> _promo;
};

}  // namespace game
