#pragma once

#include <optional>

#include "battle/rules/actor/IActor.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "screens/pvp/UISurvivalPvpNotices.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UISprite;
}  // namespace engine

namespace game {

class GameMode_SurvivalPvp;

/// Out of the ring: a break, while there are any left, or the end of the run.
class UISurvivalPvpExitPopup : public UIPopupBase {
    COMPONENT(UISurvivalPvpExitPopup, UIPopupBase)
public:
    static constexpr UIPopupResult TakesBreak = UIPopupResult::Ok, EndsRun = UIPopupResult::Yes;
    static void Show(int32_t remainedExitCnt, int32_t totalExitCnt, UIPopupCallback callback);
    void OnClickExitBtn();
    void OnClickGameEndBtn() { CloseWithResult(EndsRun); }

private:
    Ref<UILabel> labelBreak, labelBattleExitCnt;
    Ptr<UISwitcherByBool> switcherCanExit;
    int32_t _remainedExitCnt = 0;
};

/// The door's number and the score over the ring, what has been won, how long somebody may still come in, and the wait between two doors.
class UIBattleSurvivalPvp : public UIBattleSubUi {
    COMPONENT(UIBattleSurvivalPvp, UIBattleSubUi)
public:
    void Init(const BattleSubUi&) override;
    bool IsCourse() const override { return true; }
    void OnClickStartBattleBtn();
    void OnClickForceExitBtn();

protected:
    void OnUpdate() override;

private:
    int32_t Earned(int32_t score) const;
    void ShowScore(int32_t from, int32_t to, bool isBonusScore);
    void ShowBonus(int32_t amount);
    void ShowCycle(int32_t cycle);
    void ShowGains();
    void Flash(const Ref<UISprite>& light);
    void ShowTimeOut();
    void ShowBuffs();
    void HideAll();
    void ChooseSomebody(IActor& fallen);
    void UpdateWait(float seconds);
    void StandStill(bool stands);
    void EndWait();

    Ref<UILabel> labelCurCycle, labelBattlePoint, labelGoldAmount, labelChestCnt, labelTimeoutCountdown, labelNextCycle,
        labelWaitForNextCycle, labelRemainedBattleExitCnt, labelBonusScore;
    Ref<UIProgressBar> waitNextCycleProgressBar;
    Ref<UISprite> sprGoldFlash, sprChestFlash;
    Ref<UISurvivalPvpNotification> notification;
    Ref<UISurvivalPvpSpawnAlarm> spawnAlarm;
    Ref<UISurvivalPvpBuffList> buffList;
    Ref<GameObject> waitForNextCycleObj, rootGains, rootTimeout;

    struct Count {
        int32_t from = 0, to = 0, shown = -1;
        float seconds = 0, elapsed = 0;
    };
    Count _score;
    int32_t _door = 0, _gold = -1, _chests = -1, _second = -1, _waitSecond = -1;
    float _timeOutStart = -1;
    TweenHandle _bonus;
    std::optional<Vec3> _bonusPlace;
    Func<void()> _open;  // the next door; while there is one, the company waits
    float _waited = 0;
    bool _isLeaving = false;
};

}  // namespace game
