#pragma once

#include "engine/base/Func.h"
#include "ui/ViewParam.h"

namespace game {

/// Where the bag opens.
struct BagViewParam : ViewParam {
    String startupMode;  // a tab: "Equip", "Rune", "Material" or "Consumable"

    /// Turns to a tab of the bag that is open already. Set by the bag.
    static inline Func<void(const String& mode)> changeMode;
};

}  // namespace game
