#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace game {

struct StartGuildWarBattleUtil {
    /// Attacks a fort of another house with the squad for it. Nobody guards it: there is no battle, and `onCompleted` hears the seed by
    /// which the attack is ended.
    static void StartOffense(const String& guildId, int32_t type, Func<void(int32_t)> onCompleted);
};

}  // namespace game
