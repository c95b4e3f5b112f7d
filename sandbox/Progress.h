#pragma once

#include "account/progress/AchievementEvents.h"
#include "sandbox/Sandbox.h"

namespace game {

/// Counts for the caller's achievements what the client counts for them, so that it finds the same progress when it signs in again.
void Count(Caller& caller, const List<AchievementUpdater>& updaters);

/// What stands above its target, since newer rules lowered that, could never be claimed.
void LowerToTargets(const List<Ptr<AchievementContSchema>>& conts);

/// The events that begin for a team now. It has them already.
struct BegunEvents {
    List<Ptr<SpecialDailyRewardSchema>> attendance = Empty;
    List<Ptr<SpecialGrowRewardSchema>> growth = Empty;
    List<Ptr<DailyAchievementEventSchema>> achievements = Empty;
    List<Ptr<SeasonPassSchema>> passes = Empty;
    List<Ptr<JumpingEventSchema>> jumps = Empty;

    /// `away`: for how long the player hadn't signed in.
    BegunEvents(TeamSchema& team, int64_t away, int64_t now);
};

}  // namespace game
