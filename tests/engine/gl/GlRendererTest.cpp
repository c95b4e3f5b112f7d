/*
 * Draws small scenes and interface lists into off-screen targets and reads single pixels back.
 * Helpers build the input: Quad fills a list, Square makes a mesh, Stage sets up a scene with
 * scenery, light and shadows, and BrightSquare puts a lone square through camera effects. The
 * renderer belongs to a window and outlives a test, so tests release their targets and meshes and
 * put changed settings back. Probed pixels are chosen a few pixels away from edges unless the edge
 * itself is the subject.
 */
#include <gtest/gtest.h>

#include "engine/device/Window.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneCamera.h"

using namespace engine;

namespace {

Renderer& Draw() { return Window::Open({.visible = false}).Draw(); }

// Packs red, green and blue like the hex colours in the tests; alpha is left out.
uint32_t PixelAt(const Pixels& p, int x, int y) {
    const uint8_t* c = p.At(x, y);
    return uint32_t(c[0]) << 16 | uint32_t(c[1]) << 8 | c[2];
}

void Quad(UiList& list, float x, float y, float w, float h, Color color, Rect clip = {}) {
    // A batch names its vertices by place and number, so the place must be taken before the four
    // corners are added.
    const uint32_t first = uint32_t(list.vertices.size()), c = color.Packed();
    list.vertices.insert(list.vertices.end(), {{x, y, 0, 0, c}, {x + w, y, 1, 0, c}, {x + w, y + h, 1, 1, c}, {x, y + h, 0, 1, c}});
    list.batches.push_back({{}, UiShader::Picture, clip, {}, first, 4, nullptr});
}

MeshData Square(Color color) {
    MeshData mesh;
    // Two units wide, centred on the origin and facing +z, so a scale of 0.5 makes it one unit
    // wide.
    for (const Vec2 c : {Vec2{-1, -1}, Vec2{1, -1}, Vec2{1, 1}, Vec2{-1, 1}})
        mesh.vertices.push_back({{c.x, c.y, 0}, {0, 0, 1}, color.Packed(), c, {}, {255, 0, 0, 0}});
    mesh.indices = {0, 1, 2, 0, 2, 3};
    return mesh;
}

}  // namespace

TEST(GlRenderer, InterfaceIsDrawnInOrderAndClippedAndTwiceTheSame) {
    Renderer& draw = Draw();
    const Target target = draw.CreateTarget(320, 180);
    UiList list;
    // Four list units make one pixel of the target: pixel 30 stands for 120, inside the red square
    // but before its clip at 200, and pixel 60 for 240, inside both.
    list.size = {1280, 720};
    Quad(list, 0, 0, 1280, 720, Color::Rgb(0x204060));
    Quad(list, 100, 100, 400, 400, Color::Rgb(0xFF0000), {200, 200, 100, 100});
    Quad(list, 640, 0, 640, 720, {1, 1, 1, 0.5f});
    draw.DrawUi(target, list);
    const Pixels picture = draw.Capture(target);
    EXPECT_EQ(PixelAt(picture, 30, 30), 0x204060u);  // outside the clip
    EXPECT_EQ(PixelAt(picture, 60, 60), 0xFF0000u);  // inside
    // Half white over 0x20 gives about (32 + 255) / 2, or 0x90.
    EXPECT_NEAR(picture.At(300, 90)[0], 0x90, 2);
    draw.DrawUi(target, list);
    // A second pass must not be changed by any state that the first one left behind.
    EXPECT_EQ(draw.Capture(target).data, picture.data);
    draw.Release(target);
}

TEST(GlRenderer, NearerThingsHideFartherOnesAndLightFallsOnThem) {
    Renderer& draw = Draw();
    const Target target = draw.CreateTarget(100, 100);
    const Mesh red = draw.CreateMesh(Square(Color::Rgb(0xFF0000))), green = draw.CreateMesh(Square(Color::Rgb(0x00FF00)));
    // The nearer red square comes first in the list, so the green one drawn after it has to lose
    // by depth and not by order.
    const DrawItem items[] = {{red, Mat4::Compose({0, 0, 1}, {}, {0.5f, 0.5f, 1}), nullptr, {}, false}, {green, {}, nullptr, {}, false}};
    SceneView view;
    view.camera.view = Mat4::LookAt({0, 0, 5}, {0, 0, 0}, {0, 1, 0});
    view.camera.projection = Mat4::Perspective(40, 1, 0.1f, 50);
    view.light.high = view.light.low = {0.5f, 0.5f, 0.5f, 1};
    view.light.sun = true;
    view.light.position = {0, 0.2f, 1};
    view.light.color = {0.5f, 0.5f, 0.5f, 1};
    view.light.rim = {0, 0, 0, 1};
    view.light.fogFrom = 100;
    view.light.fogTo = 200;
    view.items = items;
    draw.DrawScene(target, view);
    const Pixels picture = draw.Capture(target);
    EXPECT_GT(picture.At(50, 50)[0], 200);
    EXPECT_LT(picture.At(50, 50)[1], 30);
    // 25 pixels below the middle is about 0.9 units at the green square, still inside it, while
    // the red one ends after some 17 pixels.
    EXPECT_GT(picture.At(50, 75)[1], 200);
    EXPECT_EQ(picture.At(2, 2)[1], 0);
    draw.Release(red);
    draw.Release(green);
    draw.Release(target);
}

namespace {

/// A ground seen from above, a still post and a moving ball over it, and the sun at an angle.
struct Stage {
    // Must stay the first member: the target and the mesh below are made with it, and members are
    // set up in the order they are declared.
    Renderer& draw = Draw();
    Target target = draw.CreateTarget(128, 128);
    Mesh square = draw.CreateMesh(Square({1, 1, 1, 1}));
    Material plain;
    // The items point to plain in this very object, so a Stage must not be copied or moved while
    // they are in use.
    std::vector<DrawItem> items;
    SceneView view;

    Stage() {
        plain.twoSided = true;
        plain.rimShare = 0;
        // Turns the squares, which face +z, so that they face up.
        const Quat flat = AxisAngle({1, 0, 0}, -90);
        items = {{square, Mat4::Compose({0, 0, 0}, flat, {4, 4, 1}), &plain, {}, true},
                 {square, Mat4::Compose({-1, 1, 0}, flat, {0.4f, 0.4f, 1}), &plain, {}, true}};
        // Looking straight down, the usual up direction would be parallel to the view, so -z is
        // used; it is the upper edge of the picture.
        view.camera.view = Mat4::LookAt({0, 10, 0}, {0, 0, 0}, {0, 0, -1});
        view.camera.projection = Mat4::Perspective(30, 1, 0.5f, 50);
        view.light.sun = true;
        // The light comes in at 45 degrees, so a thing at height 1 throws its shadow one unit
        // towards -z. That is why the tests probe at z = -1, under the x of the post or the ball.
        view.light.position = {0, 1, 1};  // shadows fall towards the upper edge of the picture
        view.light.color = view.light.high = view.light.low = {0.4f, 0.4f, 0.4f, 1};
        view.light.fogFrom = 100;
        view.light.fogTo = 200;
        view.light.shadowSize = 5;
    }
    ~Stage() {
        draw.Release(square);
        draw.Release(target);
    }
    DrawItem Ball(float x) const {
        // The same shape as the post, but with the last field false: it counts as moving and not
        // as scenery.
        return {square, Mat4::Compose({x, 1, 0}, AxisAngle({1, 0, 0}, -90), {0.4f, 0.4f, 1}), &plain, {}, false};
    }
    Pixels Picture(bool still) {
        // Set anew for each picture, since tests change the items between calls.
        view.items = items;
        view.stillCamera = still;
        draw.DrawScene(target, view);
        return draw.Capture(target);
    }
};

/// The pixel over a place on the ground: at its height the picture shows 5.36 units.
int Brightness(const Pixels& p, float x, float z) { return p.At(int(64 + x * 128 / 5.36f), int(64 + z * 128 / 5.36f))[0]; }

}  // namespace

TEST(GlRenderer, WhatSceneryHidesOfABodyShowsAsAFlatShape) {
    Renderer& draw = Draw();
    const Target target = draw.CreateTarget(100, 100);
    const Mesh green = draw.CreateMesh(Square(Color::Rgb(0x00FF00))), blue = draw.CreateMesh(Square(Color::Rgb(0x0000FF)));
    Material shape;
    shape.lit = shape.castsShadow = false;
    // Together with the flash colour this draws the body once more in flat red, where scenery
    // stands before it.
    shape.inFront = true;
    shape.flash = {1, 0, 0, 1};
    const DrawItem items[] = {{green, Mat4::Compose({-1, 0, 1}, {}, {1, 2, 1}), nullptr, {}, true},  // a tree, before the left half
                              {blue, {}, &shape, {}, false},
                              {blue, {}, nullptr, {}, false}};
    SceneView view;
    view.camera.view = Mat4::LookAt({0, 0, 5}, {0, 0, 0}, {0, 1, 0});
    view.camera.projection = Mat4::Perspective(40, 1, 0.1f, 50);
    view.light.high = view.light.low = {1, 1, 1, 1};
    view.light.fogFrom = 100;
    view.light.fogTo = 200;
    view.items = items;
    draw.DrawScene(target, view);
    const Pixels picture = draw.Capture(target);
    // Three places: the body behind the tree shows red, the free body keeps its blue without any
    // red, and the tree with no body behind it stays green.
    EXPECT_EQ(PixelAt(picture, 35, 50), 0xFF0000u);
    EXPECT_GT(picture.At(65, 50)[2], 200);
    EXPECT_LT(picture.At(65, 50)[0], 30);
    EXPECT_GT(picture.At(10, 50)[1], 200);
    for (const Mesh mesh : {green, blue}) draw.Release(mesh);
    draw.Release(target);
}

TEST(GlRenderer, WithoutAGraphicsCardAPictureIsKeptBitByBitAndLooksTheSame) {
    Stage stage;
    const Pixels atOnce = stage.Picture(true);
    stage.draw.SetQuality({.smoothWhileMoving = false});
    Pixels picture;
    // Repeated so that a picture kept from an earlier frame is used too; it must not drift away
    // from the first.
    for (int frame = 0; frame < 10; ++frame) {
        picture = stage.Picture(true);
        EXPECT_GT(Brightness(picture, 1, -1), 190) << frame;
        EXPECT_LT(Brightness(picture, -1, -1), 115) << frame;
    }
    EXPECT_EQ(picture.data, atOnce.data);
    // Puts the defaults back, since the renderer lives on after this stage.
    stage.draw.SetQuality({});
}

TEST(GlRenderer, MovingThingsStandInKeptScenesAndThrowShadowsOnThem) {
    Stage stage;
    const Pixels empty = stage.Picture(true);
    EXPECT_GT(Brightness(empty, 1, -1), 190);
    EXPECT_LT(Brightness(empty, -1, -1), 115);  // the post's shadow
    stage.items.push_back(stage.Ball(1));
    // The same scene once with a still camera and once without; the ball and both shadows must
    // look right in either.
    const Pixels kept = stage.Picture(true), drawn = stage.Picture(false);
    for (const Pixels* p : {&kept, &drawn}) {
        EXPECT_LT(Brightness(*p, 1, -1), 115);
        EXPECT_LT(Brightness(*p, -1, -1), 115);
        // Between the two shadows the ground stays lit.
        EXPECT_GT(Brightness(*p, 0, -1), 190);
    }
    // A full drawing in between must not spoil what was kept.
    EXPECT_EQ(stage.Picture(true).data, kept.data);

    stage.items.back() = stage.Ball(0);  // it has moved: no trace is left behind
    const Pixels moved = stage.Picture(true);
    EXPECT_GT(Brightness(moved, 1, -1), 190);
    EXPECT_LT(Brightness(moved, 0, -1), 115);

    // Index 1 is the post. Changed scenery has to replace the kept picture, or its shadow would
    // stay on the ground.
    stage.items.erase(stage.items.begin() + 1);  // a standing thing is taken away, and its shadow with it
    EXPECT_GT(Brightness(stage.Picture(true), -1, -1), 190);
}

TEST(GlRenderer, TargetsAndPaintedPicturesAreUsedLikeLoadedOnes) {
    Renderer& draw = Draw();
    UiList list;
    list.size = {64, 64};
    Quad(list, 0, 0, 64, 64, Color::Rgb(0x0000FF));
    Quad(list, 0, 0, 32, 32, Color::Rgb(0xFF0000));  // upper left
    const Target small = draw.CreateTarget(64, 64), large = draw.CreateTarget(128, 128);
    draw.DrawUi(small, list);
    // Three ways to a texture: the target itself, a list painted into one, and pixels read back
    // and loaded again. They must agree on which way is up.
    for (const Texture texture : {draw.TextureOf(small), draw.PaintTexture(list, 64, 64), draw.CreateTexture(draw.Capture(small))}) {
        UiList shown;
        shown.size = {128, 128};
        Quad(shown, 0, 0, 128, 128, {});
        shown.batches[0].texture = texture;
        draw.DrawUi(large, shown);
        const Pixels picture = draw.Capture(large);
        // Pixel 20 here is pixel 10 of the small picture, in the red quarter; row 100 is its row
        // 50, where blue begins again. An upside-down texture would swap them.
        EXPECT_EQ(PixelAt(picture, 20, 20), 0xFF0000u);
        EXPECT_EQ(PixelAt(picture, 20, 100), 0x0000FFu);
    }
    draw.Release(small);
    draw.Release(large);
}

TEST(GlRenderer, ScenesAmongWidgetsStandUprightInTheirPlace) {
    Stage stage;
    stage.items = {{stage.square, Mat4::Compose({0, 1, 0}, {}, {1, 1, 1}), &stage.plain, {}, false}};  // the upper half
    // Unlit, so that white comes out exactly; one-sided, so that a mirrored scene would show its
    // back.
    stage.plain.lit = stage.plain.twoSided = false;
    SceneView view = stage.view;
    view.items = stage.items;
    view.camera.view = Mat4::LookAt({0, 0, 5}, {0, 0, 0}, {0, 1, 0});
    view.camera.projection = Mat4::Orthographic(-1, 1, -1, 1, 1, 10);
    UiList list;
    list.size = {128, 128};
    Quad(list, 0, 0, 128, 128, Color::Rgb(0x102030));
    // A batch with no vertices and a scene instead; the rectangle is the place of the scene in the
    // list. The view is passed by pointer and has to live until DrawUi is done.
    list.batches.push_back({{}, UiShader::Picture, {64, 64, 64, 64}, {}, 0, 0, &view});
    stage.draw.DrawUi(stage.target, list);
    const Pixels picture = stage.draw.Capture(stage.target);
    EXPECT_EQ(PixelAt(picture, 96, 80), 0xFFFFFFu);
    // The lower half of the scene is empty, and the quad drawn earlier shows through: a scene must
    // not wipe its place.
    EXPECT_EQ(PixelAt(picture, 96, 110), 0x102030u);
    EXPECT_EQ(PixelAt(picture, 30, 80), 0x102030u);
}

TEST(GlRenderer, ABlurSpreadsAnEdgeEvenlyAndKeepsWhatLiesFarFromIt) {
    Renderer& draw = Draw();
    const Target sharp = draw.CreateTarget(640, 360), soft = draw.CreateTarget(640, 360);
    UiList list;
    Quad(list, 0, 0, 1280, 720, Color::Rgb(0x000000));
    // The list is 1280 wide and the target 640, so the edge falls between pixels 319 and 320.
    Quad(list, 640, 0, 640, 720, Color::Rgb(0xFFFFFF));
    draw.DrawUi(sharp, list);
    draw.Blur(sharp, soft, 24, 2);  // 12 pixels here
    const Pixels picture = draw.Capture(soft);
    // 40 pixels from the edge is more than three times the blur's 12, so hardly anything may
    // arrive there.
    EXPECT_LT(picture.At(280, 180)[0], 4);
    EXPECT_GT(picture.At(360, 180)[0], 251);
    EXPECT_NEAR(picture.At(319, 180)[0], 128, 24);
    for (int x = 280; x < 360; ++x) EXPECT_LE(picture.At(x, 180)[0], picture.At(x + 1, 180)[0]) << x;
    // Both are the ninth pixel from the edge, one on each side, so black and white should be mixed
    // in mirrored shares.
    const int left = picture.At(311, 180)[0], right = picture.At(328, 180)[0];
    EXPECT_GT(left, 10);
    EXPECT_NEAR(left, 255 - right, 8);
    // The source of a blur stays as it was.
    EXPECT_EQ(draw.Capture(sharp).At(319, 180)[0], 0);
    draw.Release(sharp);
    draw.Release(soft);
}

TEST(GlRenderer, AListIsDrawnIntoItsPartOfTheTarget) {
    Renderer& draw = Draw();
    const Target target = draw.CreateTarget(200, 100);
    draw.Clear(target, {0, 0, 0, 1});
    UiList list;
    // Given as shares of the target: the whole list is squeezed into columns 100 to 199 and rows 0
    // to 49, and the rest keeps the cleared black.
    list.viewport = {0.5f, 0, 0.5f, 0.5f};  // the upper right quarter
    Quad(list, 0, 0, 1280, 720, Color::Rgb(0x00FF00));
    Quad(list, 0, 0, 640, 360, Color::Rgb(0xFF0000));
    draw.DrawUi(target, list);
    const Pixels picture = draw.Capture(target);
    EXPECT_EQ(PixelAt(picture, 110, 10), 0xFF0000u);
    EXPECT_EQ(PixelAt(picture, 190, 40), 0x00FF00u);
    EXPECT_EQ(PixelAt(picture, 90, 10), 0x000000u);
    EXPECT_EQ(PixelAt(picture, 190, 60), 0x000000u);
    draw.Release(target);
}

namespace {

/// A bright square in the middle of a dark picture, drawn through a camera's effects.
struct BrightSquare : Stage {
    BrightSquare() {
        // Without light, the tint alone decides how bright the square is.
        plain.lit = false;
        // Replaces the ground and the post that the Stage constructor has put in.
        items = {{square, Mat4::Compose({0, 0, 0}, AxisAngle({1, 0, 0}, -90), {0.7f, 0.7f, 1}), &plain, {}, false}};
    }
    Pixels Picture(const ImageEffects& effects) {
        // Stays in the view until the next call, so each picture names its effects anew.
        view.camera.effects = effects;
        return Stage::Picture(false);
    }
};

}  // namespace

TEST(GlRenderer, LightSpillsOnlyFromWhatIsBright) {
    BrightSquare lamp;
    ImageEffects blooms;
    blooms.bloom = {0.7f, 4, 0.5f};
    constexpr int Beside = 64 + 24;  // the square ends 17 pixels from the middle
    EXPECT_EQ(lamp.Picture({}).At(Beside, 64)[0], 0);
    const Pixels bright = lamp.Picture(blooms);
    EXPECT_GT(bright.At(Beside, 64)[0], 5);
    // The spill grows weaker with the distance.
    EXPECT_GT(bright.At(Beside, 64)[0], bright.At(Beside + 12, 64)[0]);
    EXPECT_NEAR(bright.At(64, 64 - 24)[0], bright.At(64, 64 + 24)[0], 12);  // the same to all sides
    // 0.6 lies below the 0.7 set for the bloom, so the same square no longer spills any light.
    lamp.plain.tint = {0.6f, 0.6f, 0.6f, 1};
    EXPECT_EQ(lamp.Picture(blooms).At(Beside, 64)[0], 0);
}

TEST(GlRenderer, ALookUpPictureGivesOtherColours) {
    BrightSquare lamp;
    Pixels swapped(256, 16), half(2, 1);  // red and blue change places
    for (int x = 0; x < 256; ++x)
        for (int y = 0; y < 16; ++y) {
            // Sixteen tiles side by side, one for each step of blue; inside a tile x is red and y
            // is green. Writing the tile number as red and the column as blue swaps the two, and
            // 17 stretches 0 to 15 over 0 to 255.
            const uint8_t parts[] = {uint8_t(x / 16 * 17), uint8_t(y * 17), uint8_t(x % 16 * 17), 255};
            std::copy(parts, parts + 4, swapped.At(x, y));
        }
    // One black pixel on the left, one white on the right.
    half.data = {0, 0, 0, 255, 255, 255, 255, 255};
    const Texture lookUp = lamp.draw.CreateTexture(swapped), mask = lamp.draw.CreateTexture(half);
    lamp.plain.tint = {0.9f, 0.4f, 0.1f, 1};
    const auto near = [](const uint8_t* pixel, int r, int g, int b) {
        return std::abs(pixel[0] - r) < 4 && std::abs(pixel[1] - g) < 4 && std::abs(pixel[2] - b) < 4;
    };
    ImageEffects effects;
    effects.lookUp = lookUp;
    effects.lookUpShare = 1;
    // The tint is about 230, 102, 26. 230 lies midway between the table's steps 221 and 238, so
    // taking the nearest entry would miss by more than 4: neighbours have to be blended.
    EXPECT_TRUE(near(lamp.Picture(effects).At(64, 64), 26, 102, 230));
    effects.lookUpShare = 0.5f;
    // Half of each picture: (230 + 26) / 2 is 128.
    EXPECT_TRUE(near(lamp.Picture(effects).At(64, 64), 128, 102, 128));
    effects.lookUpShare = 1;
    effects.lookUpMask = mask;
    const Pixels masked = lamp.Picture(effects);
    // Columns 50 and 78 both lie on the square. Under the black half of the mask red still leads,
    // under the white half the swapped blue does.
    EXPECT_GT(masked.At(50, 64)[0], masked.At(50, 64)[2]);
    EXPECT_LT(masked.At(78, 64)[0], masked.At(78, 64)[2]);
    lamp.draw.Release(lookUp);
    lamp.draw.Release(mask);
}

TEST(GlRenderer, AMovingThingLeavesATrail) {
    BrightSquare lamp;
    ImageEffects trails;
    trails.trail = 0.5f;
    lamp.Picture(trails);
    lamp.items[0] = {lamp.square, Mat4::Compose({2, 0, 0}, AxisAngle({1, 0, 0}, -90), {0.4f, 0.4f, 1}), &lamp.plain, {}, false};
    const Pixels second = lamp.Picture(trails);
    // Half of the earlier white remains where the square was, and where it is now it has reached
    // half of its white. One more picture halves the old place again, to 64.
    EXPECT_NEAR(second.At(64, 64)[0], 128, 3);
    EXPECT_NEAR(second.At(64 + 48, 64)[0], 128, 3);
    EXPECT_NEAR(lamp.Picture(trails).At(64, 64)[0], 64, 3);
    // A picture without the effect shows no trail and also ends it.
    EXPECT_EQ(lamp.Picture({}).At(64, 64)[0], 0);
    EXPECT_EQ(lamp.Picture(trails).At(64, 64)[0], 0) << "a new trail begins without the old one";
}

namespace spot_test {

class Feet : public Drawable {
    COMPONENT(Feet, Drawable)
public:
    // Adds a spot and no mesh, so any darkening in the picture comes from the spot.
    void Collect(SceneItems& items) override { items.AddSpot({}, 1); }
};
MEMBERS(Feet)

}  // namespace spot_test

TEST(GlRenderer, WithoutShadowsWhoeverStandsThereDarkensTheGround) {
    Renderer& draw = Draw();
    World world;
    SceneCamera& eye = world.Create("Eye").Add<SceneCamera>();
    eye.Object().SetPosition({0, 5, 0});
    // Turned to look straight down from a height of 5, with the feet at the origin in the middle
    // of the picture.
    eye.Object().SetLocalAngles({-90, 0, 0});
    eye.clearColor = {1, 1, 1, 1};
    eye.target = draw.CreateTarget(100, 100);
    world.Create("Feet").Add<spot_test::Feet>();
    SceneSystem& scene = world.Service<SceneSystem>();
    // Draws the world anew with spots on or off and reads one pixel of the middle row.
    const auto brightness = [&](bool spots, int x) {
        scene.spots = spots;
        scene.Draw(draw);
        return int(draw.Capture(eye.target).At(x, 50)[0]);
    };
    const int ground = brightness(false, 50);
    EXPECT_LT(brightness(true, 50), ground - 80);
    // Near the border the spot has ended and nothing may change.
    EXPECT_EQ(brightness(true, 5), brightness(false, 5));
    draw.Release(eye.target);
}
