#pragma once

#include "screens/economy/GotchaPickViewParam.h"
#include "screens/economy/UIEffectGotcha.h"
#include "screens/economy/UIGotchaInfo.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace game {

/// Orrela lays the cards of a draw face down, and the player turns them. What lies there is in his bag already.
class GotchaPickView : public ViewBaseEx<GotchaPickViewParam> {
    COMPONENT(GotchaPickView, ViewBaseEx<GotchaPickViewParam>)
public:
    /// Not before every card has been turned.
    void CheckWhenBack(Func<void(bool)> callback) override;
    void CheckWhenPush(Func<void(bool)> callback) override { callback(_isPickCompleted); }

    void OnSkipBtn();
    void OnAutoPickBtn();
    void OnPickOneMoreBtn();
    void Leave();

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void ResetPrivateVariables() override;

private:
    void ShowAmber();
    void BurstAmber();
    void Deal();
    void ShowTable(float flash);  // seconds for which it comes out of the light
    void Finished();
    void AwaitFreeCard();
    void TellOfTheOnlyOne();
    void Flash(Color color, float seconds);
    void BuyOneMore();

    Ref<UIEffectGotcha> effectGotcha;
    Ref<UIGotchaInfo> gotchaInfo;
    Ref<UIGameResourceInfo> shopProductInfo;
    List<Ref<GameObject>> starsOn;
    Ref<UILabel> labelTitle, labelAbout;
    Ref<UISprite> sprFlash;
    Ptr<UISwitcherByBool> switcherIsShopProduct, switcherIsFinishedGotchaAnim, switcherIsOpendAllCards, switcherIsOneTime,
        switcherIsSkippable, switcherHasBonusGotcha;

    Ref<GameObject> _amber;
    bool _isPickCompleted = false;
};

}  // namespace game
