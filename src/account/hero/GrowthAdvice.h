#pragma once

#include "data/RewardRecords.h"

namespace game {

struct ActorSchema;
struct TeamSchema;

/// What would make a company's heroes stronger by most, out of all that it can do at once; what to gather for, where that is little.
struct GrowthAdvice {
    enum class Way { None, Gear, Forge, Star, Refining, Polish, SaveForAStar, SaveForRefining };

    Way way = Way::None;
    Ptr<ActorSchema> hero;
    int32_t gain = 0;      // battle power
    String lacks = Empty;  // how far it is to what one gathers for

    static GrowthAdvice For(const List<Ptr<ActorSchema>>& heroes, const TeamSchema& team, int64_t now);

    /// "" when there is none.
    String Words() const;
    /// The tab of a hero's page where it is done.
    const char* Tab() const;
};

}  // namespace game
