#pragma once

#include "data/HeroRecords.h"

namespace game {

class MersenneTwister;

/// What companies have that nobody plays: they are the same on every machine.
namespace Strangers {

String Id(int32_t kind, int32_t number);
/// The simplest thing that suits the hero for each place, of that rarity and level.
void Dress(ActorSchema& hero, int32_t rarity, int32_t level, MersenneTwister& random);

}  // namespace Strangers
}  // namespace game
