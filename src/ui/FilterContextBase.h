#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// How a list is sorted. Each kind of list adds what it filters by; the popup that edits it and the list's sorter share one.
struct FilterContextBase {
    bool isAscending = false;
    String sorterType = "Basic";  // one of the keys of the popup's tab
};

}  // namespace game
