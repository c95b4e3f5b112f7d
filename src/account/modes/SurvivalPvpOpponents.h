#pragma once

#include "data/TeamRecords.h"

namespace game {

/// Who waits behind a door of the House when no company does: a seed always sends the same ones.
struct SurvivalPvpOpponents {
    static Ptr<TeamSchema> Make(int32_t cycle, int32_t seed);
    /// The company's strongest five, the first as their leader, in the squad that guards a door.
    static void SetDefence(TeamSchema& team);
};

}  // namespace game
