#pragma once

#include "arena/battle/GameMode_Plaza.h"

namespace game {

/// The yard of a house.
class GameMode_GuildSquare : public GameMode_Plaza {};

}  // namespace game
