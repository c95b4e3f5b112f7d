/*
 * Tests the stage on which heroes are shown in front of a background: how backgrounds are loaded,
 * kept and dropped, whose heroes they hold, and how the camera moves around a hero.
 * ViewBackgroundTest supplies templates, a scene, hero data and a model made in memory, so no
 * content is read from disk. ActorCameraTest builds on it with one hero on the stage and a camera
 * controller with a far and a near setting. Loaders and cached tables outlive a test, so the
 * destructors reset them.
 */
#include "data/HeroRecords.h"
#include "data/tables/LookTables.h"
#include "engine/model/Model.h"
#include "engine/object/Members.h"
#include "engine/scene/SceneCamera.h"
#include "screens/team/SquadFigures.h"
#include "showcase/PortraitModelView.h"
#include "showcase/ViewBackgroundManager.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"
#include "ui/SceneLoader.h"

namespace game {
namespace {

// A background with one camera and two places for actors, so 0 and 1 are valid places and 2 is
// already outside.
String Background(const std::string& name) {
    return R"({"name":")" + name + R"(","components":[{"type":"ViewBackground","cameras":["Eye"],"actorPositions":["A","B"]}],
        "children":[{"name":"Eye","position":[0,1,9],"components":[{"type":"SceneCamera","mask":2097152}]},{"name":"A"},{"name":"B"}]})";
}

class ViewBackgroundTest : public GameFixture {
protected:
    ViewBackgroundTest() {
        for (const char* name : {"Hero", "Shop", "Inn"}) templates[std::string("viewbg/ViewBackground") + name] = Background("any");
        // This background exists only within a scene, so changing to it takes some frames, while
        // those above are there inside the call. "Rest" stands for the other things in such a
        // scene, which must not stay behind.
        templates["scene/ForgeBackground"] = R"({"roots":[{"name":"Rest"},)" + Background("any") + "]}";
        templates["scene/S"] = SceneText("NoView");
        // The least a hero needs here: a bone, a costume and the states that the tests make him
        // play.
        AssetLoader<const Model>::load = [](const String&) {
            const auto model = std::make_shared<Model>();
            model->bones.emplace_back();
            model->costumes.emplace_back();
            for (const char* state : {"stay1", "nstay1", "victory1"}) model->states.emplace_back().name = state;
            return model;
        };
        Open("S");
        // The world's own camera has the same name as the one in each background.
        app.GetWorld().Create("Eye").Add<SceneCamera>().mask = 1;
    }
    // The loader is static and would otherwise serve this model to later tests.
    ~ViewBackgroundTest() override { AssetLoader<const Model>::load = nullptr; }

    static Ptr<ActorSchema> Hero(int32_t race, const char* id = "") {
        const auto hero = std::make_shared<ActorSchema>();
        hero->race = race;
        hero->_id = id;
        return hero;
    }
    Character* Create(int32_t place, int32_t race, const char* id = "") {
        return manager.CreateActor(place, Hero(race, id), false, TeamFlagType::None, 0);
    }
    // Names the backgrounds in the order of the manager's children, with a star on active ones.
    // Those being destroyed are left out, as they stay among the children for a while.
    std::string Loaded() {
        std::string names;
        for (const auto& child : manager.Object().Children())
            if (!child->IsDying()) names += child->Name() + (child->ActiveSelf() ? "* " : " ");
        return names;
    }
    // Knows races 1 and 2 only. As a member it is in place before the constructor's body opens the
    // scene.
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"1":{"type":1,"modelName":"a"},"2":{"type":2,"modelName":"b"}}})"}};
    ViewBackgroundManager& manager = ViewBackgroundManager::Instance();
};

}  // namespace

TEST_F(ViewBackgroundTest, TheOneBeforeStaysReadyAndOlderOnesGo) {
    // Two backgrounds are kept at most: the current one and the one before it. Going from Hero to
    // Inn drops Shop, since Hero was the last one shown. An empty or unknown name hides the
    // current one but drops nothing, so Inn comes back without being loaded again.
    struct {
        const char *name, *loaded;
    } steps[] = {{"Hero", "Hero* "}, {"Shop", "Hero Shop* "},  {"Hero", "Hero* Shop "}, {"Inn", "Hero Inn* "},
                 {"", "Hero Inn "},  {"No such", "Hero Inn "}, {"Inn", "Hero Inn* "}};
    for (const auto& step : steps) {
        int called = 0;
        manager.ChangeBackground(step.name, [&] { ++called; });
        EXPECT_EQ(called, 1) << "inside the call";
        EXPECT_EQ(Loaded(), step.loaded) << step.name;
        Frames(1);
    }
    // The start of another scene's loading clears even the one that was kept ready.
    SceneLoader::Instance().onBeginLoad();
    EXPECT_EQ(Loaded(), "");
    EXPECT_EQ(manager.GetCamera(0), nullptr);
}

TEST_F(ViewBackgroundTest, OfOverlappingChangesTheLastCountsAndEveryCallbackHearsOnce) {
    std::string heard;
    manager.ChangeBackground("Forge", [&] { heard += "forge "; });
    EXPECT_TRUE(manager.IsChanging());
    // Asked while Forge is still loading, so both have to wait for it although their templates
    // could be used at once.
    manager.ChangeBackground("Hero", [&] { heard += "hero "; });
    manager.ChangeBackground("Shop", [&] { heard += "shop "; });
    EXPECT_EQ(heard, "");
    Frames(3);
    EXPECT_EQ(heard, "forge hero shop ");
    // Hero was overtaken by Shop and never loaded, yet its callback ran in its turn.
    EXPECT_EQ(Loaded(), "Forge Shop* ");
    EXPECT_EQ(app.GetWorld().FindScene("ForgeBackground"), nullptr) << "nothing of its scene stays";
}

TEST_F(ViewBackgroundTest, HeroesBelongToTheirBackground) {
    EXPECT_EQ(Create(0, 1), nullptr) << "there is none yet";
    manager.ChangeBackground("Hero");
    // Places outside 0 to 1 give null, and so does a race without data.
    EXPECT_EQ(Create(-1, 1), nullptr);
    EXPECT_EQ(Create(2, 1), nullptr);
    EXPECT_EQ(Create(0, 7), nullptr) << "no such race";
    Character *one = Create(0, 1, "one"), *two = Create(1, 2, "two");
    ASSERT_TRUE(one && two);
    EXPECT_EQ(manager.FindActorById("two"), two);
    EXPECT_EQ(manager.FindActorByRaceType(1), one);
    manager.DestroyActor(one);
    EXPECT_EQ(manager.FindActorByRaceType(1), nullptr);
    // Changing to the background already shown must not rebuild it; of the two heroes the one not
    // destroyed is still there.
    manager.ChangeBackground("Hero");
    EXPECT_EQ(manager.GetActors()->size(), 1u) << "the same one keeps its heroes";
    // Doesn't keep its hero alive and reads as false once he has gone. Shop keeps Hero's
    // background ready, but not the heroes on it.
    const Ref<Character> left = two;
    manager.ChangeBackground("Shop");
    Frames(2);
    EXPECT_FALSE(left);
}

TEST_F(ViewBackgroundTest, WhoeverIsTouchedOnTheStageIsFound) {
    manager.ChangeBackground("Hero");
    SquadFigures figures;
    figures.Show({Hero(1, "one")});
    const Character* one = figures.Find("one");
    ASSERT_TRUE(one);
    // Projects a point half way up the hero to the screen, so the touch falls on the middle of his
    // body.
    const Vec2 touched = manager.GetCamera(0)->FromWorld(one->Position() + Vec3{0, one->Height() / 2, 0});
    EXPECT_EQ(figures.At(touched), "one");
    // A touch beside him finds nobody, which is an empty id.
    EXPECT_EQ(figures.At(touched + Vec2{0.3f, 0}), "");
}

TEST_F(ViewBackgroundTest, TheWorldBehindIsNotDrawn) {
    SceneCamera* world = app.GetWorld().Service<SceneSystem>().CameraOf(0);
    manager.ChangeBackground("Hero");
    Frames(1);
    // While a background is shown, something holds the world's camera off; an empty name has to
    // release it.
    EXPECT_FALSE(world->heldOff.IsEmpty());
    manager.ChangeBackground({});
    EXPECT_TRUE(world->heldOff.IsEmpty());
}

// The picture fills the screen and loses what sticks out, the same amount on both sides. At 16:9
// the width seen is 1.7778 / 2.1667 = 0.8205, leaving (1 - 0.8205) / 2 = 0.0897 at each side. A
// screen twice as wide as the picture sees half its height, from a quarter down.
TEST(ViewBackdrop, ShowsTheMiddleOfItsPicture) {
    constexpr float Wide = 13 / 6.0f;
    const Rect tv = ViewBackdrop::VisiblePart(16 / 9.0f, Wide);
    EXPECT_NEAR(tv.width, 0.8205f, 1e-4f);
    EXPECT_NEAR(tv.x, 0.0897f, 1e-4f);
    const Rect wider = ViewBackdrop::VisiblePart(Wide * 2, Wide);
    EXPECT_FLOAT_EQ(wider.height, 0.5f);
    EXPECT_FLOAT_EQ(wider.y, 0.25f);
}

// ---- the camera ----

namespace {

class ActorCameraTest : public ViewBackgroundTest {
protected:
    ActorCameraTest() {
        // Both entries are for race 0, and the hero below is of race 1: they serve races that have
        // no entry of their own.
        TableFiles::load = [](const String&) {
            return Json::Parse(R"({"contextConfigs":[
                {"name":"far","camSmoothTime":0.1,"camPinchSmoothTime":0.1,"actorDatas":[{"raceType":0,"actorAngle":20,"cameraDist":8,"cameraOffset":[0,1]}]},
                {"name":"near","actorDatas":[{"raceType":0,"cameraDist":4,"cameraOffset":[0,1]}]}]})");
        };
        // The table is cached once read, so it has to be forgotten after the loader is set, and
        // again afterwards so that later tests don't get this one.
        ActorCameraConfigTable::Forget();
        manager.ChangeBackground("Hero");
        hero = Create(0, 1);
        param.getCameraZoomOutConfigNameFunc = [] { return String("far"); };
        param.getCameraZoomInConfigNameFunc = [] { return String("near"); };
        param.canControlPitch = true;
        camera = &ViewActorCameraController::Create(param);
    }
    ~ActorCameraTest() override {
        TableFiles::load = nullptr;
        ActorCameraConfigTable::Forget();
    }
    Vec3 Eye() const { return manager.GetCamera(0)->Object().Position(); }
    /// Clockwise from above, 0 towards the viewer.
    float Turned() const {
        // The front is the z axis turned with the hero. A front towards +x gives -90 and one
        // towards -x gives 90.
        const Vec3 front = Rotate(hero->Object().Rotation(), {0, 0, 1});
        return -std::atan2(front.x, front.z) * 180 / Pi;
    }

    ViewActorCameraControllerCreatorParam param;
    Character* hero = nullptr;
    ViewActorCameraController* camera = nullptr;
};

}  // namespace

TEST_F(ActorCameraTest, ItComesCloserAndTellsOnceWhenItHasArrived) {
    int arrived = 0;
    camera->ZoomIn([&] { ++arrived; });
    // Without a hero the call changes nothing and its callback is dropped, as arrived is still 0
    // further down.
    EXPECT_EQ(camera->ZoomRate(), 0) << "nobody is there to be looked at";
    camera->ChangeActor(*hero);
    Frames(60);
    EXPECT_NEAR(Eye().z, 8, 0.05f);
    EXPECT_NEAR(Eye().y, 1, 0.05f);
    EXPECT_NEAR(Turned(), 20, 0.5f);
    camera->ZoomIn([&] { ++arrived; });
    // Two frames are too few for the way from 8 to 4, so the callback must not have run yet.
    Frames(2);
    EXPECT_EQ(arrived, 0);
    Frames(60);
    EXPECT_EQ(arrived, 1);
    EXPECT_NEAR(Eye().z, 4, 0.05f);

    // A pinch of 200 covers the whole range. 60 adds 0.3, 100 adds 0.5, and 300 would add 1.5 but
    // stops at 1. Back again, -160 takes off 0.8 and -500 stops at 0.
    const struct {
        float from, pinch, to;
    } pinches[] = {{0, 60, 0.3f}, {0.3f, 100, 0.8f}, {0.8f, 300, 1}, {1, -160, 0.2f}, {0.2f, -500, 0}};
    // The rate goes to 0 at once, though no frame has moved the camera yet.
    camera->ZoomOut();
    for (const auto& p : pinches) {
        EXPECT_NEAR(camera->ZoomRate(), p.from, 1e-5f);
        camera->OnZoom(p.pinch);
        EXPECT_NEAR(camera->ZoomRate(), p.to, 1e-5f);
    }
    // Brings the rate to 0.5, from where the toggle goes out and not further in.
    camera->OnZoom(100);
    camera->OnToggleZoom();
    EXPECT_EQ(camera->ZoomRate(), 0) << "half way counts as near";
}

TEST_F(ActorCameraTest, TheHeroFollowsTheFinger) {
    camera->ChangeActor(*hero);
    Frames(60);
    camera->OnTouchEnter();
    // One degree for each unit, at once and without a frame between: from the 20 of the setting,
    // 30 to the right lead to -10.
    camera->OnDrag({30, 0});  // to the right
    EXPECT_NEAR(Turned(), -10, 0.5f) << "his front goes to the right";
    camera->OnDrag({0, 90});  // up: he leans back, and is seen from below
    Frames(1);
    EXPECT_LT(Eye().y, 0.5f);
    camera->OnTouchExit();
    // Letting go gives up the tilt, but the turn stays where the finger left it.
    Frames(60);
    EXPECT_NEAR(Eye().y, 1, 0.05f) << "level again";
    EXPECT_NEAR(Turned(), -10, 0.5f);
    // A touch that has dragged him doesn't count as a greeting, even after it has ended.
    EXPECT_NE(hero->AnimationSystem().NextState(), AnimationStateType::Victory1);
    camera->OnTouchEnter();
    camera->OnTouchExit();
    EXPECT_EQ(hero->AnimationSystem().NextState(), AnimationStateType::Victory1) << "a touch alone greets him";
}

TEST(ActorCamera, ATiltComesNearItsLimitAndGoesOnFromWhereItIsSeen) {
    using Camera = ViewActorCameraController;
    // The limit is 20, but asking for 90 gives just 9.24: the tilt is damped all the way and alike
    // in both directions.
    EXPECT_NEAR(Camera::PitchOf(90, 20), 9.24f, 0.01f);
    EXPECT_NEAR(Camera::PitchOf(-90, 20), -9.24f, 0.01f);
    // DesiredPitchOf undoes PitchOf, so a new drag can start from the tilt that is seen without a
    // jump.
    for (const float pitch : {-19.0f, -3.0f, 0.0f, 12.5f})
        EXPECT_NEAR(Camera::PitchOf(Camera::DesiredPitchOf(pitch, 20), 20), pitch, 1e-3f);
    // A tilt at the limit itself is only approached and has no exact source, so the inverse has to
    // stay finite there.
    EXPECT_TRUE(std::isfinite(Camera::DesiredPitchOf(20, 20)));
}

}  // namespace game
