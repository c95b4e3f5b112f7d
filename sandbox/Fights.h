#pragma once

#include <string>
#include <vector>

#include "data/TeamRecords.h"

namespace game {

/// Battles that no player fights: games of a tournament, and those who come while one is away.
///
/// They are fought by the client's own rules, so whoever watches one later sees the same winner. A process has room for one battle at a
/// time: the servers start a program of their own for them, `sandbox --fight`.
struct Fights {
    struct Side {
        Ptr<TeamSchema> team;
        Ptr<SquadSchema> squad;
        /// A team of nothing but those who fight.
        static Side Of(const String& teamId, const List<Ptr<ActorSchema>>& actors, const List<Ptr<ItemSchema>>& items,
                       const Ptr<SquadSchema>& squad);
    };
    struct Fight {
        Side red, blue;
        int32_t seed = 0;
    };
    /// For each: whether red has won. Throws when they can't be fought.
    static std::vector<bool> Decide(const std::vector<Fight>& fights, const std::string& content);
    /// How they are decided. Tests have their own way.
    static inline std::vector<bool> (*decide)(const std::vector<Fight>& fights, const std::string& content) = Decide;
    /// That program: reads them from its input and writes who has won.
    static int Run(const std::string& content);
};

}  // namespace game
