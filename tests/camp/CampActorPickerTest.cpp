/*
 * Sends clicks through the UI system to a picker and checks which character it reports. Two
 * characters stand left and right of the view's middle, and the camera is given to the picker only
 * after the first click.
 */
#include "screens/camp/CampActorPicker.h"

#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"
#include "tests/ui/GameFixture.h"

namespace game {

using CampActorPickerTest = GameFixture;

TEST_F(CampActorPickerTest, AClickMeansWhoeverStandsNearestToIt) {
    World& world = app.GetWorld();
    world.AddScene("S");
    const auto stand = [&](float x) -> Character& {
        GameObject& object = world.Create("hero");
        object.SetPosition({x, 0, 0});
        return object.Add<Character>();
    };
    Character &left = stand(-2), &right = stand(2);
    GameObject& eye = world.Create("eye");
    eye.SetPosition({0, 1, 10});

    CampActorPicker& picker = world.Create("picker").Add<CampActorPicker>();
    int told = 0;
    // Starts as somebody, so that a reported null differs from no report at all.
    Character* picked = &left;
    picker.onCampActorPicked = [&](Character* who) {
        ++told;
        picked = who;
    };
    UISystem& ui = world.Service<UISystem>();
    ui.AnyPressed.Add([&](const UITouch&) { picker.OnClick(); });
    const auto click = [&](float x) {
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp}) {
            InputEvent event;
            event.kind = kind;
            // Positions are shares of the screen: 0.5 is the middle, equally far from both
            // characters.
            event.position = {x, 0.5f};
            ui.Handle(event);
        }
        return picked;
    };
    click(0.4f);
    EXPECT_EQ(told, 0) << "without a camera nobody can be meant";
    picker.SetCamera(eye.Add<SceneCamera>());
    EXPECT_EQ(click(0.4f), nullptr) << "nobody is there";
    picker.AddActor(left);
    picker.AddActor(right);
    EXPECT_EQ(click(0.4f), &left);
    EXPECT_EQ(click(0.9f), &right);
    // At equal distance the one added first wins, so the order of AddActor matters.
    EXPECT_EQ(click(0.5f), &left) << "of two the first";
    picker.ClearActors();
    EXPECT_EQ(click(0.5f), nullptr);
}

}  // namespace game
