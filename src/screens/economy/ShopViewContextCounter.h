/*
 * Declares one shop tab class and eleven subclasses whose bodies hold nothing but their own
 * COMPONENT line. Behaviour and state, such as the chosen product and the filter, therefore sit in
 * the shared base, and a change there reaches each of the eleven.
 */
#pragma once

#include "battle/rules/actor/Character.h"
#include "screens/economy/ShopView.h"

namespace game {

// Declared only, which is enough for the reference Row() returns, so code that includes this
// header alone cannot look inside a row.
struct Counter;

/// A counter that shows its goods and sells what is touched. All of them are this one; a table in the .cpp has what differs.
class ShopViewContextCounter : public ShopViewContext {
    COMPONENT(ShopViewContextCounter, ShopViewContext)
public:
    int32_t ShopType() const override;
    void ForcePlayModelAction(const String& stateName) override;

    void OnSelectedProduct(UIGameResourceListElem& elem);
    void OnChangeFilterTab(const String& tab);
    void ShowChanceInfoPopup();
    void OnPackageShopBtn();
    void OnAdmobShopClicked();

protected:
    void ResetPrivateVariables() override { _curSelectedProductSource = nullptr; }
    void OnStartup() override;
    void OnEnter() override;
    void OnExit() override;
    void OnCleanup() override { OnClear(); }
    void OnRefresh() override;
    void OnClear() override;

private:
    const Counter& Row() const;
    void SetUp(UIGameResourceListElem& elem);
    bool IsForLater() const;  // nobody can use its goods yet
    void Greet();
    void Buy(const Ptr<GameResourceData>& product);
    void CountBuyable();
    void RefreshAdmobShopButton();
    void SetTimes();
    void CountDownToNextFestival();

    Ref<UITabString> tabFilter;
    Ref<UILabel> labelBuyableProductCount, labelSpeech, labelRate;
    Ptr<UISwitcherByBool> switcherAdmobShop;
    Ptr<GameResourceData> _curSelectedProductSource;
    Ref<Character> _backgroundActor;
    String filter;
};

// COUNTER(Honor) becomes class ShopViewContextHonor. The name given to COMPONENT is the only thing
// that sets these types apart here; the #undef after the list keeps the macro out of files that
// include this header.
#define COUNTER(Name)                                             \
    class ShopViewContext##Name : public ShopViewContextCounter { \
        COMPONENT(ShopViewContext##Name, ShopViewContextCounter)  \
    };
COUNTER(Honor)
COUNTER(Wanderer)
COUNTER(Mileage)
COUNTER(Raid)
COUNTER(Glory)
COUNTER(HonorGotcha)
COUNTER(PetGotcha)
COUNTER(Event)
COUNTER(Costume)
COUNTER(Dev)
COUNTER(GuildPub)
#undef COUNTER

}  // namespace game
