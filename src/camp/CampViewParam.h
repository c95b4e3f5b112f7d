#pragma once

#include "ui/ViewParam.h"

namespace game {

struct CampViewParam : ViewParam {
    bool showUnifiedEventPopup = false;  // once, on arrival
    bool firebaseUpdated = false;        // statistics know who plays
    int32_t helperGuideGroupIdx = -1;    // guide speech to go on with
};

}  // namespace game
