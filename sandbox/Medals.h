#pragma once

#include "data/AchievementRecords.h"
#include "engine/base/Dict.h"

namespace game {

class Caller;

/// Whoever stood among the best when a week ended wears its medal for the next one. Made as a static object, like the answers.
class Medals {
public:
    /// The teams as they stood at that moment, the best first.
    using Ranking = List<String> (*)(const Caller& caller, int64_t at);
    Medals(MedalCategoryType category, Ranking ranking);
    /// One ranking for each of several, heroes say: by whose number, of those who have one this week.
    using Rankings = Dict<int32_t, List<String>> (*)(const Caller& caller);
    Medals(MedalCategoryType category, Rankings rankings);
};

}  // namespace game
