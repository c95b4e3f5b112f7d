#pragma once

#include <vector>

#include "core/Game.h"
#include "data/Enums.h"
#include "engine/base/Math.h"

namespace game {

class ActorParameterBase;

/// What a hero of the league knows of an enemy when he chooses whom to go for. That can be asked before a battle, too: nobody needs to
/// stand anywhere for it.
struct LeagueFoe {
    LeagueFoe(const ActorParameterBase& who, Vec3 place, AITargetTacticsType tactics, bool isAfterHim);

    const ActorParameterBase* who;
    Vec3 place;
    AITargetTacticsType tactics;  // what the enemy himself is told to do
    bool isAfterHim;              // the enemy goes for whoever chooses
    int32_t attack;
};

/// Each hero of a league has orders of his own: to fight whoever comes, to stop the enemy's hunters, or to hunt one kind of enemy himself.
struct LeagueTactics {
    static bool IsHunt(AITargetTacticsType tactics);
    /// Whom he goes for from there, by his place in the list. -1: nobody is there.
    static int32_t Choose(AITargetTacticsType tactics, Vec3 from, const std::vector<LeagueFoe>& foes);
    /// A hunter whose work is done.
    static int32_t ChooseNearest(Vec3 from, const std::vector<LeagueFoe>& foes);
};

}  // namespace game
