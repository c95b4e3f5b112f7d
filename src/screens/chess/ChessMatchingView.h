#pragma once

#include "chess/net/ChessNetClient.h"
#include "engine/object/Routine.h"
#include "screens/chess/ChessTeamHead.h"
#include "screens/chess/UIChessPieceInfo.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class Character;
class ChessLine;
class UIChessSkillInfo;
class UIChessSkillList;
class UIChessSkillListElem;

struct ChessMatchingViewParam : ViewParam {
    String entryServerIp;
    int32_t entryServerPort = 0;
    String teamId, token;
};

/// On the way to a duel: it looks for somebody to play with, and then both choose their pieces in turns.
///
/// Until the pieces are chosen, a lost line begins the search anew.
class ChessMatchingView : public ViewBaseEx<ChessMatchingViewParam>, private IChessNetClientListener {
    COMPONENT(ChessMatchingView, ViewBaseEx<ChessMatchingViewParam>)
public:
    enum class State : int32_t { None, Search, Prepare, Pick };
    enum class ActorListSortType : int32_t { TierDescending, TierAscending, LevelDescending, LevelAscending };

    /// Nobody gets up by the key alone; while pieces are chosen it asks, as the arrow there does.
    void CheckWhenBack(Func<void(bool)> callback) override;

    void Cancel();
    void OnSelectActor(UIChessGameActorListElem& elem);
    void OnUnselectActor(UIChessGameActorListElem& elem);
    void OnSkillSelected(UIChessSkillListElem& elem);
    void OnPickConfirm();
    void OnSelectActorListFilterTab(const String& tab);
    void OnToggleSort();
    void ShowAttrInfo();

    State CurState() const { return _state; }

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    struct TeamCtx {
        ChessGameTeam team;
        List<int32_t> picks = Empty;  // of the turns that are over
    };
    void ChangeState(State state);
    void Search();
    void TryReconnect();
    void Connected();
    void EnterBattle();
    void Exit(const String& notice = nullptr);

    // ---- the draft ----
    void ShowPick();
    void ShowTurn();
    void UpdatePick(float seconds);
    bool IsMyTurn() const { return _curTeamId == Param()->teamId; }
    int32_t SideOf(const String& teamId) const { return teamId == Param()->teamId ? 0 : 1; }
    bool CanSelect(const ChessGameActor& actor) const;
    void Confirm(const List<int32_t>& picks);
    List<int32_t> CompletePicks(const TeamCtx& ctx, const List<int32_t>& begun) const;
    void RenewPool();
    void RefreshTeam(int32_t side);
    void CelebratePicks(int32_t side, const List<int32_t>& picks);
    /// The places that whoever is at it still has to fill.
    void LightPlaces();
    void ShowActor(const Ptr<ChessGameActor>& actor);
    Routine PickForAi(String teamId);

    void OnDisconnected() override;
    void OnError(int32_t resultCode) override;
    void OnMatchCreated(const Match& match) override;
    void OnMatchReconnected(const Match& match) override;
    void OnMatchCancelled() override;
    void OnReadyPick(const ChessGameTeam& aTeam, const ChessGameTeam& bTeam) override;
    void OnStartPick(const String& curTeamId, int32_t curOrder) override;
    void OnChangePick(const String& teamId, const List<int32_t>& picks) override;
    void OnConfirmPick(const String& teamId, const List<int32_t>& picks) override;
    void OnPickCompleted() override;
    void OnPickCancelled() override;

    Ptr<UISwitcherByString> switcherByState;
    Ref<UILabel> labelSearchMsg, labelSearchElapsedTime, labelPrepareCountdown, labelPickMsg, labelPickCountdown, labelSortButton;
    float searchCancelDelay = 2;  // well before somebody sits down: servers let nobody wait for long
    float pickTimeOutDuration = 10;
    Ptr<UISwitcherByBool> switcherByCanCancelSearch, switcherByMyOrder, switcherByCanConfirmPicks, switcherBySelectedActor;
    List<Ptr<ChessTeamHead>> teamHeads;  // one's own, then the other's
    Ref<UITabString> pickActorListFilterTab;
    Ref<UIChessGameActorList> listPickActors;
    Ref<UIChessGameActorInfo> infoSelectedActor;
    Ref<UIChessSkillList> listSelectedSkills;
    Ref<UIChessSkillInfo> infoSelectedSkill;
    Ref<GameObject> effectRoot;

    Ref<ChessLine> _line;
    State _state = State::None;
    bool _isLeaving = false, _entering = false, _confirmed = false, _renews = false;
    TeamCtx _teams[2];  // one's own, then the other's
    String _curTeamId = Empty;
    int32_t _curOrder = 0;
    List<int32_t> _curPicks = Empty;  // of the turn that is going on
    float _elapsed = 0, _duration = 0, _timeOutElapsed = 0;
    Match _match;
    ActorListSortType _sortType = ActorListSortType::TierDescending;
    String _filter = "All";
    RoutineHandle _aiPicker;
    std::vector<std::pair<int32_t, Ref<Character>>> _figures[2];  // on the board, by piece
    std::vector<Ref<GameObject>> _lights;
};

}  // namespace game
