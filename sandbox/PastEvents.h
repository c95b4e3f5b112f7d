#pragma once

#include "core/Game.h"
#include "data/AchievementRecords.h"
#include "data/RewardRecords.h"

namespace game {

class Caller;

/// A list that is over brings what was done on it and not taken. What it gives for several of them together comes along, though it counts
/// only those that were taken.
void AddGiftsForSeveral(const TeamSchema& team, const AchievementSetData& list, List<Ptr<RewardGenData>>& gifts);

/// What was earned in a festival, a season or a month and not taken comes by letter when that is over. The company's records of it go, so
/// that it begins like a new one when the same row runs again, a year later; and whoever comes back a second time is welcomed again.
void SettlePastEvents(Caller& caller, int64_t now);

}  // namespace game
