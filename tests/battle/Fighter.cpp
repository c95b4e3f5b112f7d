/*
 * Gives the engine the member list of Fighter, empty here.
 */
#include "tests/battle/Fighter.h"

#include "engine/object/Members.h"

namespace game {

MEMBERS(Fighter)

}  // namespace game
