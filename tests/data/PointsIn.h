#pragma once

#include <gtest/gtest.h>

#include "data/RewardRecords.h"

namespace game {

/// What the rows pay: a test that knows the number goes red when somebody raises it.
inline int32_t PointsIn(const List<Ptr<RewardGenData>>& rewards, GameResourceType type) {
    int32_t points = 0;
    for (const auto& reward : rewards)
        if (reward->type == int32_t(type)) points += reward->point->min;
    EXPECT_GT(points, 0) << "the rows pay none";
    return points;
}

}  // namespace game
