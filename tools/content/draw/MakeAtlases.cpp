/*
 * Turns the JSON and SVG sources of the look into atlases and single PNG pictures. MakeAtlases
 * collects frames, signs and marks in one AtlasPages before writing it, then makes the logo, the
 * two backgrounds and the separate drawings. Frames are first read completely, then drawn on
 * several threads, and added on the calling thread. Sprite sizes are in units while pictures are
 * in pixels, with PixelsPerUnit between them.
 */
#include "tools/content/draw/MakeAtlases.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <thread>

#include "engine/json/Json.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"
#include "tools/content/draw/AtlasPages.h"
#include "tools/content/draw/Backdrop.h"
#include "tools/content/draw/Canvas.h"
#include "tools/content/draw/Colors.h"
#include "tools/content/draw/Frame.h"
#include "tools/content/draw/Svg.h"

namespace content {

// Several canvases below give their size in pixels that already count on two per unit, such as 32
// for a mark 16 units high. They have to change together with this.
static constexpr float PixelsPerUnit = 2;

// Binary mode keeps the bytes as they are on every platform.
static std::string ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error(path + ": can't be read");
    return {std::istreambuf_iterator<char>(file), {}};
}

static FrameLayer ReadLayer(const Json& from, const Json& colours) {
    // The name is its own fallback, so a layer may use a named colour or write "#rrggbb" directly.
    const auto color = [&](std::string_view name) { return ColorOf(colours[name].Text(name)); };
    using Kind = FrameLayer::Kind;
    static const std::pair<const char*, Kind> kinds[] = {{"fill", Kind::Fill},   {"line", Kind::Line}, {"shadow", Kind::Shadow},
                                                         {"inner", Kind::Inner}, {"edge", Kind::Edge}, {"glow", Kind::Glow},
                                                         {"mat", Kind::Mat}};
    const std::string_view op = from["op"].Text();
    const auto kind = std::find_if(std::begin(kinds), std::end(kinds), [&](const auto& entry) { return op == entry.first; });
    if (kind == std::end(kinds)) throw std::runtime_error("unknown layer \"" + std::string(op) + "\"");

    FrameLayer layer;
    layer.kind = kind->second;
    // Only a fill reads its colour from "from"; for an edge the same key names the side, further
    // down.
    layer.color = color(from[layer.kind == Kind::Fill ? "from" : "colour"].Text());
    // Without "to" both ends are alike and the fill is plain.
    layer.to = layer.kind == Kind::Fill && from.Has("to") ? color(from["to"].Text()) : layer.color;
    layer.dx = from["dx"].Float(), layer.dy = from["dy"].Float();
    layer.inset = from["inset"].Float(), layer.cutBottom = from["cutBottom"].Float();
    // DrawFrame divides by the blur, so a layer that gives none gets 1 instead of 0.
    layer.width = float(from["width"].Double(1)), layer.blur = float(from["blur"].Double(1)), layer.grain = from["grain"].Float();
    layer.atBottom = layer.kind == Kind::Edge && from["from"].Text() == "bottom";
    layer.outsideOnly = from["out"].Bool();
    layer.at = {from["at"][0].Float(), from["at"][1].Float()};
    layer.radius = {from["radius"][0].Float(), from["radius"][1].Float()};
    // DrawFrame divides by both radii of a glow, so zero has to be stopped here.
    if (layer.kind == Kind::Glow && (layer.radius.x <= 0 || layer.radius.y <= 0))
        throw std::runtime_error("a glow needs a radius of two numbers");
    return layer;
}

Frame ReadFrame(const Json& from, const Json& colours) {
    const Json &size = from["size"], &border = from["border"], &corner = from["corner"];
    Frame frame;
    frame.size = {size[0].Float(), size[1].Float()};
    if (frame.size.x <= 0 || frame.size.y <= 0 || border.size() != 4) throw std::runtime_error("needs a size and a border of four numbers");
    // [1, 2, 3, 4] in the file becomes {4, 3, 2, 1}: left, bottom, right, top.
    frame.border = {border[3].Float(), border[2].Float(), border[1].Float(),
                    border[0].Float()};  // the file's order is top, right, bottom, left
    frame.bleed = from["bleed"].Float();
    frame.whole = from["whole"].Bool();
    const std::string_view shape = corner["shape"].Text();
    // There is no default shape: any other text throws, and the caller adds the frame's name.
    if (shape == "notch") frame.corner = CornerShape::Notch;
    else if (shape == "cut") frame.corner = CornerShape::Cut;
    else if (shape == "round") frame.corner = CornerShape::Round;
    else throw std::runtime_error("unknown corner \"" + std::string(shape) + "\"");
    frame.cornerRadius = corner["r"].Float();
    // "top" switches off the corners below and "bottom" those above; any other text leaves both.
    frame.cornersAbove = corner["only"].Text() != "bottom", frame.cornersBelow = corner["only"].Text() != "top";
    for (const Json& layer : from["layers"]) frame.layers.push_back(ReadLayer(layer, colours));
    return frame;
}

static void AddFrames(AtlasPages& pages, const String& file) {
    const Ptr<const Json> root = LoadJson(file);
    // One frame with room for its picture, so that a thread writes only into items of its own.
    struct Work {
        String name;
        Frame frame;
        Pixels picture;
    };
    std::vector<Work> work;
    for (const Json& entry : (*root)["frames"]) {
        try {
            // All entries are read before a thread starts, because a growing vector would move the
            // items under the threads.
            work.push_back({entry.Name(), ReadFrame(entry, (*root)["colours"]), {}});
        } catch (const std::exception& fault) {
            throw std::runtime_error(file + ": frame \"" + std::string(entry.Name()) + "\": " + fault.what());
        }
    }
    // Each thread takes every n-th frame; nothing is shared.
    const size_t count = std::clamp(std::thread::hardware_concurrency(), 1u, 8u);
    std::vector<std::jthread> threads;
    for (size_t t = 0; t < count; ++t)
        threads.emplace_back([&work, t, count] {
            // With four threads, the second takes frames 1, 5, 9 and so on. An exception that
            // leaves a thread ends the program, so checks of the input belong in ReadFrame, where
            // the catch above can name the frame.
            for (size_t i = t; i < work.size(); i += count) work[i].picture = DrawFrame(work[i].frame, PixelsPerUnit);
        });
    // Destroying a jthread waits for it to finish; without this the loop below could take pictures
    // that are still being drawn.
    threads.clear();
    // Added in the file's order, so the number of threads has no influence on the atlas.
    for (Work& done : work) {
        AtlasSprite sprite;
        sprite.name = done.name;
        sprite.size = done.frame.size, sprite.border = done.frame.border, sprite.bleed = done.frame.bleed, sprite.whole = done.frame.whole;
        if (done.name.starts_with("tile-")) {  // as the game calls it, by rarity
            AtlasSprite ofRarity = sprite;
            ofRarity.name = "Frame_EquipGradeBg_" + done.name.substr(5);
            // A copy, as the picture itself is moved into the sprite with the frame's own name
            // below.
            pages.Add(std::move(ofRarity), Pixels(done.picture));
        }
        const bool onlyInBattle = done.name.starts_with("skill") || done.name.starts_with("stick");
        pages.Add(std::move(sprite), std::move(done.picture), onlyInBattle);
    }
}

/// White, to be tinted: clear pixels are white too, so that smoothing leaves no dark rim.
static Pixels DrawSign(const Path& path, float grid, float units) {
    const int side = int(units * PixelsPerUnit);
    // The grid fills the whole picture: a grid of 24 at 48 units gives 96 pixels, four to each
    // step of the grid.
    Canvas canvas(side, side, float(side) / grid);
    canvas.Fill(path, Color());
    Pixels picture = canvas.ToPixels();
    // Every fourth byte is alpha, which alone carries the sign's shape.
    for (size_t i = 0; i < picture.data.size(); ++i)
        if (i % 4 != 3) picture.data[i] = 255;
    return picture;
}

static void AddSigns(AtlasPages& pages, const String& file) {
    const Ptr<const Json> root = LoadJson(file);
    const float grid = float((*root)["grid"].Double(24));
    for (const Json& entry : (*root)["signs"]) {
        const std::string name(entry.Name());
        try {
            // Parsed once and drawn at each size anew, so the large sign is not a stretched small
            // one.
            const Path path = Path::FromSvg(entry.Text());
            for (const float units : {24.0f, 48.0f}) {
                AtlasSprite sprite;
                sprite.name = "sign-" + name + (units > 24 ? "-large" : "");
                sprite.size = {units, units};
                sprite.whole = true;
                pages.Add(std::move(sprite), DrawSign(path, grid, units));
            }
        } catch (const std::exception& fault) {
            throw std::runtime_error(file + ": sign \"" + name + "\": " + fault.what());
        }
    }
    for (const Json& other : (*root)["sprites"]) {  // signs that the game knows by other names
        AtlasSprite sprite;
        sprite.name = std::string(other.Name());
        sprite.size = {24, 24};
        sprite.whole = true;
        // Each entry's text is the key of a sign above, which is drawn again under the entry's
        // name, in the small size only.
        pages.Add(std::move(sprite), DrawSign(Path::FromSvg((*root)["signs"][other.Text()].Text()), grid, 24));
    }
}

/// Small marks above a tile, with the dark outline that keeps them readable on any picture: white ones to be tinted, and for each rarity
/// one to four diamonds, then one to four stars, which are counted and not told by their colour alone.
static void AddMarks(AtlasPages& pages, const Json& frames) {
    // Both marks are centred on the origin, so that `add` can place them by a move alone.
    const Path diamond = Path::Polygon({{0, -5.5f}, {5.5f, 0}, {0, 5.5f}, {-5.5f, 0}});
    Path star;
    for (int i = 0; i < 10; ++i) {
        // Outer and inner points take turns every 36 degrees, beginning with a tip that points
        // straight up.
        const float radius = i % 2 ? 3.1f : 6.5f;
        const Vec2 point = Affine::Turn(float(i) * 36)(Vec2{0, -radius});
        i ? star.Line(point) : star.Move(point);
    }
    star.Close();
    const auto add = [&](const String& name, const Path& path, float width, int count, Color color) {
        constexpr float Step = 14;
        Canvas canvas(int(width * PixelsPerUnit), 32, PixelsPerUnit);
        for (int i = 0; i < count; ++i) {
            // Centres the row on the sprite: two marks in a width of 64 stand at 25 and 39, four
            // at 11, 25, 39 and 53.
            canvas.transform = Affine::Move(width / 2 + (float(i) - float(count - 1) / 2) * Step, 8);
            // The outline comes first, so that the fill covers its inner half and the mark keeps
            // its full size.
            canvas.Stroke(path, 3, ColorOf("#12172f"));
            canvas.Fill(path, color);
        }
        AtlasSprite sprite;
        sprite.name = name, sprite.size = {width, 16}, sprite.whole = true;
        pages.Add(std::move(sprite), canvas.ToPixels());
    };
    add("mark-diamond", diamond, 16, 1, Color());
    add("mark-star", star, 16, 1, Color());
    constexpr int Diamonds = 4;
    // Stops at the first number without a tile, so rarities must run from 1 without a gap.
    for (int rarity = 1; frames.Has("tile-" + std::to_string(rarity)); ++rarity) {
        const std::string number = std::to_string(rarity);
        // Counts on the tile's second layer being a fill whose "from" is written as "#rrggbb",
        // since named colours are not looked up here.
        Color edge = ColorOf(frames["tile-" + number]["layers"][1]["from"].Text());
        // The three parts add up to 3 for white; anything above 2.6 is replaced by gold.
        if (edge.r + edge.g + edge.b > 2.6f) edge = ColorOf("#ffc94d");  // as pale as the paper on which many tiles lie
        // Rarity 4 gets four diamonds, 5 one star and 8 four stars.
        add("Frame_Icon_Equip_T" + number, rarity > Diamonds ? star : diamond, 64, (rarity - 1) % Diamonds + 1, edge);
    }

    // Face and rim of each medal; the last pair is the same colour twice, so its rim can't be
    // seen.
    constexpr const char* Metals[][2] = {{"#f7d98c", "#d6a03c"}, {"#eef0f4", "#a9b1c2"}, {"#eab48a", "#b87444"}, {"#f6ead0", "#f6ead0"}};
    for (int rank = 1; rank <= 4; ++rank) {  // medals for who did most, and a plain one
        Canvas medal(56, 56, PixelsPerUnit);
        medal.transform = Affine::Move(14, 14);
        // Discs from large to small, each covering the middle of the one before: a dark ring of
        // 1.5 units remains, then a rim of 2.
        medal.Fill(Path::Circle({}, 14), ColorOf("#12172f"));
        medal.Fill(Path::Circle({}, 12.5f), ColorOf(Metals[rank - 1][1]));
        medal.Fill(Path::Circle({}, 10.5f), ColorOf(Metals[rank - 1][0]));
        AtlasSprite medalSprite;
        medalSprite.name = rank > 3 ? "rank-plain" : "Battle_BattleReportRank_" + std::to_string(rank), medalSprite.size = {28, 28},
        medalSprite.whole = true;
        pages.Add(std::move(medalSprite), medal.ToPixels());
    }

    Canvas pin(32, 32, PixelsPerUnit);  // holds the strings on which a sheet hangs
    pin.transform = Affine::Move(8, 8);
    // Half a unit lower and half a unit larger than the disc above it, so both meet at the top and
    // a dark rim grows to one unit at the bottom.
    pin.Fill(Path::Circle({0, 0.5f}, 7.5f), ColorOf("#8a5a1c"));
    pin.Fill(Path::Circle({}, 7), Paint::Line({0, -7}, {0, 7}, {{0, ColorOf("#f0cd84")}, {1, ColorOf("#d6a650")}}));
    pin.Fill(Path::Circle({}, 3), ColorOf("#5b3527"));
    AtlasSprite pinSprite;
    pinSprite.name = "pin", pinSprite.size = {16, 16}, pinSprite.whole = true;
    pages.Add(std::move(pinSprite), pin.ToPixels());

    Canvas spot(128, 128, PixelsPerUnit);
    // The radius is half the sprite's 64 units, so the light has faded out where the picture ends.
    spot.Glow({32, 32}, {32, 32}, Color());
    AtlasSprite spotSprite;
    spotSprite.name = "spot", spotSprite.size = {64, 64}, spotSprite.whole = true;
    pages.Add(std::move(spotSprite), spot.ToPixels());

    Pixels white(8, 8);
    // Alpha is set as well, so the patch is opaque.
    white.data.assign(white.data.size(), 255);
    AtlasSprite sprite;
    sprite.name = "white", sprite.size = {4, 4}, sprite.whole = true;
    pages.Add(std::move(sprite), std::move(white));
}

void MakeAtlases(const String& sourceFolder, const String& outputFolder) {
    std::filesystem::create_directories(outputFolder.c_str());
    AtlasPages look;
    AddFrames(look, sourceFolder + "/frames.json");
    AddSigns(look, sourceFolder + "/signs.json");
    // The loaded document is a temporary that lives until this call ends; AddMarks must not keep a
    // reference into it.
    AddMarks(look, (*LoadJson(sourceFolder + "/frames.json"))["frames"]);
    look.Write(outputFolder, "look");

    const std::string svg = ReadFile(sourceFolder + "/logo.svg");
    const Vec2 size = SvgSize(svg);
    // The title screen shows it 940 units wide; two pixels for each of them.
    const float scale = PixelsPerUnit * 940 / size.x;
    Canvas canvas(int(size.x * scale), int(size.y * scale), scale);
    DrawSvg(canvas, svg);
    AtlasSprite sprite;
    sprite.name = "logo", sprite.whole = true;
    // Taken from the finished rows, because the canvas height was cut to whole pixels; the sprite
    // then keeps the picture's proportions.
    sprite.size = {940, float(canvas.Height()) / PixelsPerUnit};
    AtlasPages logo;
    logo.Add(std::move(sprite), canvas.ToPixels());
    logo.Write(outputFolder, "logo");

    const Ptr<const Json> colours = LoadJson(sourceFolder + "/theme.json");
    // Both pictures are drawn before the first is written.
    const std::pair<const char*, Pixels> pictures[] = {{"backdrop.png", DrawBackdrop(*colours)}, {"stage.png", DrawStage(*colours)}};
    for (const auto& [file, picture] : pictures)
        if (!WritePng(picture, outputFolder + "/" + file)) throw std::runtime_error(outputFolder + "/" + file + ": can't be written");

    std::error_code none;
    // With an error code, a missing folder gives an empty range instead of an exception, so
    // drawings are optional. Their order doesn't matter, as each becomes a file of its own.
    for (const auto& drawing : std::filesystem::directory_iterator((sourceFolder + "/drawings").c_str(), none)) {
        const std::string text = ReadFile(drawing.path().string());
        const Vec2 units = SvgSize(text);
        Canvas page(int(units.x * PixelsPerUnit), int(units.y * PixelsPerUnit), PixelsPerUnit);
        DrawSvg(page, text);
        // Named after its source without the extension: "tree.svg" becomes "tree.png".
        const String file = outputFolder + "/" + drawing.path().stem().string() + ".png";
        if (!WritePng(page.ToPixels(), file)) throw std::runtime_error(file + ": can't be written");
    }
}

}  // namespace content
