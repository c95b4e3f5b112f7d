#pragma once

#include "ui/ViewParam.h"

namespace game {

struct AchievementViewParam : ViewParam {
    String contextName = "Team";  // or "Guild"
};

}  // namespace game
