#pragma once

#include "core/ViewParam.h"

namespace game {

struct AchievementViewParam : ViewParam {
    String contextName = "Team";  // or "Guild"

    /// What is open in the company's own book, also after a visit elsewhere.
    struct TeamContextParam {
        String tabState = "Daily";  // a tab's key
        int32_t selectedChallengeActorRace = -1;
    };
    TeamContextParam teamContextParam;
};

}  // namespace game
