#pragma once

#include "ui/ViewParam.h"

namespace game {

/// Where the inn opens.
struct InnViewParam : ViewParam {
    String startupMode;
    int32_t startupTabMenuType = 0;
    int32_t startupSpecialQuestPackType = 0;  // 0: none is chosen
};

}  // namespace game
