/*
 * Checks how time scales set on several layers combine into the one that Update returns. A layer
 * can hold a plain scale, run a timed fade with a callback at its end, or be held by game objects,
 * whose hold ends with them. The tests move time on by the step they pass to Update, so no real
 * clock takes part.
 */
#include "core/TimeController.h"

#include <gtest/gtest.h>

#include "engine/object/World.h"

using namespace game;
using enum TimeLayerType;

TEST(TimeLayers, TheStrongestOneDecides) {
    TimeController time;
    time.SetTimeScale(Action, 0);
    time.SetTimeScale(Die, 0.3f);
    EXPECT_FLOAT_EQ(time.Update(0.1f), 0.3f);
    // A scale of 1 releases the layer, and the 0 on Action shows through again.
    time.SetTimeScale(Die, 1);
    EXPECT_FLOAT_EQ(time.Update(0.1f), 0);
    time.SetTimeScale(Action, 1);
    time.SetTimeScale(Base, 0);
    time.SetTimeScale(Max, 0);
    EXPECT_FLOAT_EQ(time.Update(0.1f), 1);
}

TEST(TimeLayers, AFadeGoesThereStaysAndComesBack) {
    TimeController time;
    int ended = 0;
    time.SetTimeScale(Die, 0.2f, 1, 2, 1, [&] { ++ended; });
    // The fade takes 1 s down, 1 s at 0.2 and 2 s back. The fifth frame lands on 3 s, halfway
    // back: 0.2 + 0.8 / 2 = 0.6.
    const struct {
        float step, scale;
    } frames[] = {{0, 1}, {0.5f, 0.6f}, {0.5f, 0.2f}, {0.75f, 0.2f}, {1.25f, 0.6f}, {0.5f, 0.8f}, {0.5f, 1}};
    for (const auto& frame : frames) EXPECT_NEAR(time.Update(frame.step), frame.scale, 1e-5f);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(time.GetTimeLayer(Die)->enabled);
}

TEST(TimeLayers, APauseDuringAFadeStays) {
    TimeController time;
    int ended = 0;
    time.SetTimeScale(System, 0.5f, 1, 1, 1, [&] { ++ended; });
    time.Update(0.5f);
    // A plain scale drops the running fade together with its callback, so ten more seconds neither
    // lift the pause nor raise ended.
    time.SetTimeScale(System, 0);
    for (int i = 0; i < 10; ++i) EXPECT_EQ(time.Update(1), 0);
    EXPECT_EQ(ended, 0);
}

TEST(TimeLayers, AFadesEndMayBeginTheNext) {
    TimeController time;
    // The callback sets the very layer whose fade is ending; what it sets must outlast the end of
    // the old fade.
    time.SetTimeScale(Action, 0, 0, 0, 0, [&] { time.SetTimeScale(Action, 0.5f); });
    EXPECT_LT(time.Update(0.02f), 0.5f);
    time.Update(0.02f);
    EXPECT_EQ(time.TimeScale(), 0.5f);
}

TEST(TimeLayers, WhoeverHoldsTheTimeGivesItBackWhenItEnds) {
    TimeController time;
    World world;
    GameObject &popup = world.Create("popup"), &lesson = world.Create("lesson");
    time.SetTimeScaleFor(popup, System, 0);
    time.SetTimeScaleFor(lesson, System, 0.5f);
    time.SetTimeScaleFor(lesson, Action, 0.2f);
    EXPECT_EQ(time.Update(0), 0.5f);
    lesson.Destroy();
    EXPECT_EQ(time.Update(0), 0);
    time.SetTimeScale(System, 0.3f, 0.1f, 0.1f, 0.5f);  // somebody calls out in the moment of the pause
    for (int i = 0; i < 3; ++i) EXPECT_EQ(time.Update(1), 0);
    time.SetTimeScaleFor(popup, System, 1);
    // With the popup's hold released, a 1 also shows that the destroyed lesson left no 0.2 behind
    // on Action.
    EXPECT_EQ(time.Update(0), 1);
}
