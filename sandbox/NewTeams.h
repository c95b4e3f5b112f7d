#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// How companies begin on these servers, beside what the rows say. For whoever tries what comes later in the game.
struct NewTeams {
    static inline String lastQuest;   // of the story: done, with all before it; empty: none
    static inline int32_t level = 0;  // of companies and their heroes; 0: the first
};

/// Tells companies of one name apart.
String NewNameNumber();

}  // namespace game
