/*
 * Checks that Sort keeps equal items in their order and loses none, even when the comparer
 * contradicts itself.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/Sort.h"

using namespace engine;

TEST(Sort, IsStableAndSurvivesComparersThatContradictThemselves) {
    std::vector<std::pair<int, int>> items;
    uint32_t seed = 1;
    // With 50 keys for 1000 items, many are equal, and the second number shows whether their order
    // was kept.
    for (int i = 0; i < 1000; ++i) items.push_back({int((seed = seed * 1664525 + 1013904223) >> 24) % 50, i});
    auto expected = items;
    std::sort(expected.begin(), expected.end());  // the second number is the place at the start
    Sort(items, [](auto& a, auto& b) { return a.first < b.first; });
    EXPECT_EQ(items, expected);

    // Each item claims to be less than any other here; below, a random bit decides.
    Sort(items, [](auto&, auto&) { return true; });
    Sort(items, [&](auto&, auto&) { return (seed = seed * 1664525 + 1013904223) >> 31 != 0; });
    std::sort(items.begin(), items.end());  // whatever the order, nothing is lost
    std::sort(expected.begin(), expected.end());
    EXPECT_EQ(items, expected);
}
