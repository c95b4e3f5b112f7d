#pragma once

#include "account/economy/Deal.h"

namespace game {

struct TeamDeals {
    /// The first new name is free.
    static Deal ChangeName(TeamSchema& team, const String& name, const String& nameNo);
};

}  // namespace game
