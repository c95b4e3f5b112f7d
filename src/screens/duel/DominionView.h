#pragma once

#include "screens/duel/DominionLists.h"
#include "ui/ViewBase.h"

namespace game {

struct DominionViewParam : ViewParam {};
class NS_Lobby;

/// The Ring of Lamps' league: one's own lamp, as bright as it has become, who is near, and the way to a game.
class DominionView : public ViewBaseEx<DominionViewParam> {
    COMPONENT(DominionView, ViewBaseEx<DominionViewParam>)
public:
    void CheckWhenBack(Func<void(bool)> callback) override;

    void StartGame();
    /// Into the game in which the player still has a place.
    void Reconnect();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void Enter();
    template <class Answer>
    void TakeStanding(const Answer& answer);
    void Refresh();
    void RefreshLeagueInfo();
    void RegisterLeague();
    void AskForLeague(float wait);
    void RequestRankingList();
    void ConnectToYard();
    void Listen(NS_Lobby& yard);
    void StopListening(NS_Lobby& yard);
    void CheckToken();
    void AwaitEnd();
    void HearEnd();
    /// Whoever has left a game early sees how long he must wait for the next one.
    void CheckPenalty();
    void ShowPenalty();
    void EnterRoom();

    Ref<UITexture> texTierMark;
    Ref<UILabel> labelTierName, labelRank, labelLp, labelWinningStreak, labelPenalty;
    Ref<GameObject> objPromotionState, btnStarMatchMaking, stateWaitingLeagueInfo;
    Ptr<UISwitcherByBool> switcherNewGame, switcherWinningStreak;
    Ref<UIPromotionSeriesList> promotionSeriesList;
    Ref<UIDominionRankingList> rankingList;
    Ref<UIDominionHeroResultList> heroProficiencyInfos;

    int32_t _rank = 0;       // 0: none; less: not known yet
    bool awaitsEnd = false;  // of a game that he has left
};

}  // namespace game
