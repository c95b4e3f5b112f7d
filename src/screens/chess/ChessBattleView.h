#pragma once

#include <memory>

#include "account/social/IChatNotificationAcceptable.h"
#include "chess/net/ChessGameSystem.h"
#include "chess/show/ChessBattlePlayer.h"
#include "ui/ViewBase.h"

namespace game {

class ChessLine;
class ChessSceneFader;
class UIChessGameStatus;
class UIChessGameStepBattle;
class UIChessGameStepInit;
class UIChessGameStepOver;
class UIBattleQuickEmoticon;
class UIEmotionBubble;

struct ChessBattleViewParam : ViewParam {
    String battleServerGuid, battleServerIp;
    int32_t battleServerPort = 0;
    String gameId, teamId;
    String aiTeamId = Empty;  // of the side that nobody plays; this client does
    String token;
    bool isTrial = false;      // nobody's account hears of it,
    bool playsItself = false;  // and the computer may play both sides
};

/// A duel: it sits down at the table that the draft has named, and follows the server from the first step to the last.
///
/// A lost line is looked for again, and the board is then as it is. Nobody gets up by the back key: it puts the numbers away.
class ChessBattleView : public ViewBaseEx<ChessBattleViewParam>, public IChatNotificationAcceptable, private IChessNetClientListener {
    COMPONENT(ChessBattleView, ViewBaseEx<ChessBattleViewParam>)
public:
    void CheckWhenBack(Func<void(bool)> callback) override;
    bool CanShowChatNotifictaion() const override { return IsWantedInBattles(); }

    ChessNetClient* NetClient() const;
    const ChessGameSystem& GameSystem() const { return _gameSystem; }
    ChessBattlePlayer* BattlePlayer() const { return _battlePlayer.Get(); }
    ChessSceneFader* Fader() const { return fader.Get(); }
    bool IsOwn(int32_t clientId) const { return _battlePlayer && clientId == _battlePlayer->MyClientId(); }

    /// Whether the present step lets players act; otherwise they may be told why not.
    bool CanRequest(bool tells) const;
    /// The computer plays the player's pieces.
    bool UsesAI() const;
    void SetUsesAI(bool value);
    void OnToggleStats();
    void ExitGame();

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    void Connected();
    void TryReconnect();
    void ResetSystems();
    void ExitGameForcefullyWithNotice(const String& text);
    void PlaceBodies(const List<ChessGameTeam>& teams);
    void Appear();
    void DoBattle();
    void RememberGame(int64_t seenAt) const;
    void ShowProgress(const String& message);
    void HideProgress();
    void TellOfTeam(const char* key, int32_t clientId) const;

    void OnDisconnected() override { TryReconnect(); }
    void OnError(int32_t resultCode) override;
    void OnInitStep(int32_t timeOut) override;
    void OnReadyStep(const ReadyStep& ready) override;
    void OnBattleStep() override;
    void OnOverStep(int32_t winClientId, int32_t loseClientId, const String& overReason) override;
    void OnSelectSkill(int32_t clientId, int32_t gameActorId, int32_t turn, int32_t skillType) override;
    void OnUseSkill(int32_t clientId, const ChessGameUseSkillRecord& use) override;
    void OnShowEmoticon(int32_t clientId, int32_t emoticonType) override;
    void OnShowMedal(int32_t clientId, int32_t medalType) override;
    void ShowEmotion(int32_t clientId, bool isMedal, int32_t type) const;
    void OnGameTeamDisconnected(int32_t clientId) override { TellOfTeam("code.chessbattleview.8", clientId); }
    void OnGameTeamReconnected(int32_t clientId) override { TellOfTeam("code.chessbattleview.9", clientId); }

    Ref<UIChessGameStatus> gameStatus;
    Ref<UIChessGameStepInit> gameStepInit;
    Ref<GameObject> gameStepReady;
    Ref<UIChessGameStepBattle> gameStepBattle;
    Ref<UIChessGameStepOver> gameStepOver;
    Ref<ChessSceneFader> fader;
    Ref<UIBattleQuickEmoticon> quickEmoticon;
    Ref<UIEmotionBubble> myEmotion, oppEmotion;
    float sceneFadeInDuration = 0.5f;

    Ref<ChessLine> _line;
    ChessGameSystem _gameSystem;
    Ref<ChessBattlePlayer> _battlePlayer;
    int32_t _progress = 0;  // a block with words; 0: none
    bool _isBlocked = false, _isLeaving = false;
    float _silence = 0;  // seconds connected without a step
};

}  // namespace game
