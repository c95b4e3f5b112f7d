#pragma once

#include "screens/economy/GotchaPickViewParam.h"
#include "screens/economy/UIEffectGotchaCard.h"
#include "screens/economy/UIGotchaInfo.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace game {

/// Orrela lays the cards of a draw face down, and the player turns them. What lies there is in his bag already.
class GotchaPickView : public ViewBaseEx<GotchaPickViewParam> {
    COMPONENT(GotchaPickView, ViewBaseEx<GotchaPickViewParam>)
public:
    game::ViewType ViewType() const override { return game::ViewType::GotchaPickView; }
    /// Not before every card has been turned.
    void CheckWhenBack(Func<void(bool)> callback) override { callback(_isPickCompleted); }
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
    struct Place {
        Vec3 at;
        float size;
    };
    /// Where so many cards lie: in rows of five. Those that came along lie smaller, below.
    static Place PlaceOf(size_t index, size_t count, bool isBonus);
    void LayCards(const GameResources& rewards, bool isBonus);
    void PickStars();
    void Deal();
    void Landed(size_t index);
    void ShowBonusCards();
    void Finished();
    void CardTurned();
    void BuyOneMore();
    void ShowAgainAsItIs();

    Ref<GameObject> rootCards;
    Ref<UIGotchaInfo> gotchaInfo;
    Ref<UIGameResourceInfo> shopProductInfo;
    List<Ref<GameObject>> starsOn;
    Ref<UILabel> labelTitle;
    Ptr<UISwitcherByBool> switcherIsShopProduct, switcherIsFinishedGotchaAnim, switcherIsOpendAllCards, switcherIsOneTime,
        switcherIsSkippable, switcherHasBonusGotcha;

    List<Ref<UIEffectGotchaCard>> _cards, _bonusCards;
    size_t _landed = 0, _turned = 0, _stars = 0;
    bool _isPickCompleted = false, _isFinished = false;
};

}  // namespace game
