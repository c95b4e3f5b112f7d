#pragma once

#include <string>

#include "arena/net/ArenaPacketId.h"
#include "chess/net/ChessGame.h"
#include "engine/base/Func.h"

namespace game {

/// Hears what the server of duels tells. Every call comes on the main thread.
class IChessNetClientListener {
public:
    virtual ~IChessNetClientListener() = default;
    virtual void OnDisconnected() {}
    virtual void OnError(int32_t /*resultCode*/) {}
    struct Match {
        String serverGuid, serverIp;
        int32_t serverPort = 0;
        String gameId, aTeamId, bTeamId;
    };
    virtual void OnMatchCreated(const Match&) {}
    virtual void OnMatchReconnected(const Match&) {}
    virtual void OnMatchCancelled() {}
    /// Both sides with the pieces from which they may choose. Client ids come later.
    virtual void OnReadyPick(const ChessGameTeam& /*aTeam*/, const ChessGameTeam& /*bTeam*/) {}
    virtual void OnStartPick(const String& /*curTeamId*/, int32_t /*curOrder*/) {}
    virtual void OnChangePick(const String& /*teamId*/, const List<int32_t>& /*picks*/) {}
    virtual void OnConfirmPick(const String& /*teamId*/, const List<int32_t>& /*picks*/) {}
    virtual void OnPickCompleted() {}
    virtual void OnPickCancelled() {}
    virtual void OnInitStep(int32_t /*timeOut*/) {}
    struct ReadyStep {
        int32_t randSeed = 0;
        List<ChessGameTeam> gameTeams = Empty;
        ChessGameStep step = ChessGameStep::Init;
        List<ChessGameUseSkillRecord> useSkillRecords = Empty;
        int32_t timeOutElapsed = 0;  // seconds of the present turn
        int32_t myClientId = 0;
    };
    virtual void OnReadyStep(const ReadyStep&) {}
    virtual void OnBattleStep() {}
    virtual void OnOverStep(int32_t /*winClientId*/, int32_t /*loseClientId*/, const String& /*overReason*/) {}
    virtual void OnSelectSkill(int32_t /*clientId*/, int32_t /*gameActorId*/, int32_t /*turn*/, int32_t /*skillType*/) {}
    virtual void OnUseSkill(int32_t /*clientId*/, const ChessGameUseSkillRecord&) {}
    virtual void OnShowEmoticon(int32_t /*clientId*/, int32_t /*emoticonType*/) {}
    virtual void OnShowMedal(int32_t /*clientId*/, int32_t /*medalType*/) {}
    virtual void OnGameTeamDisconnected(int32_t /*clientId*/) {}
    virtual void OnGameTeamReconnected(int32_t /*clientId*/) {}
};

/// A player's line to the server of duels. What goes over it is the same, whether the server is far away or inside this client.
class ChessNetClient {
public:
    // Why a duel has ended, as the server says it.
    static constexpr const char *OverReason_None = "none", *OverReason_InitTimeOut = "init:timeout", *OverReason_BattleDone = "battle:done",
                                *OverReason_BattleGiveUp = "battle:giveup", *OverReason_BattleDraw = "battle:draw",
                                *OverReason_BattleTimeout = "battle:timeout";

    virtual ~ChessNetClient() = default;
    virtual bool IsVirtual() const = 0;
    /// `callback` hears once whether the line stands.
    virtual void Connect(const String& ip, int32_t port, Func<void(bool)> callback) = 0;
    /// Ends the line; listeners hear it a frame later, as of any other loss.
    virtual void Disconnect() = 0;
    /// Ends it without a word: what has arrived and wasn't told yet is dropped, too.
    virtual void Shutdown();
    virtual void Update(float dt) = 0;

    /// In this order they hear. Nobody is taken away: a new line is a new client.
    void AddListener(IChessNetClientListener& listener) { _listeners.push_back(&listener); }

    void RequestTryMatch(const String& teamId, const String& token);
    void RequestChangePick(const String& teamId, const List<int32_t>& picks);
    void RequestConfirmPick(const String& teamId, const List<int32_t>& picks);
    /// Also for the side that nobody plays; the player's own stays the last other one.
    void RequestGameReady(const String& serverGuid, const String& gameId, const String& teamId, const String& token);
    void RequestSelectSkill(int32_t gameActorId, int32_t turn, int32_t skillType);
    void RequestUseSkill(const ChessGameUseSkillRecord& use);
    void RequestShowEmoticon(int32_t emoticonType);
    void RequestShowMedal(int32_t medalType);
    void RequestBattleResult(int32_t winClientId);
    void RequestGiveUp();

    static const std::vector<ArenaPacketId>& Notices();

protected:
    /// An encoded message, to be acknowledged.
    virtual void Send(ArenaPacketId id, std::string message) = 0;
    // On the main thread.
    void Hear(ArenaPacketId id, const std::string& message);
    void TellDisconnected();
    void TellError(int32_t resultCode);

private:
    template <class Call>
    void Tell(Call call);

    std::vector<IChessNetClientListener*> _listeners;
    String _myTeamId;
    int32_t _myClientId = 0;
};

}  // namespace game
