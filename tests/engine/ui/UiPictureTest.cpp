/*
 * Draws small scenes through the real renderer and reads single pixels back, to check order,
 * clipping, perspective, sharpness of letters and shading. A test builds widgets under the root,
 * then See runs one frame, captures the picture and turns the chosen places into a short string of
 * letters. Expectations therefore read as one letter per place, in the order of the places. Tests
 * that call See again after a change check that the change alone moved the letters.
 */
#include <gtest/gtest.h>

#include "engine/app/Application.h"
#include "engine/device/Window.h"
#include "engine/object/Members.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPerspective.h"
#include "engine/ui/UIShade.h"
#include "engine/ui/UISolids.h"
#include "engine/ui/UISprite.h"

namespace engine {
namespace {

/// A green card, half a unit of the world wide and high.
class Card : public Drawable {
    COMPONENT(Card, Drawable)
public:
    void Collect(SceneItems& items) override {
        // The mesh is made on the first call and kept, since the renderer is reached through the
        // items handed in here.
        if (!mesh) {
            MeshData data;
            for (const Vec2 c : {Vec2{-0.25f, -0.25f}, Vec2{0.25f, -0.25f}, Vec2{0.25f, 0.25f}, Vec2{-0.25f, 0.25f}})
                data.vertices.push_back({{c.x, c.y, 0}, {0, 0, 1}, Color{0, 1, 0, 1}.Packed(), {}, {}, {255, 0, 0, 0}});
            // Two triangles that share the diagonal from corner 0 to corner 2.
            data.indices = {0, 1, 2, 0, 2, 3};
            mesh = items.GetRenderer().CreateMesh(data);
        }
        green.lit = false;
        const Vec3 at = Object().Position();
        items.Add({mesh, Mat4::Compose(at, {}, {1, 1, 1}), &green, {}, false});
    }

private:
    Mesh mesh;
    Material green;
};
MEMBERS(Card)

/// What is really drawn: 1280 by 720 pixels.
class UiPictureTest : public testing::Test {
protected:
    UiPictureTest() {
        root.Add<UIRoot>();
        root.SetLayer(8);
        app.GetWorld().Create("camera").Add<UICamera>();
        // One white pixel, stretched to the size of a box, leaves the look of the box to its
        // colour.
        Pixels one(1, 1);
        std::fill(one.data.begin(), one.data.end(), uint8_t(255));
        white = draw.CreateTexture(one);
    }
    ~UiPictureTest() override { draw.Release(white); }

    GameObject& Make(GameObject& parent, float x = 0, float y = 0) {
        GameObject& object = app.GetWorld().Create("part", &parent);
        object.SetLayer(parent.Layer());
        object.SetLocalPosition({x, y, 0});
        return object;
    }
    UITexture& MakeBox(GameObject& parent, float x, float y, int width, int height, Color color) {
        UITexture& box = Make(parent, x, y).Add<UITexture>();
        box.SetTexture(white);
        box.SetSize(width, height);
        box.SetColor(color);
        return box;
    }
    /// Colours at places from the middle, y up, as in "rgb": a letter for what shines.
    std::string See(std::initializer_list<Vec2> places) {
        app.Frame(0.02f);
        const Pixels picture = draw.Capture({});
        std::string seen;
        for (const Vec2 at : places) {
            // The picture counts rows from the top, so y is turned over: the place (80, 80) is
            // read at pixel (720, 280).
            const uint8_t* p = picture.At(int(640 + at.x), int(360 - at.y));
            // The first channel above 128 wins, in the order red, green, blue. White would
            // therefore read as 'r', and a dark colour as '-'.
            seen += p[0] > 128 ? 'r' : p[1] > 128 ? 'g' : p[2] > 128 ? 'b' : '-';
        }
        return seen;
    }

    // Stands before the application, which is built on it, and so outlives it too.
    Renderer& draw = Window::Open({.visible = false}).Draw();
    Application app{draw};
    GameObject& root = app.GetWorld().Create("root");
    Texture white;
};

TEST_F(UiPictureTest, ModelsStandBetweenPanelsAndAreClippedWithTheirs) {
    GameObject& lower = Make(root);
    UIPanel& panel = lower.Add<UIPanel>();
    panel.SetDepth(1);
    MakeBox(lower, 0, 0, 400, 400, {1, 0, 0, 1});
    GameObject& upper = Make(root);
    upper.Add<UIPanel>().SetDepth(2);
    MakeBox(upper, 0, 0, 60, 60, {0, 0, 1, 1});
    GameObject& stand = Make(lower);
    UISolids& solids = stand.Add<UISolids>();
    Make(stand).Add<Card>();  // 180 by 180 units
    const auto places = {Vec2{0, 0}, Vec2{80, 80}, Vec2{80, -80}, Vec2{-100, 80}};
    // The card reaches 90 units to each side. The middle shows the small blue box of the upper
    // panel, the places at 80 show the card over the red box, and -100 lies beside the card but
    // still on red.
    EXPECT_EQ(See(places), "bggr");
    panel.SetClips(true);
    // Cuts at 50 plus and minus 100, so from -50 to 150 in height. The place at -80 falls outside,
    // for the card as well as for the box.
    panel.SetClip({0, 50}, {400, 200});
    EXPECT_EQ(See(places), "bg-r");
    // Lifts the card over the upper panel, so the middle turns from blue to green.
    solids.drawingOrder = upper.panel->DrawingOrder() + 100;
    EXPECT_EQ(See(places), "gg-r");
    // The card fades with the panel it stands in, though it is drawn above the other one; only the
    // blue box is left.
    panel.SetAlpha(0);
    EXPECT_EQ(See(places), "b---");
}

TEST_F(UiPictureTest, ATreeOfWidgetsIsDrawnIntoAPictureForOthersToShow) {
    const Target target = draw.CreateTarget(200, 100);
    UICamera& camera = app.GetWorld().Create("camera").Add<UICamera>();
    // Bit 23 stands for layer 23, on which the tree lies. The root is on layer 8 and stays out of
    // this picture.
    camera.mask = 1 << 23;
    camera.target = target;
    int hooked = 0;
    camera.imageHook = [&](Renderer&, Target picture) { hooked += picture == target; };
    GameObject& tree = app.GetWorld().Create("tree");
    tree.Add<UIRoot>();
    tree.SetLayer(23);
    MakeBox(tree, 360, 0, 720, 720, {0, 1, 0, 1});  // the right half: the picture is 1440 units wide
    UITexture& shown = MakeBox(root, 0, 0, 400, 200, {1, 1, 1, 1});
    shown.SetTexture(draw.TextureOf(target));
    // The box that shows the picture reaches from -200 to 200, so its right half is green and its
    // left half empty. The place at 300 lies beside it.
    EXPECT_EQ(See({{-100, 0}, {100, 90}, {100, -90}, {300, 0}}), "-gg-");
    EXPECT_EQ(hooked, 1);
    draw.Release(target);
}

TEST_F(UiPictureTest, ATurnedCardIsLargerOnItsNearSide) {
    GameObject& table = Make(root);
    table.Add<UIPanel>();
    UITexture& card = MakeBox(table, 0, 0, 400, 200, {0, 1, 0, 1});
    card.Object().SetLocalAngles({0, 60, 0});
    // Turned by 60 degrees, a half width of 200 shrinks to 100 without perspective. Both places at
    // 90 are then covered, and those at 115 lie outside; with perspective the near left edge grows
    // past its place and the far right one draws back.
    const auto edges = {Vec2{-115, 105}, Vec2{-90, 0}, Vec2{90, 0}, Vec2{115, 105}};
    EXPECT_EQ(See(edges), "-gg-");
    table.Add<UIPerspective>();
    card.SetColor({0, 1, 0.1f, 1});  // drawn anew
    EXPECT_EQ(See(edges), "gg--");
}

TEST_F(UiPictureTest, EnlargedLettersAreAsSharpAsLargeOnesOnceTheyStand) {
    // Counts half-lit pixels, which are found along the edges of letters. Blurred letters have
    // more of them than sharp ones, so the count measures softness.
    const auto softPixels = [&](float fontSize, float scale) {
        GameObject& object = Make(root);
        UILabel& label = object.Add<UILabel>();
        label.SetSize(int(10 * fontSize), int(2 * fontSize));
        label.SetFontSize(fontSize);
        label.SetText("Lamplighters");
        app.Frame(0.02f);
        object.SetLocalScale(scale);
        // The label is first drawn at its plain size and then enlarged; the frames after that let
        // it settle before it is measured.
        for (int i = 0; i < 3; ++i) app.Frame(0.02f);
        const Pixels seen = draw.Capture({});
        // Removed so that the next measurement doesn't count these letters too.
        object.Destroy();
        int soft = 0;
        for (size_t i = 0; i < seen.data.size(); i += 4) soft += seen.data[i] > 50 && seen.data[i] < 205;
        return soft;
    };
    const int large = softPixels(60, 1);
    EXPECT_GT(large, 100);
    // Size 20 enlarged three times is as large as size 60, so the counts may be compared; a fifth
    // of difference is allowed.
    EXPECT_NEAR(softPixels(20, 3), large, large / 5);
}

TEST_F(UiPictureTest, AllButAHoleIsDarkened) {
    MakeBox(root, 0, 0, 1280, 720, {1, 0, 0, 1});
    UIShade& shade = Make(root, 200, 0).Add<UIShade>();
    shade.SetDepth(1);
    shade.SetSize(200, 100);
    shade.SetColor({0, 0, 0, 0.8f});
    // The hole spans 100 to 300 across and -50 to 50 in height, so the first two places lie in it.
    // Elsewhere a shade of 0.8 leaves a fifth of the red, about 51 of 255, which reads as '-'. The
    // last place is near the corner, far beyond the shade's own size.
    const auto places = {Vec2{200, 0}, Vec2{280, 0}, Vec2{200, 80}, Vec2{-630, 350}};
    EXPECT_EQ(See(places), "rr--");
    // The hole now spans 30 to 130 in height, so only the third place stays bright.
    shade.Object().SetLocalPosition({200, 80, 0});
    EXPECT_EQ(See(places), "--r-");
}

}  // namespace
}  // namespace engine
