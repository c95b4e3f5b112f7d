#pragma once

#include <optional>

#include "chess/net/ChessGameSystem.h"
#include "chess/show/ChessBattlePlayer.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

class ChessBattleView;
class UIChessGameStepBattleStats;
class UIChessSkillController;
class UIChessTurnOrder;

/// The duel itself: whose turn it is, how long he may think, and what he chooses.
///
/// Uses reach the duel only by the server, also one's own. Whoever is out of time, or away, is played by the computer of both clients; the
/// server takes the first use of a turn.
class UIChessGameStepBattle : public Component {
    COMPONENT(UIChessGameStepBattle, Component)
public:
    void Init(ChessBattleView& view);
    void OnSetupNewSystem(ChessBattlePlayer& player);
    /// `timeOutElapsed`: seconds of the present turn that are over already.
    void StartBattle(int32_t timeOutElapsed);
    void StopBattle();
    void OnUseAIChanged();
    void OnToggleStats();
    bool HideStats();  // false: they weren't shown
    void MirrorSkill(int32_t gameActorId, int32_t turn, int32_t skillType);
    void OnUseSkill(const ChessGameUseSkillRecord& use);

protected:
    void OnUpdate() override;

private:
    void OnTurnStart(int32_t battleActorId);
    void OnTurnEnd(int32_t battleActorId);
    void OnSelectSkill(int32_t battleActorId);
    void StopSelectSkill();
    void Use(int32_t skillType, const std::vector<int32_t>& battleActorIds);
    void ChooseAutomatically(bool tells);
    void RefreshTimer();

    Ref<GameObject> root, rootTimer;
    Ref<UILabel> labelMsg, labelTimer;
    Ptr<UISwitcherByString> switcherTurn;
    Ref<UIChessGameStepBattleStats> stats;
    Ref<UIChessSkillController> skillController;
    Ref<UIChessTurnOrder> turnOrder;

    Ref<ChessBattleView> _view;
    Ref<ChessBattlePlayer> _player;
    /// A turn that waits to be decided.
    struct Choice {
        int32_t gameActorId = 0, clientId = 0, turn = 0;
        float remainedTime = 0;
        float autoTimer = 0, autoDelay = 0;
        bool isChosen = false;  // by the computer
        float sent = -1;        // s since he has chosen himself: on a slow line his time may run out before it is heard
        ChessGameUseSkillRecord use;
    };
    std::optional<Choice> _choice;
    std::vector<std::pair<int32_t, int32_t>> _used;  // piece and turn: a second use would meet the next one's turn
    float _msgTime = 0;
    int32_t _shownSeconds = -1;
};

}  // namespace game
