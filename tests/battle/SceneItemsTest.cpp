/*
 * Checks in a bare world how a cutscene target follows somebody with a viewer turned towards it,
 * and where a Blocker puts its panes.
 */
#include <gtest/gtest.h>

#include "battle/show/scene/CutsceneObjects.h"
#include "engine/object/World.h"

using namespace game;

// Four steps make one of the two seconds, so the target is half way to 4; by the slowed clock it
// would have come to about 0.2.
TEST(CutsceneTarget, GlidesOntoWhomItFollowsInRealTimeAndStaysOnHim) {
    World world;
    world.AddScene("Scene");
    GameObject &cat = world.Create("Cat"), &eye = world.Create("Eye");
    cat.SetPosition({4, 0, 0});
    eye.SetPosition({0, 0, 10});
    CutsceneTarget& target = world.Create("Target").Add<CutsceneTarget>();
    eye.Add<CutsceneTargetViewer>().target = &target;
    world.SetTimeScale(0.1f);  // a slow moment of the scene

    target.StartFollow(&cat, 2);
    for (int i = 0; i < 4; ++i) world.Step(0.25f);
    EXPECT_NEAR(target.Object().Position().x, 2, 0.01f);
    for (int i = 0; i < 8; ++i) world.Step(0.25f);
    cat.SetPosition({-4, 0, 0});
    world.Step(0.25f);
    EXPECT_NEAR(target.Object().Position().x, -4, 0.01f);
    const Vec3 ahead = Rotate(eye.Rotation(), {0, 0, -1});  // as cameras look
    // From z 10 to the target at x -4 the look goes 4 aside for 10 ahead.
    EXPECT_NEAR(ahead.x / ahead.z, 0.4f, 0.01f);
    target.StopFollow();
    cat.SetPosition({});
    world.Step(0.25f);
    EXPECT_NEAR(target.Object().Position().x, -4, 0.01f);
}

// Panes stand 2.25 apart, evenly about the middle.
TEST(Blocker, HasAPaneForEachPartOfItsWidthAndNeverNone) {
    for (const auto& [width, places] :
         std::vector<std::pair<float, std::vector<float>>>{{3, {0}}, {7.4f, {0}}, {7.5f, {1.125f, -1.125f}}, {10.5f, {2.25f, 0, -2.25f}}})
        EXPECT_EQ(Blocker::PlacesAlong(width), places) << width;
}
