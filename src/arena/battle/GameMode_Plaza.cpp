#include "arena/battle/GameMode_Plaza.h"

#include "battle/show/screen/ModeLook.h"

namespace game {

static const ModeOf<GameMode_Plaza> plaza(GameModeType::Plaza);
static const LookOf look({GameModeType::Plaza, GameModeType::GuildSquare},
                         {.menuButtonTypes = {BattleMenuButtonType::Camera, BattleMenuButtonType::Pause, BattleMenuButtonType::Option,
                                              BattleMenuButtonType::Play},
                          .shouldShowDefaultHeroList = false,
                          .canUseCameraDistance = true,
                          .keepsCameraDistance = true,
                          .shouldShowOffscreenIndicators = [](const IActor&) { return false; }});  // whoever strolls by isn't looked for

GameMode_Plaza::GameMode_Plaza() { traits.hasStageData = traits.shouldCreatePlayerTeam = traits.enableAutoSkillUse = false; }

}  // namespace game
