/*
 * Drives a StatePlayer through four hand-made states and compares what a listener hears with
 * expected text. Step moves the time and Tell then hands the entered states and passed events to
 * the listener, so the tests call them in pairs and close each pair with a semicolon. What is
 * asked by Play or CrossFade is heard with the steps that follow. The last numbers in the
 * expectations come from the lengths and event times in the sample model.
 */
#include "engine/model/StatePlayer.h"

#include <gtest/gtest.h>

#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

using namespace engine;

namespace {

/// A model that idles in loops of 1 s with a tick at 0 and at 0.25, hits for 0.4 s with a blow at 0.1, and lies down for 0.2 s.
Model Sample() {
    Model model;
    model.states.resize(4);
    model.states[0] = {"stay1", -1, 1, true, -1, {{0, "sound", "step"}, {0.25f, "sound", "tick"}}, {}};
    model.states[1] = {"attack1", -1, 0.4f, false, 0.1f, {{0.1f, "hit", "blow"}, {0.4f, "effect", "end"}}, {{0, true, "", false, 0.1f}}};
    // The way back to the first state is open only while isDown is false. The state after this one
    // has no way out and stays at its end.
    model.states[2] = {"down1", -1, 0.2f, false, -1, {}, {{0, true, "isDown", false, 0.1f}}};
    model.states[3] = {"die1", -1, 0.2f, false, -1, {}, {}};
    return model;
}

struct Diary : AnimationListener {
    std::string text;
    void OnStateEntered(const ModelState& state) override { text += "(" + state.name + ")"; }
    // The source is written along because during a fade two states are running and both may have
    // events.
    void OnAnimationEvent(const AnimationEvent& event) override { text += " " + event.source->name + ":" + std::string(event.text); }
    std::string Take() { return std::exchange(text, {}); }
};

// Each call starts a fresh diary, so its text covers only its own steps. The semicolon also marks
// steps in which nothing was told.
std::string Told(StatePlayer& player, std::initializer_list<float> steps) {
    Diary diary;
    for (const float seconds : steps) {
        player.Step(seconds);
        player.Tell(diary);
        diary.text += ";";
    }
    return diary.Take();
}

}  // namespace

TEST(StatePlayer, EventsFireWhenTimePassesThemAndOnceInEveryLoop) {
    const Model model = Sample();
    struct {
        std::initializer_list<float> steps;
        const char* told;
    } cases[] = {
        {{0}, "(stay1);"},  // the first pose, and no time yet
        {{0.25f}, "(stay1) stay1:step stay1:tick;"},
        {{0.125f, 0.125f, 0.125f}, "(stay1) stay1:step; stay1:tick;;"},
        {{0.5f, 0.5f, 0.125f, 0.125f}, "(stay1) stay1:step stay1:tick; stay1:step;; stay1:tick;"},
        {{2.25f}, "(stay1) stay1:step stay1:tick stay1:step stay1:tick stay1:step stay1:tick;"},
    };
    // An event fires in the step that reaches its time. In the row 0.5, 0.5, 0.125, 0.125 the
    // second step lands on 1.0, where the next loop begins with its own step, and the fourth lands
    // on 1.25, its tick.
    for (const auto& c : cases) {
        StatePlayer player(&model);
        EXPECT_EQ(Told(player, c.steps), c.told);
    }
}

TEST(StatePlayer, ALoopGoesOnAfterDays) {
    const Model model = Sample();
    StatePlayer player(&model);
    // The start counts in lengths of the state, here 604,800 loops of 1 s. Floats of that size lie
    // 0.0625 apart, so adding 1/144 to one would change nothing and the loop would stand still.
    player.Play("stay1", 7 * 86400);
    std::string told;
    for (int i = 0; i < 150; ++i) told += Told(player, {1 / 144.0f});
    std::erase(told, ';');
    // 150 steps make 1.04 s, which passes the tick at 0.25 and the start of the next loop once
    // each. The event at the starting point itself is not told.
    EXPECT_EQ(told, "(stay1) stay1:tick stay1:step");
}

TEST(StatePlayer, AFadeEntersAtOnceAndBothStatesGoOn) {
    const Model model = Sample();
    StatePlayer player(&model);
    Told(player, {0.2f});
    ASSERT_TRUE(player.CrossFade("ATTACK1"));
    EXPECT_EQ(player.Current()->name, "stay1") << "until the next step";
    // The old state goes from 0.2 to 0.2625 and passes its tick while it fades out. The new one,
    // at 0.0625, has not reached its blow at 0.1.
    EXPECT_EQ(Told(player, {0.0625f}), "(attack1) stay1:tick;");
    EXPECT_TRUE(player.IsInTransition());
    // 0.0625 s of a fade of 0.1 s.
    EXPECT_FLOAT_EQ(player.Layers()[1].faded, 0.625f);
    EXPECT_EQ(Told(player, {0.0625f}), " attack1:blow;");
    EXPECT_FALSE(player.IsInTransition());
    EXPECT_FALSE(player.CrossFade("dance"));
}

TEST(StatePlayer, WhatEndsGoesBackToIdleUnlessItMustStay) {
    const Model model = Sample();
    struct {
        const char* state;
        bool down;
        const char* after;
    } cases[] = {{"attack1", false, "stay1"}, {"down1", true, "down1"}, {"down1", false, "stay1"}, {"die1", false, "die1"}};
    for (const auto& c : cases) {
        StatePlayer player(&model);
        player.SetBool("isDown", c.down);
        player.Play(c.state);
        // The first step reaches the end of each of these states; the others leave time for the
        // way back.
        Told(player, {0.4f, 0.1f, 0.1f, 0.1f});
        EXPECT_EQ(player.Current()->name, c.after) << c.state << c.down;
    }
    StatePlayer player(&model);
    player.SetBool("isDown", true);
    player.Play("down1");
    Told(player, {1, 1});
    player.SetBool("isDown", false);
    // The condition is looked at again while the state waits at its end, not just on arrival.
    // Stay1 is heard one step after the flag falls.
    EXPECT_EQ(Told(player, {0.1f, 0.1f}), ";(stay1) stay1:step;");
}

TEST(StatePlayer, SpeedAndStartingPointsCount) {
    const Model model = Sample();
    StatePlayer player(&model);
    player.Play("attack1", 0.5f);
    EXPECT_FLOAT_EQ(player.NormalizedTime(), 0.5f);
    player.SetSpeed(0);
    EXPECT_EQ(Told(player, {5}), "(attack1);") << "a frozen figure still takes up its pose";
    player.SetSpeed(2);
    // From the middle, 0.2 s, each step moves 0.1 s: to 0.3 and then to the end at 0.4. The blow
    // at 0.1 lies before the starting point and is not told.
    EXPECT_EQ(Told(player, {0.05f, 0.05f}), "; attack1:end;");
    EXPECT_FLOAT_EQ(player.NormalizedTime(), 1);
}

TEST(StatePlayer, ARequestInsideAnEventEndsTheTellingOfOldOnes) {
    Model model = Sample();
    // Both events lie at the same moment and are passed by the same step, so only the request made
    // inside the first can keep the second from being told.
    model.states[1].events = {{0.1f, "", "first"}, {0.1f, "", "second"}};
    StatePlayer player(&model);
    struct Dying : Diary {
        StatePlayer& player;
        explicit Dying(StatePlayer& p) : player(p) {}
        void OnAnimationEvent(const AnimationEvent& event) override {
            Diary::OnAnimationEvent(event);
            player.Play("die1");
        }
    } diary(player);
    player.Play("attack1");
    for (int i = 0; i < 3; ++i) {
        player.Step(0.2f);
        player.Tell(diary);
    }
    EXPECT_EQ(diary.Take(), "(attack1) attack1:first(die1)");
}

TEST(StatePlayer, ManyFadesOnTopOfEachOtherKeepTheLastOnes) {
    const Model model = Sample();
    StatePlayer player(&model);
    for (int i = 0; i < 9; ++i) {
        player.CrossFade(i % 2 ? "die1" : "down1");
        player.Step(0.01f);
    }
    // No more than four layers are kept. The lowest has nothing beneath it to blend with, so it
    // must count in full, even though its own fade was cut short.
    ASSERT_EQ(player.Layers().size(), 4u);
    EXPECT_EQ(player.Layers()[0].faded, 1);
    EXPECT_EQ(player.Current()->name, "down1");
    player.Step(0.1f);
    EXPECT_EQ(player.Layers().size(), 1u);
}

#if __has_feature(address_sanitizer)
static int allocations = -1;  // counted from 0 on

TEST(StatePlayer, StepsTakeNoMemory) {
    // The hooks stay for the rest of the process, so they are installed once even if the test is
    // repeated. While the counter is below 0 they count nothing.
    static const int hooked = __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) {
        if (allocations >= 0) ++allocations;
    }, [](const volatile void*) {});
    ASSERT_GT(hooked, 0);
    const Model model = Sample();
    StatePlayer player(&model);
    player.SetBool("isDown", true);
    struct : AnimationListener {
        int events = 0;
        void OnAnimationEvent(const AnimationEvent&) override { ++events; }
    } listener;
    // Counting starts after the setup, which may take memory.
    allocations = 0;
    for (int i = 0; i < 500; ++i) {
        if (i % 20 == 0) player.CrossFade(i % 40 ? "attack1" : "down1");
        if (i % 70 == 0) player.Play("stay1");
        player.Step(0.02f);
        player.Tell(listener);
    }
    // The counter is read and switched off before the checks, whose own allocations would
    // otherwise be counted.
    const int counted = allocations;
    allocations = -1;
    EXPECT_EQ(counted, 0);
    // Without events the zero above would prove little.
    EXPECT_GT(listener.events, 10);
}
#endif

TEST(StatePlayer, ClipsRunBackwardsToTheirStartWithoutEvents) {
    const Model model = Sample();
    StatePlayer player(&model);
    Diary diary;
    player.Play("attack1", 1);
    player.Tell(diary);
    player.SetSpeed(-1);
    EXPECT_EQ(Told(player, {0.1f}), ";");
    EXPECT_NEAR(player.Seconds(), 0.3f, 1e-5);
    // From 0.3 the time stops at 0, and the blow passed on the way back at 0.1 is not told.
    EXPECT_EQ(Told(player, {0.5f, 0.5f}), ";;");
    EXPECT_EQ(player.Current()->name, "attack1") << "its start leads nowhere";
    EXPECT_EQ(player.Seconds(), 0);
    player.Play("stay1", 0.25f);
    player.Step(0.5f);
    // 0.25 - 0.5 is -0.25, which is 0.75 in the loop before.
    EXPECT_NEAR(player.Seconds(), 0.75f, 1e-5) << "a loop goes round";
    player.SetSpeed(1);
    // A step of 0 takes the news of the entered state out of the way. The next goes from 0.75 to
    // 1.25 and passes both events.
    Told(player, {0});
    EXPECT_EQ(Told(player, {0.5f}), " stay1:step stay1:tick;") << "forwards again, events fire";
}
