#pragma once

#include <memory>
#include <vector>

#include "chess/battle/ChessBattleWorld.h"
#include "chess/show/ChessActorBody.h"
#include "chess/show/ChessActorStat.h"
#include "chess/show/ChessFx.h"

namespace game {

class ChessActionBuilder;
class ChessActionRoot;

/// Shows a duel. The world runs ahead to the next choice, and what has happened is played on the pieces at their own pace.
///
///     player.SetMyClientId(1);
///     player.SpawnBody(...);  // for each piece
///     player.SetupWorld(std::move(world), 0);
///     player.Play();
class ChessBattlePlayer : public Component {
    COMPONENT(ChessBattlePlayer, Component)
public:
    ChessBattlePlayer();
    ~ChessBattlePlayer() override;
    /// On an object of its own.
    static ChessBattlePlayer& Create(World& world);

    void SetMyClientId(int32_t clientId) { _myClientId = clientId; }
    int32_t MyClientId() const { return _myClientId; }
    /// Everything before that place of the log is there at once, as after a broken line. In place of an earlier world.
    void SetupWorld(std::unique_ptr<ChessBattleWorld> world, int32_t jumpEventIdx);
    void ClearWorld();
    ChessBattleWorld* World() const { return _world.get(); }
    void Play() { _isPlaying = true; }
    void Stop() { _isPlaying = false; }
    bool IsPlaying() const { return _isPlaying; }
    /// -1: all that is known has been shown.
    int32_t CurEventIdx() const;
    /// The last event of the log is what is being shown: the player chooses for what he sees.
    bool IsUpToDate() const;

    Event<int32_t> BattleDoneEvent;          // the winner's client id; -1: nobody has won
    Event<int32_t> SelectSkillEvent;         // a piece must choose
    Event<int32_t, int32_t> TurnStartEvent;  // whose, and the how manieth of all
    Event<int32_t> TurnEndEvent;
    Event<> CreateSkillEndEvent;
    Event<> FailedEvent;  // the rows are wrong: this duel can't go on

    // ---- the pieces; rows of statistics go by the same places ----
    ChessActorBody& SpawnBody(int32_t externalId, int32_t clientId, int32_t order, int32_t race, int32_t level, ChessAttr attr,
                              bool isLeader);
    void ChangeBodyOrder(int32_t externalId, int32_t order);
    void DespawnAllBodyNotIn(const List<int32_t>& externalIds);
    const std::vector<Ref<ChessActorBody>>& Bodies() const { return _bodies; }
    const std::vector<ChessActorStat>& Stats() const { return _stats; }
    ChessActorBody* FindBodyByExternalId(int32_t id) const;
    ChessActorBody* FindBodyByBattleActorId(int32_t id) const;
    ChessActorStat* FindStatByBattleActorId(int32_t id);
    /// Of the other side, in the whole log: however far the showing has come.
    int32_t KillCount() const;
    int32_t WinClientId() const;
    /// Whoever of that side still stands.
    void Bow(int32_t clientId);

    // ---- for what is played ----
    void NotifyCreateBattleActor(const ChessBattleEvent& event);
    void NotifyDied(int32_t id);
    void NotifyRevived(int32_t id);
    void SyncStats();
    /// After a jump: the dead lie, and lists of effects are as they are.
    void Settle();

    /// Once a frame, by itself; tests call it.
    void Advance(float dt);

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void DespawnBodyAt(size_t index);
    void ResetBodyTransform(ChessActorBody& body) const;
    void BuildFrom(int32_t eventIdx);

    ChessFxManager _fxManager;
    std::vector<Ref<ChessActorBody>> _bodies;
    std::vector<ChessActorStat> _stats;
    std::unique_ptr<ChessBattleWorld> _world;
    std::unique_ptr<ChessActionRoot> _actionRoot;
    std::unique_ptr<ChessActionBuilder> _builder;
    bool _isPlaying = false;
    int32_t _myClientId = -1;
};

}  // namespace game
