#pragma once

#include <stop_token>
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
    /// All of it in one line: whatever becomes of the teams, the fight stays the same.
    static std::string Write(const Fight& fight);
    /// For each written one: whether red has won. Takes seconds, so it is nothing for an answer (see `Caller::Later`). Throws when they
    /// can't be fought.
    static std::vector<bool> Decide(const std::vector<std::string>& fights, const std::string& content, const std::stop_token& stop);
    /// How they are decided. Tests have their own way.
    static inline decltype(&Decide) decide = Decide;
    /// One of them, here and now, by the rules and content that are loaded.
    static bool IsWonByRed(const std::string& fight);
    /// That program: reads them from its input and writes who has won.
    static int Run(const std::string& content);
};

}  // namespace game
