#include "arena/battle/GameMode_Plaza.h"

#include "arena/battle/LiveMoves.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/MoveTask.h"
#include "battle/rules/stage/Stage.h"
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

/// Others see him stop when they hear of it, wherever a slow line has let him come by then. So he tells where he has stopped.
void GameMode_Plaza::OnUpdate(float) {
    constexpr float There = 0.1f;
    const IActor* own = Stage::PlayerActor();
    const MoveTask* walk = own ? own->ActionSystem().Task<MoveTask>(false) : nullptr;
    if (!own || (walk && walk->IsActive()) || MathHelper::Distance2D(own->Position(), stands) < There) return;
    stands = own->Position();
    LiveMoves::TellWhereTheyStand();
}

}  // namespace game
