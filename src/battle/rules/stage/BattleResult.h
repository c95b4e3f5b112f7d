/*
 * Names how a battle ends; BattleOutcome::IsWon() takes GameClear alone for a victory, so a draw
 * isn't one.
 */
#pragma once

#include <cstdint>

namespace game {

enum class BattleResult : int32_t { None, GameClear, GameOver, GameDraw };

}  // namespace game
