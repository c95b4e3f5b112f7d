/*
 * Checks how a World runs its objects through frames: hooks, references, scenes, transforms,
 * events, routines and tweens. Diarist components write each hook into the shared diary, so a test
 * can compare the whole order as one string. Step advances the time and calls the hooks, while
 * Sweep removes what was destroyed; Frame does both, and tests that look at the state in between
 * call them singly. Routines and tweens are driven by the same steps of 0.1 seconds.
 */
#include <gtest/gtest.h>

#include "engine/object/Members.h"
#include "engine/object/World.h"

using namespace engine;

namespace {

// Shared by all diarists and cleared in SetUp, since it outlives the world of a single test.
std::string diary;

class Diarist : public Component {
    COMPONENT(Diarist, Component)
public:
    std::string id;
    // Run after the hook has made its note, so whatever they cause appears behind it in the diary.
    Func<void()> onStart, onDestroy;
    void Note(const char* what) { diary += id + what + " "; }
    void Hear(int32_t value) { diary += id + std::to_string(value) + " "; }

protected:
    void OnCreate() override { Note("+"); }
    void OnEnable() override { Note("on"); }
    void OnStart() override {
        Note("start");
        if (onStart) onStart();
    }
    void OnUpdate() override { Note("u"); }
    void OnLateUpdate() override { Note("l"); }
    void OnDisable() override { Note("off"); }
    void OnDestroy() override {
        Note("-");
        if (onDestroy) onDestroy();
    }
};
MEMBERS(Diarist)
METHODS(Diarist, Hear)

class Early : public Diarist {
    COMPONENT(Early, Diarist)
};
MEMBERS(Early)

Diarist& Write(GameObject& object, const char* id) {
    // Hooks wait while the object is inactive. Without this, the first notes could be made before
    // id is set and would lack it.
    object.SetActive(false);
    Diarist& d = object.Add<Diarist>();
    d.id = id;
    object.SetActive(true);
    return d;
}

class WorldTest : public testing::Test {
protected:
    void SetUp() override { diary.clear(); }
    void Frame(float seconds = 0.1f) {
        world.Step(seconds);
        world.Sweep();
    }
    World world;
};

}  // namespace

TEST_F(WorldTest, HooksRunInOrderAndReferencesReadAsAbsentAfterTheFrame) {
    GameObject& parent = world.Create("parent");
    GameObject& child = world.Create("child", &parent);
    parent.SetActive(false);
    child.Add<Diarist>().id = "b";
    parent.Add<Diarist>().id = "a";
    EXPECT_EQ(diary, "");
    parent.SetActive(true);
    // Both are created before either is enabled, and the parent comes first although the child got
    // its component earlier.
    EXPECT_EQ(diary, "a+ b+ aon bon ");

    diary.clear();
    Frame();
    EXPECT_EQ(diary, "astart bstart au bu al bl ");

    const Ref<Diarist> ref = child.Get<Diarist>();
    const Ref<Diarist> other = ref;
    diary.clear();
    parent.Destroy();
    // Between Destroy and Sweep a held reference still reads as present, but Get no longer finds
    // the component and Step calls no hooks on it.
    EXPECT_TRUE(ref);
    EXPECT_EQ(parent.Get<Diarist>(), nullptr);
    world.Step(0.1f);
    EXPECT_EQ(diary, "");
    world.Sweep();
    EXPECT_EQ(diary, "aoff a- boff b- ");
    EXPECT_FALSE(ref);
    // Two references to the same lost object stay equal, so they can still be compared after its
    // end.
    EXPECT_EQ(ref, other);
    EXPECT_THROW(ref->Note("?"), AbsentReference);
}

TEST_F(WorldTest, AStartHookMayAskForTheRestAndBringMore) {
    Write(world.Create("a"), "a").onStart = [&] {
        // Called from within StartPending itself. The inner call starts b; c is created after it
        // returns and is started by the outer call, still in the same pass.
        world.StartPending();
        Write(world.Create("c"), "c");
    };
    Write(world.Create("b"), "b");
    diary.clear();
    world.StartPending();
    EXPECT_EQ(diary, "astart bstart c+ con cstart ");
}

TEST_F(WorldTest, ClassesWithAPlaceInTheTableGoFirst) {
    const char* table[] = {"Early"};
    ComponentType::SetOrder(table);
    Write(world.Create("late"), "late");
    world.Create("early").Add<Early>().id = "early";
    // The first frame also holds the start hooks; its notes are dropped so that only updates are
    // compared.
    Frame();
    diary.clear();
    Frame();
    // The order belongs to the class and not to this world, so it is reset before the check, or
    // later tests would run with it.
    ComponentType::SetOrder({});
    EXPECT_EQ(diary, "earlyu lateu earlyl latel ");
}

TEST_F(WorldTest, ADyingParentsHookMaySaveItsChildren) {
    GameObject& parent = world.Create("parent");
    GameObject& child = world.Create("child", &parent);
    // The hook of the parent runs before the turn of the child, so moving the child out at that
    // moment takes the end off it.
    Write(parent, "p").onDestroy = [&] { child.SetParent(nullptr); };
    Write(child, "c");
    const Ref<GameObject> ref = &child;
    parent.Destroy();
    Frame();
    ASSERT_TRUE(ref);
    EXPECT_FALSE(child.IsDying());
    diary.clear();
    Frame();
    EXPECT_EQ(diary, "cu cl ");
}

TEST_F(WorldTest, SceneTakesItsObjectsButNotKeptOnes) {
    Scene& scene = world.AddScene("camp");
    const Ref<GameObject> lost = &world.Create("lost");
    const Ref<GameObject> kept = &world.Create("kept");
    // Both objects were made after the scene was added and belong to it; Keep takes this one out
    // before the scene goes.
    world.Keep(*kept);
    world.RemoveScene(scene);
    EXPECT_EQ(world.FindScene("camp"), nullptr);
    Frame();
    EXPECT_FALSE(lost);
    EXPECT_TRUE(kept);
    EXPECT_EQ(world.FindObject("kept"), kept.Get());
}

TEST_F(WorldTest, YawReadsBackAsSet) {
    GameObject& o = world.Create("o");
    // Angles read back from 0 up to but not including 360, so -90 becomes 270 and 360 becomes 0.
    // These are compared exactly; angles worked out from a rotation, as below, only nearly.
    for (const auto& [set, read] : {std::pair{-90.0f, 270.0f}, {180.0f, 180.0f}, {360.0f, 0.0f}, {45.0f, 45.0f}}) {
        o.SetLocalAngles({0, set, 0});
        EXPECT_EQ(o.LocalAngles().y, read);
    }
    o.SetLocalRotation(Euler({10, 200, 30}));
    EXPECT_NEAR(o.LocalAngles().x, 10, 1e-3f);
    EXPECT_NEAR(o.LocalAngles().y, 200, 1e-3f);
    EXPECT_NEAR(o.LocalAngles().z, 30, 1e-3f);
}

TEST_F(WorldTest, NewParentKeepsThePlaceInTheWorld) {
    GameObject& a = world.Create("a");
    a.SetLocalPosition({5, 0, 0});
    a.SetLocalScale(2);
    a.SetLocalAngles({0, 90, 0});
    GameObject& b = world.Create("b");
    b.SetLocalPosition({1, 2, 3});
    b.SetParent(&a);
    EXPECT_NEAR(Length(b.Position() - Vec3{1, 2, 3}), 0, 1e-5f);
    // The parent moves by 1 along x, and the child goes from 1 to 2. The scale of 2 does not
    // enlarge the step, as it applies to what lies within the parent.
    a.SetLocalPosition({6, 0, 0});
    EXPECT_NEAR(b.Position().x, 2, 1e-5f);
}

TEST_F(WorldTest, EventHandlersMayChangeTheEventAndOneFailureStopsNobody) {
    Event<int32_t> event;
    std::string heard;
    // first is captured by reference, because it gets its value only when Add returns. The handler
    // added during the call is not heard in that round, hence ab without c.
    Subscription first = event.Add([&](int32_t) {
        heard += "a";
        event.Remove(first);
        event.Add([&](int32_t) { heard += "c"; });
    });
    event.Add([&](int32_t) { throw std::runtime_error("broken"); });
    GameObject& owner = world.Create("owner");
    event.Add(&owner, [&](int32_t) { heard += "b"; });
    const LogCapture log;
    event(1);
    EXPECT_EQ(heard, "ab");
    EXPECT_TRUE(log.Has("broken"));
    // There is no Sweep before the next call: the handler of a dying owner is silent at once. The
    // second round therefore adds only c.
    owner.Destroy();
    event(1);
    EXPECT_EQ(heard, "abc");
}

// ---- routines ----

namespace {

// Its destructor runs when the routine holding it is left or destroyed at a wait, so "end " shows
// that the routine's locals were cleaned up.
struct ScopeNote {
    std::string& text;
    ~ScopeNote() { text += "end "; }
};

// The text is passed by pointer and written to after waits, so it must outlive the routine.
Routine Inner(std::string* text, bool fail) {
    *text += "inner ";
    co_await NextFrame();
    if (fail) throw std::runtime_error("inner failed");
    *text += "done ";
}

Routine Outer(std::string* text, bool fail) {
    const ScopeNote note{*text};
    *text += "first ";
    // Outer goes on only when Inner has finished; if Inner throws, the failure passes through here
    // and Outer ends without "after ".
    co_await Inner(text, fail);
    *text += "after ";
    co_await Seconds(0.25f);
    *text += "late ";
}

Routine WaitFor(RoutineWait wait, std::string* text) {
    const ScopeNote note{*text};
    co_await wait;
    *text += "never ";
}

}  // namespace

TEST_F(WorldTest, RoutineRunsToItsFirstWaitAtOnceAndEndsWithFailureOfAnInnerOne) {
    std::string text;
    const RoutineHandle handle = world.Start(Outer(&text, false));
    EXPECT_EQ(text, "first inner ");
    Frame();
    EXPECT_EQ(text, "first inner done after ");
    Frame();
    Frame();
    // Waiting 0.25 seconds in frames of 0.1 takes three: after two just 0.2 have passed, and the
    // third reaches 0.3.
    EXPECT_TRUE(handle.IsRunning());
    Frame();
    EXPECT_EQ(text, "first inner done after late end ");
    EXPECT_FALSE(handle.IsRunning());

    text.clear();
    const LogCapture log;
    world.Start(Outer(&text, true));
    Frame();
    EXPECT_EQ(text, "first inner end ");
    EXPECT_TRUE(log.Has("inner failed"));
}

TEST_F(WorldTest, OwnersEndTheirRoutinesAtEveryKindOfWait) {
    const RoutineWait waits[] = {NextFrame(), Seconds(1), UnscaledSeconds(1), Until([] { return false; }), FrameEnd(), NextPhysicsStep()};
    for (const RoutineWait& wait : waits) {
        std::string text;
        GameObject& destroyed = world.Create("destroyed");
        GameObject& hidden = world.Create("hidden");
        world.Start(destroyed, WaitFor(wait, &text));
        world.Start(hidden, WaitFor(wait, &text));
        hidden.SetActive(false);
        // Switching the owner off ends the routine before SetActive returns. Destroying the other
        // owner is given until the end of the frame.
        EXPECT_EQ(text, "end ");  // inside the call
        destroyed.Destroy();
        Frame();
        EXPECT_EQ(text, "end end ") << int(wait.kind);
    }
}

// ---- tweens ----

TEST_F(WorldTest, TweenEndsExactlyThenReportsAndCancelledOnesNever) {
    std::vector<float> values;
    int done = 0;
    GameObject& owner = world.Create("owner");
    // The frames reach 0.3 seconds, past the 0.25 of the tween, and this curve goes beyond its
    // target on the way. The last value must still be exactly 10 and arrive before done is called.
    world.GetTweens().Run(&owner, 0, 10,
                          {.seconds = 0.25f,
                           .ease = Ease::OutBack,
                           .done =
                               [&] {
        EXPECT_EQ(values.back(), 10);
        ++done;
    }},
                          [&](float v) { values.push_back(v); });
    const TweenHandle later = world.GetTweens().After(&owner, 0.2f, [&] { done += 100; });
    EXPECT_TRUE(world.GetTweens().IsRunning(later));
    Frame();
    Frame();
    Frame();
    // The tween adds 1 and the delayed call 100, so 101 shows that each reported once.
    EXPECT_EQ(done, 101);
    EXPECT_FALSE(world.GetTweens().IsAnyRunning(&owner));

    world.GetTweens().After(&owner, 0.1f, [&] { done = -1; });
    world.GetTweens().CancelAllOf(&owner);
    // With the scale at 0 only the unscaled clock advances, so one call raises 101 to 102. The
    // cancelled call and the one on scaled time would set -1.
    world.SetTimeScale(0);
    world.GetTweens().After(nullptr, 0.1f, [&] { ++done; }, TweenClock::Unscaled);
    world.GetTweens().After(nullptr, 0.1f, [&] { done = -1; });
    Frame();
    Frame();
    EXPECT_EQ(done, 102);
}

TEST(Ease, EveryCodeKeepsItsPlace) {
    // Numbers travel in messages. Values at a quarter of the time, by the textbook formulas.
    const struct {
        // Worked at a time of 0.25: code 3 is the square, 0.0625; code 2 is its mirror, 1 - 0.75 *
        // 0.75 = 0.4375; code 5 is the cube, 0.015625.
        int code;
        float value;
    } cases[] = {
        {1, 0.25f},   {2, 0.4375f},     {3, 0.0625f},     {4, 0.125f},      {5, 0.015625f},    {6, 0.578125f},
        {7, 0.0625f}, {8, 0.00390625f}, {14, 0.0761205f}, {20, 0.0317542f}, {26, -0.0641366f}, {23, 0.0273438f},
    };
    for (const auto& c : cases) EXPECT_NEAR(EaseAt(Ease(c.code), 0.25f), c.value, 1e-5f) << c.code;
    // Goes through the codes without an entry above as well. Both ends must be met exactly,
    // without rounding.
    for (int code = 0; code <= 32; ++code) {
        EXPECT_EQ(EaseAt(Ease(code), 0), 0) << code;
        EXPECT_EQ(EaseAt(Ease(code), 1), 1) << code;
    }
}

TEST(Curve, PassesThroughItsKeys) {
    // Before the first key and after the last the curve keeps their values, 1 and 0. Halfway
    // between the first two it gives (1 + 3) / 2 = 2.
    const Curve curve{{{0, 1, 0, 0}, {1, 3, 0, 0}, {2, 0, 0, 0}}};
    EXPECT_EQ(curve.At(-1), 1);
    EXPECT_EQ(curve.At(0.5f), 2);
    EXPECT_EQ(curve.At(1), 3);
    EXPECT_EQ(curve.At(9), 0);
}
