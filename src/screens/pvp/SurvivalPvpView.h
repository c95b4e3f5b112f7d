/*
 * Declares the page before a survival battle, whose state hangs on one entry from the server.
 * Enter fetches that entry, InvalidateState draws from it, and the public methods, which are bound
 * to the page's buttons, act on it. The podium has its own list of teams and its own page number,
 * so it can also be filled without an entry.
 */
#pragma once

#include "data/PvpRecords.h"
#include "screens/pvp/Podium.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

class UIActorList;
class UIActorRaceTagInfo;
class UISurvivalPvpEntryInfo;

struct SurvivalPvpViewParam : ViewParam {};

/// The House from outside: the three who got furthest, one's own place, and the way in.
class SurvivalPvpView : public ViewBaseEx<SurvivalPvpViewParam> {
    COMPONENT(SurvivalPvpView, ViewBaseEx<SurvivalPvpViewParam>)
public:
    void MoveToSquadView();
    void ShowRank();
    void ShowReward();
    void ShowTodayAttr();
    void AssignTier();
    void StartBattle();
    void GetDailyReward();
    // The numbers are the same indices that RefreshTopRankingInfos gives to the places: 0 is the
    // centre, 1 the left and 2 the right.
    void OnCenterTouchEnter() { Object().GetOrAdd<Podium>().Bow(0); }
    void OnLeftTouchEnter() { Object().GetOrAdd<Podium>().Bow(1); }
    void OnRightTouchEnter() { Object().GetOrAdd<Podium>().Bow(2); }
    void NextRankPage() { TurnPage(1); }
    void PrevRankPage() { TurnPage(-1); }

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    // Can be called again at any time while the page is open; it begins by dropping the entry.
    void Enter();
    void InvalidateState();
    void RequestTier();
    void RequestBattle(bool restart, int32_t cycle);
    void GoIn(const SurvivalPvpEntrySchema& entry);
    void RequestTopRanking();
    void RefreshTopRankingInfos();
    void TurnPage(int32_t by);

    Ref<UISurvivalPvpEntryInfo> myEntryInfo;
    Ref<UILabel> labelTodayAttrTag, labelStrongAttrTag, labelRemainedActorNum, labelRemainedBattleCnt, labelRemainedBattleCntResetTime,
        labelAtkSquadBattlePower;
    Ref<UIActorRaceTagInfo> infoTodayAttrTag, infoStrongAttrTag;
    Ref<UIActorList> listAtkSquadActors;
    Ptr<UISwitcherByString> switcherByState;
    Ptr<UISwitcherByBool> switcherCanGetDailyReward, switcherHasRound;
    // Its size is also the length of a ranking page.
    List<Ptr<PodiumPlace>> topRankingConfigs;

    Ptr<SurvivalPvpEntrySchema> _myEntry;  // null until the server has let the company in
    // The page number counts from 0. The element is kept so that the timer can notice when the
    // day's element changes.
    int32_t _deadActorNum = 0, _totalRank = 0, _prevRank = 0, _curRankPage = 0, _todayAttrTag = 0;
    List<Ptr<TeamSchema>> _topRankTeamSchemas = Empty;
};

}  // namespace game
