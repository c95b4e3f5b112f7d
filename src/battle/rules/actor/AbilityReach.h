#pragma once

#include "data/Enums.h"

namespace game {

/// Where whoever has an ability feels it. Power and rows know all of them alike, so nothing else tells a promise from an empty word:
/// `content check` holds the rows of things, skills and characters against this, and the bench FeelTraits this against fights. Whoever
/// lets a rule read another ability, or a creature meet one, changes it here.
enum class AbilityReach {
    Nowhere,
    Seldom,     // only with a skill, or against one, that hardly anybody has
    Creatures,  // and not in duels
    Rivals,     // and not against creatures
    Everywhere
};
AbilityReach ReachOf(ActorAbilityType type);

}  // namespace game
