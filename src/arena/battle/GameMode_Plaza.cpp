#include "arena/battle/GameMode_Plaza.h"

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"

namespace game {

static const ModeOf<GameMode_Plaza> plaza(GameModeType::Plaza);

GameMode_Plaza::GameMode_Plaza() {
    traits.hasStageData = traits.shouldCreatePlayerTeam = traits.shouldShowDefaultHeroList = traits.enableAutoSkillUse = false;
    traits.playVictoryCamera = traits.canUseCameraDistance = true;
    using enum BattleMenuButtonType;
    traits.menuButtonTypes = {Camera, Pause, Option, Play};
}

CameraDistanceModeType GameMode_Plaza::CameraDistance() const {
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    return save ? save->CameraDistanceMode() : CameraDistanceModeType::Default;
}
void GameMode_Plaza::SetCameraDistance(CameraDistanceModeType mode) {
    if (TeamSaveData* save = Session::Instance().TeamSaveData()) save->SetCameraDistanceMode(mode);
}

}  // namespace game
