#pragma once

#include "core/Game.h"

namespace engine {
class Figure;
}

namespace game {

struct ActorSchema;

/// What a hero holds has the colour of the weapon that he wears: pine of the Yard, iron of the Anvil, and so on.
struct HeldThing {
    static void Show(Figure& figure, const ActorSchema* hero);
};

}  // namespace game
