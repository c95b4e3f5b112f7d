#pragma once

#include <algorithm>
#include <memory>

#include "battle/rules/stage/BattleResult.h"
#include "battle/rules/stage/GameMode.h"

namespace game {

/// Battles of adventures and missions: beat every wave and stay alive.
class GameMode_Normal : public GameMode {
public:
    bool PlayVictoryCamera() const override { return true; }
    bool HasWave() const override { return true; }
    int MaxWave() const override;
    float PlayTime() const override { return _playTime; }
    void SetPlayTime(float value) override { _playTime = value; }
    bool CanUseCameraDistance() const override { return true; }
    bool CanUseAutoBattleMode(AutoBattleModeType) const override { return true; }
    AutoBattleModeType AutoBattleMode() const override { return _autoMode; }
    void SetAutoBattleMode(AutoBattleModeType mode) override { _autoMode = mode; }
    AISkillUseModeType AiSkillUseMode() const override;
    AIFocusTimeModeType AiFocusTimeMode() const override;
    bool SupportAssembleGroupAI() const override { return true; }
    bool SupportAutoMoveToNextWave() const override { return _autoMode != AutoBattleModeType::Manual; }
    void SetObjectives() override;
    bool UseNavigator() const override { return true; }
    void OnDead(IActor& actor) override;

protected:
    void OnUpdate(float seconds) override;

private:
    AutoBattleModeType _autoMode = AutoBattleModeType::Manual;
    float _playTime = 0;
    float _untilNextWave = -1;  // below 0: not waiting
};

/// The same against the clock.
class GameMode_Conquest : public GameMode_Normal {
public:
    bool HasProgress() const override { return true; }
    float Progress() const override;
    bool IsTimeAttack() const override { return true; }
    float TimeAttackDuration() const override;
    float RemainTime() const override { return std::max(0.0f, TimeAttackDuration() - PlayTime()); }
    void SetObjectives() override;
};

/// Whether the mode has its rules. The others are played like battles against waves.
bool HasOwnRules(GameModeType type);
std::shared_ptr<GameMode> MakeGameMode(GameModeType type);

}  // namespace game
