#pragma once

#include <string>
#include <vector>

namespace game {

/// What nobody would ship of the page in sight, as far as a rule can tell from what is drawn: texts that are cut, lie over one another or
/// can hardly be read before what is behind them, numbers that are written as no other, and more than one amber button. Of a page beneath a
/// popup nothing is said.
std::vector<std::string> FaultsInSight();

}  // namespace game
