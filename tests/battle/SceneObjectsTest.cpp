/*
 * Checks the places of a Blocker's pieces by width, and a cutscene target that slides to whom it
 * follows while a viewer turns after it.
 */
#include <gtest/gtest.h>

#include "battle/show/scene/CutsceneObjects.h"
#include "engine/object/World.h"

namespace game {

// A width of 3 has one piece in the middle, 7.5 has two and 10.5 three.
TEST(SceneObjects, AWallOfLightIsAsWideAsItsPiecesFit) {
    const struct {
        float width;
        std::vector<float> places;
    } cases[] = {{3, {0}}, {10.5f, {2.25f, 0, -2.25f}}, {7.5f, {1.125f, -1.125f}}};
    for (const auto& c : cases) EXPECT_EQ(Blocker::PlacesAlong(c.width), c.places) << c.width;
}

TEST(SceneObjects, ATargetSlidesOntoWhoeverItFollowsAndTheCameraLooksThere) {
    World world;
    world.AddScene("Scene");
    GameObject &somebody = world.Create("Somebody"), &eye = world.Create("Eye");
    somebody.SetPosition({4, 0, 0});
    auto& target = world.Create("Target").Add<CutsceneTarget>();
    eye.Add<CutsceneTargetViewer>().target = &target;
    world.SetTimeScale(0.1f);  // a slow moment of the scene
    target.StartFollow(&somebody, 2);
    // One of two seconds, counted without the time scale: half way from 0 to 4.
    world.Step(1);
    EXPECT_NEAR(target.Object().Position().x, 2, 0.01f);
    world.Step(1);
    somebody.SetPosition({0, 0, 6});
    world.Step(1);
    EXPECT_NEAR(target.Object().Position().z, 6, 0.01f) << "and stays with him";
    // Unturned, the eye at the origin would look along -z; the target at z 6 has made it turn
    // right round.
    EXPECT_NEAR(Rotate(eye.Rotation(), {0, 0, -1}).z, 1, 0.01f) << "as cameras look";
    target.StopFollow();
    somebody.SetPosition({9, 0, 9});
    world.Step(1);
    EXPECT_NEAR(target.Object().Position().z, 6, 0.01f);
}

}  // namespace game
