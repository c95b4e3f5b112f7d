#include "tools/content/draw/MakeAtlases.h"

#include <simdjson.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <thread>

#include "tools/content/draw/AtlasPages.h"
#include "tools/content/draw/Canvas.h"
#include "tools/content/draw/Colors.h"
#include "tools/content/draw/Frame.h"
#include "tools/content/draw/Svg.h"

namespace content {
namespace dom = simdjson::dom;

static constexpr float PixelsPerUnit = 2;

static std::string ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error(path + ": can't be read");
    return {std::istreambuf_iterator<char>(file), {}};
}

static float Number(dom::element from, const char* name, float otherwise = 0) {
    double value;
    return from[name].get(value) ? otherwise : float(value);
}

static std::vector<float> Numbers(dom::element from, const char* name, size_t count) {
    std::vector<float> numbers;
    for (const dom::element value : dom::array(from[name])) numbers.push_back(float(double(value)));
    if (numbers.size() != count) throw std::runtime_error(std::string("\"") + name + "\" needs " + std::to_string(count) + " numbers");
    return numbers;
}

static std::string_view Text(dom::element from, const char* name, std::string_view otherwise = {}) {
    std::string_view text;
    return from[name].get(text) ? otherwise : text;
}

static FrameLayer ReadLayer(dom::element from, dom::element colours) {
    const auto color = [&](std::string_view name) {
        std::string_view named;
        return ColorOf(colours[name].get(named) ? name : named);
    };
    FrameLayer layer;
    const std::string_view op = Text(from, "op");
    using Kind = FrameLayer::Kind;
    if (op == "fill") layer.kind = Kind::Fill;
    else if (op == "line") layer.kind = Kind::Line;
    else if (op == "shadow") layer.kind = Kind::Shadow;
    else if (op == "inner") layer.kind = Kind::Inner;
    else if (op == "edge") layer.kind = Kind::Edge;
    else if (op == "glow") layer.kind = Kind::Glow;
    else throw std::runtime_error("unknown layer \"" + std::string(op) + "\"");

    if (layer.kind == Kind::Fill) {
        layer.color = color(Text(from, "from"));
        layer.to = color(Text(from, "to", Text(from, "from")));
    } else {
        layer.color = color(Text(from, "colour"));
    }
    if (layer.kind == Kind::Edge) layer.atBottom = Text(from, "from") == "bottom";
    if (layer.kind == Kind::Glow) {
        const std::vector<float> at = Numbers(from, "at", 2), radius = Numbers(from, "radius", 2);
        layer.at = {at[0], at[1]}, layer.radius = {radius[0], radius[1]};
    }
    layer.dx = Number(from, "dx"), layer.dy = Number(from, "dy");
    layer.inset = Number(from, "inset"), layer.cutBottom = Number(from, "cutBottom");
    layer.width = Number(from, "width", 1), layer.blur = Number(from, "blur", 1), layer.grain = Number(from, "grain");
    if (bool out; !from["out"].get(out)) layer.outsideOnly = out;
    return layer;
}

static Frame ReadFrame(dom::element from, dom::element colours) {
    Frame frame;
    const std::vector<float> size = Numbers(from, "size", 2), border = Numbers(from, "border", 4);  // top, right, bottom, left
    frame.size = {size[0], size[1]};
    frame.border = {border[3], border[2], border[1], border[0]};
    frame.bleed = Number(from, "bleed");
    if (bool whole; !from["whole"].get(whole)) frame.whole = whole;
    const dom::element corner = from["corner"];
    const std::string_view shape = Text(corner, "shape"), only = Text(corner, "only");
    if (shape == "notch") frame.corner = CornerShape::Notch;
    else if (shape == "cut") frame.corner = CornerShape::Cut;
    else if (shape == "round") frame.corner = CornerShape::Round;
    else throw std::runtime_error("unknown corner \"" + std::string(shape) + "\"");
    frame.cornerRadius = Number(corner, "r");
    frame.cornersAbove = only != "bottom", frame.cornersBelow = only != "top";
    for (const dom::element layer : dom::array(from["layers"])) frame.layers.push_back(ReadLayer(layer, colours));
    return frame;
}

static void AddFrames(AtlasPages& pages, const std::string& file) {
    dom::parser parser;
    const dom::element root = parser.load(file);
    struct Work {
        std::string name;
        Frame frame;
        Pixels picture;
    };
    std::vector<Work> work;
    for (const auto [name, entry] : dom::object(root["frames"])) {
        try {
            work.push_back({std::string(name), ReadFrame(entry, root["colours"]), {}});
        } catch (const std::exception& fault) {
            throw std::runtime_error(file + ": frame \"" + std::string(name) + "\": " + fault.what());
        }
    }
    // Each thread takes every n-th frame; nothing is shared.
    const size_t count = std::min<size_t>(std::max(1u, std::thread::hardware_concurrency()), 8);
    std::vector<std::jthread> threads;
    for (size_t t = 0; t < count; ++t)
        threads.emplace_back([&work, t, count] {
            for (size_t i = t; i < work.size(); i += count) work[i].picture = DrawFrame(work[i].frame, PixelsPerUnit);
        });
    threads.clear();
    for (Work& done : work) {
        AtlasSprite sprite;
        sprite.name = done.name;
        sprite.size = done.frame.size, sprite.border = done.frame.border, sprite.bleed = done.frame.bleed, sprite.whole = done.frame.whole;
        const bool onlyInBattle = done.name.starts_with("skill") || done.name.starts_with("stick");
        pages.Add(std::move(sprite), std::move(done.picture), onlyInBattle);
    }
}

/// White, to be tinted: clear pixels are white too, so that smoothing leaves no dark rim.
static Pixels DrawSign(const Path& path, float grid, float units) {
    const int side = int(units * PixelsPerUnit);
    Canvas canvas(side, side, float(side) / grid);
    canvas.Fill(path, Color());
    Pixels picture = canvas.ToPixels();
    for (size_t i = 0; i < picture.data.size(); ++i)
        if (i % 4 != 3) picture.data[i] = 255;
    return picture;
}

static void AddSigns(AtlasPages& pages, const std::string& file) {
    dom::parser parser;
    const dom::element root = parser.load(file);
    const float grid = Number(root, "grid", 24);
    for (const auto [name, text] : dom::object(root["signs"])) {
        try {
            const Path path = Path::FromSvg(std::string_view(text));
            for (const bool large : {false, true}) {
                AtlasSprite sprite;
                sprite.name = "sign-" + std::string(name) + (large ? "-large" : "");
                const float units = large ? 48 : 24;
                sprite.size = {units, units};
                sprite.whole = true;
                pages.Add(std::move(sprite), DrawSign(path, grid, units));
            }
        } catch (const std::exception& fault) {
            throw std::runtime_error(file + ": sign \"" + std::string(name) + "\": " + fault.what());
        }
    }
}

/// Small marks above a tile: white with the dark outline that keeps them readable on any picture.
static void AddMarks(AtlasPages& pages) {
    const auto add = [&](const char* name, const Path& path) {
        Canvas canvas(32, 32, PixelsPerUnit);
        canvas.transform = Affine::Move(8, 8);
        canvas.Stroke(path, 3, ColorOf("#12172f"));
        canvas.Fill(path, Color());
        AtlasSprite sprite;
        sprite.name = name, sprite.size = {16, 16}, sprite.whole = true;
        pages.Add(std::move(sprite), canvas.ToPixels());
    };
    add("mark-diamond", Path::Polygon({{0, -5}, {5, 0}, {0, 5}, {-5, 0}}));
    Path star;
    for (int i = 0; i < 10; ++i) {
        const float radius = i % 2 ? 2.6f : 6;
        const Vec2 point = Affine::Turn(float(i) * 36)(Vec2{0, -radius});
        i ? star.Line(point) : star.Move(point);
    }
    add("mark-star", star.Close());

    Pixels white(8, 8);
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
    AddMarks(look);
    look.Write(outputFolder, "look");

    const std::string svg = ReadFile(sourceFolder + "/logo.svg");
    const Vec2 size = SvgSize(svg);
    // The title screen shows it 940 units wide; two pixels for each of them.
    const float scale = PixelsPerUnit * 940 / size.x;
    Canvas canvas(int(size.x * scale), int(size.y * scale), scale);
    DrawSvg(canvas, svg);
    AtlasSprite sprite;
    sprite.name = "logo", sprite.whole = true;
    sprite.size = {940, float(canvas.Height()) / PixelsPerUnit};
    AtlasPages logo;
    logo.Add(std::move(sprite), canvas.ToPixels());
    logo.Write(outputFolder, "logo");

    const std::string theme = ReadFile(sourceFolder + "/theme.json");
    std::ofstream file(outputFolder + "/theme.json", std::ios::binary);
    if (!(file << theme).flush()) throw std::runtime_error(outputFolder + "/theme.json: can't be written");
}

}  // namespace content
