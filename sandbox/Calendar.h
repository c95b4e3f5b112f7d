#pragma once

#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"

namespace game {

/// Which day it is where the servers stand. What is allowed once a day is so again from their midnight on.
inline int64_t DayOf(int64_t now) { return TimeUtil::GetServerDateTime(now).WallMs() / PlanSchemaUtil::OneDay; }

}  // namespace game
