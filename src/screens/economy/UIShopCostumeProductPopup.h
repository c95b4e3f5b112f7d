#pragma once

#include "data/RewardRecords.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

class UIModelViewer;
struct ShopRewardGroupData;

/// A costume from the wardrobe on the hero whom it fits. He turns, by himself and under the player's finger.
class UIShopCostumeProductPopup : public UIPopupBase {
    COMPONENT(UIShopCostumeProductPopup, UIPopupBase)
public:
    /// `onViewChange`: the player leaves for another screen.
    static void Show(const Ptr<GameResourceData>& product, bool isDiscountFlag, UIPopupCallback callback, Func<void()> onViewChange);

    void Buy();
    /// To see him as large as the screen is.
    void GoToPortraitModelView();
    void OnTouch(bool down) { _isHeld = down; }
    void OnDrag(Vec2 delta);
    /// Nearer, and back.
    void OnToggleZoom();
    void OnPinch(float wider);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

protected:
    void OnUpdate() override;

private:
    void Init(const Ptr<GameResourceData>& product, bool isDiscountFlag, Func<void()> onViewChange);
    void ShowPrice();
    void SetTimeEventSystem();
    const ShopRewardGroupData* Group() const;
    Ptr<GameResourceData> Price() const;

    Ref<UIModelViewer> modelViewer;
    Ref<UIGameResourceInfo> infoPrice, infoTooMuch;
    Ref<UILabel> labelName, labelHero, labelRemainedTime, labelOwned, labelEarned;
    Ptr<UISwitcherByBool> switcherIsRemainedTime, switcherCanBuy, switcherIsNear;

    Ptr<GameResourceData> _product;
    bool _isDiscountFlag = false, _isHeld = false, _isNear = false;
    float _seen = 0;     // seconds
    float _pinched = 0;  // units that two fingers have gone apart
    Func<void()> _onViewChange;
};

}  // namespace game
