#pragma once

#include <optional>

#include "battle/rules/survival/SurvivalPvpGimmick.h"

namespace game {

class ActorGroup;
class StartPoint;

/// One of the two turns that a run takes: the company hears who is next, or fights them. Both live as long as the run.
class SurvivalPvpState : public Living {
public:
    SurvivalPvpState(SurvivalPvpContext& context, SurvivalPvpGimmickManager& gimmicks) : _context(context), _gimmickManager(gimmicks) {}
    virtual ~SurvivalPvpState() = default;
    virtual SurvivalPvpStateType StateType() const = 0;
    void StartState();
    void EndState() { OnEndState(); }
    void Update(float seconds) { OnUpdate(seconds); }
    void Done() { _isDone = true; }
    bool IsDone() const { return _isDone; }

protected:
    virtual void OnStartState() = 0;
    virtual void OnUpdate(float seconds) = 0;
    virtual void OnEndState() {}
    SurvivalPvpContext& Context() const { return _context; }
    SurvivalPvpGimmickManager& GimmickManager() const { return _gimmickManager; }

private:
    SurvivalPvpContext& _context;
    SurvivalPvpGimmickManager& _gimmickManager;
    bool _isDone = false;
};

/// In both of them our own may fall, and others come in for them.
class SurvivalPvpState_GamePlay : public SurvivalPvpState {
public:
    using SurvivalPvpState::SurvivalPvpState;
    /// Somebody who hasn't been in the ring yet comes in for one who has fallen. False: he can't.
    bool ChangeActor(IActor& deadActor, const Ptr<ActorSchema>& actorSchema);

protected:
    void OnUpdate(float seconds) override;
    IActor* CreateMyActor(const Ptr<ActorSchema>& hero, Vec3 position, Vec3 forward);

private:
    void OnMyActorDead(IActor& actor, IActor* killer);
    void AutoActorChange();
    void MoveChangedActorsToField();
};

class SurvivalPvpState_Sync : public SurvivalPvpState_GamePlay {
public:
    using SurvivalPvpState_GamePlay::SurvivalPvpState_GamePlay;
    SurvivalPvpStateType StateType() const override { return SurvivalPvpStateType::Sync; }
    /// Heroes stand in the ring, and the first opponents are known.
    Event<> FirstSynchronised;

protected:
    void OnStartState() override;
    void OnUpdate(float seconds) override;

private:
    void ApplyStanding(const SurvivalPvpStanding& standing);
    void ApplyNextDoor(const SurvivalPvpDoor& door, int32_t timeScore);
    void SetupMyTeam(const List<Ptr<SurvivalPvpActorStateSchema>>& actorStates);
    void BeginDoor();

    bool _isFirstCycle = true, _isPrepared = false;
};

class SurvivalPvpState_Battle : public SurvivalPvpState_GamePlay {
public:
    using SurvivalPvpState_GamePlay::SurvivalPvpState_GamePlay;
    SurvivalPvpStateType StateType() const override { return SurvivalPvpStateType::Battle; }

protected:
    void OnStartState() override;
    void OnUpdate(float seconds) override;
    void OnEndState() override { _curWaveOppActors.clear(); }

private:
    bool ShouldStartNextWave() const;
    void StartNextWave();
    bool IsAllWaveDone() const;
    void SpawnOpponentActors(const SquadSchema& squad);
    void SpawnOpponent(const std::shared_ptr<ActorGroup>& group, const SquadSlotSchema& slot, const StartPoint& point);
    IActor* SpawnOpponentHero(const SquadSlotSchema& slot, const StartPoint& point);
    IActor* SpawnOpponentMonster(const SquadSlotSchema& slot, const StartPoint& point);
    void OnOpponentActorDead(IActor& actor, IActor* killer);

    int32_t _curWave = 0;  // from 1
    int32_t _awaited = 0;  // of this wave, who haven't appeared yet
    std::vector<Ref<IActor>> _curWaveOppActors;
};

/// Where opponents step out.
struct SurvivalPvpPlaces {
    static std::vector<StartPoint*> GetRandomStartPointsInsideCircle(const StartPoint& anchor, float range, MersenneTwister& random);
    /// Away from where the company stands, and from all sides in turn.
    static std::vector<StartPoint*> GetStartPointsOutsideCircle(Vec3 anchorPos, Vec3 center, float range, size_t count);
};

/// Nobody can mean him, and he means nobody, until he has looked around.
void LetArrive(Living& owner, IActor& actor, bool wakes);

}  // namespace game
