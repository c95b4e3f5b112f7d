#pragma once

#include "battle/rules/stage/GameModeType.h"
#include "core/GameOption.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"
#include "engine/object/Ref.h"

namespace game {

class ActorGroup;
class IActor;
class SpawnPoint;
enum class ControlState : int32_t;
enum class StageDropType : int32_t;

enum class BattleMenuButtonType : int32_t {
    Camera,
    SemiAuto,
    FullAuto,
    Pause,
    Exit,
    Chat,
    Option,
    Play,
    ExitInPlay = 10,
    ChatInPlay,
    Record,
    CameraInPause = 20
};

/// The rules of a scene with actors: how a battle begins, goes and ends, and what is allowed in it. `Stage::Instance().Mode()` has the
/// present one; a scene without rules has this class's own answers.
class GameMode {
public:
    GameMode() = default;
    GameMode(const GameMode&) = delete;
    GameMode& operator=(const GameMode&) = delete;
    virtual ~GameMode() = default;

    GameModeType Type = GameModeType::Normal;
    bool IsStarted() const { return _isStarted; }
    bool IsPlayed() const { return _isPlayed; }
    bool IsEnded() const { return _isEnded; }
    /// Nothing decides this battle but its script.
    bool NoObjectives = false;

    void Start();
    void Play();
    void End();
    void PrepareNextRound();
    void Update(float seconds);

    // ---- the course ----
    virtual void Init() {}
    virtual void SetObjectives() {}
    virtual bool ShouldPlayReadyAnimation() const { return false; }
    virtual void PlayReadyAnimation(Func<void()> done) { done(); }
    virtual String ReadyStateCutsceneName() const { return ""; }
    virtual bool CanPlayStartCameraAnim() const { return false; }
    virtual bool HasProgress() const { return false; }
    virtual float Progress() const { return 0; }
    virtual float PlayTime() const { return 0; }
    virtual void SetPlayTime(float) {}
    virtual bool IsTimeAttack() const { return false; }
    virtual float TimeAttackDuration() const { return 0; }
    virtual float RemainTime() const { return 0; }
    virtual bool HasNextRound() const { return false; }
    virtual void ShowRoundResult(Func<void()> done) { done(); }
    virtual int CalcScore() const { return 0; }
    virtual bool ShouldExplictRetire() const { return false; }
    virtual void Retire() {}

    // ---- waves and lives ----
    virtual bool HasWave() const { return false; }
    virtual int MaxWave() const { return 0; }
    virtual bool IsSkippableWave(int /*wave*/) const { return false; }
    virtual float CalcWaveLength(int wave) const;
    virtual float GetWaveDelay(int wave) const;
    virtual int Life() const { return 0; }
    virtual int MaxLife() const { return 0; }
    virtual void IncLife(int) {}
    virtual void DecLife(int) {}

    // ---- the end's looks ----
    virtual bool PlayVictoryCamera() const { return false; }
    virtual IActor* VictoryCameraTarget() const { return nullptr; }
    virtual String VictoryCameraConfigName() const { return "VictoryDefault"; }
    virtual bool ShowActorVictoryAnimation() const { return true; }
    virtual bool UseGrayOnDefeat() const { return true; }
    virtual bool HideHudOnEndOfBattle() const { return true; }

    // ---- who steers ----
    virtual bool IsSupportedController() const { return true; }
    virtual bool CanControlPlayer() const { return IsSupportedController(); }
    virtual bool CanUseAutoBattleMode(AutoBattleModeType) const { return false; }
    virtual String GetReasonWhyCantUseAutoBattleMode(AutoBattleModeType) const { return ""; }
    virtual AutoBattleModeType AutoBattleMode() const { return AutoBattleModeType::Manual; }
    virtual void SetAutoBattleMode(AutoBattleModeType) {}
    virtual AutoBattleModeType GetAutoBattleModeOfActor(const IActor&) const { return AutoBattleMode(); }
    virtual AutoBattleModeType GetAutoBattleModeOfActorGroup(const ActorGroup&) const { return AutoBattleMode(); }
    virtual IActor* DefaultControlActor() const;
    virtual AISkillUseModeType AiSkillUseMode() const { return AISkillUseModeType::Manual; }
    virtual AIFocusTimeModeType AiFocusTimeMode() const { return AIFocusTimeModeType::Off; }
    virtual bool EnableAutoSkillUse() const { return true; }
    virtual float RpRechargeRate() const { return 1; }
    virtual bool SupportAssembleGroupAI() const { return false; }
    virtual bool SupportAutoMoveToNextWave() const { return false; }
    virtual bool UseNavigator() const { return false; }

    // ---- heroes ----
    virtual bool ShouldCreatePlayerTeam() const { return true; }
    virtual bool UseDefaultPlayerTeamPosition() const { return true; }
    virtual bool SupportChangeDeadActor() const { return false; }
    virtual bool CanChangeDeadActor(const IActor&) const { return false; }
    virtual void ChangeActorOnDead(IActor&) {}
    virtual bool ShouldChange(const IActor&) const { return false; }

    // ---- the screen ----
    virtual bool Pausable() const { return true; }
    virtual bool PausableWhenAppPaused() const { return Pausable(); }
    virtual bool CanUseCameraDistance() const { return false; }
    virtual CameraDistanceModeType CameraDistance() const { return CameraDistanceModeType::Default; }
    virtual void SetCameraDistance(CameraDistanceModeType) {}
    virtual bool IgnoreTimeScaleForCameraAnimation() const { return false; }
    virtual bool ShouldShowDefaultHeroList() const { return true; }
    virtual bool ShouldShowMenuButtons() const { return true; }
    virtual const std::vector<BattleMenuButtonType>& MenuButtonTypes() const;
    virtual bool ShouldShowOffscreenIndicators(const IActor&) const { return true; }
    virtual bool ShouldShowSpeechBalloon() const { return true; }
    virtual bool ShowHpBarOnLargeModel() const { return false; }
    virtual bool CanDropStageObject(StageDropType) const { return true; }
    /// Panels of the mode's own. Every mode shows the big boss's health.
    virtual void ShowSubUI();

    // ---- what happens ----
    virtual void OnSpawn(IActor&);
    virtual void OnDead(IActor&);
    virtual void OnSpawnPointActivated(SpawnPoint&) {}
    virtual void OnSpawnPointDeactivated(SpawnPoint&) {}
    virtual void OnControlStateChanged(ControlState state);
    virtual void OnControlActorChanged(IActor*) {}
    virtual void OnCompleteLoadingView() {}

    /// This mode as one of that kind, to reach what only it can do.
    template <class T>
    T* As() {
        return dynamic_cast<T*>(this);
    }

protected:
    virtual void OnStart() {}
    virtual void OnPlay() {}
    virtual void OnEnd() {}
    virtual void OnPrepareNextRound() {}
    virtual void OnUpdate(float /*seconds*/) {}

private:
    Ref<IActor> _bigBossHpBarTarget;
    bool _isStarted = false, _isPlayed = false, _isEnded = false;
};

}  // namespace game
