#pragma once

#include "battle/rules/stage/BattleViewParam.h"

namespace game {

struct Arena_GameInfo;

/// Which game on a live server a battle is.
struct ArenaBattle : BattleFeature {
    explicit ArenaBattle(int32_t gameType) : gameType(gameType) {}
    int32_t gameType;
};

struct StartArenaBattleUtil {
    /// Into the battle that a room's server has made ready. `jumpToBattle`: the present view is come back to; otherwise the battle takes
    /// its place.
    static void EnterLevel(const Arena_GameInfo& gameInfo, bool jumpToBattle);
};

}  // namespace game
