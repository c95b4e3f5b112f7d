#pragma once

#include <limits>
#include <optional>

#include "battle/rules/actor/IStage.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"
#include "engine/object/Ref.h"

namespace game {

class ActorGroup;
class IActor;
class SpawnPoint;
enum class StageDropType : int32_t { None, Potion, Coin, Chest };

enum class ControlState : int32_t { Playing, Paused };

/// A panel of the battle's screen that a mode wants. The view makes it by its name, and tells it the rest.
struct BattleSubUi {
    String name;                  // its class: "UIBattleTargetHp"
    Ref<IActor> about = {};       // nobody: the whole battle
    int32_t form = 0;             // which of its looks, in the panel's own numbers
    String templateName = Empty;  // another layout of it; empty: the one called like the class
};

/// What a mode merely allows. A mode sets in its constructor what differs; whatever has to be decided is a
/// virtual question of GameMode.
struct GameModeTraits {
    // the course
    bool hasStageData = true;  // a row tells who comes and what is won; battles of companies against each other have none
    bool shouldPlayReadyAnimation = false;
    bool hasProgress = false, hasWave = false, isTimeAttack = false;
    bool shouldExplictRetire = false;
    // who steers
    bool isSupportedController = true, enableAutoSkillUse = true;
    bool supportAssembleGroupAI = false, supportAutoMoveToNextWave = false;
    float rpRechargeRate = 1;
    // heroes
    bool shouldCreatePlayerTeam = true, supportChangeDeadActor = false;
    // the blows
    BattleType battleKind = BattleType::Normal;  // whose rates count
    float damageWeight = 1, shieldWeight = 1;    // of battles that make blows and shields weaker
};

/// The rules of a scene with actors: how a battle begins, goes and ends, and what is allowed in it. `Stage::Instance().Mode()` has the
/// present one; a scene without rules has this class's own answers. Each mode registers itself beside its rules:
///
///     const ModeOf<GameMode_Escort> escort(GameModeType::Escort);
class GameMode : public BattleRules {
public:
    GameMode() = default;
    GameMode(const GameMode&) = delete;
    GameMode& operator=(const GameMode&) = delete;

    bool IsStarted() const { return _isStarted; }
    bool IsPlayed() const final { return _isPlayed; }
    bool IsEnded() const final { return _isEnded; }
    /// Nothing decides this battle but its script.
    bool NoObjectives = false;

    void Start();
    void Play();
    void End();
    void PrepareNextRound();
    void Update(float seconds) { OnUpdate(seconds); }

    // ---- the course ----
    bool HasStageData() const { return traits.hasStageData; }
    virtual void Init() {}
    virtual void SetObjectives() {}
    bool ShouldPlayReadyAnimation() const { return traits.shouldPlayReadyAnimation; }
    virtual void PlayReadyAnimation(Func<void()> done);
    virtual String ReadyStateCutsceneName() const { return ""; }
    bool HasProgress() const { return traits.hasProgress; }
    virtual float Progress() const { return 0; }
    virtual void SetPlayTime(float) {}
    bool IsTimeAttack() const { return traits.isTimeAttack; }
    virtual float TimeAttackDuration() const { return 0; }
    virtual float RemainTime() const { return 0; }
    virtual bool HasNextRound() const { return false; }
    virtual void ShowRoundResult(Func<void()> done) { done(); }
    virtual int CalcScore() const { return 0; }
    bool ShouldExplictRetire() const { return traits.shouldExplictRetire; }
    virtual void Retire() {}
    /// The player wants to leave. True: the mode asks him in words of its own.
    virtual bool AskBeforeExit() { return false; }

    // ---- waves and lives ----
    bool HasWave() const { return traits.hasWave; }
    virtual int MaxWave() const { return 0; }
    virtual bool IsSkippableWave(int /*wave*/) const { return false; }
    /// As soon as no more than so many of its enemies are left; 0: at once.
    virtual void SetSkippableWave(int /*wave*/, int /*enemyCountToCheck*/) {}
    virtual float CalcWaveLength(int wave) const;
    virtual float GetWaveDelay(int wave) const;  // until the next one
    virtual int Life() const { return 0; }
    virtual int MaxLife() const { return 0; }
    virtual void IncLife(int) {}
    virtual void DecLife(int) {}
    /// False: nobody counts such points here.
    virtual bool IncBattlePoint(int) { return false; }

    // ---- the blows ----
    BattleType BattleKind() const final { return traits.battleKind; }
    float DamageWeight() const final { return traits.damageWeight; }
    float ShieldWeight() const final { return traits.shieldWeight; }

    // ---- who steers ----
    bool IsSupportedController() const { return traits.isSupportedController; }
    virtual bool CanControlPlayer() const { return IsSupportedController(); }
    /// Between two fights nobody is led: whatever one leads with is away.
    virtual bool IsResting() const { return false; }
    virtual bool CanUseAutoBattleMode(AutoBattleModeType) const { return false; }
    virtual String GetReasonWhyCantUseAutoBattleMode(AutoBattleModeType) const { return ""; }
    virtual void SetAutoBattleMode(AutoBattleModeType) {}
    virtual IActor* DefaultControlActor() const;
    bool EnableAutoSkillUse() const final { return traits.enableAutoSkillUse; }
    float RpRechargeRate() const final { return traits.rpRechargeRate; }
    bool SupportAssembleGroupAI() const final { return traits.supportAssembleGroupAI; }
    bool SupportAutoMoveToNextWave() const { return traits.supportAutoMoveToNextWave; }

    // ---- heroes ----
    /// Where heroes look for enemies by themselves, when the mode has a rule of its own.
    struct HeroWatch {
        std::optional<Vec3> center = {};  // a post; without one each around himself, and always as far as he can strike
        float reach = std::numeric_limits<float>::max();
    };
    virtual std::optional<HeroWatch> WatchOf(IActor& /*hero*/) const { return {}; }
    bool ShouldCreatePlayerTeam() const { return traits.shouldCreatePlayerTeam; }
    virtual bool UseDefaultPlayerTeamPosition() const { return true; }
    bool SupportChangeDeadActor() const { return traits.supportChangeDeadActor; }
    virtual bool CanChangeDeadActor(const IActor&) const { return false; }
    virtual void ChangeActorOnDead(IActor&) {}
    virtual bool ShouldChange(const IActor&) const { return false; }
    /// Whom they guard; at the end of the battle one sees what has become of him.
    virtual IActor* Ward() const { return nullptr; }

    // ---- the screen, which adds what speaks against a pause on its side ----
    virtual bool Pausable() const { return true; }
    virtual bool PausableWhenAppPaused() const { return Pausable(); }
    virtual bool CanDropStageObject(StageDropType) const { return true; }
    /// Names the mode's panels, each by ShowPanel. Asked whenever the screen shows its interface anew.
    virtual void ShowSubUI();

    // ---- what happens ----
    virtual void OnSpawn(IActor&);
    virtual void OnDead(IActor&);
    virtual void OnSpawnPointActivated(SpawnPoint&) {}
    virtual void OnSpawnPointDeactivated(SpawnPoint&) {}
    /// A pause stops the battle's time. Whoever can't stop it for others overrides this.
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
    static void ShowPanel(const BattleSubUi& panel);
    static void HidePanel(const String& name);

    GameModeTraits traits;

private:
    Ref<IActor> _bigBossHpBarTarget;
    bool _isStarted = false, _isPlayed = false, _isEnded = false;
};

struct GameModeUtility {
    /// One that nobody has registered has the rules of GameMode itself, which allow little and decide nothing.
    static std::shared_ptr<GameMode> CreateGameMode(GameModeType type);
    static bool HasRules(GameModeType type);
    static constexpr bool IsFlagPvp(GameModeType type) { return type == GameModeType::FlagPvpNormal || type == GameModeType::FlagPvpGrand; }
    static constexpr bool IsArenaMode(GameModeType type) { return type >= GameModeType::Dominion && type <= GameModeType::ArenaModeEnd; }
    static constexpr bool IsArenaPvEMode(GameModeType type) { return type == GameModeType::Raid || type == GameModeType::WorldBoss; }
};

/// Registers a mode by its type. The latest has its way.
class ModeMaker {
public:
    using Make = std::shared_ptr<GameMode> (*)();
    ModeMaker(GameModeType type, Make make);
};
template <class T>
struct ModeOf : ModeMaker {
    explicit ModeOf(GameModeType type) : ModeMaker(type, []() -> std::shared_ptr<GameMode> { return std::make_shared<T>(); }) {}
};

}  // namespace game
