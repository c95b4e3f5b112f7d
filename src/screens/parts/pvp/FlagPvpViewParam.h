#pragma once

#include "battle/rules/league/FlagPvpBattle.h"
#include "core/ViewParam.h"

namespace game {

struct FlagPvpViewParam : ViewParam {
    FlagPvpType type = FlagPvpType::Normal;
};
struct FlagPvpMatchingViewParam : ViewParam {
    FlagPvpType type{};
    int32_t initialAtkSquadIdx = 0;  // which one goes up; kept while the player is elsewhere
    FlagPvpBattle::Side rival;
};

}  // namespace game
