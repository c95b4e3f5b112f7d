#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

struct RewardGenData;

/// What may be won, before it is drawn.
struct RewardGenDescTool {
    static String BuildName(const RewardGenData& reward);
    static String BuildDesc(const RewardGenData& reward);  // empty for points
    /// "4,000–5,200"; empty where it is always as much.
    static String BuildRange(const RewardGenData& reward);
    /// Whom it needs; null when it is for everybody.
    static String BuildConstraintDesc(const RewardGenData& reward);
};

}  // namespace game
