#pragma once

#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UIProgressBar;
}  // namespace engine

namespace game {

class UIArenaRewardInfo;
class UIGameResourceInfo;
class UIModelViewer;
class UINpcSpeech;
struct RaidCardSchema;

struct RaidViewParam : ViewParam {};

/// Ledga's desk at the Night Watch: who waits out there, and one button. Without a card she sends somebody to look.
class RaidView : public ViewBaseEx<RaidViewParam> {
    COMPONENT(RaidView, ViewBaseEx<RaidViewParam>)
public:
    void CheckWhenBack(Func<void(bool)> answer) override;

    void Search();
    void SetOut();
    void Sweep();
    void Delete();
    void ClickCommonReward();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    void Enter();
    void ShowHunter();
    void ShowCard();
    void ShowSearch();
    void ShowTime(int64_t left);
    void ShowBoss(int32_t race);
    void ShowDesk(bool hasCard);
    void SendSweep(const RaidCardSchema& card);
    /// Somebody is out looking, or sweeping.
    void Play(const Ref<GameObject>& scene, float seconds, Func<void()> then);

    Ref<UILabel> labelHunterLv, labelHunterExp, labelCommonReward, labelReaminedRefreshTime, labelSearch, labelName, labelDegree,
        labelRemainedTime;
    Ref<UIProgressBar> barHunterExp, barRemainedTime;
    Ref<UIGameResourceInfo> searchCostInfo;
    Ref<UIModelViewer> modelViewer;
    Ref<UIArenaRewardInfo> rewardInfo;
    Ref<UINpcSpeech> npcSpeech;
    Ptr<UISwitcherByBool> switcherByCanGetCommonReward, switcherByHasFreeCount, switcherCanSearch, switcherBySearching, switcherByHasRaid,
        switcherByCanSweep, switcherByHasRemainTime;
    Ref<GameObject> searchingObj, sweepingObj;
    float searchDuration = 1.6f, sweepDuration = 1.6f;

    bool _shouldRefreshList = false;
    Ptr<RaidCardSchema> _curCard;  // the first that the company holds
    int32_t shownBoss = 0;
    String shownStage = Empty;
};

}  // namespace game
