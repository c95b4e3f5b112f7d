#pragma once

#include <string>
#include <vector>

namespace game {

class ActorGroup;

/// What a battle lacks that its scene, rows and templates should have brought. Nothing in a battle complains by itself when one of them
/// is absent: the camera never starts it, a hero never strikes, nobody ever wins.
struct BattleStartCheck {
    /// Each as words for the log, what comes first in a battle first.
    static std::vector<std::string> FindMissing(const ActorGroup* team);
};

}  // namespace game
