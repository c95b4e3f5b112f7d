#pragma once

#include <deque>
#include <memory>
#include <span>
#include <vector>

#include "chess/battle/ChessBattleSystems.h"
#include "core/MersenneTwister.h"

namespace game {

/// One duel, decided by its seed and by the skills that are used, to the bit: both players' clients, and the server, run it for themselves.
///
/// Make all units, then call Advance until it waits for a skill, and reserve the one that the server has relayed. It reads no clock and
/// draws from no other generator. What happens is told by `EventSystem`.
class ChessBattleWorld {
public:
    enum class AdvanceResult : int32_t { Processing, WaitUseSkill, Done };

    ChessBattleWorld();
    ChessBattleWorld(const ChessBattleWorld&) = delete;
    /// Once, before anything else. Seed -1 takes one by chance.
    void Init(int32_t seed);

    ChessBattleActor& CreateBattleActor(int32_t externalId, int32_t clientId, int32_t order, int32_t race, int32_t level, ChessAttr attr,
                                        bool isLeader, bool isAiTeam);
    /// `skillType` 0 passes the turn. A use by a unit whose turn it isn't ends the duel.
    void ReserveUseSkill(int32_t actorId, int32_t skillType, std::vector<int32_t> targetIds);
    /// Runs until a skill is missing or the duel is over; `Processing`: call again. An error in the data is thrown once; the duel has then
    /// failed.
    AdvanceResult Advance();
    bool HasFailed() const { return _failed; }

    ChessBattleActor* FindBattleActorById(int32_t id) {
        return id >= 1 && id <= int32_t(_actors.size()) ? _actors[size_t(id) - 1].get() : nullptr;
    }
    ChessBattleActor* FindBattleActorByExternalId(int32_t externalId);

    int32_t Tick() const { return _tick; }
    int32_t GlobalTurn() const { return _globalTurn; }
    int32_t ActorIdInTurn() const { return _actorIdInTurn; }  // 0 between turns
    const std::vector<std::unique_ptr<ChessBattleActor>>& Actors() const { return _actors; }
    MersenneTwister& Random() { return _random; }
    int32_t NextEffectId() { return ++_effectIdSeed; }
    const std::vector<ChessBattleEvent>& Events() const { return EventSystem.Events(); }
    const std::vector<ChessBattleActorSnapshot>& ActorSnapshots() const { return EventSystem.ActorSnapshots(); }

    ChessBattleSkillJobSystem SkillJobSystem{*this};
    ChessBattleAttackSystem AttackSystem{*this};
    ChessBattleDamageSystem DamageSystem{*this};
    ChessBattleHealSystem HealSystem{*this};
    ChessBattleResurrectionSystem ResurrectionSystem{*this};
    ChessBattleCounterSystem CounterSystem{*this};
    ChessBattleEventSystem EventSystem{*this};

private:
    enum class ProcessingStep : int32_t { Pre, UseSkill, Post, Resurrection };
    struct UseSkillCtx {
        int32_t actorId, skillType;
        std::vector<int32_t> targetIds;
    };

    AdvanceResult Step();
    AdvanceResult AdvancePre();
    AdvanceResult AdvanceUseSkill();
    AdvanceResult AdvancePost();
    AdvanceResult AdvanceResurrection();
    AdvanceResult End();
    ChessBattleActor* NextInTurn();
    void LoopSkillJobs();
    void OnCounter(int32_t attackerId, int32_t targetId, float counterCoefficient);
    void UpdateAbilities();
    void UpdateActorSnapshots();
    bool CheckIfDone();

    std::vector<std::unique_ptr<ChessBattleActor>> _actors;  // by id, from 1 on; the dead stay
    int32_t _tick = 0, _globalTurn = 0, _actorIdInTurn = 0, _effectIdSeed = 0;
    ProcessingStep _processingStep = ProcessingStep::Pre;
    bool _inited = false, _done = false, _failed = false;
    bool _actorCreated = false;  // somebody's skills for that moment are still to run
    std::deque<UseSkillCtx> _useSkillCtxQueue;
    MersenneTwister _random{0};
    std::vector<ChessBattleActor*> _tempActors;
    std::vector<std::pair<int32_t, int32_t>> _tempLiveCnts;
};

}  // namespace game
