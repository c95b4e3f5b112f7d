#pragma once

#include "battle/rules/stage/BattleViewParam.h"

namespace game {

/// True once the rows are there, and a view can be pushed. For steps of scripts that begin a battle, signed in or not.
bool IsReadyForTrial();
void PushTrial(const std::shared_ptr<BattleViewParam>& param);

}  // namespace game
