#pragma once

#include "data/AchievementRecords.h"

namespace game {

class Caller;

/// Whoever stood among the best when a week ended wears its medal for the next one. Made as a static object, like the answers.
class Medals {
public:
    /// The teams as they stood at that moment, the best first.
    using Ranking = List<String> (*)(const Caller& caller, int64_t at);
    Medals(MedalCategoryType category, Ranking ranking);
};

}  // namespace game
