#pragma once

#include <vector>

#include "core/Game.h"

namespace game {

/// Everybody against everybody, one game for each in every round.
class FlagPvpLeagueMatchTableMaker {
public:
    struct Match {
        String teamA, teamB;
        bool operator==(const Match&) const = default;
    };
    /// The rounds in their order; none for an odd number of companies.
    static std::vector<std::vector<Match>> CreateMatchTable(const std::vector<String>& teamIds);
};

}  // namespace game
