/*
 * Tests drawing from single shapes up to the finished atlases. The canvas tests fill paths and
 * compare the alpha of pixels, or its sum over the picture, with areas worked out by hand. The
 * atlas tests run MakeAtlases into a scratch folder, load the result with the client's own Atlas
 * and look at colours in it, then compare two runs byte by byte. The real look is read from a
 * relative path, so the working directory must hold "content".
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/ui/Atlas.h"
#include "tools/content/draw/Canvas.h"
#include "tools/content/draw/MakeAtlases.h"
#include "tools/content/draw/Svg.h"

using namespace content;

static int Alpha(const Pixels& picture, int x, int y) { return picture.At(x, y)[3]; }
/// Covered pixels, parts counted as such.
static double Area(const Canvas& canvas) {
    const Pixels picture = canvas.ToPixels();
    double sum = 0;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) sum += Alpha(picture, x, y) / 255.0;
    return sum;
}

TEST(Canvas, EdgesCoverTheirShareOfAPixel) {
    Canvas canvas(4, 4);
    // The box reaches from 0.5 to 2.5 across and from 1 to 2.25 down. Pixel (0, 1) is half
    // covered, 127.5 rounded to 128; (1, 2) a quarter, 64; and (2, 2) half of a quarter, 255 / 8
    // or about 32.
    canvas.Fill(Path::Box({0.5f, 1, 2, 1.25f}), Color::Rgb(0xFF0000));
    const Pixels picture = canvas.ToPixels();
    EXPECT_EQ(Alpha(picture, 0, 1), 128);
    EXPECT_EQ(Alpha(picture, 1, 1), 255);
    EXPECT_EQ(Alpha(picture, 1, 2), 64);
    EXPECT_EQ(Alpha(picture, 2, 2), 32);
    EXPECT_EQ(Alpha(picture, 1, 3), 0);
    EXPECT_EQ(picture.At(1, 3)[0], 255);  // clear, but red: a stretched picture has no dark seam
}

TEST(Canvas, ShapesHaveTheAreaOfTheirPaths) {
    // The circle is 15 * 15 * pi, and the larger arc with its two straight sides is three quarters
    // of that. The squares are 900 and 400: NonZero fills the inner one when both run the same
    // way, and leaves 500 when it runs against the outer. Two strokes of 30 by 4 share a 4 by 4
    // crossing: 120 + 120 - 16 = 224. The last box shows only its right half, 10 by 20.
    struct {
        const char* name;
        Path path;
        FillRule rule;
        double area;
    } cases[] = {
        {"circle", Path::Circle({20, 20}, 15), FillRule::NonZero, 706.9},
        {"circle of arcs", Path::FromSvg("M5 20A15 15 0 0 1 35 20A15 15 0 0 1 5 20Z"), FillRule::NonZero, 706.9},
        {"the larger arc", Path::FromSvg("M20 5A15 15 0 1 1 5 20L20 20Z"), FillRule::NonZero, 530.1},
        {"square in square", Path::FromSvg("M5 5h30v30h-30zM10 10h20v20h-20z"), FillRule::NonZero, 900},
        {"frame", Path::FromSvg("M5 5h30v30h-30zM10 10h20v20h-20z"), FillRule::EvenOdd, 500},
        {"frame, by direction", Path::FromSvg("M5 5h30v30h-30zM10 10v20h20v-20z"), FillRule::NonZero, 500},
        {"crossing strokes count once", Path::FromSvg("M5 20H35M20 5V35").Stroked(4), FillRule::NonZero, 224},
        {"half outside", Path::Box({-10, 10, 20, 20}), FillRule::NonZero, 200},
    };
    for (const auto& c : cases) {
        Canvas canvas(40, 40);
        canvas.Fill(c.path, Color(), c.rule);
        EXPECT_NEAR(Area(canvas), c.area, 1.5) << c.name;
    }
}

TEST(Canvas, ShadowsKeepTheirWeightAndStandWhereTheyFall) {
    Canvas canvas(80, 80);
    // The shadow's box lies from 25 to 55 across and from 30 to 60 down. The canvas leaves room
    // around it for the blur; cut off at the border, the sum would fall short of 900.
    canvas.Shadow(Path::Box({20, 20, 30, 30}), {5, 10}, 12, Color());
    EXPECT_NEAR(Area(canvas), 900, 12);
    const Pixels picture = canvas.ToPixels();
    EXPECT_EQ(Alpha(picture, 40, 45), 255);
    // The left edge, at 25, runs between these two pixels, so what one lacks the other has.
    EXPECT_NEAR(Alpha(picture, 24, 45) + Alpha(picture, 25, 45), 255, 4);  // the edge itself is half dark
    EXPECT_EQ(Alpha(picture, 14, 45), 0);
}

TEST(Svg, ARadialGradientLiesWhereItSays) {
    Canvas canvas(40, 20, 2);
    // The 20 by 10 units cover 40 by 20 pixels, so the centre falls on (30, 10) and the radius is
    // 10 pixels.
    DrawSvg(canvas, R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 10"><defs>
        <radialGradient id="dark" gradientUnits="userSpaceOnUse" cx="15" cy="5" r="5">
        <stop offset="0" stop-color="#FF0000"/><stop offset="1" stop-color="#FF0000" stop-opacity="0"/></radialGradient></defs>
        <path d="M0 0H20V10H0Z" fill="url(#dark)"/></svg>)svg");
    const Pixels picture = canvas.ToPixels();
    EXPECT_GT(Alpha(picture, 30, 10), 230);
    // The middles of both pixels lie 4.5 to one side of the centre and 0.5 to the other, one
    // across and one down, so a round gradient gives them the same alpha.
    EXPECT_NEAR(Alpha(picture, 25, 10), Alpha(picture, 30, 14), 12);  // a circle
    EXPECT_EQ(Alpha(picture, 15, 10), 0);
    EXPECT_EQ(picture.At(30, 10)[0], 255);
    // Markup that breaks off must throw rather than draw half a picture.
    EXPECT_THROW(DrawSvg(canvas, "<svg viewBox=\"0 0 8 8\"><path"), std::runtime_error);
}

// ---- the interface's pictures ----

static std::string Bytes(const std::filesystem::path& file) {
    // Binary mode keeps the bytes as they are. A missing file gives an empty string.
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

class MadeAtlases : public testing::Test {
protected:
    void SetUp() override {
        folder = std::filesystem::temp_directory_path() / ("atlases-" + std::to_string(::getpid()));
        std::filesystem::create_directories(folder / "in");
    }
    void TearDown() override { std::filesystem::remove_all(folder); }
    std::filesystem::path folder;
};

TEST_F(MadeAtlases, HoldEveryFrameAndSignAsTheClientReadsThem) {
    MakeAtlases("content/look", folder.string());
    const Ptr<Atlas> atlas = Atlas::Load(folder.string(), "look");
    ASSERT_TRUE(atlas);
    // A missing sprite gives a clear colour. That alone would satisfy the checks for a low alpha,
    // so those names are also checked for 255.
    const auto color = [&](const char* name, float x, float y) {  // at a place of the shape, in units
        const AtlasSprite* sprite = atlas->Find(name);
        if (!sprite) return Color(0, 0, 0, 0);
        // The sprite on the page includes its bleed on both sides. For 20 units with a bleed of 3,
        // drawn 52 pixels wide, the scale is 52 / 26 = 2, and x = 4 lies (4 + 3) * 2 = 14 pixels
        // from its left edge.
        const float scale = sprite->onPage.width / (sprite->size.x + 2 * sprite->bleed);
        const uint8_t* p = atlas->Pages()[size_t(sprite->page)].At(int(sprite->onPage.x + (x + sprite->bleed) * scale),
                                                                   int(sprite->onPage.y + (y + sprite->bleed) * scale));
        return Color{float(p[0]), float(p[1]), float(p[2]), float(p[3])};
    };
    // Halfway between the two, red is (255 + 240) / 2 and green (207 + 154) / 2, which gives the
    // 248 and 181 below.
    const Color button = color("button-primary", 42, 25);  // between #ffcf80 and #f09a36
    EXPECT_NEAR(button.r, 248, 12);
    EXPECT_NEAR(button.g, 181, 14);
    EXPECT_EQ(button.a, 255);
    EXPECT_LT(color("button-primary", 1, 1).a, 160);  // the corner is cut out; only the shadow is there
    EXPECT_EQ(color("row-on", 32, 1).a, 255);
    EXPECT_EQ(color("sign-star", 12, 12).a, 255);
    EXPECT_EQ(color("sign-star", 1, 1).a, 0);
    EXPECT_EQ(color("sign-star-large", 24, 24).a, 255);
    EXPECT_EQ(color("white", 2, 2), (Color{255, 255, 255, 255}));
    EXPECT_EQ(atlas->Find("paper")->border.top, 34);
    EXPECT_EQ(atlas->Find("card-1")->border.bottom, 40);

    const Ptr<Atlas> logo = Atlas::Load(folder.string(), "logo");
    ASSERT_TRUE(logo);
    EXPECT_TRUE(logo->Find("logo"));
    // These two are plain pictures outside the atlases, so they are decoded directly.
    for (const char* picture : {"backdrop.png", "stage.png"}) {
        const std::string bytes = Bytes(folder / picture);
        EXPECT_GT(DecodePicture(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()).width, 0) << picture;
    }
}

TEST_F(MadeAtlases, AreTheSameBytesEveryTimeAndNameAFaultySource) {
    // Opening the file anew empties it, so a second call with the same name replaces the source.
    const auto write = [&](const char* name, std::string_view text) { std::ofstream(folder / "in" / name) << text; };
    write("frames.json", R"({"colours": {"ink": "#2a2333"}, "frames": {
        "a": {"size": [20, 20], "border": [4, 4, 4, 4], "bleed": 3, "corner": {"shape": "notch", "r": 4},
              "layers": [{"op": "shadow", "blur": 6, "colour": "#00000080"}, {"op": "fill", "from": "ink", "grain": 0.1}]},
        "b": {"size": [30, 20], "border": [4, 4, 4, 4], "corner": {"shape": "round", "r": 4}, "layers": [{"op": "line", "colour": "ink"}]}}})");
    write("signs.json", R"({"grid": 24, "signs": {"plus": "M10 4h4v6h6v4h-6v6h-4v-6h-6v-4h6z"}})");
    write("logo.svg", R"(<svg viewBox="0 0 94 20"><circle cx="10" cy="10" r="8" fill="#ffcc00"/></svg>)");
    write("theme.json", R"({"backdrop": {"sky": ["#0f1430", "#232d62"], "hills": ["#28336d", "#0e122b"], "mist": "#8f9ae033"}})");
    // Two runs from the same sources go into separate folders, which MakeAtlases has to create
    // itself.
    MakeAtlases((folder / "in").string(), (folder / "one").string());
    MakeAtlases((folder / "in").string(), (folder / "two").string());
    for (const char* file : {"look.json", "look-1.png", "logo-1.png"}) {
        // Without this, two files that are both missing would count as equal.
        EXPECT_FALSE(Bytes(folder / "one" / file).empty()) << file;
        EXPECT_EQ(Bytes(folder / "one" / file), Bytes(folder / "two" / file)) << file;
    }

    // An x is no command of an SVG path. The fault must name both the file and the sign, so that
    // whoever drew it can find it.
    write("signs.json", R"({"signs": {"plus": "M10 4x4"}})");
    try {
        MakeAtlases((folder / "in").string(), (folder / "one").string());
        // Reached only if nothing was thrown; it fails the test and returns.
        FAIL() << "made";
    } catch (const std::exception& fault) {
        EXPECT_TRUE(std::string(fault.what()).find("signs.json: sign \"plus\"") != std::string::npos) << fault.what();
    }
}
