#pragma once

#include "account/economy/Deal.h"

namespace game {

struct AchievementData;

/// Taking what achievements are worth.
struct AchievementUtil {
    /// What was reached, and its reward still waits.
    static bool IsClaimable(const TeamSchema& team, const AchievementData& data);
    /// The reward was taken.
    static Deal Complete(TeamSchema& team, const AchievementData& data);
};

}  // namespace game
