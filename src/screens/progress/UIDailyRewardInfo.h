#pragma once

#include "ui/UIList.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

class UIEffectTexture;

/// Which day's gift a panel shows.
struct UIDailyRewardParam : UIParam {
    int32_t idx = 0;            // from 1
    int32_t comparisonIdx = 0;  // those up to here were taken
    int32_t todayIdx = 0;
    UIDailyRewardParam(int32_t day, int32_t taken, int32_t today) : idx(day), comparisonIdx(taken), todayIdx(today) {}
};

class UIDailyRewardInfo : public UIInfo<RewardGenData> {
    COMPONENT(UIDailyRewardInfo, UIInfo<RewardGenData>)
    LAYOUT_ASKS((None, Date = 100, DayIdxOfWeek), (Always, HasGotReward = 10, IfIsToday = 20))
public:
    UIRewardGenInfo* RewardInfo() const { return rewardInfo.Get(); }

protected:
    void OnRefresh() override;

private:
    Ref<UIRewardGenInfo> rewardInfo;
    Ref<UIEffectTexture> glowEffect;  // plays "normal", or "special" around the best of a week
};

class UIDailyRewardListElem : public UIDailyRewardInfo {
    COMPONENT(UIDailyRewardListElem, UIDailyRewardInfo)
};
class UIDailyRewardList : public UIList<UIDailyRewardListElem, RewardGenData> {
    COMPONENT(UIDailyRewardList, UIList<UIDailyRewardListElem, RewardGenData>)
};

}  // namespace game
