#pragma once

#include "engine/object/Routine.h"
#include "screens/chess/UIChessGameStepBattleStats.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

class ChessBattleView;

/// What the player may do at any time of a duel: let the computer play, look at the numbers, give up.
class UIChessGameStatus : public Component {
    COMPONENT(UIChessGameStatus, Component)
public:
    void Init(ChessBattleView& view);
    void Show();
    void Hide();
    void OnUseAIChanged();
    void ToggleUseAI();
    void ToggleStats();
    void GiveUp();

private:
    Ref<GameObject> root;
    Ptr<UISwitcherByBool> switcherUseAI;
    Ref<ChessBattleView> _view;
};

/// Until everybody has sat down.
class UIChessGameStepInit : public Component {
    COMPONENT(UIChessGameStepInit, Component)
public:
    void Init() { StopInit(); }
    void StartInit(int32_t timeOut);
    void StopInit();

protected:
    void OnUpdate() override;

private:
    Ref<GameObject> root;
    Ref<UILabel> labelMsg;
    float _left = 0;
    int32_t _shown = -1;
};

/// How it has ended, what it was worth, and who has done what.
class UIChessGameStepOver : public Component {
    COMPONENT(UIChessGameStepOver, Component)
public:
    void Init(ChessBattleView& view);
    void Hide();
    void StartOver(int32_t winClientId, int32_t loseClientId, const String& overReason);
    bool ShowsResult() const { return rootResult && rootResult->IsActive(); }
    void ExitGame();
    void OnTeamSelected(const String& key);

private:
    struct Result {
        bool isAnswered = false, isWin = false;
        int32_t lp = 0, rank = 0;
        GameResources rewards = Empty;
    };
    Routine Over(int32_t winClientId, int32_t loseClientId, String overReason);
    void TellServer(const std::shared_ptr<Result>& result, int32_t killCount);
    void ShowResult(const Result& result);

    Ref<GameObject> root, rootMsg, rootResult, rootStats, effectRoot;
    Ref<UILabel> labelMsg, labelLp;
    Ptr<UISwitcherByInt> switcherByWinState;
    Ptr<UISwitcherByBool> switcherByHasRewards;
    Ref<UIGameResourceList> listRewards;
    Ref<UIChessGameStepBattleActorStatList> listStats;
    Ref<UITabString> tabTeam;  // "Mine", "Theirs"
    Ref<ChessBattleView> _view;
    RoutineHandle _over;
};

}  // namespace game
