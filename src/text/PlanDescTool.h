#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

struct PlanSchema;

/// A repeating schedule in a sentence: "Daily at 9, at 21". Empty for other than daily and weekly ones.
struct PlanDescTool {
    static String BuildPlanSequence(const PlanSchema& plan);
    static String BuildDayOfWeek(const PlanSchema& plan);
};

}  // namespace game
