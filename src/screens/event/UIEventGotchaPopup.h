#pragma once

#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/resource/UIGameResourceList.h"

namespace engine {
class UITexture;
}

namespace game {

struct GotchaData;
class UIMessageTooltip;

/// A festival's cards by themselves, without the wall around them.
class UIEventGotchaPopup : public UIPopupBase {
    COMPONENT(UIEventGotchaPopup, UIPopupBase)
public:
    /// `drawn` hears after each draw.
    static void Show(int32_t gotchaId, Func<void()> drawn, UIPopupCallback callback);
    /// As many draws as can be paid at once. Two at least: whoever can't pay them is told by the draw itself.
    static int32_t GetMultipleGotchaCnt(const GotchaData& draw);

    void OnOpenBtnClicked() { Draw(1); }
    void OnMultipleOpenBtnClicked();
    void OnRewardDescBtnClicked();
    void ShowChanceInfoPopup();
    void ShowLocations();
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    void Refresh();
    void WatchTime();
    void Draw(int32_t count);
    void HideRewardDescTooltip();

    Ref<UILabel> labelName, labelDesc, labelMultipleGotchaCnt, labelEventGotchaRemainedTime;
    Ref<UITexture> texBg;
    Ref<GameObject> rewardDescTooltipTarget;
    Vec2 rewardDescTooltipOffset;
    Ref<UIGameResourceList> costList;
    Ptr<UISwitcherByBool> switcherCanOpen;

    const GotchaData* _data = nullptr;
    Func<void()> _openCallback;
    Ref<UIMessageTooltip> _msgTooltip;
};

}  // namespace game
