#pragma once

#include "battle/rules/stage/BattleViewParam.h"

namespace game {

/// True once the rows are there, and a view can be pushed. For steps of scripts that begin a battle or a game, signed in or not.
bool IsReadyForTrial();
/// Whoever hasn't signed in has nothing to come back to.
void MakeWayForTrial();
void PushTrial(const std::shared_ptr<BattleViewParam>& param);

}  // namespace game
