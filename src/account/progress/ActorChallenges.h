#pragma once

#include "core/Game.h"

namespace game {

struct TeamSchema;

/// How much a company has done of what one of its heroes has set himself, in percent. 0 for a hero without such a list.
float GetActorChallengeProgress(const TeamSchema& team, int32_t race);

}  // namespace game
