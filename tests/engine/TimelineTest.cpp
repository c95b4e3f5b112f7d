/*
 * Checks the order in which a timeline fires its items when it plays, pauses, jumps and skips. The
 * test items append a character to a shared string as they are called, so one comparison shows
 * both what happened and in which order. The fixture builds a world with one timeline, and Seconds
 * moves it on in steps of a quarter second.
 */
#include <gtest/gtest.h>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/timeline/Timeline.h"

using namespace engine;

namespace {

std::string told;

/// Writes its letter when it fires; some stop the time, or only say something.
class Letter : public TimelineItem {
    COMPONENT(Letter, TimelineItem)
public:
    char letter = '?';
    bool pauses = false, lasts = true;
    void Fire(Timeline& timeline) override {
        told += letter;
        if (pauses) timeline.Pause();
    }
    void Reverse(Timeline&) override { told += char(std::tolower(letter)); }
    bool Lasts() const override { return lasts; }
};
class Stretch : public TimelineAction {
    COMPONENT(Stretch, TimelineAction)
public:
    float seen = 0;
    void Process(Timeline&, float seconds) override { seen = seconds; }
    void End(Timeline&) override { told += '|'; }
};
MEMBERS(Letter)
MEMBERS(Stretch)

struct TimelineTest : testing::Test {
    TimelineTest() {
        // The string is global and would otherwise still hold the letters of the test before.
        told.clear();
        world.AddScene("Scene");
        timeline = &world.Create("Scene").Add<Timeline>();
        timeline->Finished.Add([](Timeline& sender) {
            told += '.';
            // Calling Play while the end is being reported must not start the timeline over: the
            // tests expect a single dot and, after it, the state Inactive.
            sender.Play();  // whoever closes a speech does so
        });
    }
    Letter& Add(char letter, float time) {
        Letter& item = timeline->Object().Add<Letter>();
        item.letter = letter;
        item.firetime = time;
        return item;
    }
    void Seconds(float seconds) {
        for (float passed = 0; passed < seconds - 0.001f; passed += 0.25f) world.Step(0.25f);
    }
    World world;
    Timeline* timeline;
};

}  // namespace

TEST_F(TimelineTest, ItemsFireOnceInOrderAndOneThatPausesKeepsTheRestWaiting) {
    Add('C', 1);
    Add('A', 0);
    Add('B', 0.5f).pauses = true;
    // Nothing runs backwards in this test, so the small b is this item firing and not B being
    // reversed. It shares its time with B, yet has to wait until Play is called again, and B must
    // not fire twice.
    Add('b', 0.5f);
    timeline->Play();
    EXPECT_EQ(told, "A");
    Seconds(2);
    EXPECT_EQ(told, "AB");
    EXPECT_FLOAT_EQ(timeline->RunningTime(), 0.5f);
    timeline->Play();
    Seconds(2);
    EXPECT_EQ(told, "ABbC.");
    EXPECT_EQ(timeline->GetState(), Timeline::State::Inactive);
}

TEST_F(TimelineTest, JumpsAndSkipsLeaveTheSceneAsItWouldHaveCome) {
    Add('A', 0);
    Add('S', 1).lasts = false;  // said on the way
    Add('B', 2);
    Stretch& walk = timeline->Object().Add<Stretch>();
    walk.firetime = 0.5f;
    walk.duration = 1;
    Add('T', 3).lasts = false;
    Add('C', 4);
    timeline->Play();
    timeline->ScrubToTime(3);
    // S lies on the way and doesn't last, so the jump leaves it out, while T is at the goal and
    // fires. The stretch is brought to its full length of 1 and ended after the items.
    EXPECT_EQ(told, "AB|T");  // the goal's own words are said
    EXPECT_FLOAT_EQ(walk.seen, 1);
    EXPECT_FLOAT_EQ(timeline->RunningTime(), 3);
    timeline->ScrubToTime(1.5f);
    // Going back undoes the latest first, T and then B. The stretch ends at 1.5 and isn't ended
    // again.
    EXPECT_EQ(told, "AB|Ttb");
    timeline->Skip();
    // Skipping fires B again and C, but leaves T out, as it is now merely on the way.
    EXPECT_EQ(told, "AB|TtbBC.");
}
