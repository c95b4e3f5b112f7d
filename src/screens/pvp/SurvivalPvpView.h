#pragma once

#include "data/PvpRecords.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

struct SurvivalPvpViewParam : ViewParam {};

/// Which door first, and what the head start is worth; or whether an unfinished run goes on.
class UISurvivalPvpEntryPopup : public UIPopupBase {
    COMPONENT(UISurvivalPvpEntryPopup, UIPopupBase)
public:
    /// `start` hears the first door of a new run. Yes: the old one goes on; No: it is given up for a new one.
    static void Show(const SurvivalPvpEntrySchema& entry, int32_t remainedBattleCnt, Func<void(int32_t)> start, UIPopupCallback callback);
    void IncreaseCycleCount() { Choose(_curCycleCount + 1, "code.uisurvivalpvpentrypopup.5"); }
    void DecreaseCycleCount() { Choose(_curCycleCount - 1, "code.uisurvivalpvpentrypopup.6"); }
    void StartBattle();
    void Restart();

private:
    void Choose(int32_t cycle, const char* whyNot);

    Ref<UILabel> labelCycle, labelBonusScore, labelMaxCycleDesc;
    Ptr<UISwitcherByBool> switcherIsContinued;
    int32_t _curCycleCount = 1, _maxCycleCount = 1, _remainedBattleCnt = 0;
    Func<void(int32_t)> _start;
};

/// The House from outside: the three who got furthest, one's own place, and the way in.
class SurvivalPvpView : public ViewBaseEx<SurvivalPvpViewParam> {
    COMPONENT(SurvivalPvpView, ViewBaseEx<SurvivalPvpViewParam>)
public:
    struct TopRankingConfig {
        Ref<GameObject> root;
        Ref<UILabel> labelRank, labelName;
        static const RecordType Type;
    };
    game::ViewType ViewType() const override { return game::ViewType::SurvivalPvpView; }

    void MoveToSquadView();
    void AssignTier();
    void StartBattle();
    void GetDailyReward();
    void NextRankPage() { TurnPage(1); }
    void PrevRankPage() { TurnPage(-1); }

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Enter();
    void InvalidateState();
    void RequestBattle(bool restart, int32_t cycle);
    void RequestTopRanking();
    void RefreshTopRankingInfos();
    void TurnPage(int32_t by);

    Ref<UILabel> labelRank, labelBestScore, labelBestCycle, labelTodayAttrTag, labelRemainedActorNum, labelRemainedBattleCnt,
        labelAtkSquadBattlePower;
    Ptr<UISwitcherByString> switcherByState;
    Ptr<UISwitcherByBool> switcherCanGetDailyReward;
    List<Ptr<TopRankingConfig>> topRankingConfigs;

    Ptr<SurvivalPvpEntrySchema> _myEntry;  // null until the server has let the company in
    int32_t _deadActorNum = 0, _curRankPage = 0;
    List<Ptr<TeamSchema>> _topRankTeamSchemas = Empty;
};

}  // namespace game
