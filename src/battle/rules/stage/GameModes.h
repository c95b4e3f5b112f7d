#pragma once

#include <algorithm>

#include "battle/rules/stage/GameMode.h"

namespace game {

/// The root of all battles that one fights against what a stage holds: they count the time that is played.
class GameMode_BattleContentsBase : public GameMode {
public:
    void Init() override { _playTime = 0; }
    float PlayTime() const override { return _playTime; }
    void SetPlayTime(float value) override { _playTime = value; }
    float RemainTime() const override;
    AISkillUseModeType AiSkillUseMode() const override;
    /// Whoever shows the battle plays it; where nobody does, it is over at once.
    void PlayReadyAnimation(Func<void()> done) override;
    bool Pausable() const override { return IsPlayed() && !IsEnded(); }
    /// Battles that begin again by themselves go on while nobody looks.
    bool PausableWhenAppPaused() const override;

protected:
    void OnUpdate(float seconds) override;

private:
    float _playTime = 0;
};

/// Those that play themselves, while the player watches.
class GameMode_BattleContentsAuto : public GameMode_BattleContentsBase {
public:
    GameMode_BattleContentsAuto();
    bool Pausable() const override { return false; }
    bool CanUseAutoBattleMode(AutoBattleModeType mode) const override { return mode == AutoBattleModeType::FullAuto; }
    AutoBattleModeType AutoBattleMode() const override { return AutoBattleModeType::FullAuto; }
};

/// Those in which the player leads a hero, or lets him go by himself.
class GameMode_BattleContentsManual : public GameMode_BattleContentsBase {
public:
    GameMode_BattleContentsManual();
    bool CanUseAutoBattleMode(AutoBattleModeType) const override { return true; }
    AutoBattleModeType AutoBattleMode() const override { return _autoMode; }
    void SetAutoBattleMode(AutoBattleModeType mode) override { _autoMode = mode; }
    AIFocusTimeModeType AiFocusTimeMode() const override;

private:
    AutoBattleModeType _autoMode = AutoBattleModeType::Manual;
};

/// Battles of adventures and missions: beat every wave and stay alive.
class GameMode_Normal : public GameMode_BattleContentsManual {
public:
    GameMode_Normal();
    int MaxWave() const override;
    void SetObjectives() override;
    void OnDead(IActor& actor) override;

protected:
    void OnUpdate(float seconds) override;

private:
    float _untilNextWave = -1;  // below 0: not waiting
};

/// The same against the clock.
class GameMode_Conquest : public GameMode_Normal {
public:
    GameMode_Conquest() { traits.hasProgress = traits.isTimeAttack = true; }
    float Progress() const override;
    float TimeAttackDuration() const override;
    void SetObjectives() override;
};

}  // namespace game
