/*
 * Builds places from small JSON tables and checks what comes of them: lighting, camera, drawn
 * items, and which of these stand between an eye and a point. Nothing needs a screen, since a null
 * renderer takes the drawing. A Scenery is built by calling Build until it returns true, and only
 * then do its items tell anything about fading, shading or hiding. The view reads its tables from
 * static members, which have to be set before it shows a place.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/json/Json.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/PlaceView.h"

using namespace engine;

TEST(PlaceView, LightsTheSceneAndAimsItsCamera) {
    PlaceView::table = Json::Parse(R"({"yard": {"eye": [1, 2, 10], "target": [1, 2, 0], "fov": 40, "plain": "#102030",
        "light": {"lamp": [0, 3, 4], "range": 12, "k": 1.5, "c": "#ff8000"}, "shade": ["#404040", "#202020"], "fog": ["#102030", 10, 20],
        "lamps": [[1, 2, 3, 4, "#ffffff", 0.5]], "ground": ["#808080", "#909090", "#707070"]}})");
    PlaceView::things = Json::Parse("{}");
    World world;
    GameObject& root = world.Create("Stage");
    SceneCamera& camera = world.Create("Camera", &root).Add<SceneCamera>();
    PlaceView& view = root.Add<PlaceView>();
    view.camera = &camera;
    view.Show("yard");

    const SceneLighting* lighting = world.Service<SceneSystem>().Lighting();
    ASSERT_TRUE(lighting);
    EXPECT_FALSE(lighting->light.sun);
    EXPECT_EQ(lighting->light.position, (Vec3{0, 3, 4}));
    EXPECT_EQ(lighting->lamps.size(), 1u);
    EXPECT_EQ(camera.fieldOfView, 40);
    // Whatever the camera aims at lands in the middle of the picture, at half its width and
    // height.
    const Vec2 middle = camera.FromWorld({1, 2, 0});
    EXPECT_NEAR(middle.x, 0.5f, 1e-4f);
    EXPECT_NEAR(middle.y, 0.5f, 1e-4f);

    const Color night{0, 0, 0.1f, 1};
    // Changed after Show, so the camera can get this colour only from the step that follows.
    world.Service<SceneSystem>().Lighting()->light.fog = night;
    world.Step(0.1f);
    EXPECT_EQ(camera.clearColor, night) << "beyond the ground it is as dark";

    view.Show("nowhere");  // said in the log, and nothing is drawn
    const auto renderer = MakeNullRenderer();
    world.Service<SceneSystem>().Draw(*renderer);
    // The tables are static and would outlast this test, so they are cleared for those that come
    // after it.
    PlaceView::table = PlaceView::things = nullptr;
}

TEST(Scenery, OnlyATreeBetweenTheEyeAndSomebodyFades) {
    // Two equal stacks, at x = 0 and x = 5: the second is never in the way and must stay as it is
    // throughout.
    const auto places = Json::Parse(R"({"yard": {"eye": [0, 10, 10], "target": [0, 0, 0], "fov": 30, "plain": "#102030",
        "ground": ["#808080", "#909090", "#707070"], "plants": [[["#405060", "#506070", "#607080"]]],
        "near": [["stack", 0, 4, 3, 0, {"radius": 1.5}], ["stack", 5, 4, 3, 0, {"radius": 1.5}]]}})");
    const auto renderer = MakeNullRenderer();
    Scenery scenery(*renderer, places, "yard", Json::Parse("{}"));
    while (!scenery.Build(0)) EXPECT_LT(scenery.Items().size(), 20u) << "a piece at a time";
    EXPECT_TRUE(scenery.IsBuilt());
    const auto faded = [&scenery] {
        std::vector<float> found;
        for (const DrawItem& item : scenery.Items())
            if (item.material->tint.a < 1) found.push_back(item.material->tint.a);
        return found;
    };
    const Vec3 eye{0, 10, 10};
    // Above the stack's foot at z = 4 the line from the eye to behind is about 3.5 high and meets
    // it, while the line to over is about 5.7 high and passes above. The point inFront is nearer
    // to the eye than the stack.
    const std::vector<Vec3> behind{{0, 0.8f, 1.5f}}, inFront{{0, 0.8f, 6}}, over{{0, 0.8f, -3}};
    for (const auto& [points, hides] : {std::pair{&inFront, false}, {&over, false}, {&behind, true}}) {
        scenery.Reveal(eye, *points, 0.3f, 0.5f);
        EXPECT_EQ(faded().size(), hides ? 1u : 0u) << (*points)[0].z;
    }
    // The second call in a row with this point, after the loop's last one; by now the tint is at
    // exactly 0.3.
    scenery.Reveal(eye, behind, 0.3f, 0.5f);
    EXPECT_EQ(faded(), std::vector{0.3f});
    scenery.Reveal(eye, inFront, 0.3f, 0.5f);
    // Two calls are enough to bring it back to full as well.
    scenery.Reveal(eye, inFront, 0.3f, 0.5f);
    EXPECT_TRUE(faded().empty());

    // Just the stack at x = 5 has its foot beyond 1, so one item may come out darker.
    scenery.Shade([](Vec3 foot) { return foot.x > 1 ? Color{0.5f, 0.5f, 0.5f, 1} : Color{1, 1, 1, 1}; });
    EXPECT_EQ(std::ranges::count_if(scenery.Items(), [](const DrawItem& item) { return item.material->tint.r < 1; }), 1);
}

TEST(Scenery, AHutHidesWhoeverStandsBehindItsLength) {
    const auto things = Json::Parse(R"({"props": {"hut": [{"kind": "box", "size": [5, 2.5, 1.6], "at": [0, 1.25, 0], "mat": "wood"}],
        "crate": [{"kind": "box", "size": [1, 1, 1], "at": [0, 0.5, 0], "mat": "wood"}]}, "materials": {"wood": {"colour": "#808080"}}})");
    // Where the line to the point leaves the hut's depth, at z = -0.8, it is at x = 1.9 and 1.4
    // high, inside a hut 5 long and 2.5 high. Turned by 90 the hut reaches only 0.8 to the side
    // and the line passes it. The crate, 1 high, stays below the line.
    const std::pair<const char*, bool> cases[] = {
        {R"(["hut", 0, 0, 0, 1])", true}, {R"(["hut", 0, 0, 90, 1])", false}, {R"(["crate", 2, 0, 0, 1])", false}};
    for (const auto& [thing, hides] : cases) {
        const auto places = Json::Parse(R"({"yard": {"plain": "#102030", "ground": ["#808080", "#909090", "#707070"], "props": [)" +
                                        std::string(thing) + "]}}");
        const auto renderer = MakeNullRenderer();
        Scenery scenery(*renderer, places, "yard", things);
        while (!scenery.Build(1)) continue;
        EXPECT_EQ(scenery.Hides({0, 10, 10}, {2, 0.8f, -1.6f}), hides) << thing;
    }
}

TEST(Scenery, APlaceThatCannotBeBuiltIsEmptyAndDone) {
    const auto places = Json::Parse(R"({"yard": {"plain": "#102030", "ground": ["#808080", "#909090", "#707070"],
        "props": [["no such thing", 0, 4]]}})");
    const auto renderer = MakeNullRenderer();
    Scenery scenery(*renderer, places, "yard", Json::Parse("{}"));
    // Done must be true here too, or a loop that waits for Build would never end.
    EXPECT_TRUE(scenery.Build(60));
    EXPECT_TRUE(scenery.Items().empty());
}
