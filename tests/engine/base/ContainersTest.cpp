/*
 * Checks the rules by which the base containers and callables differ from those of the standard
 * library: null beside empty, a dictionary that keeps its order, work in the background, and a
 * function that may drop itself.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/base/Background.h"
#include "engine/base/Dict.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"

using namespace engine;

TEST(Containers, NullAndEmptyDifferAndBothReadAsEmpty) {
    EXPECT_TRUE(String().IsNull());
    EXPECT_FALSE(String(Empty).IsNull());
    EXPECT_FALSE(String("").IsNull());
    EXPECT_EQ(String(), String(Empty));
    EXPECT_TRUE(List<int>().IsNull());
    EXPECT_FALSE(List<int>(Empty).IsNull());
    EXPECT_TRUE((Dict<int, int>().IsNull()));
    List<int> grown;
    grown.push_back(1);
    EXPECT_FALSE(grown.IsNull());
    EXPECT_EQ(grown.At(1), nullptr);
    EXPECT_EQ(grown.At(-1), nullptr);
}

TEST(Containers, DictKeepsOrderWhileEntriesComeAndGo) {
    Dict<String, int> dict;
    for (int i = 0; i < 100; ++i) EXPECT_TRUE(dict.Add(std::to_string(i), i));
    EXPECT_FALSE(dict.Add("50", 0));
    EXPECT_TRUE(dict.Remove("0"));
    EXPECT_TRUE(dict.Remove("50"));
    dict["new"] = 7;
    // Entry 0 is gone, so the first value met is 1 and must already be greater than this.
    int last = 0;
    for (const auto& [key, value] : dict) {
        if (key == "new") break;
        EXPECT_GT(value, last);
        last = value;
    }
    EXPECT_EQ(dict.ValueOf("99"), 99);
    EXPECT_EQ(dict.Find("50"), nullptr);
    EXPECT_EQ(dict.ValueOf("new"), 7);
    EXPECT_EQ(dict.size(), 99u);
}

TEST(Containers, WorkInTheBackgroundIsWaitedForWithAllThatItHolds) {
    const auto held = std::make_shared<std::atomic<bool>>(false);
    InBackground([held] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        *held = true;
    });
    FinishBackground();
    EXPECT_TRUE(*held);
    // One holder left means that the closure itself has been destroyed, and not merely run, when
    // FinishBackground returns.
    EXPECT_EQ(held.use_count(), 1);
}

TEST(Containers, FuncMayReplaceItselfWhileItRuns) {
    Func<int()> f;
    // The assignment drops the closure that is running, yet kept is read afterwards, so Func must
    // hold it until the call returns.
    f = [&f, kept = std::string(100, 'x')] {
        f = nullptr;
        return int(kept.size());
    };
    EXPECT_EQ(f(), 100);
    EXPECT_FALSE(f);
}

// The letter and the Korean syllable take one unit each, the emoji lies above U+FFFF and takes
// two.
TEST(Containers, LengthCountsSixteenBitUnits) { EXPECT_EQ(String("a\xED\x95\x9C\xF0\x9F\x98\x80").Length16(), 4u); }
