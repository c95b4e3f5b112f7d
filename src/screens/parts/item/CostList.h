#pragma once

#include "ui/resource/UIGameResourceList.h"

namespace game {

// How pages show what something takes: gold on the button, all else in a row, with what there is beside what is needed.

/// The piece that the player chooses comes first, then heroes' cards. An empty place for it has the tag "Choose".
void ListCosts(const Ref<UIGameResourceList>& list, const GameResources& costs);
/// Where it can be got, for whoever touches it in the row.
void FindCost(UIGameResourceListElem& elem);
/// Red when there isn't enough.
void WriteGoldCost(const Ref<UILabel>& label, int32_t gold);
/// So many of something; red while there aren't as many.
void WriteCost(const Ref<UILabel>& label, int32_t needed, int32_t owned);
void WriteGoldCost(const Ref<UILabel>& label, const GameResources& costs, int32_t times = 1);
/// "0" reads like what comes of it.
void WriteGoldCostOrFree(const Ref<UILabel>& label, const GameResources& costs);
/// Whether the company has all of it but the gold: that is found on every way, and the button says when it is short.
bool HasThings(const GameResources& costs);

}  // namespace game
