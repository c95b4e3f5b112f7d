#pragma once

#include "core/ViewParam.h"

namespace game {

struct CampViewParam : ViewParam {
    bool firebaseUpdated = false;     // statistics know who plays
    bool isBackFromPage = false;      // of the camp: the player has seen his fire since he came home
    bool knowsEverybody = false;      // the player has seen them gather
    int32_t helperGuideGroupIdx = 0;  // whose turn it is in what the companion says
};

}  // namespace game
