#pragma once

#include "data/PvpRecords.h"
#include "screens/parts/pvp/FlagPvpViewParam.h"
#include "screens/pvp/Podium.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

class UIFlagPvpEntryInfo;
class UIFlagPvpEntryList;
class UIFlagPvpGrandSquadList;
class UISquadInfo;

/// The page of a league: one's own place, the rivals who have come today, and the best companies on the stage behind them.
///
/// What it shows follows from the entry, by its state: first one needs squads, then a lamp, then rivals. Midnight begins it anew.
class FlagPvpView : public ViewBaseEx<FlagPvpViewParam> {
    COMPONENT(FlagPvpView, ViewBaseEx<FlagPvpViewParam>)
public:
    /// One of the best: his company's name, at his feet.
    const Ptr<FlagPvpEntrySchema>& MyEntry() const { return _entry; }
    /// An entry of the list: its button.
    void StartBattle(const Ptr<FlagPvpEntrySchema>& entry, const Ptr<TeamSchema>& team);

    // ---- the buttons ----
    void ShowReward();
    void ShowRank();
    void ShowRecord();
    void ShowStat();
    void GetDailyReward();
    void AssignTier();
    void ResetTier();
    void ResetOpponents();
    void DoContinuousBattle();
    void MoveToFlagPvpSquad();
    void NextRankPage() { TurnPage(1); }
    void PrevRankPage() { TurnPage(-1); }
    void OnCenterTouchEnter() { Object().GetOrAdd<Podium>().Bow(0); }
    void OnLeftTouchEnter() { Object().GetOrAdd<Podium>().Bow(1); }
    void OnRightTouchEnter() { Object().GetOrAdd<Podium>().Bow(2); }

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    enum class State { Squads, Preparing, Entering, NoTier, Rivals };
    int32_t Type() const { return int32_t(Param()->type); }
    void Enter();
    Routine EnterOnceCounted();
    void RequestEnter();
    void Refresh();
    State CurrentState() const;
    void ShowState(State state);
    /// The key of what a company is told that doesn't play here yet. Null: it does.
    const char* WhyNotIn() const;
    /// Says why not.
    bool IsIn() const;
    bool CanCallRivals() const;
    int64_t UntilNewTier() const;  // starting over takes an hour on the stage

    /// On the Great Stage one's own three squads stand in their place.
    void RequestTopRanking();
    void ShowTopRanking();
    void TurnPage(int32_t by);

    void RequestRivals(bool isReset);
    void ShowRivals();
    template <class Answer>
    void TakeRivals(const Answer& answer);
    void RequestTier();
    Ptr<FlagPvpEntrySchema> EntryWithPlace() const;

    Ref<UIFlagPvpEntryInfo> myEntryInfo;
    Ref<UIFlagPvpEntryList> listEntryInfo;
    Ref<UISquadInfo> squadInfo;
    Ref<UIFlagPvpGrandSquadList> listSquad;
    Ref<UILabel> labelRemainedResetCnt;
    Ptr<UISwitcherByString> switcherByState;
    Ptr<UISwitcherByBool> switcherCanGetDailyReward, switcherIsGrand, switcherIsIn, switcherCanCallRivals, switcherCanResetTier,
        switcherHasUnfought;
    List<Ptr<PodiumPlace>> topRankingConfigs;

    Ptr<FlagPvpEntrySchema> _entry;  // null until the server has let the company in
    int32_t _totalRank = 0, _curRankPage = 0;
};

}  // namespace game
