/*
 * Checks that set, id and progress survive being packed into one 64-bit value, and that a new
 * progress leaves the other two as they were.
 */
#include <gtest/gtest.h>

#include "account/progress/AchievementContSchemaUtil.h"

using namespace game;

TEST(AchievementNumbers, HoldSetIdAndProgress) {
    using Util = AchievementContSchemaUtil;
    // Set 200 reaches the top bit of its 32-bit key, and 0xFFFFFF fills all 24 bits of the id.
    const struct {
        int32_t set, aid, progress;
    } cases[] = {{20, 5, 3}, {200, 1, 0}, {1, 0xFFFFFF, -1}, {7, 2, INT32_MIN}};
    EXPECT_EQ(Util::MakeHighInt(20, 5), 0x14000005);
    for (const auto& c : cases) {
        int64_t value = Util::MakeAchievementValue(c.set, c.aid, c.progress);
        EXPECT_EQ(Util::GetSetType(value), c.set);
        EXPECT_EQ(Util::GetAid(value), c.aid);
        EXPECT_EQ(Util::GetProgress(value), c.progress);
        EXPECT_EQ(Util::IsCompleted(value), c.progress == -1);
        Util::SetProgress(value, 8);
        EXPECT_EQ(value, Util::MakeAchievementValue(c.set, c.aid, 8));
    }
}
