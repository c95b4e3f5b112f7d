/*
 * Checks the light that runs ahead of the hero towards a goal. The fixture supplies the templates
 * as JSON, a floor, a camera past its start and a team under control; the tests create the
 * Navigator through its static functions, let frames pass and read where the objects named Light
 * and Goal are. There is one Navigator at a time, so each test ends by destroying its own.
 */
#include "battle/show/effect/Navigator.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/CameraTarget.h"
#include "battle/show/effect/EffectLoader.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "tests/battle/Fighter.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

// Gives the camera something to follow without any condition.
struct Followed : CameraTarget {
    COMPONENT(Followed, CameraTarget)
public:
    bool ShouldFollow() const override { return true; }
};
MEMBERS(Followed)

/// A hero on a field of 30 by 4, and a camera that has found its place.
class NavigatorTest : public GameFixture {
protected:
    NavigatorTest() {
        // Drops what an earlier test may have left in the cache, so that the templates added below
        // are the ones used.
        EffectLoader::ClearCache();
        templates.Add("Light", R"({"name":"Light","components":[{"type":"GrowingShape","loops":true}]})");
        templates.Add("Effect/Stage/Navigator",
                      R"({"name":"Navigator","components":[{"type":"Navigator","guideTemplate":"Light","goalTemplate":"Goal"}]})");
        templates.Add("Goal", R"({"name":"Goal","components":[{"type":"GrowingShape","loops":true}]})");
        World& world = app.GetWorld();
        GameObject& field = world.Create("Field");
        field.Add<Ground>();
        GameObject& floor = world.Create("Floor", &field);
        floor.SetLayer(LayerNavMesh);
        // A centre at -1 and a height of 2 put the top at height 0. Along x the floor runs from
        // -15 to 15, so goals at 12 and -12 both lie on it.
        floor.Add<Collider>().Set({0, -1, 0}, {30, 2, 4}, 0);

        CameraController& camera = world.Create("Camera").Add<CameraController>();
        hero.TeamFlag = TeamFlagType::Red;
        hero.Object().Add<Followed>();
        camera.ChangeCameraArea(config, {}, false);
        Frames(2);
        EXPECT_EQ(camera.StartCameraState(), StartCameraStateType::Done);
        const auto team = ActorGroup::Create(true);
        hero.IsControllable = true;
        team->Add(hero, true);
        field.Add<Stage>().SetControlGroup(team);
    }

    // Null stands both for a light that doesn't exist and for one that is switched off.
    GameObject* Light() {
        GameObject* light = app.GetWorld().FindObject("Light");
        return light && light->IsActive() ? light : nullptr;
    }

    // Member initialisers run before the constructor's body, which is why the body can already use
    // the hero.
    Fighter& hero = app.GetWorld().Create("Hero").Add<Fighter>();
    CameraConfig config;
};

TEST_F(NavigatorTest, ALightGoesAheadAndWaitsUntilSomebodyMustBeFought) {
    Navigator::Create(0.5f, Vec3{12, 0, 0});
    // This call must change nothing: if it were obeyed, Goal would stand at -12 and not at 12.
    Navigator::Create(0, Vec3{-12, 0, 0});  // there is one
    Frames(5);
    EXPECT_FALSE(Light());
    ASSERT_TRUE(app.GetWorld().FindObject("Goal"));
    EXPECT_EQ(app.GetWorld().FindObject("Goal")->Position().x, 12);
    Frames(20);
    ASSERT_TRUE(Light());
    const float ahead = Light()->Position().x;
    EXPECT_GT(ahead, 0.5f);
    Frames(400);
    ASSERT_TRUE(Light());
    EXPECT_GT(Light()->Position().x, 5);
    EXPECT_LT(Light()->Position().x, 6) << "nobody follows";
    // Until now the light has halted between 5 and 6, well short of the goal at 12; a hero who
    // comes closer must let it pass 6.
    hero.Object().SetPosition({4, 0, 0});
    Frames(20);
    EXPECT_GT(Light()->Position().x, 6);

    Fighter& enemy = app.GetWorld().Create("Enemy").Add<Fighter>();
    enemy.TeamFlag = TeamFlagType::Blue;
    ActorManager::Instance().Add(enemy);
    Frames(2);
    EXPECT_FALSE(Light());
    enemy.Dead(nullptr);
    Frames(15);
    EXPECT_TRUE(Light()) << "it leads on";
    Navigator::DestroyInstance();
    EXPECT_FALSE(Light());
}

TEST_F(NavigatorTest, WhoeverWalksAwayFromTheLightGetsItBack) {
    Navigator::Create(0, Vec3{12, 0, 0});
    Frames(400);
    ASSERT_TRUE(Light());
    const float waiting = Light()->Position().x;
    hero.Object().SetPosition({-8, 0, 0});
    Frames(400);
    ASSERT_TRUE(Light());
    // The hero is now at -8, so the light has to come back by more than 7: from 5.5, say, to below
    // -1.5.
    EXPECT_LT(Light()->Position().x, waiting - 7) << "it stands out of sight";
    Navigator::DestroyInstance();
}

}  // namespace
}  // namespace game
