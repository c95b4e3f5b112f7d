#pragma once

#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

class Caller;
struct TeamSchema;

/// What lies behind a company that has come far: friends it has met, battles it has won at the lamps that are lit and in missions. All of
/// it was yesterday at the latest: what counts for a day begins with nothing.
void GivePast(Caller& caller);
/// One squad has done its mission and waits to be fetched home, another is still on the way.
void SendOut(TeamSchema& team, int64_t now);
/// The rewards that it has taken for its deeds. The latest still wait.
void TakePastRewards(TeamSchema& team, int64_t now);
/// What else only comes with the weeks: a guest at the inn, a letter in the box, the festivals that have begun, and kettles of which one
/// boils.
void MeetWithWeeks(Caller& caller);
/// It gets a recipe, and those who would stir best; `whoStirs` hears of them. False: no other recipe is left, or nobody is free.
bool FillKettle(TeamSchema& team, int32_t kettle, List<String>* whoStirs = nullptr);

}  // namespace game
