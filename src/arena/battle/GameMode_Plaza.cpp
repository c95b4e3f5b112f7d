#include "arena/battle/GameMode_Plaza.h"

namespace game {

static const ModeOf<GameMode_Plaza> plaza(GameModeType::Plaza);

GameMode_Plaza::GameMode_Plaza() {
    traits.hasStageData = traits.shouldCreatePlayerTeam = traits.shouldShowDefaultHeroList = traits.enableAutoSkillUse = false;
    traits.playVictoryCamera = traits.canUseCameraDistance = traits.keepsCameraDistance = true;
    using enum BattleMenuButtonType;
    traits.menuButtonTypes = {Camera, Pause, Option, Play};
}

}  // namespace game
