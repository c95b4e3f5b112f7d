#include "battle/rules/stage/GameModes.h"

#include <limits>

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "data/StageRecords.h"

namespace game {
namespace {

const ModeOf<GameMode_Normal> normal(GameModeType::Normal), solo(GameModeType::Solo), cutscene(GameModeType::Cutscene);
const ModeOf<GameMode_Conquest> conquest(GameModeType::Conquest);

}  // namespace

// ---- the roots ----

AISkillUseModeType GameMode_BattleContentsBase::AiSkillUseMode() const { return GameOptionManager::Instance().AiSkillUseMode(); }
float GameMode_BattleContentsBase::RemainTime() const {
    const float whole = TimeAttackDuration();
    return whole > 0 ? std::max(0.0f, whole - PlayTime()) : std::numeric_limits<float>::max();
}
void GameMode_BattleContentsBase::PlayReadyAnimation(Func<void()> done) {
    const Stage* stage = Stage::Instance();
    if (!stage || stage->ReadyAnimationWanted.IsEmpty()) done();
    else stage->ReadyAnimationWanted(done);
}
bool GameMode_BattleContentsBase::PausableWhenAppPaused() const {
    const Stage* stage = Stage::Instance();
    return Pausable() && !(stage && stage->Battle() && stage->Battle()->doContinuousBattle);
}
void GameMode_BattleContentsBase::OnUpdate(float seconds) {
    if (IsPlayed() && !IsEnded()) _playTime += seconds;
}

GameMode_BattleContentsAuto::GameMode_BattleContentsAuto() {
    traits.isSupportedController = false;
    traits.menuButtonTypes = {BattleMenuButtonType::Pause, BattleMenuButtonType::Option, BattleMenuButtonType::Play};
}

GameMode_BattleContentsManual::GameMode_BattleContentsManual() { traits.canUseCameraDistance = traits.supportAssembleGroupAI = true; }
AIFocusTimeModeType GameMode_BattleContentsManual::AiFocusTimeMode() const { return GameOptionManager::Instance().AiFocusTimeMode(); }

// ---- against waves ----

GameMode_Normal::GameMode_Normal() {
    traits.playVictoryCamera = traits.hasWave = traits.supportAutoMoveToNextWave = traits.useNavigator = true;
}
int GameMode_Normal::MaxWave() const { return Stage::Instance() ? Stage::Instance()->MaxWave() : 0; }

void GameMode_Normal::SetObjectives() {
    GameObjectiveManager& judge = GameObjectiveManager::Instance();
    judge.Add(GameObjectiveConditionType::AllSpawnEnemyDead, GameObjectiveType::Victory);
    judge.Add(GameObjectiveConditionType::AllPlayerDead, GameObjectiveType::Defeat);
}

/// With the last one of a wave the next one is on its way.
void GameMode_Normal::OnDead(IActor& actor) {
    GameMode::OnDead(actor);
    constexpr float Breath = 1.5f;
    if (IsEnded() || !IsPlayed() || NoObjectives || ActorManager::Instance().HasEnemyByTeamFlag(TeamFlagType::Red, false)) return;
    const Stage* stage = Stage::Instance();
    if (stage && stage->Layout() && stage->Layout()->NextSpawnPoint()) _untilNextWave = Breath;
}

void GameMode_Normal::OnUpdate(float seconds) {
    GameMode_BattleContentsBase::OnUpdate(seconds);
    if (!IsPlayed() || IsEnded() || _untilNextWave < 0 || (_untilNextWave -= seconds) > 0) return;
    _untilNextWave = -1;
    Stage::Instance()->StartNextWave();
}

float GameMode_Conquest::TimeAttackDuration() const {
    const StageData* data = Stage::Instance() ? Stage::Instance()->GetStageData() : nullptr;
    return data ? data->conquestTime : 0;
}
float GameMode_Conquest::Progress() const {
    const float whole = TimeAttackDuration();
    return whole > 0 ? PlayTime() / whole : 0;
}
void GameMode_Conquest::SetObjectives() {
    GameMode_Normal::SetObjectives();
    GameObjectiveManager::Instance().Add(GameObjectiveConditionType::TimeOver, GameObjectiveType::Defeat);
}

}  // namespace game
