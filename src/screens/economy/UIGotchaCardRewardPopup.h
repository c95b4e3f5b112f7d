#pragma once

#include "screens/economy/UIEffectGotcha.h"
#include "ui/resource/UIGameResourceInfo.h"

namespace game {

/// What was in a box from a counter, as cards. The next box is at hand.
class UIGotchaCardRewardPopup : public UIPopupBase {
    COMPONENT(UIGotchaCardRewardPopup, UIPopupBase)
public:
    /// `drawnLists`: of each box. While a popup is open it lays out the new cards, and `callback` isn't needed.
    static void Show(int32_t shopType, const Ptr<GameResourceData>& product, const List<GameResources>& drawnLists,
                     int32_t selectedRaceType, UIPopupCallback callback);
    void AutoPickBtn();
    void PickOneMoreBtn();
    /// Not before every card has been turned.
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    void Init(int32_t shopType, const Ptr<GameResourceData>& product, const List<GameResources>& drawnLists, int32_t selectedRaceType);
    /// As the counter has it now.
    Ptr<GameResourceData> NextOne() const;

    Ref<UIEffectGotcha> effectGotcha;
    Ref<UIGameResourceInfo> infoGameResource;
    Ref<UILabel> labelTitle;
    Ptr<UISwitcherByString> switcherState;  // "Start", "AllCardSpreaded", "AllCardTurnComplete"
    Ptr<UISwitcherByBool> switcherHasNext;  // else that was the last one

    int32_t _shopType = 0, _selectedRaceType = 0;
    Ptr<GameResourceData> _originalGameResourceData;
};

}  // namespace game
