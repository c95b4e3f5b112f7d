#pragma once

#include "account/economy/DistributedTables.h"
#include "core/MersenneTwister.h"

namespace game {

/// Each team's luck, which is evened out by itself for as long as the server runs.
class Luck {
public:
    /// A table that has hardly been drawn from gives its rarest things up to twice as often. How far a team's has come when its first
    /// draw is made is chance, so that no draw after a server's start is better than another.
    DistributedTables& Of(const String& teamId, MersenneTwister& random) {
        if (!tables.Contains(teamId)) tables.Add(teamId, DistributedTables(random.Next(1000, 3000)));
        return *tables.Find(teamId);
    }

private:
    Dict<String, DistributedTables> tables;
};

}  // namespace game
