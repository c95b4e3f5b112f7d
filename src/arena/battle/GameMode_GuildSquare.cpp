/*
 * Ties GameModeType::GuildSquare to a class that behaves just as GameMode_Plaza.
 */
#include "arena/battle/GameMode_GuildSquare.h"

namespace game {

static const ModeOf<GameMode_GuildSquare> square(GameModeType::GuildSquare);

}  // namespace game
