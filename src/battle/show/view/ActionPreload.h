#pragma once

#include "core/Game.h"
#include "engine/base/Dict.h"

namespace game {

/// What one sees and hears of a fighter's animations, made ready before the battle: otherwise his first blow of each kind would hold up
/// a frame.
struct ActionPreload {
    static void Of(int32_t raceType, int32_t costumeType);
    /// Whom one of a race may call: by race, one for each skill that does.
    static Dict<int32_t, int32_t> SummonsOf(int32_t raceType, int32_t costumeType);
};

}  // namespace game
