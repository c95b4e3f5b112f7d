#pragma once

#include "data/InnRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UISprite;
}  // namespace engine

namespace game {

class UIModelViewer;

/// One thing that Kew cheers with: what it does, and how long it still does it.
class UIRozoSupportInfo : public UIInfo<const RozoSupportData> {
    COMPONENT(UIRozoSupportInfo, UIInfo<const RozoSupportData>)
public:
    /// The longest way from one gift to the next, in battles.
    static int32_t GetMaxBattleCountForAccumBonusReward(const RozoSupportData& support);
    /// Until when she offers it.
    void ShowRemainedApplicableTime();

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelDesc, labelBuffs, labelRemained;
    Ref<UILabel> labelContents, labelLasts, labelBonus, labelNextBonus;  // where it counts, and what comes of it
    Ref<UISprite> sprIcon;
    Ref<UILabel> labelRemainedApplicableTime;
    Ref<UIProgressBar> barRemainedApplicableTime;
    Ptr<UISwitcherByBool> switcherHasApplicableTimeRange;
    Ptr<UISwitcherByString> switcherState;  // "Running", "Ready", "Spent"
};
class UIRozoSupportListElem : public UIRozoSupportInfo {
    COMPONENT(UIRozoSupportListElem, UIRozoSupportInfo)
};
class UIRozoSupportList : public UIList<UIRozoSupportListElem, const RozoSupportData> {
    COMPONENT(UIRozoSupportList, UIList<UIRozoSupportListElem, const RozoSupportData>)
};

/// Kew offers to cheer the company on in its battles on the road. Whoever leads there opens this beside his own screen.
class UIRozoSupportListPopup : public UIPopupBase {
    COMPONENT(UIRozoSupportListPopup, UIPopupBase)
public:
    /// Hears whether she cheers now.
    static void Show(Func<void(bool isUsed, UIPopupResult result)> callback);
    void OnTabStr(const String& tab);
    void OnUse(UIRozoSupportListElem& element);
    void OnHistory();

private:
    void Refresh();
    void FollowTime();
    void Cheer();
    bool IsEvent() const { return tabMenu->Source() == "Event"; }
    List<const RozoSupportData*> Offered(bool isEvent) const;

    Ref<UITabString> tabMenu;
    Ref<UIModelViewer> modelViewer;
    Ref<UILabel> npcSpeech, labelRemainedUseCnt, labelRemainedResetTime;
    Ref<UIRozoSupportList> listRozoSupport;
    Ptr<bool> _isUsed;
};

}  // namespace game
