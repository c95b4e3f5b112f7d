#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

struct RankObjectiveData;

struct GameRankObjectiveDescTool {
    /// What to do for a better result: "Win within 1 min 30 s".
    static String BuildDesc(const RankObjectiveData& data);
};

}  // namespace game
