#pragma once

#include <array>

#include "battle/rules/stage/GameModes.h"
#include "battle/rules/survival/SurvivalPvpState.h"

namespace game {

/// The House of Shut Doors: one long battle, door after door, for as long as somebody of the company stands. Every run is won; how far it
/// has come is the score.
class GameMode_SurvivalPvp : public GameMode_BattleContentsManual, public Living {
public:
    GameMode_SurvivalPvp();
    SurvivalPvpContext& Context() { return _context; }

    void SetObjectives() override;
    void ShowSubUI() override;
    /// The company gets ready once it is there, and nobody plays before.
    void PlayReadyAnimation(Func<void()> done) override;
    int CalcScore() const override { return _context.Score(); }
    bool AskBeforeExit() override;
    bool UseDefaultPlayerTeamPosition() const override { return false; }

    bool IsForceGameEnded() const { return _context.IsForceEnded(); }
    bool CanChangeDeadActor() const { return !IsForceGameEnded() && _context.IsChangeableActorExist(); }
    bool CanChangeDeadActor(const IActor&) const override { return CanChangeDeadActor(); }
    void ChangeActorOnDead(IActor& actor) override;
    /// Whom the player has chosen for him.
    bool ChangeActor(IActor& deadActor, const Ptr<ActorSchema>& hero) { return _sync.ChangeActor(deadActor, hero); }
    /// Opponents keep nothing back.
    AutoBattleModeType GetAutoBattleModeOfActor(const IActor& actor) const override;
    AutoBattleModeType GetAutoBattleModeOfActorGroup(const ActorGroup& group) const override;

protected:
    void OnStart() override { ChangeState(SurvivalPvpStateType::Sync); }
    void OnUpdate(float seconds) override;

private:
    void ChangeState(SurvivalPvpStateType type);

    SurvivalPvpContext _context;
    SurvivalPvpGimmickManager _gimmickManager{_context};
    SurvivalPvpState_Sync _sync{_context, _gimmickManager};
    SurvivalPvpState_Battle _battle{_context, _gimmickManager};
    SurvivalPvpState* _curState = nullptr;
    Func<void()> _getReady;
    bool _isReady = false;
};

}  // namespace game
