#pragma once

#include <memory>
#include <vector>

#include "battle/rules/actor/ActorParameter.h"
#include "data/LayoutRecords.h"
#include "data/TeamRecords.h"

namespace game {

/// Whom each hero will go for when a league battle begins: known beforehand, from what the heroes can do, where they stand and what they
/// are told.
class FirstTargets {
public:
    /// The squad is looked at anew whenever they are reckoned: it may have changed its cells and orders, but not its heroes.
    void SetSide(TeamFlagType side, const TeamSchema& team, const SquadSchema& squad);
    void Reckon();
    /// Empty: for nobody.
    const String& TargetOf(const String& actorId) const;

private:
    struct Fighter {
        TeamFlagType side;
        Ptr<const SquadSlotSchema> slot;
        std::unique_ptr<ActorParameterBase> parameter;
        const Fighter* target = nullptr;
    };
    std::vector<std::unique_ptr<Fighter>> fighters;  // as they take their turns
};

}  // namespace game
