/*
 * Checks where the battle camera ends up, what it announces and which figures stay in view. The
 * fixture makes one CameraController and one leader at the origin; a test adds areas or
 * viewpoints, picks a layout or camera type, lets Frames run and then compares the eye's place, or
 * a figure's spot in view coordinates, where 0.5, 0.5 is the middle. The ClearView hook is static,
 * so a test that replaces it has to put it back.
 */
#include "battle/rules/actor/ActorManager.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/CameraTarget.h"
#include "battle/show/camera/ClearView.h"
#include "battle/show/camera/CutsceneCameraStrategy.h"
#include "battle/show/camera/FreeCameraStrategy.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneCamera.h"
#include "tests/battle/Fighter.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

// Always asks to be followed, so a bare object can lead the camera without being a fighter.
struct Leader : CameraTarget {
    COMPONENT(Leader, CameraTarget)
public:
    bool ShouldFollow() const override { return true; }
};
MEMBERS(Leader)

class CameraTest : public GameFixture {
protected:
    CameraTest() { leader.Add<Leader>(); }
    // A derived destructor runs before that of its base, so the controller goes while the world of
    // GameFixture still stands.
    ~CameraTest() override { app.GetWorld().Destroy(camera.Object()); }

    CameraArea& Area(Vec3 position, int angle, bool isStart = false) {
        GameObject& object = app.GetWorld().Create("Area");
        // Kept inactive until config is filled, so that the area doesn't come alive with default
        // values.
        object.SetActive(false);
        object.SetPosition(position);
        CameraArea& area = object.Add<CameraArea>();
        area.config = {.isStartCamera = isStart,
                       .angle = angle,
                       .useDefaultSetting = false,
                       .cameraDistance = 10,
                       .cameraHeight = 8,
                       .easeDuration = 1,
                       .targetOffset = {}};
        object.SetActive(true);
        return area;
    }

    CameraController& camera = app.GetWorld().Create("Camera").Add<CameraController>();
    GameObject& leader = app.GetWorld().Create("Leader");
};

TEST_F(CameraTest, FramesTheAreaInWhichTheLeaderStandsAlready) {
    Area({}, -90);
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId::BattleSemiAuto, false);  // no area of that layout: the plain one counts
    EXPECT_EQ(camera.StartCameraState(), StartCameraStateType::Init);
    Frames(2);
    EXPECT_EQ(camera.StartCameraState(), StartCameraStateType::Done);
    // With distance 10 and height 8, an angle of -90 puts the eye at 0, 8, 10, on the +z side of
    // the leader, who appears in the middle.
    const Vec3 eye = camera.Eye().Object().Position();
    EXPECT_NEAR(eye.x, 0, 1e-4);
    EXPECT_NEAR(eye.y, 8, 1e-4);
    EXPECT_NEAR(eye.z, 10, 1e-4);
    const Vec2 seen = camera.Eye().FromWorld(leader.Position());
    EXPECT_NEAR(seen.x, 0.5f, 1e-3);
    EXPECT_NEAR(seen.y, 0.5f, 1e-3);
}

TEST_F(CameraTest, FliesThroughTheStartAreaAndTakesTheLastAreaAskedForMeanwhile) {
    CameraArea &first = Area({}, -90), &second = Area({100, 0, 0}, 0), &third = Area({200, 0, 0}, 90);
    Area({}, 45, true);
    std::vector<StartCameraStateType> states;
    // Listens before the first change, because Init is expected as the first state told.
    camera.StartCameraStateChanged.Add([&](StartCameraStateType state) { states.push_back(state); });

    camera.ChangeCameraArea(first.config, {}, true);
    Frames(3);
    camera.ChangeCameraArea(second.config, {}, false);
    camera.ChangeCameraArea(third.config, {}, false);
    // The flight through the start area isn't over after three frames, so both wishes wait, and
    // the later one replaces the earlier.
    EXPECT_FALSE(camera.Context().IsCurrentCameraArea(third.config));
    Frames(60);
    using enum StartCameraStateType;
    EXPECT_EQ(states, (std::vector{Init, Playing, Done}));
    EXPECT_TRUE(camera.Context().IsCurrentCameraArea(third.config));
}

TEST_F(CameraTest, AlsoTellsThatItHasArrivedWhereNobodyIsFollowed) {
    const CameraArea& first = Area({}, -90);
    Area({}, 45, true);
    camera.ChangeType(CameraType::FlagPvp);
    camera.ChangeCameraArea(first.config, {}, true);
    Frames(60);
    EXPECT_EQ(camera.StartCameraState(), StartCameraStateType::Done);  // before that no fight begins
}

TEST_F(CameraTest, LosesNoNamedFoeWhoeverIsLed) {
    Area({}, -90);
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId::BattleManual, false);
    const auto come = [](GameObject& object, TeamFlagType side) -> Fighter& {
        Fighter& fighter = object.Add<Fighter>();
        fighter.TeamFlag = side;
        ActorManager::Instance().Add(fighter);
        return fighter;
    };
    come(leader, TeamFlagType::Red);
    Fighter& foe = come(app.GetWorld().Create("Foe"), TeamFlagType::Blue);
    foe.HpBar = HpBarType::BigBoss;
    constexpr int Settles = 120;
    constexpr float Edge = 0.1f, Buttons = 0.8f;  // they lie below it
    // The places are tried one after another with the same camera, so each view has to settle from
    // the one before. Both figures must then lie between 0.1 and 0.9 in x and between 0.1 and 0.8
    // in y: an x of 0.95 would fail.
    for (const Vec3 place : {Vec3{8, 0, 0}, Vec3{-8, 0, 0}, Vec3{0, 0, 5.5f}, Vec3{0, 0, -8}, Vec3{-6, 0, 4}}) {
        foe.Object().SetPosition(place);
        Frames(Settles);
        for (const GameObject* one : {&foe.Object(), &leader}) {
            const Vec2 seen = camera.Eye().FromWorld(one->Position());
            EXPECT_TRUE(seen.x > Edge && seen.x < 1 - Edge && seen.y > Edge && seen.y < Buttons)
                << one->Name() << " is seen at " << seen.x << ", " << seen.y << " while he stands at " << place.x << ", " << place.z;
        }
    }
    foe.Object().Destroy();
}

TEST_F(CameraTest, GoesGentlyAsideForWhoeverStandsUnderTheButtons) {
    Area({}, -90);
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId::BattleManual, false);
    const auto come = [](GameObject& object) {
        Fighter& fighter = object.Add<Fighter>();
        ActorManager::Instance().Add(fighter);
    };
    GameObject& other = app.GetWorld().Create("Other");
    come(leader);
    come(other);
    // The hook is static and its replacement captures this fixture, so the real one is kept and
    // must be back before the test ends.
    const Func<Vec2(Vec3)> real = static_cast<const Func<Vec2(Vec3)>&>(ClearView::wayIntoSight);
    constexpr float Buttons = 0.75f;  // from there to the right
    // Gives the shift that would bring a place left of the buttons: at 0.9 it is 0.75 - 0.9 =
    // -0.15, at 0.6 it is 0.
    ClearView::wayIntoSight = [this](Vec3 place) { return Vec2{std::min(0.0f, Buttons - camera.Eye().FromWorld(place).x), 0}; };
    other.SetPosition({3.8f, 0, 0});
    Frames(2);
    const auto seen = [&] { return camera.Eye().FromWorld(other.Position()).x; };
    const float before = seen();
    EXPECT_GT(before, Buttons + 0.1f);
    float swing = 0;
    for (int frame = 0; frame < 200; ++frame) {
        const float last = seen();
        Frames(1);
        // Keeps the worst frame. Movement to the right counts in full, movement to the left, the
        // wanted way, by a fifth. The limit of 0.0025 below thus allows 0.0025 back but 0.0125
        // towards the middle.
        swing = std::max({swing, seen() - last, (last - seen()) / 5});
    }
    EXPECT_LT(swing, 0.0025f);  // he comes into sight slowly, and never goes back
    // Two thirds of the excess must be gone: from 0.9 he has to get below 0.8.
    EXPECT_LT(seen(), Buttons + (before - Buttons) / 3);
    ClearView::wayIntoSight = real;
    other.Destroy();
}

TEST_F(CameraTest, LeavesItsBoundsOnlySoftly) {
    GameObject& object = app.GetWorld().Create("Bounds");
    object.Add<CameraAreaConstraint>();
    *static_cast<Vec3*>(CameraAreaConstraint::StaticType().FindMember("extents")->In(object.Get<CameraAreaConstraint>())) = {2, 0, 2};
    // z lies right on the edge of 2, which still counts as inside, and y passes though its extent
    // is 0.
    EXPECT_EQ(CameraAreaConstraint::MakePositionInContraints({1, 5, 2}, 0), (Vec3{1, 5, 2}));
    // Three units beyond the edge at 2 shrink to 0.75.
    EXPECT_NEAR(CameraAreaConstraint::MakePositionInContraints({5, 0, 0}, 0).x, 2.75f, 1e-5);
    EXPECT_EQ(CameraAreaConstraint::MakePositionInContraints({5, 0, 0}, 1).x, 5);  // of another kind of camera
}

TEST_F(CameraTest, SlidesUntilItLooksAtTheTargetAndTellsItOnce) {
    Area({}, -90);
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId::BattleSemiAuto, false);
    Frames(2);
    GameObject& floor = app.GetWorld().Create("Floor");
    floor.SetLayer(LayerFloor);
    floor.Add<Collider>().Set({0, -1, 0}, {100, 2, 100}, 0);
    const GameObject& eye = camera.Eye().Object();
    // The leader is still at the origin here, so this is also the eye's offset from its target,
    // and it has to hold where he goes next: 0, 8, 10 becomes 6, 8, 6.
    const Vec3 before = eye.Position();
    const Quat turned = eye.Rotation();

    camera.ChangeType(CameraType::Cutscene);
    auto& strategy = *camera.GetCameraStrategy<CutsceneCameraStrategy>(CameraType::Cutscene);
    int told = 0;
    strategy.SetMoveEndCallback([&told] { ++told; });
    leader.SetPosition({6, 0, -4});
    strategy.SetTarget(&leader);
    strategy.Invalidate();
    Frames(1);
    EXPECT_FALSE(strategy.IsArrived());
    Frames(200);
    EXPECT_TRUE(strategy.IsArrived());
    EXPECT_EQ(told, 1);
    EXPECT_EQ(eye.Rotation(), turned);
    EXPECT_NEAR(Length(eye.Position() - before - leader.Position()), 0, 0.02f);
    app.GetWorld().Destroy(floor);
}

TEST_F(CameraTest, LeansTowardsSomebodyAndComesBackToItsPlace) {
    // Set before ChangeType, because the place the eye has then is the one it returns to. The area
    // activated afterwards doesn't move it.
    camera.Eye().Object().SetPosition({0, 5, 0});
    const Quat turned = camera.Eye().Object().Rotation();
    camera.ChangeType(CameraType::PvP);
    Area({}, -90);
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId::BattleManual, false);
    Frames(2);
    const auto isAt = [this](Vec3 place) { return Length(camera.Eye().Object().Position() - place) < 0.02f; };
    EXPECT_TRUE(isAt({0, 5, 0}));

    leader.SetPosition({10, 0, 0});
    camera.CurrentStrategy()->SetTarget(&leader);
    Frames(60);
    // A fifth of the way to the leader: from 0, 5, 0 to 10, 0, 0 is 10, -5, 0, and a fifth of that
    // leads to 2, 4, 0.
    EXPECT_TRUE(isAt({2, 4, 0}));
    camera.CurrentStrategy()->SetTarget(nullptr);
    Frames(60);
    EXPECT_TRUE(isAt({0, 5, 0}));
    camera.Eye().Object().SetPosition({0, 5, 2});
    Frames(60);
    EXPECT_TRUE(isAt({0, 5, 0}));
    EXPECT_EQ(camera.Eye().Object().Rotation(), turned);
}

TEST_F(CameraTest, TakesPlaceAndLensOfTheChosenViewpointAndStaysThere) {
    const Vec3 before = camera.Eye().Object().Position();
    camera.ChangeType(CameraType::Free);  // there is none
    EXPECT_EQ(camera.Eye().Object().Position(), before);

    // Marked so that the last check can show that the eye keeps its own usage while it takes over
    // place and lens.
    camera.Eye().usage = "Battle";
    GameObject& viewpoint = app.GetWorld().Create("Viewpoint");
    viewpoint.SetPosition({3, 4, 5});
    viewpoint.Add<SceneCamera>().fieldOfView = 70;
    GameObject& manager = app.GetWorld().Create("Viewpoints");
    manager.Add<FreeCameraManager>().descs.push_back({.camera = &viewpoint.Add<FreeCamera>()});
    EXPECT_FALSE(viewpoint.IsActive());  // it never draws
    camera.ChangeType(CameraType::Free);
    // The place is taken once, at the change of type, so moving the viewpoint later must not move
    // the eye.
    viewpoint.SetPosition({});
    Frames(3);
    EXPECT_EQ(camera.Eye().Object().Position(), (Vec3{3, 4, 5}));
    EXPECT_EQ(camera.Eye().fieldOfView, 70);
    EXPECT_EQ(camera.Eye().usage, "Battle");
    app.GetWorld().Destroy(manager);
    app.GetWorld().Destroy(viewpoint);
}

}  // namespace
}  // namespace game
