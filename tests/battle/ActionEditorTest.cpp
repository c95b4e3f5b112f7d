/*
 * Drives the editor's camera and its action system through the application: pointer and wheel
 * events go in, a frame passes, and the eye's place is measured against the figure's center. The
 * camera's limits are shown by asking for far more than they allow. The second test runs one leap
 * twice through two action systems and compares how often it gets through.
 */
#include "battle/rules/skill/ActionEditorActionSystem.h"
#include "battle/rules/skill/SkillTasks.h"
#include "battle/show/camera/ActionEditorCameraStrategy.h"
#include "battle/show/camera/CameraController.h"
#include "engine/input/Buttons.h"
#include "tests/battle/Fighter.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class ActionEditorTest : public GameFixture {
protected:
    // The wheel travels in the vertical part of delta. A frame follows the event, so the caller
    // can measure its effect at once.
    void Send(InputEvent::Kind kind, int finger, Vec2 position, float wheel = 0) {
        InputEvent event;
        event.kind = kind;
        event.finger = finger;
        event.position = position;
        event.delta = {0, wheel};
        app.Handle(event);
        Frames(1);
    }
};

TEST_F(ActionEditorTest, TheMouseLeadsTheCameraWithinItsLimits) {
    using Kind = InputEvent::Kind;
    GameObject& eye = app.GetWorld().Create("Camera");
    eye.Add<ActionEditorCamera>();
    Frames(1);
    // After one frame the added component is gone from the eye, and a CameraController is found
    // there.
    CameraController* camera = eye.Get<CameraController>();
    ASSERT_TRUE(camera);
    EXPECT_FALSE(eye.Get<ActionEditorCamera>());
    camera->ChangeType(CameraType::ActionEditor);
    eye.SetPosition({1, 2, 3});
    Frames(1);
    EXPECT_EQ(eye.Position(), (Vec3{1, 2, 3}));  // nobody to look at

    GameObject& figure = app.GetWorld().Create("Figure");
    camera->CurrentStrategy()->SetTarget(&figure);
    const Vec3 center{0, 1, 0};
    // Height over distance is the sine of the angle: 2.5 up at a distance of 5 is 30 degrees.
    const auto pitch = [&] { return std::asin((eye.Position() - center).y / Length(eye.Position() - center)) * 180 / Pi; };
    Send(Kind::PointerMove, 0, {0.5f, 0.5f});
    const Vec3 before = eye.Position();
    EXPECT_NEAR(Length(before - center), 5, 1e-4);
    Send(Kind::PointerMove, 0, {0.6f, 0.9f});
    EXPECT_EQ(eye.Position(), before);  // the other button isn't down

    Send(Kind::PointerDown, SecondButton, {0.6f, 0.9f});
    Send(Kind::PointerMove, 0, {0.6f, 5});
    EXPECT_NEAR(pitch(), 80, 0.01);
    Send(Kind::PointerMove, 0, {0.6f, -5});
    EXPECT_NEAR(pitch(), -20, 0.01);
    Send(Kind::PointerUp, SecondButton, {0.6f, -5});
    Send(Kind::Wheel, 0, {}, 1000);
    EXPECT_NEAR(Length(eye.Position() - center), 0.5f, 1e-4);
    Send(Kind::Wheel, 0, {}, -1000);
    EXPECT_NEAR(Length(eye.Position() - center), 60, 1e-3);
    app.GetWorld().Destroy(eye);
    Frames(1);
}

/// A leap is made once in an animation, however often its step comes; an author sees it each time.
template <class System>
int Leaps(World& world) {
    // Overriding the leap itself counts what gets through, and nobody has to move.
    struct Counted : System {
        void PlayActionMove(const ActionArg::Move&, Vec3, IActor*) override { ++leaps; }
        int leaps = 0;
    };
    Fighter& fighter = world.Create("Fighter").Add<Fighter>();
    auto& system = fighter.AddSystem<Counted>();
    ActionArg::Move leap;
    leap.z = 1;
    leap.Execute(fighter);
    leap.Execute(fighter);
    return system.leaps;
}
TEST_F(ActionEditorTest, AStepRunsAsOftenAsItsTimeComes) {
    EXPECT_EQ(Leaps<ActionSystem>(app.GetWorld()), 1);
    EXPECT_EQ(Leaps<ActionEditorActionSystem>(app.GetWorld()), 2);
}

}  // namespace
}  // namespace game
