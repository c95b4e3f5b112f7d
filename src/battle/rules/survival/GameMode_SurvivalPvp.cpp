/*
 * Drives the survival battle by switching between two states, Sync and Battle: when the running
 * one reports that it is done, OnUpdate starts the other. The gimmick manager is told of each end
 * and start, and the mode, its states and gimmicks all work on one shared context. Three
 * objectives watch the run, and each of them ends it as a clear.
 */
#include "battle/rules/survival/GameMode_SurvivalPvp.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"

namespace game {
namespace {

const ModeOf<GameMode_SurvivalPvp> survivalPvp(GameModeType::SurvivalPvp);

/// A run ends with the first of them.
class SurvivalPvpObjective : public GameObjective {
protected:
    // The result is used unchecked, so these objectives must only be added while this mode is the
    // current one.
    static GameMode_SurvivalPvp* Mode() { return Stage::CurrentMode().As<GameMode_SurvivalPvp>(); }
    /// The company is in the ring, and nobody of it stands.
    static bool HaveAllFallen() {
        const ActorGroup* group = Stage::PlayerGroup();
        return Stage::CurrentMode().IsPlayed() && group && group->LiveActorCount() == 0;
    }
    void End() {
        Retire();
        // Time score not yet credited is missing from Score(), which CalcScore returns, so it has
        // to go in before the result is decided.
        Mode()->Context().CreditTimeScore();
        Stage::Instance()->Decide(BattleResult::GameClear);
    }
};

/// Nobody is left who could come in.
class SurvivalPvpAllPlayerDeadObjective : public SurvivalPvpObjective {
    void OnUpdate() override {
        if (HaveAllFallen() && !Mode()->CanChangeDeadActor()) End();
    }
};

/// Somebody could, but the player lets the time pass.
class SurvivalPvpTimeOutObjective : public SurvivalPvpObjective {
    void OnUpdate() override {
        // As soon as somebody stands again the clock is forgotten, and the next fall gets the full
        // time.
        if (!HaveAllFallen() || !Mode()->CanChangeDeadActor()) {
            _started = false;
            return;
        }
        const float now = Mode()->PlayTime();
        // The exchange yields false only on the first update of such a stretch, so the start is
        // noted and announced once. With a limit of 10 and a start at 100, the run ends on the
        // first update past 110.
        if (!std::exchange(_started, true)) {
            _startTime = now;
            Mode()->Context().TimeOutBegan(now);
        }
        if (now - _startTime > StageRows().survivalPvpData->timeOutSecOnMyActorsDead) End();
    }
    bool _started = false;
    float _startTime = 0;
};

class SurvivalPvpForceGameEndObjective : public SurvivalPvpObjective {
    void OnUpdate() override {
        if (Mode()->IsForceGameEnded()) End();
    }
};

template <class T>
void AddObjective(GameObjectiveConditionType condition) {
    auto objective = std::make_unique<T>();
    objective->Type = GameObjectiveType::Victory;
    objective->Condition = condition;
    GameObjectiveManager::Instance().AddObjective(std::move(objective));
}

}  // namespace

Ptr<BattleViewParam> SurvivalPvpBattle::ParamOf(const Ptr<SurvivalPvpBattle>& battle) {
    const auto param = std::make_shared<BattleViewParam>();
    param->battleType = BattleType::PvP;
    param->contentsType = BattleContentsType::SurvivalPvp;
    param->modeType = GameModeType::SurvivalPvp;
    param->levelSceneNames = {"Kelmar_Stronghold"};
    param->squadIdx = SquadSchema::SurvivalPvpAtkSquadIdx;
    param->feature = battle;
    return param;
}

GameMode_SurvivalPvp::GameMode_SurvivalPvp() {
    traits.hasStageData = traits.shouldCreatePlayerTeam = false;
    traits.shouldPlayReadyAnimation = traits.supportChangeDeadActor = true;
    traits.battleKind = BattleType::PvP;  // only there elements count, and the day has one
    const StageBalanceData* rows = BalanceManager::GetStageBalanceData();
    if (rows && rows->survivalPvpData && rows->survivalPvpData->shieldWeight > 0) traits.shieldWeight = rows->survivalPvpData->shieldWeight;
    // The first synchronisation and the wish to play the animation may come in either order;
    // whichever is second starts it. Taking the callback out of _getReady keeps it from running
    // twice.
    _sync.FirstSynchronised.Add(this, [this] {
        _isReady = true;
        if (const Func<void()> done = std::exchange(_getReady, nullptr)) GameMode_BattleContentsManual::PlayReadyAnimation(done);
    });
}

void GameMode_SurvivalPvp::SetObjectives() {
    AddObjective<SurvivalPvpAllPlayerDeadObjective>(GameObjectiveConditionType::SurvivalPvpAllPlayerDead);
    AddObjective<SurvivalPvpForceGameEndObjective>(GameObjectiveConditionType::SurvivalPvpForceGameEnd);
    AddObjective<SurvivalPvpTimeOutObjective>(GameObjectiveConditionType::SurvivalPvpTimeOut);
}
void GameMode_SurvivalPvp::ShowSubUI() {
    GameMode_BattleContentsManual::ShowSubUI();
    ShowPanel({.name = "UIBattleSurvivalPvp"});
}
void GameMode_SurvivalPvp::PlayReadyAnimation(Func<void()> done) {
    if (_isReady) GameMode_BattleContentsManual::PlayReadyAnimation(std::move(done));
    else _getReady = std::move(done);
}
bool GameMode_SurvivalPvp::AskBeforeExit() {
    // False means that nobody was asked: no one listens, the fight hasn't begun, or it is over
    // already.
    if (_context.ExitWanted.IsEmpty() || !IsPlayed() || IsEnded()) return false;
    _context.ExitWanted();
    return true;
}
void GameMode_SurvivalPvp::ChangeActorOnDead(IActor& actor) {
    if (CanChangeDeadActor()) _context.ChangeWanted(actor);
}

AutoBattleModeType GameMode_SurvivalPvp::GetAutoBattleModeOfActor(const IActor& actor) const {
    return actor.TeamFlag == TeamFlagType::Red ? AutoBattleMode() : AutoBattleModeType::FullAuto;
}
AutoBattleModeType GameMode_SurvivalPvp::GetAutoBattleModeOfActorGroup(const ActorGroup& group) const {
    return group.IsControllable() ? AutoBattleMode() : AutoBattleModeType::FullAuto;
}

void GameMode_SurvivalPvp::ChangeState(SurvivalPvpStateType type) {
    if (_curState) {
        // Gimmicks hear of the end while the old state is still up, and of the start once the new
        // one has been started.
        _gimmickManager.OnEndState(_curState->StateType());
        _curState->EndState();
    }
    _curState = type == SurvivalPvpStateType::Sync ? static_cast<SurvivalPvpState*>(&_sync) : &_battle;
    _curState->StartState();
    _gimmickManager.OnStartState(type);
}
void GameMode_SurvivalPvp::OnUpdate(float seconds) {
    GameMode_BattleContentsManual::OnUpdate(seconds);
    // An update without elapsed time changes nothing, so no state can end in it.
    if (IsEnded() || !IsPlayed() || !_curState || seconds <= 0) return;
    _gimmickManager.Update(seconds);
    // Arrivals are measured in the door's battle time, so they are only looked at while the battle
    // state runs.
    if (_curState == &_battle) _context.TellArrivals();
    _curState->Update(seconds);
    if (!_curState->IsDone()) return;
    ChangeState(_curState == &_sync ? SurvivalPvpStateType::Battle : SurvivalPvpStateType::Sync);
}

}  // namespace game
