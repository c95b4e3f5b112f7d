#pragma once

#include "core/Game.h"
#include "data/MinigameRecords.h"

namespace game {

struct MiniGameUtil {
    /// Asks the server for a play, and opens the game when it agrees. Whether there are tries left is asked before.
    static void StartMiniGame(MiniGameType type);
    /// Opens the game's screen. A play with the seed 0 is nobody's: it can be tried and isn't counted.
    static void Open(MiniGameType type, int32_t seed);
    static String GetMiniGameTitle(MiniGameType type);
    /// Among the best so many of a hundred. 0: in the lower half, of which nobody needs to hear.
    static int32_t TopPercent(int32_t rank, int32_t all);
};

}  // namespace game
