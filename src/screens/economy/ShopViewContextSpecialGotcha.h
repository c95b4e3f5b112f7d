#pragma once

#include "screens/economy/ShopView.h"
#include "screens/economy/UIGotchaInfo.h"

namespace game {

/// Orrela's table: the card that is free today lies before her, and her decks hang beside it.
class ShopViewContextSpecialGotcha : public ShopViewContext {
    COMPONENT(ShopViewContextSpecialGotcha, ShopViewContext)
public:
    /// Turns the free card over. There is nothing to ask.
    void TurnFreeCard();
    void TurnHeldCard();
    void OnAdmobShopClicked();
    void ForcePlayModelAction(const String& stateName) override;

protected:
    void OnEnter() override;
    void OnExit() override;
    void OnRefresh() override;
    void OnClear() override;

private:
    void OnGotchaClicked(UIGotchaInfo& info);
    void ShowFreeCard();
    void RefreshAdmobShopButton();
    void SetTimes();
    void RequestResetFreeGotchasByTime();

    Ref<UISpecialGotchaGroupList> listSpecialGotchaGroup;
    Ref<UIGotchaInfo> infoFree;
    Ref<GameObject> rootFreeCard;  // lies on the table
    Ref<UILabel> labelFreeSubTitle, labelHeldCard, labelRate;
    Ptr<UISwitcherByBool> switcherHasFreeCard, switcherHasHeldCard, switcherAdmobShop;
    bool isDrawing = false;
};

}  // namespace game
