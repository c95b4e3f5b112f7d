#pragma once

#include "data/TournamentRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

struct TournamentViewParam : ViewParam {
    int32_t startupRoundTabID = -1;  // the round that is shown; -1: the latest that is over
    Ptr<TournamentSchema> tournamentSchema;
    List<Ptr<TournamentMatchSchema>> tournamentMatchSchemas;
    Ptr<TournamentEntrySchema> tournamentMyEntrySchema;
    bool registerEntryAutomatically = false;  // once the player is back with his squad
    String lastWatched;                       // the game at which he looked; he comes back to it
};

/// One game of the bracket: who met, and who of them went on. A touch shows it.
class TournamentViewMatchWidget : public UIInfo<TournamentMatchSchema> {
    COMPONENT(TournamentViewMatchWidget, UIInfo<TournamentMatchSchema>)
public:
    void Replay() { Watch(Source()); }
    static void Watch(const Ptr<TournamentMatchSchema>& match);

    /// Where one's own company stands as its winner; null: it doesn't.
    GameObject* OwnVictory() const;

protected:
    void OnRefresh() override;

private:
    Ref<GameObject> winner;
    Ref<UILabel> labelTeamNameA, labelTeamNameB, labelWinner;
    Ptr<UISwitcherByString> switcherTeamA, switcherTeamB, switcherWinner;  // Open, Won, Lost, Ours, OursLost; a winner never Lost
    Ptr<UISwitcherByString> switcherWayOn;                                 // Down, Up: where the winner's next rival comes from; None
};
class UIBracketWay;
class TournamentViewMatchList : public UIList<TournamentViewMatchWidget, TournamentMatchSchema> {
    COMPONENT(TournamentViewMatchList, UIList<TournamentViewMatchWidget, TournamentMatchSchema>)
};

/// The tournament of the week: signing up on its first day, then a bracket that grows by a round each evening.
class TournamentView : public ViewBaseEx<TournamentViewParam> {
    COMPONENT(TournamentView, ViewBaseEx<TournamentViewParam>)
public:
    void MoveToSquadView();
    void OnChangeRoundTab(int32_t round);
    void TellWhenRoundIs(int32_t round);
    void WatchOwnGame();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    /// The servers need a moment at the turn of a day and of an evening.
    void RefreshState();
    Routine WaitAndEnter(float seconds);
    Routine LookAgainSoon();
    void RequestEnterTournament(bool looksAgain = false);
    void RequestRegister();
    void Refresh();
    void ShowLeader();
    void ShowRound(int32_t round);
    void TellWhatIsNext(const String& words);
    void ShowGames(const Ref<TournamentViewMatchList>& list, List<Ptr<TournamentMatchSchema>> games);
    Ptr<TournamentMatchSchema> OwnGame() const;

    Ptr<UISwitcherByString> switcherByState;  // Register, Registered, Round, Close
    Ptr<UISwitcherByBool> switcherHasOwnGame, switcherHasWinners;
    Ref<UILabel> labelRemainTime, labelBattlePower, labelNextRoundName, labelNextGames, labelOwnWay;
    int64_t secondsLeft = -1;  // as told
    String next;
    int32_t shownRound = 0, decided = 0;  // the winners of the latter meet next
    Ref<UITabInt> tabRound;
    Ref<TournamentViewMatchList> listLeft, listRight;
    Ref<UIBracketWay> way;
    bool hasLeader = false;
    Vec3 moved[2];  // the lists, by how much
};

}  // namespace game
