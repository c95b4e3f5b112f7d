/*
 * Runs a fight in numbered waves around somebody who is guarded. OnStart puts the heroes on their
 * way points and starts wave 0, OnPlay starts wave 1. After that a spawn point that goes quiet can
 * bring on the next wave, at once or through a countdown that OnUpdate runs down. The guarded one
 * is found by his tag whenever he is needed, so no reference to him is kept here.
 */
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/GameModes.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "data/StageRecords.h"

namespace game {
namespace {

/// Somebody who can't defend himself has to outlast all waves. Each begins some time after the one before has sent its last ones.
class GameMode_Defense : public GameMode_BattleContentsManual {
public:
    GameMode_Defense() { traits.shouldPlayReadyAnimation = traits.hasWave = true; }
    int MaxWave() const override {
        const StageData* data = Stage::Instance() ? Stage::Instance()->GetStageData() : nullptr;
        return data && data->defenseData ? data->defenseData->maxWave : 0;
    }
    IActor* Ward() const override { return GetDefenseTarget(); }
    bool UseDefaultPlayerTeamPosition() const override { return false; }
    /// Each keeps to his post, or all to one.
    std::optional<HeroWatch> WatchOf(IActor& hero) const override {
        constexpr float WellWithin = 0.95f;
        const StageLayout* layout = Stage::Instance()->Layout();
        const WayPoint* post = layout ? layout->GetFriendCommonDefensePoint() : nullptr;
        if (!post && layout) post = layout->GetFormationDefensePoint(hero);
        // The common post goes before the hero's own. A keep range of 10 gives a reach of 9.5;
        // without a post the centre is the hero himself and the reach 0.
        return post ? HeroWatch{post->Object().Position(), post->defenseMode_KeepRange * WellWithin} : HeroWatch{{}, 0};
    }

    void SetObjectives() override {
        GameObjectiveManager& judge = GameObjectiveManager::Instance();
        judge.Add(GameObjectiveConditionType::AllWaveEnemyDead, GameObjectiveType::Victory);
        judge.Add(GameObjectiveConditionType::AllPlayerDead, GameObjectiveType::Defeat);
        judge.Add(GameObjectiveConditionType::DefenseTargetDead, GameObjectiveType::Defeat);
    }

    void OnSpawn(IActor& actor) override {
        GameMode::OnSpawn(actor);
        // Names the panels again once he is there, since the layout of the wave panel depends on
        // whether a target is found.
        if (actor.HasTag(DefenseTargetActor)) ShowSubUI();
    }
    void OnSpawnPointDeactivated(SpawnPoint& point) override {
        Stage& stage = *Stage::Instance();
        // A wave may have several spawn points: those that finish before the wave is done change
        // nothing here, nor do points of another type.
        if (IsEnded() || point.spawnType != SpawnType::Wave || !stage.IsWaveDone(stage.CurWave())) return;
        const float delay = GetWaveDelay(stage.CurWave());
        if (delay > 0) _timeToNextWave = delay;
        else stage.StartWave(stage.CurWave() + 1);
    }

    void ShowSubUI() override {
        GameMode::ShowSubUI();
        IActor* target = GetDefenseTarget();
        constexpr int32_t MissionTarget = 1;
        if (target) ShowPanel({.name = "UIBattleTargetHp", .about = target, .form = MissionTarget});
        ShowPanel({.name = "UIBattleWaveProgress", .templateName = target ? "" : "UIBattleWaveProgressNoTarget"});
        ShowPanel({.name = "UIBattleElapsedTime", .templateName = "UIBattleElapsedTimeAside"});
    }

protected:
    void OnStart() override {
        PlaceHeroesOnWayPoints();
        Stage::Instance()->StartWave(0);
    }
    void OnPlay() override { Stage::Instance()->StartWave(1); }
    void OnUpdate(float seconds) override {
        GameMode_BattleContentsBase::OnUpdate(seconds);
        // The time is taken off only while a countdown runs. With 0.5 left and a step of 0.6 it
        // falls to -0.1, and the wave starts.
        if (IsEnded() || _timeToNextWave <= 0 || (_timeToNextWave -= seconds) > 0) return;
        // Cleared before StartWave, so that a delay set during that call isn't wiped out.
        _timeToNextWave = 0;
        Stage::Instance()->StartWave(Stage::Instance()->CurWave() + 1);
    }

private:
    static IActor* GetDefenseTarget() { return ActorManager::Instance().FindActorByTag(DefenseTargetActor); }

    float _timeToNextWave = 0;  // 0: none is awaited
};
const ModeOf<GameMode_Defense> defense(GameModeType::Defense);

}  // namespace
}  // namespace game
