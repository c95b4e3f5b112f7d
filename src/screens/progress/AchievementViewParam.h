#pragma once

#include "core/ViewParam.h"

namespace game {

struct AchievementViewParam : ViewParam {
    String contextName = "Team";  // or "Guild"

    /// What is open in the company's own book, also after a visit elsewhere.
    struct TeamContextParam {
        String tabState = "Daily";  // a tab's key
        int32_t selectedChallengeActorRace = -1;
        int32_t page = 1;  // of the tab's list
    };
    TeamContextParam teamContextParam;
};

}  // namespace game
