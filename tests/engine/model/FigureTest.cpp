/*
 * Checks a model from its tables of bones, clips and costumes down to the world positions and
 * vertices that come out of them. One small hand-built model feeds the tests: the first puts it on
 * an object and steps the world, the second writes it to bytes and reads them back whole, cut and
 * damaged, the third adds named parts to a copy and merges meshes. The expected numbers follow
 * from that model's tables, so a change there moves the expectations too.
 */
#include "engine/model/Figure.h"

#include <gtest/gtest.h>

#include "engine/model/Pose.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

using namespace engine;

namespace figure_test {

// One string shows the order in which states and events are heard. The spine is looked up during
// the event, so its place proves that the bones move before listeners are told.
class Ear : public Component, public AnimationListener {
    COMPONENT(Ear, Component)
public:
    std::string heard;
    Vec3 spine;  // when the event came
    void OnStateEntered(const ModelState& state) override { heard += "(" + state.name + ")"; }
    void OnAnimationEvent(const AnimationEvent& event) override {
        heard += std::string(event.function);
        spine = Object().Find("Bone001 Spine")->Position();
    }
};
MEMBERS(Ear)

}  // namespace figure_test

namespace {

using figure_test::Ear;

constexpr int16_t Half = 23170;  // cosine of 45 degrees, of 32767

/// Hips at 1, spine 1 above. Bowing turns the hips forward by 90 degrees within a second and lifts them by 0.5.
Ptr<const Model> Bower() {
    const auto model = std::make_shared<Model>();
    model->bones = {{"hips", -1, {0, 1, 0}, true}, {"Bone001 Spine", 0, {0, 1, 0}, true}};
    model->sockets = {{"hat", 1, {0, 0.5f, 0}, {}}, {"camera", -1, {0, 1, 5}, {}, true}};
    Clip clip;
    clip.frames = 2;
    clip.tracks = {{0, 0}, {2, 1}};
    // The hips take the first two turns, one per frame, and the spine the third. A quarter turn
    // about x needs the sine and cosine of half its angle, 45 degrees, so x and w both hold 23170
    // / 32767 = 0.7071.
    clip.turns = {{}, {Half, 0, 0, Half}, {}};
    clip.root = {{}, {0, 0.5f, 0}};
    model->clips = {clip};
    // The event lies at 1 s, the very end of the bow, so a single step of 1 both reaches the last
    // pose and fires it.
    model->states = {{"stay1", -1, 1, true, -1, {}, {}}, {"bow", 0, 1, false, -1, {{1, "hit", ""}}, {}}};
    ModelPart part;
    part.vertices = {{{0, 0, 0}, {0, 0, 127}, 1, 0}, {{1, 0, 0}, {0, 0, 127}, 1, 0}, {{0, 1, 0}, {0, 0, 127}, 1, 0}};
    part.indices = {0, 1, 2};
    model->parts = {part};
    Costume plain, tall;
    plain.palette = tall.palette = {{0xFF0000FF, {}}};
    plain.parts = tall.parts = {0};
    // SetCostume goes by this number, not by the place in the list, which is 1.
    tall.number = 2;
    tall.scale = 2;
    model->costumes = {plain, tall};
    return model;
}

// The tolerance leaves room for turns that are kept as 16-bit numbers.
void ExpectNear(Vec3 a, Vec3 b) {
    EXPECT_NEAR(a.x, b.x, 1e-4f);
    EXPECT_NEAR(a.y, b.y, 1e-4f);
    EXPECT_NEAR(a.z, b.z, 1e-4f);
}

}  // namespace

TEST(Figure, BonesMoveUndrawnAndBeforeEventsAreHeard) {
    World world;
    GameObject& object = world.Create("bower");
    object.SetPosition({10, 0, 0});
    Ear& ear = object.Add<Ear>();
    Figure& figure = object.Add<Figure>();
    figure.SetModel(Bower());
    // Setting the model places the bones without a step: 1 for the hips and 1 for the spine, on
    // top of the object's place. The camera has no bone (-1) and hangs on the object itself.
    ExpectNear(object.Find("Bone001 Spine")->Position(), {10, 2, 0});
    ExpectNear(object.Find("camera")->Position(), {10, 1, 5});

    figure.GetAnimator().Play("bow");
    world.Step(1);
    EXPECT_EQ(ear.heard, "(bow)hit");
    // The hips stand at 1 + 0.5 and are turned by 90 degrees, so the spine's offset of 1 along y
    // now points along z. The hat lies 0.5 further the same way.
    ExpectNear(ear.spine, {10, 1.5f, 1});
    ExpectNear(figure.SocketPosition("hat"), {10, 1.5f, 1.5f});

    figure.SetCostume(2);  // twice as tall
    // The scale works from the object's origin: twice (0, 1.5, 1) is (0, 3, 2), again without a
    // step.
    ExpectNear(object.Find("Bone001 Spine")->Position(), {10, 3, 2});

    // Half faded back to standing, by hand, with the animator switched off.
    figure.SetCostume(0);
    figure.GetAnimator().SetEnabled(false);
    figure.GetAnimator().CrossFade("stay1", 1);
    // If the world still moved the animator, the fade of 1 s would be over here and the hips back
    // at 1.
    world.Step(1);
    ExpectNear(object.Find("hips")->Position(), {10, 1.5f, 0});
    figure.GetAnimator().Step(0.5f);
    // Halfway between 1.5 and 1, and between 90 degrees and none: at 45 degrees the spine's offset
    // has 0.70711 along both y and z.
    ExpectNear(object.Find("hips")->Position(), {10, 1.25f, 0});
    ExpectNear(object.Find("Bone001 Spine")->Position(), {10, 1.25f + 0.70711f, 0.70711f});
}

TEST(Model, FilesReadBackAndDamagedOnesAreRefused) {
    const auto model = Bower();
    const std::string bytes = model->Write();
    String error;
    const auto read = Model::Read(bytes, &error);
    ASSERT_TRUE(read) << error;
    EXPECT_EQ(read->Write(), bytes);
    EXPECT_EQ(read->MeshOf(read->costumes[0], true).vertices[1].color, 0xFF0000FFu);

    for (size_t size = 0; size < bytes.size(); ++size) EXPECT_FALSE(Model::Read({bytes.data(), size})) << size;
    // Whatever a damaged file holds, it is refused or safe to use.
    for (size_t i = 0; i < bytes.size(); ++i)
        for (const int bit : {0, 4, 7}) {
            std::string damaged = bytes;
            damaged[i] = char(damaged[i] ^ 1 << bit);
            const auto other = Model::Read(damaged);
            if (!other) continue;
            StatePlayer player(other.get());
            // The flipped bit may lie in the name itself, so the state needn't exist any more. No
            // result is compared from here on; getting through is the test.
            player.Play("bow", 0.3f);
            player.Step(0.1f);
            BonePlace places[MostBones];
            PlaceBones(player, other->costumes[0], places);
            other->MeshOf(other->costumes[0], true);
        }
}

TEST(Model, WhoeverTakesAnotherThingLaysHisOwnDownAndPaintLeavesLights) {
    Model model = *Bower();
    const ModelPart shape = model.parts[0];
    const auto part = [&](const char* name, uint32_t surface) {
        ModelPart made = shape;
        made.name = name;
        for (ModelVertex& v : made.vertices) v.surface = surface;
        return made;
    };
    // Each part has 3 vertices, so the merged mesh holds the weapon at 0 to 5, the offhand from 6
    // and the hat from 9.
    model.parts = {part("weapon", 0), part("weapon", 1), part("offhand", 0), part("hat", 0)};
    model.sockets.push_back({"right hand", 1, {0, 0, 3}, {}});
    model.sockets.push_back({"left hand", 0, {0, 0, -3}, {}});
    Costume& plain = model.costumes[0];
    constexpr uint32_t Wood = 0xFF336699, Flame = 0xFF44CCFF;
    plain.palette = {{Wood, {}}, {Flame, {255, 0, 0, 0}}};
    plain.parts = {0, 1, 2, 3};

    const MeshData painted = model.MeshOf(plain, true, {}, {.paint = {0, 0, 1, 1}});
    ASSERT_EQ(painted.vertices.size(), 12u);
    // Paint reaches the weapon's wood, but neither its flame nor the offhand, which is of the same
    // wood.
    EXPECT_NE(painted.vertices[0].color, Wood);
    EXPECT_EQ(painted.vertices[3].color, Flame);
    EXPECT_EQ(painted.vertices[6].color, Wood);

    const auto sword = std::make_shared<Model>(model), bow = std::make_shared<Model>(model);
    // The part's name picks the socket it hangs on, and with it the wearer's parts that give way.
    sword->parts = {part("right hand", 0)};
    bow->parts = {part("left hand", 0)};
    const MeshData armed = model.MeshOf(plain, true, {}, {.thing = sword}), archer = model.MeshOf(plain, true, {}, {.thing = bow});
    ASSERT_EQ(armed.vertices.size(), 9u);   // offhand, hat, sword
    ASSERT_EQ(archer.vertices.size(), 6u);  // a bow takes both hands
    EXPECT_EQ(armed.vertices[6].bones[0], 1);
    // The shape's first corner is at 0, so this is the bare offset of the socket from its bone,
    // without the bone's own height.
    ExpectNear(armed.vertices[6].position, {0, 0, 3});
    ExpectNear(archer.vertices[3].position, {0, 0, -3});
}
