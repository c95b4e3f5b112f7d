#pragma once

#include "ui/ViewBase.h"

namespace game {

enum class AttrTabFilterType : int32_t { All = 0, Light = 4, Dark = 5, Fire = 2, Water = 1, Earth = 3 };

struct ChessMgrViewParam : ViewParam {
    AttrTabFilterType startupFilterType = AttrTabFilterType::All;
    int32_t startupRaceType = -1;  // the piece that is looked at; -1: the first
    bool showLocationToolip = false;
};

}  // namespace game
