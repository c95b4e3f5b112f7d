/*
 * Checks how actors and the camera picture change over time: scale, dissolve, glow, after-images
 * and colour correction. The LookTest cases run an action or call the rendering system and read
 * the result from the figure or its object. Time reaches the actor by a directly raised event,
 * while after-images and colour correction run on application frames. Tables, asset loaders and
 * loaded effects are shared between tests, so what a test puts there has to be taken away again.
 */
#include "battle/rules/actor/ModelData.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/effect/AnimatedEffectShaderParameter.h"
#include "battle/show/view/AfterImageEffect.h"
#include "battle/show/view/LookArg.h"
#include "battle/show/view/ModelRenderingSystem.h"
#include "data/tables/BattleTables.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISprite.h"
#include "tests/battle/Fighter.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

// The members are initialized in the order of their declaration, so the object exists before the
// figure and the actor are added to it. The constructor body runs after that and can already give
// the actor its rendering system.
class LookTest : public GameFixture {
protected:
    LookTest() {
        object.Add<ModelData>();
        actor.AddSystem<ModelRenderingSystem>();
    }
    void Tick(float seconds) { actor.Events().TimeUpdate(seconds, true); }

    GameObject& object = app.GetWorld().Create("Actor");
    Figure& figure = object.Add<Figure>();
    Fighter& actor = object.Add<Fighter>();
};

TEST_F(LookTest, AnActorGrowsAndShrinksInItsOwnTime) {
    // The hold begins after the fade-in, so the fade-out starts at 0.2 + 1 = 1.2 s. The fourth
    // step reaches 1.4 s, half of the 0.4 s fade-out, and the scale is halfway back from 2 to 1.
    ActionArg::SetScale arg;
    arg.scale = 2;
    arg.fadeInDuration = 0.2f;
    arg.duration = 1;
    arg.fadeOutDuration = 0.4f;
    arg.Execute(actor);
    actor.SetEnabled(false);  // no frame steps it
    Frames(3);
    EXPECT_EQ(object.LocalScale().x, 1) << "frames pass, the battle doesn't";
    const struct {
        float seconds, scale;
    } course[] = {{0.1f, 1.5f}, {0.1f, 2}, {0.9f, 2}, {0.3f, 1.5f}, {5, 1}, {1, 1}};
    for (const auto& step : course) {
        Tick(step.seconds);
        EXPECT_NEAR(object.LocalScale().x, step.scale, 0.001f);
    }
}

TEST_F(LookTest, AFigureDissolvesAsTheTableSays) {
    // The row lasts 2 s and ends at 0.8, so one second gives 0.4. Dissolve returns the length of
    // the effect, and 0 for a key without a row.
    ShaderConfigTable::Instance().datas = {{"die", 2, {}, Empty, 0, 0.8f}};
    EXPECT_EQ(actor.RenderingSystem().Dissolve("melt"), 0);
    EXPECT_EQ(actor.RenderingSystem().Dissolve("die"), 2);
    Tick(1);
    EXPECT_NEAR(figure.look.dissolve, 0.4f, 0.001f);
    EXPECT_FALSE(actor.RenderingSystem().IsDissolved());
    Tick(1);
    EXPECT_NEAR(figure.look.dissolve, 0.8f, 0.001f);
    EXPECT_TRUE(actor.RenderingSystem().IsDissolved());
    ShaderConfigTable::Forget();
}

TEST_F(LookTest, AFigureShinesUntilItsAnimationEnds) {
    ActionArg::SetEmissionPower arg;
    arg.key = "shine";
    arg.to = 1;
    arg.duration = 1;
    arg.pingpong = true;
    arg.Execute(actor);
    for (const float glow : {0.5f, 1.0f, 0.5f, 0.0f, 0.5f, 1.0f}) {
        Tick(0.5f);
        EXPECT_NEAR(figure.look.glow, glow, 0.001f);
    }
    // The states are passed as former, then next: the skill gives way to standing still. Three
    // seconds have passed and the glow is at its peak.
    actor.Events().AnimationStateChanged(actor, AnimationStateType::Skill4, AnimationStateType::Stay1);
    Tick(0.5f);
    EXPECT_NEAR(figure.look.glow, 0.5f, 0.001f);
    // A glow that still swung would stand near 0.9 after these steps, 7.1 s from its start, so the
    // zero shows that it has ended. The 0.5 above would fit both cases.
    Tick(0.6f);
    Tick(3);
    EXPECT_EQ(figure.look.glow, 0);
}

TEST(AnimatedParameters, GoOnceRoundOrThereAndBack) {
    using Animated = AnimatedEffectShaderParameter;
    const struct {
        Animated::LoopType loop;
        float delay, duration, elapsed, value;
    } cases[] = {
        {Animated::LoopType::Once, 0, 2, 1, 0.5f},        {Animated::LoopType::Once, 0, 2, 5, 1},
        {Animated::LoopType::Repeat, 0, 1, 2.25f, 0.25f}, {Animated::LoopType::PingPong, 0, 1, 1.25f, 0.75f},
        {Animated::LoopType::Once, 1, 2, 0.9f, 0},        {Animated::LoopType::Once, 1, 2, 1, 0.5f},
    };
    for (const auto& c : cases) {
        Animated::Config config;
        config.type = Animated::ParameterType::DissolvePower;
        config.loopType = c.loop;
        config.startDelay = c.delay;
        config.duration = c.duration;
        config.floatCurve = Curve::Line();
        Material look;
        config.Update(c.elapsed, look);
        EXPECT_NEAR(look.dissolve, c.value, 1e-4f) << c.elapsed;
    }
}

TEST_F(LookTest, StepsDependOnWhatAnEarlierOneHasDrawn) {
    ActionArg::Random draw;
    draw.min = 3;
    // The condition below wants 3, so the test relies on the upper bound 4 not being drawn.
    draw.max = 4;
    draw.storeResult = "side";
    ActionArg::Rim step;
    ActionArg::Condition condition;
    condition.type = ActionArg::Condition::Kind::IntValue;
    condition.op = ActionArg::Condition::Op::Equal;
    condition.valueName = "side";
    condition.intValue = 3;
    step.conditions.push_back(condition);
    EXPECT_FALSE(step.CanExecute(actor));
    draw.Execute(actor);
    EXPECT_TRUE(step.CanExecute(actor));
}

TEST_F(LookTest, AfterImagesComeFadeAndServeAgain) {
    ActionArg::CreateAfterImage arg;
    arg.key = "dash";
    arg.color = {0, 0, 1, 0.5f};
    arg.duration = 0.2f;
    // Copies that have faded out are inactive but still counted, which is how the test sees
    // whether they are used again.
    const auto images = [&] {
        std::vector<FigureCopy*> found;
        if (AfterImageEffectLoader::HasInstance()) AfterImageEffectLoader::Instance().Object().GetAllInChildren(found, true);
        return found;
    };
    arg.Execute(actor);
    EXPECT_TRUE(images().empty()) << "nobody looks";

    app.GetWorld().Create("Camera").Add<SceneCamera>();
    object.SetPosition({3, 0, 0});
    arg.Execute(actor);
    arg.Execute(actor);
    ASSERT_EQ(images().size(), 2u);
    float most = 0;
    // Sixteen frames of 0.05 s make 0.8 s, enough for an image to appear and fade. The highest
    // alpha on the way has to be that of the colour, 0.5.
    for (int i = 0; i < 16; ++i) {
        app.Frame(0.05f);
        most = std::max(most, images()[0]->look.tint.a);
    }
    EXPECT_NEAR(most, 0.5f, 0.001f);
    EXPECT_FALSE(images()[0]->IsActive());

    object.SetPosition({5, 0, 0});
    // Both copies are at rest by now, so the first is taken up again and moved to where the actor
    // stands, and no third is made.
    arg.Execute(actor);
    EXPECT_EQ(images().size(), 2u);
    EXPECT_EQ(images()[0]->Object().Position().x, 5);
}

// ---- the whole picture ----

class ColorCorrectionTest : public GameFixture {
protected:
    using Effect = ColorCorrectionEffect;
    ColorCorrectionTest() {
        // Two names give textures with the ids 1 and 2, by which the tests tell the pictures
        // apart. Other names load nothing.
        AssetLoader<TextureAsset>::load = [](const String& path) -> Ptr<TextureAsset> {
            if (path != "gray" && path != "night") return nullptr;
            const auto texture = std::make_shared<TextureAsset>();
            texture->texture = {path == "gray" ? 1u : 2u};
            return texture;
        };
        Effect::Init();
    }
    ~ColorCorrectionTest() override { AssetLoader<TextureAsset>::load = nullptr; }
    void Seconds(float seconds) {
        // The margin of 0.01 keeps rounding errors in the sum from adding a frame: 0.2 s are four
        // frames.
        for (float done = 0; done < seconds - 0.01f; done += 0.05f) app.Frame(0.05f);
    }
    void Play(const char* lut, const Effect::Course& course) { Effect::Play(&camera, lut, {}, course); }
    float Share() const { return camera.effects.lookUp ? camera.effects.lookUpShare : 0; }

    CameraController& controller = app.GetWorld().Create("Camera").Add<CameraController>();
    SceneCamera& camera = controller.Eye();
};

TEST_F(ColorCorrectionTest, ComesStaysAndGoes) {
    Play("gray", {.blendAmount = 0.25f, .fadeInDuration = 0.5f, .fadeOutDuration = 1, .duration = 2, .priority = 0});
    Play("unknown", {.priority = 5});
    Seconds(0.2f);
    EXPECT_FALSE(camera.effects.lookUp);

    // The share is 1 - 0.25 = 0.75. The fade-in ends at 0.5 s, the hold at 2.5 s and the fade-out
    // at 3.5 s. The checks fall at 0.6, 1.9, 3.2 and 3.8 s.
    Play("gray", {.blendAmount = 0.25f, .fadeInDuration = 0.5f, .fadeOutDuration = 1, .duration = 2, .priority = 1});
    Seconds(0.6f);
    EXPECT_NEAR(Share(), 0.75f, 0.001f);
    Play("night", {.priority = 999});
    Seconds(1.3f);
    EXPECT_EQ(camera.effects.lookUp.id, 1u) << "what plays is never replaced";
    EXPECT_NEAR(Share(), 0.75f, 0.001f);
    Seconds(1.3f);
    EXPECT_GT(Share(), 0);
    EXPECT_LT(Share(), 0.6f);
    Seconds(0.6f);
    EXPECT_FALSE(camera.effects.lookUp);
}

TEST_F(ColorCorrectionTest, APauseTurnsThePictureWhileTimeStandsStill) {
    // With a time scale of 0 the fade has to run on the time of the frames themselves.
    app.GetWorld().SetTimeScale(0);
    Play("night", {.fadeInDuration = 0.2f, .priority = 1});
    Seconds(0.3f);
    EXPECT_NEAR(Share(), 1, 0.001f);
    app.GetWorld().SetTimeScale(1);
    Effect::Stop(ColorCorrectionCameraType::Main, 0.1f);
    Seconds(0.2f);
    EXPECT_FALSE(camera.effects.lookUp);
    Play("gray", {.priority = 999});
    Seconds(0.1f);
    EXPECT_EQ(camera.effects.lookUp.id, 1u);
}

}  // namespace
}  // namespace game
