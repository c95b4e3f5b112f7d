#pragma once

#include "account/economy/Deal.h"

namespace game {

struct TeamDeals {
    /// The first new name is free.
    static Deal ChangeName(TeamSchema& team, const String& name, const String& nameNo);
    /// True once a day, by the plan of daily logins: the account remembers it.
    static bool BeginDay(TeamSchema& team, int64_t now);
};

}  // namespace game
