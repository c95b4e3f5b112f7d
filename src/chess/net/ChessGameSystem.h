#pragma once

#include "chess/net/ChessNetClient.h"

namespace game {

/// A duel as the server last told it. It hears before everybody else, so that they find the present state.
class ChessGameSystem final : public IChessNetClientListener {
public:
    int32_t RandSeed() const { return _ready.randSeed; }
    const List<ChessGameTeam>& GameTeams() const { return _ready.gameTeams; }
    ChessGameStep CurStep() const { return _ready.step; }
    /// Up to the last ready step; later ones go straight into the running world.
    const List<ChessGameUseSkillRecord>& UseSkillRecords() const { return _ready.useSkillRecords; }

    const ChessGameTeam* FindGameTeam(int32_t clientId) const;
    const ChessGameTeam* FindGameTeamOfGameActor(int32_t id) const;
    bool IsGameTeamDisconnected(int32_t clientId) const;

    void OnReadyStep(const ReadyStep& ready) override { _ready = ready; }
    void OnBattleStep() override { _ready.step = ChessGameStep::Battle; }
    void OnOverStep(int32_t, int32_t, const String&) override { _ready.step = ChessGameStep::Over; }
    void OnGameTeamDisconnected(int32_t clientId) override { SetDisconnected(clientId, true); }
    void OnGameTeamReconnected(int32_t clientId) override { SetDisconnected(clientId, false); }

private:
    void SetDisconnected(int32_t clientId, bool value);
    ReadyStep _ready;
};

}  // namespace game
