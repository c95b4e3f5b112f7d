#pragma once

#include "chess/battle/ChessBattleWorld.h"

namespace game::ChessBattleSkillSelector {

/// What the computer would do. `skillType` 0: nothing.
struct Result {
    int32_t skillType = 0;
    std::vector<int32_t> targetIds;
};

/// For a unit whose turn waits. Draws from the shared generator: the choice reaches the duel as everybody's does.
Result SelectSkill(ChessBattleWorld& world, ChessBattleActor& actor);

}  // namespace game::ChessBattleSkillSelector
