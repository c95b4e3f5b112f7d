#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

class UIModelViewer;

/// A chest that opens, and then what was in it.
class UIChestPopup : public UIPopupBase {
    COMPONENT(UIChestPopup, UIPopupBase)
public:
    /// It can't be closed while it opens.
    void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) override {
        if (!isChestOpening) answer(true);
    }

protected:
    void OpenChest(const GameResources& rewards);

private:
    void ShowRewards(const GameResources& rewards);

    Ref<UIModelViewer> modelViewer;
    Ref<UIGameResourceList> gameResourceList;
    Ref<GameObject> rootGlow;
    Ptr<UISwitcherByBool> switcherIsChestOpening;
    float openAniDelay = 0.8f, rewardApperanceDelay = 0.35f;  // until the lid is up, and then until things lie there
    bool isChestOpening = false;
};

/// A box that came with something else.
class UIGotchaRewardPopup : public UIChestPopup {
    COMPONENT(UIGotchaRewardPopup, UIChestPopup)
public:
    /// One after the other: the n-th box among the rewards holds the n-th list.
    static void Show(const GameResources& rewards, const List<GameResources>& gotchaRewardsList, Func<void()> callback);
    static void Show(int32_t gotchaId, const GameResources& gotchaRewards, UIPopupCallback callback);

private:
    Ref<UILabel> labelTitle;
};

}  // namespace game
