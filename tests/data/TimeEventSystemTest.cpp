/*
 * Runs a TimeEventSystem on a screen object under a clock that is moved by hand, and checks when
 * timeouts and plan times come due. Pass moves the clock, then steps and sweeps the world, and the
 * handlers run within it. Those made by Note write their names into the diary, so comparing it as
 * text checks both which handlers ran and in what order.
 */
#include "data/TimeEventSystem.h"

#include <gtest/gtest.h>

#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"

using namespace game;
using enum TimeEventPriority;
using enum TimeEventOnTimeResult;

namespace {

constexpr int64_t Hour = PlanSchemaUtil::OneHour;

// Both clocks read the same number and the local offset is zero, so a plan's 10 o'clock is ten
// hours after the midnight at which the tests begin.
struct HandClock : Clock {
    int64_t now = 1704067200000;  // 2024-01-01 00:00
    int64_t UtcMs() const override { return now; }
    int64_t MonotonicMs() const override { return now; }
    int64_t LocalOffsetMs(int64_t) const override { return 0; }
};

class TimeEvents : public testing::Test {
public:
    TimeEvents() { TimeUtil::Reset(clock); }
    ~TimeEvents() override {
        // This body runs before the members go, so TimeUtil lets go of the clock while it still
        // exists. IsHeld is static and may hold a lambda over a test's locals, which the next test
        // must not inherit.
        TimeUtil::Reset();
        TimeEventSystem::IsHeld = nullptr;
    }
    /// Passes of all systems, so many milliseconds later.
    void Pass(int64_t later = 1000) {
        clock.now += later;
        world.Step(1.5f);
        world.Sweep();
    }
    /// Notes the name when due, and answers.
    Func<TimeEventOnTimeResult(int64_t)> Note(const char* name, TimeEventOnTimeResult answer = KeepRunning) {
        return [this, name, answer](int64_t) {
            diary += name;
            return answer;
        };
    }

    HandClock clock;
    World world;
    GameObject& screen = world.Create("Screen");
    TimeEventSystem& events = TimeEventSystem::Attach(screen);
    std::string diary;
};

}  // namespace

TEST_F(TimeEvents, ATimeoutCountsDownAndComesDueOnce) {
    std::vector<int64_t> remaining;
    int64_t due = 0;
    const int64_t start = clock.now;
    events.SetTimeout("sale", Medium, 2500).SetOnUpdate([&](int64_t ms) { remaining.push_back(ms); }).SetOnTime([&](int64_t tick) {
        due = tick;
        return KeepRunning;
    });
    events.SetTimeout("never", High, 0).SetOnTime(Note("never"));
    events.SetTimeout("endless", High, INT64_MAX).SetOnTime(Note("endless"));
    for (int i = 0; i < 5; ++i) Pass();
    // 2500 less a second for each pass gives 1500 and 500, and then 0 instead of -500. The passes
    // after that add nothing. The handler is told the due moment, 2500 after the start, not that
    // of the pass at 3000.
    EXPECT_EQ(remaining, (std::vector<int64_t>{1500, 500, 0}));
    EXPECT_EQ(due, start + 2500);
    EXPECT_EQ(diary, "");
}

TEST_F(TimeEvents, TheTimeOnAnotherScreenIsNoPartOfATimeout) {
    Pass();
    screen.SetActive(false);
    Pass(Hour);
    screen.SetActive(true);
    // No pass has run since the screen came back. Counted from the last pass, the hidden hour
    // would use up the 2500 at once. The passes of 1000 and 1500 then make exactly 2500, which is
    // enough to be due.
    events.SetTimeout("penalty", High, 2500).SetOnTime(Note("over"));
    Pass();
    EXPECT_EQ(diary, "");
    Pass(1500);
    EXPECT_EQ(diary, "over");
}

TEST_F(TimeEvents, RunByPriorityUntilOneStopsThePass) {
    events.SetTimeout("low", Low, 1).SetOnTime(Note("low "));
    events.SetTimeout("high", High, 1).SetOnTime(Note("high "));
    // StopRunning ends the pass after this handler. The low one stays due and runs in the next
    // pass, when the other two have had their turn.
    events.SetTimeout("medium", Medium, 1).SetOnTime(Note("medium ", StopRunning));
    Pass();
    EXPECT_EQ(diary, "high medium ");
    Pass();
    EXPECT_EQ(diary, "high medium low ");
}

TEST_F(TimeEvents, PlansComeDueAtStartsAndEndsEvenWhenABattleHidThem) {
    const auto plan = PlanSchemaUtil::CreateDailyPlan("shop");
    PlanSchemaUtil::AddDailyTimeRange(*plan, 10, 11);
    PlanSchemaUtil::AddDailyTimeRange(*plan, 11, 12);
    int64_t remaining = 0;
    events.SetPlanStartTime("start", High, plan).SetOnTime(Note("start ")).SetOnUpdate([&](int64_t ms) { remaining = ms; });
    events.SetPlanEndTime("end", Low, plan).SetOnTime(Note("end "));
    // The passes fall at 0, 9, 10, 11, 11:30, 12 and 13 o'clock, then at 9 and 13 of the next day,
    // and at 14. The leap of four hours crosses two starts and two ends, yet each event runs once
    // in it.
    const struct {
        int64_t later;
        bool inBattle;
        const char* diary;
    } steps[] = {
        {0, false, ""},
        {9 * Hour, false, ""},
        {Hour, false, "start "},
        {Hour, false, "start end "},  // 11:00: one ends, one starts
        {Hour / 2, false, ""},
        {Hour / 2, false, "end "},
        {Hour, false, ""},
        {20 * Hour, true, ""},
        {4 * Hour, false, "start end "},  // 13:00 of the next day: both ranges are over
        {Hour, false, ""},
    };
    bool inBattle = false;
    TimeEventSystem::IsHeld = [&] { return inBattle; };
    for (const auto& step : steps) {
        diary.clear();
        inBattle = step.inBattle;
        Pass(step.later);
        EXPECT_EQ(diary, step.diary) << "step " << &step - steps;
    }
    EXPECT_EQ(remaining, 20 * Hour);  // from 14:00 to 10:00
}

TEST_F(TimeEvents, HandlersMayChangeTheListThatCallsThem) {
    // Each change runs inside the handler of "first", in the middle of a pass. What it adds waits
    // for the next pass, as the clock stands still meanwhile. A "second" that was replaced or
    // cleared still runs in this pass, but not one that was removed by name or whose screen was
    // destroyed.
    const struct {
        const char* what;
        void (*change)(TimeEvents&);
        const char *thisPass, *nextPass;
    } cases[] = {
        {"add", [](TimeEvents& t) { t.events.SetTimeout("new", High, 1).SetOnTime(t.Note("new ")); }, "first second ", "new "},
        {"replace", [](TimeEvents& t) { t.events.SetTimeout("second", High, 1).SetOnTime(t.Note("other ")); }, "first second ", "other "},
        {"remove", [](TimeEvents& t) { t.events.RemoveEventByName("second"); }, "first ", ""},
        {"clear, then add",
         [](TimeEvents& t) {
        t.events.SetTimeout("lost", High, 1).SetOnTime(t.Note("lost "));
        t.events.Clear();
        t.events.SetTimeout("new", High, 1).SetOnTime(t.Note("new "));
    }, "first second ", "new "},
        {"fail", [](TimeEvents&) { throw std::runtime_error("no such label"); }, "first second ", ""},
        {"destroy", [](TimeEvents& t) { t.screen.Destroy(); }, "first ", ""},
    };
    for (const auto& c : cases) {  // the last one ends the screen
        LogCapture log;
        events.Clear();
        events.SetTimeout("first", High, 1).SetOnTime([&](int64_t) {
            diary += "first ";
            c.change(*this);
            return KeepRunning;
        });
        events.SetTimeout("second", Medium, 1).SetOnTime(Note("second "));
        diary.clear();
        Pass();
        EXPECT_EQ(diary, c.thisPass) << c.what;
        diary.clear();
        Pass();
        EXPECT_EQ(diary, c.nextPass) << c.what;
    }
}

TEST_F(TimeEvents, WaitWhileTheirScreenIsHidden) {
    events.SetTimeout("sale", Medium, 1).SetOnTime(Note("sale "));
    screen.SetActive(false);
    Pass();
    EXPECT_EQ(diary, "");
    screen.SetActive(true);
    Pass();
    EXPECT_EQ(diary, "sale ");
}
