#pragma once

#include <optional>

#include "battle/rules/stage/BattleOutcome.h"
#include "battle/rules/stage/GameMode.h"
#include "battle/rules/stage/StageLayout.h"
#include "engine/object/Event.h"

namespace game {

struct StageData;

/// The one object of every scene with actors: its layout, its rules, the wave it is in, the player's heroes, its time and its end.
class Stage : public IStage {
    COMPONENT(Stage, IStage)
public:
    /// The loaded scene's, or null.
    static Stage* Instance();
    /// The present rules; a scene without has plain ones that allow little.
    static GameMode& CurrentMode();

    /// Chooses the layout and the rules. Once for a scene.
    void Init(GameModeType modeType, int32_t customLayoutId, Ptr<const StageData> data);
    void Init(const Ptr<BattleViewParam>& battle);
    void OnStartBattle();
    void OnPlayBattle() { _mode->Play(); }
    /// What was asked for; null where nobody asked for a battle.
    const BattleViewParam* Battle() const { return _battle.get(); }

    GameMode& Mode() const { return *_mode; }
    const BattleRules& Rules() const override { return *_mode; }
    StageLayout* Layout() const { return _layout.Get(); }
    const StageData* GetStageData() const { return _data.get(); }

    // ---- waves: the mode decides when they begin, triggers who comes then ----
    int CurWave() const { return _wave; }
    /// False: the mode has no such wave. Wave 0 is what stands there before the first.
    bool StartWave(int wave);
    /// It has sent everybody.
    bool IsWaveDone(int wave) const;
    bool SkipWave();
    /// The last one has sent everybody, and nobody of them is left.
    bool IsAllWaveCleared() const;
    Event<int> WaveStartedEvent;

    // ---- those who come ----
    /// What the lamps at the top of the screen count: waves, or the groups in which enemies come.
    int LampCount() const;
    int LitLamps() const;
    /// Where the next group will come.
    std::optional<Vec3> NextWavePosition(Vec3 from) const;
    /// Somebody will still come.
    bool HasSpawnPoint() const;
    Event<> SpawnPointExpired;
    /// Those whom points and triggers call by a number. Made when first asked for.
    ActorGroup& GetAIGroup(int32_t layer);
    ActorGroup* FindAIGroup(int32_t layer) const;

    // ---- the player's side ----
    const std::shared_ptr<ActorGroup>& ControlGroup() const override { return _controlGroup; }
    void SetControlGroup(std::shared_ptr<ActorGroup> group);
    Event<ActorGroup*> ControlGroupChanged;
    bool IsVisible(TeamFlagType observer, const IActor& target) const override;

    // ---- time ----
    void Step(float seconds) override;
    Tweens& GetTweens() override { return _tweens; }
    /// For triggers, platforms, shakes and the like.
    Event<float> Stepped;

    // ---- the end ----
    /// The first decision counts: an objective's, the rules', or the player's who gives up.
    void Decide(BattleResult result);
    void GiveUp();
    BattleResult Result() const { return _result; }        // None: it goes on
    void ForgetResult() { _result = BattleResult::None; }  // another round
    Event<BattleResult> Decided;
    BattleOutcome Outcome() const;

    // ---- for whoever shows the battle ----
    Event<const BattleSubUi&> SubUiShown;
    Event<const String&> SubUiHidden;
    Event<bool> StoodStill;                    // in a pause, and no longer
    Event<Func<void()>> ReadyAnimationWanted;  // what it calls when it is over

protected:
    void OnUpdate() override;

private:
    void CountKill(const IActor& actor);

    std::shared_ptr<GameMode> _mode = std::make_shared<GameMode>();
    Ref<StageLayout> _layout;
    Ptr<BattleViewParam> _battle;
    Ptr<const StageData> _data;
    int _wave = 0;
    std::vector<int> _wavesToTell;
    std::shared_ptr<ActorGroup> _controlGroup;
    std::vector<std::pair<int32_t, std::shared_ptr<ActorGroup>>> _aiGroups;
    Tweens _tweens;
    BattleResult _result = BattleResult::None;
    bool _gaveUp = false;
    List<Ptr<KillDesc>> _kills = Empty;
};

}  // namespace game
