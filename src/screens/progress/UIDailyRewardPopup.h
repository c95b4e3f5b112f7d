#pragma once

#include "screens/progress/UIDailyRewardInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

class UIModelViewer;
class UIRewardTooltipOpener;

/// A week's gifts on a string, today's in front of the others.
///
/// What "today" is was settled when it opened: past midnight it says that there is a new gift, and opening it again brings it.
class UIDailyRewardPopup : public UIPopupBase {
    COMPONENT(UIDailyRewardPopup, UIPopupBase)
public:
    struct WeekConfig {
        List<Ref<UIRewardGenListElem>> lastRewards;  // the week's best, on its tab
        Ptr<UISwitcherByInt> switcherWeek;           // by the week in which today is
        static const RecordType Type;
    };

    static UIDailyRewardPopup* Show(UIPopupCallback callback);

    bool CanGetTodayReward() const;
    void Refresh();
    void OnChangeWeekTab(int32_t week);
    void OnSelectedDailyReward(UIDailyRewardListElem& elem);
    void RequestReceiveDailyReward();

private:
    void Init();
    void RenewDailyRewardGensByWeek(int32_t week);
    void Hang();
    void LookOn(float today);
    void CountDown();

    Ref<UIDailyRewardList> listDailyReward;
    Ref<UIDailyRewardInfo> infoToday;
    Ref<UILabel> labelRemainedNextRewardTime;
    Ptr<UISwitcherByBool> switcherCanGetTodayReward;
    Ref<UIRewardTooltipOpener> tooltipOpener;
    Ref<UITabInt> tabWeek;
    List<Ptr<WeekConfig>> weekConfigs;
    Ref<UIModelViewer> companion, pet;

    int64_t _openTime = 0;
    int32_t _todayIdx = 0, _curWeek = 1;
};

}  // namespace game
