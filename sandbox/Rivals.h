#pragma once

#include <vector>

#include "data/PvpRecords.h"
#include "data/TeamRecords.h"

namespace game {

/// Companies that go up on the Great Stage without a player behind them, so that nobody is ever without a rival. They are the same on every
/// machine, and new points come to them every day.
class Rivals {
public:
    struct Company {
        Ptr<TeamSchema> team;  // with its squads and all that its heroes wear
        /// Of its squads, by league; a tier of 0 is none.
        int32_t power[3] = {}, tier[3] = {};
        int32_t weaker[3] = {};  // of a thousand in its tier
    };
    static const std::vector<Company>& All();
    static const Company* Find(const String& teamId);
    static int32_t PointsOf(const Company& company, FlagPvpType type, int64_t now);
    /// Whom a rival is attacked with, or attacks with: squads as servers send them.
    static List<int32_t> SquadsOf(FlagPvpType type);
    /// On which cells a hero of his kind is at his best.
    static void Place(SquadSchema& squad, const TeamSchema& team);
};

}  // namespace game
