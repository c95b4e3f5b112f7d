#pragma once

#include "ui/ViewParam.h"

namespace game {

/// Which counter of the market the player walks up to.
struct ShopViewParam : ViewParam {
    String startupMode;
};

}  // namespace game
