#pragma once

#include "data/MinigameRecords.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}  // namespace engine

namespace game {

class TimeEventSystem;
class UIRewardGenInfo;

/// One of Skitta's stalls: its game as a poster, the tries that are left today, the gift for whoever has played, and one's place.
class MiniGameEventContext : public UIUnifiedEventPopupContext {
    COMPONENT(MiniGameEventContext, UIUnifiedEventPopupContext)
public:
    // ---- what its buttons do ----
    void ShowMiniGameRankPopup();
    void StartMiniGame();
    void GetDailyJoinRewards();

protected:
    void OnInit() override;

private:
    void RefreshByRank(int32_t totalRank, int32_t myRank, int32_t myScore);
    void RefreshTries();
    void WatchTime();
    bool CanStartGame(bool showAlert) const;
    MiniGameSchema& Own() const;

    Ref<UILabel> labelRank, labelScore, labelRemainedOpenDate, labelRemainedInitChallengeCnt, labelChallengeCnt;
    Ref<GameObject> rootTries;       // seen where they are counted
    List<Ref<GameObject>> objTries;  // one for each that is left
    Ref<UIRewardGenInfo> infoDailyJoinReward;
    Ptr<UISwitcherByBool> switcherCanStartGame, switcherCanGetJoinRewards, switcherAlreadyGainedJoinReward, switcherMyRankExists;

    MiniGameType _type = MiniGameType::None;
    const MiniGameData* miniGameData = nullptr;  // null: nothing is shown
    Ref<TimeEventSystem> timeEventSystem;
    bool _isRankKnown = false;
};

}  // namespace game
