/*
 * Tests what moves things on screen: easing functions, Bezier paths, curve tweens, the detection
 * of flicks, and searches in the tree of scene objects. Paths and objects are built in a World,
 * which also supplies the time for tweens by its steps. Flicks are played from tables of touch
 * samples that carry their own times, so nothing depends on a real clock.
 */
#include <gtest/gtest.h>

#include "core/BezierPath.h"
#include "core/EasingFunction.h"
#include "core/FlickDetector.h"
#include "core/VantorHelper.h"
#include "data/tables/LookTables.h"
#include "engine/object/World.h"

using namespace game;

TEST(Easing, BeginsAndEndsWhereItShould) {
    using Ease = EasingFunction::Ease;
    EXPECT_EQ(EasingFunction::GetEasingFunction(Ease::None), nullptr);
    EXPECT_EQ(EasingFunction::GetEasingFunction(Ease::Max), nullptr);
    for (int i = 1; i < int(Ease::Max); ++i) {
        EasingFunction::Function* const function = EasingFunction::GetEasingFunction(Ease(i));
        // The exponential curves miss their ends by 2^-10 of the way. From 2 to 4 that is about
        // 0.002, inside the wider bound but not inside the usual one.
        const float near = i >= int(Ease::EaseInExpo) && i <= int(Ease::EaseInOutExpo) ? 0.003f : 0.0001f;
        EXPECT_NEAR(function(2, 4, 0), 2, near) << i;
        EXPECT_NEAR(function(2, 4, 1), 4, near) << i;
    }
    // Beyond 1 the functions differ: EaseInQuad goes on to 1.5 * 1.5 = 2.25, while Linear and
    // Spring stop at 1. The Back and Elastic cases leave the range between 0 and 1 on purpose.
    const struct {
        Ease ease;
        float value, result;
    } cases[] = {
        {Ease::EaseInExpo, 0, 0.0009766f},
        {Ease::EaseOutExpo, 1, 0.9990234f},
        {Ease::EaseInQuad, 1.5f, 2.25f},
        {Ease::Linear, 1.5f, 1},
        {Ease::Spring, 1.5f, 1},
        {Ease::EaseOutBack, 0.5f, 1.08770f},
        {Ease::EaseInBack, 0.5f, -0.0877f},
        {Ease::EaseInOutBack, 0.25f, -0.0996818f},
        {Ease::EaseOutBounce, 0.5f, 0.765625f},
        {Ease::EaseInOutCubic, 0.75f, 0.9375f},
        {Ease::EaseOutElastic, 0.15f, 1.3535534f},
    };
    for (const auto& c : cases) EXPECT_NEAR(EasingFunction::GetEasingFunction(c.ease)(0, 1, c.value), c.result, 0.0001f) << int(c.ease);
}

class BezierPaths : public testing::Test {
protected:
    /// Points along x, each with handles a little before it and after it.
    BezierPath& Path(std::initializer_list<float> xs) {
        auto& path = world.Create("path").Add<BezierPath>();
        for (const float x : xs) {
            auto& point = world.Create("point").Add<BezierPathControlPoint>();
            point.Object().SetPosition({x, 0, 0});
            point.startTangent = &Handle(x - 0.25f);
            point.endTangent = &Handle(x + 0.25f);
            path.controlPoints.push_back(&point);
        }
        return path;
    }
    BezierPathControlPointTangent& Handle(float x) {
        auto& handle = world.Create("handle").Add<BezierPathControlPointTangent>();
        handle.Object().SetPosition({x, 0, 0});
        return handle;
    }
    // Keeps just x, the only coordinate in which these points differ.
    static std::vector<float> Xs(const std::vector<Vec3>& points) {
        std::vector<float> xs;
        for (const Vec3 point : points) xs.push_back(point.x);
        return xs;
    }
    World world;
};

TEST_F(BezierPaths, PointsComeInTheOrderOfTheWay) {
    using Way = std::vector<float>;
    BezierPath& path = Path({1, 2, 3});
    // Between two points come the first one's end handle and the next one's start handle, so three
    // points give 3 * 3 - 2 = 7.
    EXPECT_EQ(Xs(path.MakeLTBezierPathPts()), (Way{1, 1.25f, 1.75f, 2, 2.25f, 2.75f, 3}));
    EXPECT_EQ(Xs(path.MakeLTBezierPathPts(1, 2)), (Way{2, 2.25f, 2.75f, 3}));
    // A last index beyond the end is cut to the last point.
    EXPECT_EQ(Xs(path.MakeLTBezierPathPts(1, 9)), (Way{2, 2.25f, 2.75f, 3}));
    path.startWithBezierPathEnd = &Path({8, 9});
    // The other path's last point, 9, takes index 0 together with its end handle, so index 1 is
    // this path's own first point.
    EXPECT_EQ(Xs(path.MakeLTBezierPathPts(0, 1)), (Way{9, 9.25f, 0.75f, 1}));
    path.startWithBezierPathEnd = nullptr;
    path.controlPoints[0]->endTangent->dontUse = true;
    path.controlPoints[0]->startTangent = nullptr;  // nothing comes before it
    path.controlPoints[1]->endTangent = nullptr;
    // The unused handle is replaced by its own point, hence 1 twice. The missing end handle of the
    // second point ends the path there, and the third isn't reached.
    EXPECT_EQ(Xs(path.MakeLTBezierPathPts()), (Way{1, 1, 1.75f, 2}));
    EXPECT_EQ(Path({}).MakeLTBezierPathPts().size(), 0u);
    // At one half a cubic curve is (a + 3b + 3c + d) / 8, which gives x = 4 / 8 and y = 6 / 8.
    EXPECT_EQ((Bezier{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}}.GetPointAtTime(0.5f)), (Vec3{0.5f, 0.75f, 0}));
}

TEST(CurveConfigs, GiveTheirCurvesValuesAfterTheirDelay) {
    World world;
    // The delay is 1 and the duration 2. Steps of 1 give the line's values 2, 3 and 4 at times 1,
    // 2 and 3; the fourth step must add nothing.
    const CurveConfig config{CurveType::None, Curve::Line(2, 4), 1, 2};
    std::string told;
    GameObject& object = world.Create("popup");
    config.StartTween(object, [&](float value) { told += std::to_string(int(value * 10)) + " "; }, [&] { told += "done"; });
    // A tween without callbacks has to run through as well.
    config.StartTween(object, nullptr);
    for (int i = 0; i < 4; ++i) world.Step(1);
    EXPECT_EQ(told, "20 30 40 done");
}

TEST(Flicks, AreFastFingersThatGoFar) {
    struct Sample {
        int finger;
        float x, time;
        char phase;
    };
    // Phases are d for down, m for a drag and u for up. The swipe covers 150 in 0.3 seconds, a
    // speed of 500. The two slow fingers are 900 apart, which would look like a huge jump if
    // touches weren't followed by their number.
    const struct {
        const char* name;
        std::vector<Sample> samples;
        std::string told;
    } cases[] = {
        {"a tap", {{0, 10, 0, 'd'}, {0, 10, 0.1f, 'u'}}, ""},
        {"a tap that slips", {{0, 10, 0, 'd'}, {0, 25, 0.1f, 'u'}}, "start "},
        {"a swipe", {{0, 0, 0, 'd'}, {0, 50, 0.1f, 'm'}, {0, 100, 0.2f, 'm'}, {0, 150, 0.3f, 'u'}}, "start complete "},
        {"one that rests at its end", {{0, 0, 0, 'd'}, {0, 50, 0.1f, 'm'}, {0, 50, 2, 'm'}, {0, 50, 4, 'u'}}, "start "},
        {"two slow fingers far apart", {{1, 0, 0, 'd'}, {2, 900, 0, 'd'}, {1, 1, 0.1f, 'm'}, {2, 901, 0.1f, 'm'}, {1, 2, 0.2f, 'u'}}, ""},
        {"a lone end before a touch elsewhere", {{0, 900, 0, 'u'}, {0, 0, 0.1f, 'd'}, {0, 0, 0.2f, 'u'}}, ""},
    };
    for (const auto& c : cases) {
        // A new detector for each case, so no finger from the one before is still down.
        FlickDetector detector;
        std::string told;
        detector.FlickStart.Add([&](const FlickEventArgs&) { told += "start "; });
        detector.FlickComplete.Add([&](const FlickEventArgs& flick) {
            told += "complete ";
            EXPECT_EQ(flick.Direction(), FlickEventArgs::Direction4::Right);
            EXPECT_NEAR(flick.Speed(), 500, 1);
        });
        for (const Sample& sample : c.samples) {
            CustomInput input;
            input.touchId = sample.finger;
            input.screenPosition = {sample.x, 0};
            input.time = sample.time;
            (sample.phase == 'd' ? input.isDown : sample.phase == 'u' ? input.isUp : input.isDrag) = true;
            detector.Enqueue(input);
        }
        EXPECT_EQ(told, c.told) << c.name;
    }
    using enum FlickEventArgs::Direction4;
    // When both parts are equally large the vertical one wins, and no movement has no direction.
    EXPECT_EQ(FlickEventArgs::VectorDirection4(-3, 3), Up);
    EXPECT_EQ(FlickEventArgs::VectorDirection4(3, -3), Down);
    EXPECT_EQ(FlickEventArgs::VectorDirection4(-5, 1), Left);
    EXPECT_EQ(FlickEventArgs::VectorDirection4(0, 0), None);
}

TEST(SceneTrees, AreSearchedNearestFirst) {
    World world;
    GameObject& root = world.Create("root");
    // Sets a layer of its own before the child is attached, so that the later comparison shows
    // AddChild giving it the parent's.
    const auto below = [&](GameObject& parent, const char* name) -> GameObject& {
        GameObject& object = world.Create(name);
        object.SetLayer(3);
        VantorHelper::AddChild(parent, object);
        return object;
    };
    GameObject& arm = below(root, "arm");
    GameObject &deep = below(arm, "Hand"), &near = below(root, "hand_left");
    // Whole names are compared without regard to case, so "hand" finds "Hand" and passes over the
    // nearer "hand_left".
    EXPECT_EQ(VantorHelper::FindChildRecursive(root, "hand"), &deep);
    // The name "None" stands for the root itself, while an unknown name gives null.
    EXPECT_EQ(VantorHelper::FindChildRecursive(root, "None"), &root);
    EXPECT_EQ(VantorHelper::FindChildRecursive(root, "leg"), nullptr);
    // Both names contain "and"; the direct child wins, although arm with its "Hand" was added
    // first. Searching for a part does regard case, so "Han" finds only the deeper one.
    EXPECT_EQ(VantorHelper::FindChildRecursiveContainsString(root, "and"), &near);
    EXPECT_EQ(VantorHelper::FindChildRecursiveContainsString(root, "Han"), &deep);
    EXPECT_EQ(deep.Layer(), root.Layer());
    VantorHelper::DestroyAllChilds(root);
    // The children must be gone from the search at once, without a step of the world in between.
    EXPECT_EQ(VantorHelper::FindChildRecursive(root, "hand"), nullptr);
}
