#pragma once

#include "core/Game.h"

namespace engine {
class Figure;
}

namespace game {

struct ActorSchema;

/// What a hero holds is the weapon that he wears. Where it is of the same shape as the thing that everybody knows him by, Cressa's lantern
/// or Hewin's axe, he keeps that, and it has the weapon's colour: pine of the Yard, iron of the Anvil, and so on.
struct HeldThing {
    static int32_t WeaponOf(const ActorSchema* hero);  // 0: he wears none
    static void Show(Figure& figure, int32_t race, int32_t weapon);
};

}  // namespace game
