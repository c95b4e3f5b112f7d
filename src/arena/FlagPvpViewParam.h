/*
 * Two view parameters that each carry a battle type, zero unless set.
 */
#pragma once

#include "core/ViewParam.h"

namespace game {

enum class FlagPvpType : int32_t;

struct FlagPvpViewParam : ViewParam {
    FlagPvpType type{};
};
struct FlagPvpMatchingViewParam : ViewParam {
    FlagPvpType type{};
};

}  // namespace game
