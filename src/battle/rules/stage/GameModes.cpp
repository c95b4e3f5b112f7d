#include "battle/rules/stage/GameModes.h"

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/intro/GameMode_IntroTutorial.h"
#include "data/StageRecords.h"

namespace game {

bool HasOwnRules(GameModeType type) { return type == GameModeType::Normal || type == GameModeType::Conquest || type == GameModeType::Solo; }

std::shared_ptr<GameMode> MakeGameMode(GameModeType type) {
    std::shared_ptr<GameMode> mode;
    if (type == GameModeType::Conquest) mode = std::make_shared<GameMode_Conquest>();
    else if (type == GameModeType::IntroTutorial) mode = std::make_shared<GameMode_IntroTutorial>();
    else mode = std::make_shared<GameMode_Normal>();
    mode->Type = type;
    return mode;
}

AISkillUseModeType GameMode_Normal::AiSkillUseMode() const { return GameOptionManager::Instance().AiSkillUseMode(); }
AIFocusTimeModeType GameMode_Normal::AiFocusTimeMode() const { return GameOptionManager::Instance().AiFocusTimeMode(); }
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
    if (!IsPlayed() || IsEnded()) return;
    _playTime += seconds;
    if (_untilNextWave < 0 || (_untilNextWave -= seconds) > 0) return;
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
