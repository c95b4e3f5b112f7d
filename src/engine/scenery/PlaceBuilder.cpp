/*
 * Builds the scenery of one place from its table: a painted sky and ground, layers behind, plants,
 * things, lights and hanging paper. Build runs the steps; most add meshes to `parts`, while trees
 * and swarms go straight into `scenery`. Two pieces of state tie the steps together: `chance`,
 * whose draws depend on what ran before, and `road`, which painting the ground leaves behind for
 * the tufts. Shapes and materials of things come from a second table that is looked up by name.
 */
#include "engine/scenery/PlaceBuilder.h"

#include <algorithm>
#include <stdexcept>

#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/Background.h"
#include "engine/shapes/Shape.h"

namespace engine {
namespace {

Mat4 At(Vec3 place, Quat turn = {}) { return Mat4::Compose(place, turn, {1, 1, 1}); }

std::vector<Color> ColorsOf(const Json& list) {
    std::vector<Color> colors;
    for (const Json& color : list) colors.push_back(ColorOf(color.Text()));
    return colors;
}

Outline PointsOf(const Json& list) {
    Outline points;
    for (const Json& point : list) points.push_back({point[0].Float(), point[1].Float()});
    return points;
}

/// [left, top, right, bottom]
Rect BoxOf(const Json& list, const Rect& otherwise) {
    // Turns corners into a corner and a size: [-2, -1, 3, 4] becomes x -2, y -1, width 5, height
    // 5. Longer lists work too, so entries that begin with a box are passed in whole.
    if (!list.IsList()) return otherwise;
    return {list[0].Float(), list[1].Float(), list[2].Float() - list[0].Float(), list[3].Float() - list[1].Float()};
}

Painter::Strokes StrokesOf(const Json& json) {
    // The values stand in the order of the fields of Painter::Strokes.
    return {json["count"].Int(),        ColorsOf(json["colors"]),  json["alpha"].Float(0.5f),
            json["length"].Float(0.7f), json["width"].Float(0.1f), json["angle"].Float()};
}

// Needs at least one point; `far` is added on all four sides.
Rect BoxAround(const Outline& points, float far) {
    Vec2 low = points[0], high = points[0];
    for (const Vec2 p : points) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x - far, low.y - far, high.x - low.x + 2 * far, high.y - low.y + 2 * far};
}

/// [look, x, z, width, depth, turn], with its corners cut off.
Outline Flagstone(const Json& slab) {
    // `w` and `d` are half sides, so the cut is at most a third of a side and the corners never
    // meet: a slab 0.3 wide is cut by 0.1 instead of 0.12.
    const float x = slab[1].Float(), z = slab[2].Float(), w = slab[3].Float() / 2, d = slab[4].Float() / 2,
                cut = std::min({0.12f, w * 2 / 3, d * 2 / 3});
    const float turn = slab[5].Float() * Pi / 180, s = exact::Sin(turn), c = exact::Cos(turn);
    Outline corners{{cut - w, -d}, {w - cut, -d}, {w, cut - d}, {w, d - cut}, {w - cut, d}, {cut - w, d}, {-w, d - cut}, {-w, cut - d}};
    // Turns the corners around the slab's middle first and moves them to x, z after that.
    for (Vec2& p : corners) p = {x + p.x * c - p.y * s, z + p.x * s + p.y * c};
    return corners;
}

/// [x, z, half width, half depth, points]
Outline Disc(const Json& disc) {
    Outline points;
    for (int i = 0; i < disc[4].Int(); ++i) {
        const float turn = 2 * Pi * float(i) / disc[4].Float();
        points.push_back({disc[0].Float() + exact::Sin(turn) * disc[2].Float(), disc[1].Float() + exact::Cos(turn) * disc[3].Float()});
    }
    return points;
}

PaperSheet Card(Outline outline, float thickness) {
    PaperSheet sheet;
    sheet.outline = std::move(outline);
    sheet.thickness = thickness;
    return sheet;
}

// Depends on the length and the first letter alone: "town" gives 4 * 7 + 116 = 144. Names that
// agree in both get the same random numbers.
uint32_t SeedOf(std::string_view name) { return name.empty() ? 1 : uint32_t(name.size() * 7 + uint8_t(name[0])); }

}  // namespace

// Seeds `chance` from the place's name, so a place comes out the same each time it is built from
// the same table.
PlaceBuilder::PlaceBuilder(Scenery& scenery, const Json& place, const Json& things)
    : scenery(scenery), look(place), place(place), things(things), chance(SeedOf(place.Name())) {
    for (const Json& plant : place["plants"]) {
        Palette& palette = palettes.emplace_back();
        for (const Json& colors : plant) palette.emplace_back(colors);
    }
    // AddPlants takes its index modulo the number of palettes, so there has to be at least one.
    if (palettes.empty()) palettes.push_back({PaperColors()});
}

// The ground has to come before the tufts, which keep their distance from the `road` it sets.
// Moving any step that draws from `chance` changes the looks of those after it. The parts are
// moved out at the end, so a builder is good for one call.
SceneryParts PlaceBuilder::Build() {
    AddSky();
    AddGround();
    AddBackgrounds();
    AddPlants();
    AddTufts(place["tufts"]);
    AddThings();
    AddLights();
    AddHangings();
    if (place.Has("sun")) AddSun();
    if (place.Has("flags")) AddFlags();
    if (place.Has("teeth")) AddIcicles();
    if (place.Has("banners")) AddBanners();
    if (place.Has("flagpoles")) AddFlagpoles();
    return std::move(parts);
}

// ---- sky ----

void PlaceBuilder::AddSky() {
    if (place.Has("plain")) return;  // one colour is enough
    std::vector<std::pair<float, Color>> stops;
    const Json& sky = place["sky"];
    // Heights for entries that are a bare colour; an entry [height, colour] brings its own. From
    // the third bare colour on, 0.62 is used.
    constexpr float Heights[] = {0, 0.38f, 0.62f};
    for (size_t i = 0; i < sky.size(); ++i) {
        const bool placed = sky[i].IsList();
        stops.emplace_back(placed ? sky[i][0].Float() : Heights[std::min(i, size_t(2))], ColorOf((placed ? sky[i][1] : sky[i]).Text()));
    }
    constexpr float Width = 1280, Height = 720;
    Painter painter({0, 0, Width, Height}, int(Width));
    painter.Gradient(stops);

    // [count, how far they reach down, alpha]; fewer and paler towards the horizon.
    const Json& stars = place["stars"];
    // A source of its own with a fixed seed: the number of stars does not disturb `chance`, and
    // places share one pattern of stars.
    Chance own(5);
    for (int i = 0; i < stars[0].Int(); ++i) {
        // The power crowds stars towards the top: a draw of 0.5 becomes 0.38, which with a reach
        // of 0.5 lies at y 136 of 720.
        const float x = own() * Width, share = exact::Pow(own(), 1.4f), y = share * stars[1].Float() * Height,
                    size = 0.5f + own() * own() * 1.8f;
        const float alpha = stars[2].Float(0.8f) * (1 - share) * (0.3f + own() * 0.7f);
        Color color = Color::Rgb(own() < 0.25f ? 0xFFDCA0 : 0xDFE4FF);
        color.a = alpha;
        constexpr float Edge = 5;  // what touches it is drawn out across the sky around
        // All numbers of the star are drawn by now, so leaving it out does not move the others.
        if (std::min({x, Width - x, y}) < Edge) continue;
        painter.Fill(Outline{{x, y - size * 1.7f}, {x + size * 0.6f, y}, {x, y + size * 1.7f}, {x - size * 0.6f, y}}, color);
    }

    // A wall far behind everything that fills the picture as the place is meant to be seen. Above and below it the colours go on, and at
    // both sides all the way round: scenes look about.
    Material material;
    material.texture = parts.Keep(painter.Finish());
    material.queue = Queue::Background;
    material.lit = false;
    material.twoSided = true;
    material.fog = 0;
    constexpr float Far = 150, Across = 1.5f, Around = 3;
    const Vec3 ahead = Normalized(look.target - look.eye);
    // `fieldOfView` is the full angle in degrees, so this is half of it in radians. At 60 degrees
    // the view is about 173 high at distance 150, and the wall about 462 wide.
    const float half = look.fieldOfView * Pi / 360, height = 2 * Far * exact::Sin(half) / exact::Cos(half);
    MeshData& mesh = parts.Into(material);
    const float width = height * Width / Height * Across;
    // Faces back along the line of sight, so that it stands square to the view.
    AddQuad(mesh, {width, height * Around}, {}, At(look.eye + ahead * Far, LookRotation(-ahead)));
    // Shrinks the painting to the middle of the enlarged quad; the corners end up at -0.25 and
    // 1.25 across, -1 and 2 down. This has to happen before the side walls copy these corners, or
    // they would be stretched twice.
    for (Vertex& v : mesh.vertices) v.uv = {(v.uv.x - 0.5f) * Across + 0.5f, (v.uv.y - 0.5f) * Around + 0.5f};

    constexpr int Walls = 6;  // at each side
    // The angle from the edge of the wall to straight behind, split into equal steps. In the
    // example of 60 degrees the edge lies 57 degrees off the middle, which leaves 123 / 6 = 20.5 a
    // step.
    const float turn = (180 - exact::Atan2(width / 2, Far) * 180 / Pi) / Walls;
    // A copy, because the vertices added below may move the mesh's own to other memory.
    const std::vector<Vertex> corners(mesh.vertices.end() - 4, mesh.vertices.end());
    for (const bool isRight : {false, true})
        for (int i = 0; i < Walls; ++i) {
            const auto first = uint32_t(mesh.vertices.size());
            for (const int step : {i, i + 1})
                for (const Vertex& corner : corners) {
                    // Takes the two corners at this side's edge. Step 0 leaves them where they
                    // are, so the first strip joins the wall without a gap, and both ends of a
                    // strip keep the same place across the painting.
                    if ((corner.uv.x > 0.5f) != isRight) continue;
                    Vertex& v = mesh.vertices.emplace_back(corner);
                    const Quat about = AxisAngle({0, 1, 0}, (isRight ? -turn : turn) * float(step));
                    v.position = look.eye + Rotate(about, corner.position - look.eye);
                }
            // Both sides use one order of corners although they turn opposite ways; the material
            // is two-sided, so this does not matter.
            for (const uint32_t k : {0u, 1u, 2u, 1u, 3u, 2u}) mesh.indices.push_back(first + k);
        }
}

// ---- ground ----

void PlaceBuilder::AddGround() {
    // Without a "floor" the defaults below still hold: a square of 40 units painted with 2048
    // pixels, about 51 to the unit.
    const Json& floor = place["floor"];
    const float size = floor["size"].Float(40);
    const Vec2 middle{floor["middle"][0].Float(), floor["middle"][1].Float()};
    Painter painter({middle.x - size / 2, middle.y - size / 2, size, size}, floor["pixels"].Int(2048));
    if (place.Has("floor")) PaintFloor(painter, floor);
    else PaintGround(painter);

    Material material;
    material.texture = parts.Keep(painter.Finish());
    // The ground lies flat and takes shadows, but throws none itself.
    material.rimShare = 0;
    material.castsShadow = false;
    // Small squares, because lamps are worked out at their corners.
    const int squares = int(size * 1.5f);
    // A size of 40 gives 60 squares a side and 61 * 61 vertices.
    MeshData& mesh = parts.Into(material);
    for (int z = 0; z <= squares; ++z)
        for (int x = 0; x <= squares; ++x) {
            const Vec2 share{float(x) / float(squares), float(z) / float(squares)};
            mesh.vertices.push_back({{middle.x + (share.x - 0.5f) * size, 0, middle.y + (share.y - 0.5f) * size},
                                     {0, 1, 0},
                                     0xFFFFFFFF,
                                     share,
                                     {},
                                     {255, 0, 0, 0},
                                     {}});
        }
    // Vertices in a row, one more than squares.
    const uint32_t row = uint32_t(squares) + 1;
    for (uint32_t z = 0; z + 1 < row; ++z)
        for (uint32_t x = 0; x + 1 < row; ++x) {
            // Indices count from 0 here, so the ground needs a mesh that was empty before. The
            // order of corners makes both triangles face up.
            const uint32_t a = z * row + x;
            for (const uint32_t k : {a, a + row, a + row + 1, a, a + row + 1, a + 1}) mesh.indices.push_back(k);
        }
}

// Paints from the bottom up: plain colour, grain, the sheets in the order of the table, and last
// the crumbs that lie over everything. Draws from `chance` throughout, so an added sheet changes
// what is strewn after it.
void PlaceBuilder::PaintFloor(Painter& painter, const Json& floor) {
    const float size = floor["size"].Float(40), x = floor["middle"][0].Float(), z = floor["middle"][1].Float();
    const Rect all{x - size / 2, z - size / 2, size, size};
    const auto crumbs = [&](const Json& list, const Outline* within) {
        // An entry is [left, top, right, bottom, count, colours, size].
        for (const Json& c : list) painter.Crumbs(chance, BoxOf(c, all), c[4].Int(), ColorsOf(c[5]), c[6].Float(0.06f), within);
    };
    const std::pair<float, Color> base{0, ColorOf(floor["color"].Text())};
    painter.Gradient({&base, 1});
    painter.Scatter(chance, all, StrokesOf(floor["strokes"]));
    const auto lay = [&](const Outline& outline, const Json& sheet, const Json& fill, const Json& edge, const Painter::Strokes& strokes,
                         const Rect& box) {
        // Strokes and crumbs are held to the outline of the fill, so the torn edge stays bare.
        const Outline inside = painter.TornSheet(chance, outline, ColorOf(fill.Text()), ColorOf(edge.Text()), sheet["torn"].Float(0.14f));
        painter.Scatter(chance, box, strokes, &inside);
        crumbs(sheet["crumbs"], &inside);
    };
    for (const Json& sheet : floor["sheets"]) {
        const Json &strokes = sheet["strokes"], &looks = sheet["looks"];
        // Leaves its middle line in `road`. After several strips or roads the last one counts, and
        // it is this one that tufts are measured from.
        const auto band = [&](const Outline& points) {
            road = SmoothLine(points, 12, false);
            return Band(road, sheet["width"][0].Float(1), sheet["width"][1].Float(1));
        };
        size_t strip = 0;
        for (const Json& board : sheet["strips"]) {
            const Json& look = looks[size_t(board[0].Int())];
            Outline points;
            // The board is [look, x, z, x, z ...]; a single number left over at the end is
            // ignored.
            for (size_t i = 1; i + 1 < board.size(); i += 2) points.push_back({board[i].Float(), board[i + 1].Float()});
            Painter::Strokes own = StrokesOf(strokes);
            // The count may be a list with one number for each strip, in the order of the strips.
            if (strokes["count"].IsList()) own.count = strokes["count"][strip].Int();
            own.colors = ColorsOf(look);  // after fill and edge
            // Needs a look of at least two colours, since the first two are taken away.
            own.colors.erase(own.colors.begin(), own.colors.begin() + 2);
            // Scatter picks a colour by index, so without colours there must be no strokes.
            if (own.colors.empty()) own.count = 0;
            lay(band(points), sheet, look[0], look[1], own, BoxAround(points, strokes["around"].Float()));
            ++strip;
        }
        for (const Json& slab : sheet["slabs"]) {
            const Json& look = looks[size_t(slab[0].Int())];
            // Slabs get no strokes, as an empty set has the count 0; crumbs are still strewn on
            // them.
            lay(SmoothLine(Flagstone(slab), 8, true), sheet, look[0], look[1], {}, all);
        }
        // A sheet with "looks" consists of its strips and slabs. Any other is one piece, taken
        // from "road", else "disc", else "area".
        if (looks.IsList()) continue;
        const Outline outline = sheet.Has("road") ? band(PointsOf(sheet["road"]))
                                                  : SmoothLine(sheet.Has("disc") ? Disc(sheet["disc"]) : PointsOf(sheet["area"]), 8, true);
        lay(outline, sheet, sheet["fill"], sheet["edge"], StrokesOf(strokes), BoxOf(strokes["box"], all));
    }
    crumbs(floor["crumbs"], nullptr);
}

// Paints places that have no "floor" of their own: planks, tiles or open ground, then a clearing,
// then a path over it. "ground" needs three colours for planks and tiles, since these pick among
// the first three, and two for open ground.
void PlaceBuilder::PaintGround(Painter& painter) {
    const std::vector<Color> base = ColorsOf(place["ground"]);
    const Color crack = Color::Rgba(0x1E122873);
    const auto bar = [&](float x, float z, float width, float depth, Color color) {
        painter.Fill(Outline{{x, z}, {x + width, z}, {x + width, z + depth}, {x, z + depth}}, color);
    };
    const std::pair<float, Color> all{0, base[0]};
    painter.Gradient({&all, 1});
    const bool planks = place.Has("planks"), tiles = place.Has("tiles");
    if (planks) {
        constexpr float Width = 0.62f;
        // Forty boards from z -12.4 to 12.4, with a dark line along each and six short cracks
        // across at random places.
        for (int i = -20; i < 20; ++i) {
            const float z = float(i) * Width;
            bar(-20, z, 40, 0.6f, base[chance.Index(3)]);
            bar(-20, z + 0.585f, 40, 0.035f, crack);
            for (int j = 0; j < 6; ++j) bar(-20 + chance() * 40, z, 0.035f, 0.6f, crack);
        }
        painter.Scatter(chance, {-18, -12, 36, 24}, {900, base, 0.5f, 1.6f, 0.04f, 0});
    } else if (tiles) {
        // Odd rows are shifted by half a tile. `j & 1` is 1 for negative odd rows too, which j % 2
        // would not give. The base colour shows through gaps of 0.04.
        for (int i = -16; i < 16; ++i)
            for (int j = -16; j < 16; ++j)
                bar((float(i) + float(j & 1) * 0.5f) * 1.1f, float(j) * 0.8f, 1.06f, 0.76f, base[chance.Index(3)]);
        painter.Scatter(chance, {-15, -12, 30, 24}, {500, base, 0.4f, 0.8f, 0.1f, 0.2f});
    } else {
        painter.Scatter(chance, {-18, -18, 36, 36}, {1500, base, 0.55f, 1, 0.24f, 0.3f});
    }

    const Json &clearing = place["patch"], &path = place["path"];
    if (clearing.IsList()) {
        const Color fill = ColorOf(clearing[0].Text()), edge = ColorOf(clearing[1].Text());
        const Outline outline = SmoothLine(
            std::initializer_list<Vec2>{
                {-6.5f, -2.6f}, {-4, -4}, {0, -4.2f}, {4.4f, -3.8f}, {6.6f, -1}, {6, 3}, {2.6f, 5}, {-2.6f, 5}, {-6, 3}},
            8, true);
        // The strokes below are kept inside the fill, although their box is larger than the
        // clearing.
        const Outline inside = painter.TornSheet(chance, outline, fill, edge, 0.14f);
        painter.Scatter(chance, {-8, -5, 16, 11}, {500, {fill, base[1], edge}, 0.22f, 0.8f, 0.14f, 0.2f}, &inside);
    }
    if (path.IsList()) {
        const bool straight = place.Has("straight");
        const Color fill = ColorOf(path[0].Text()), edge = ColorOf(path[1].Text());
        // A straight path keeps its four points as they are, is barely torn and has the same width
        // at both ends; the winding one narrows from 1.15 to 0.8.
        if (straight) road = {{0, -6}, {0, -2}, {0, 2}, {0, 8}};
        else
            road = SmoothLine(std::initializer_list<Vec2>{{-7, 6}, {-2.6f, 2.6f}, {0.2f, 0.4f}, {1.8f, -3}, {0.6f, -7}, {1.6f, -12}}, 10,
                              false);
        const Outline inside = painter.TornSheet(chance, Band(road, 1.15f, straight ? 1.15f : 0.8f), fill, edge, straight ? 0.02f : 0.14f);
        painter.Scatter(chance, {-8, -12, 16, 20}, {500, {fill, edge}, 0.2f, 0.7f, 0.1f, straight ? 1.57f : -0.8f}, &inside);
    }
    if (!planks && !tiles) {
        // The third colour is the clearing's edge where there is a clearing, so that scraps match
        // it.
        const Color colors[] = {base[0], base[1], clearing.IsList() ? ColorOf(clearing[1].Text()) : base[1]};
        painter.Crumbs(chance, {-7, -4, 14, 9}, 110, colors, 0.055f);
    }
}

// Measures to the points of the road and not to the pieces between them, so a finely divided line
// gives the better distance. Without a road the result is 1000, which AddTufts still accepts by
// default.
float PlaceBuilder::FromRoad(Vec2 p) const {
    float nearest = 1000;
    for (const Vec2 q : road) nearest = std::min(nearest, Length(q - p));
    return nearest;
}

// ---- cards and plants ----

void PlaceBuilder::AddBackgrounds() {
    const Json& layers = place["back"];
    const bool dark = place["dark"].Int() != 0;
    for (size_t i = 0; i < layers.size(); ++i) {
        const Json& layer = layers[i];
        // "mist" is [colour, alpha, height, distance in front of the layer]; what is not given
        // follows from the layer.
        const Json &options = layer[6], &mist = options["mist"];
        AddBackground(parts, layer, ColorOf(place["pane"].Text()), chance);
        const std::string_view kind = layer[0].Text();
        // These kinds get no mist in front of them.
        if (kind == "windows" || kind == "room" || kind == "town") continue;
        // Between a layer and the next stands mist, nothing at its foot.
        const float z = layer[1].Float() + mist[3].Float(options.Has("width") ? 1.6f : 0.9f);
        // Mist is a little narrower than its layer and rises with the layer's number: the third
        // reaches 5.4 by default, or 7.4 where the layer has its own width.
        const float width = options["width"].Float(44) * 0.9f,
                    height = mist[2].Float(options.Has("width") ? 4.2f + float(i) * 1.6f : 2.6f + float(i) * 1.4f);
        parts.Mist({0, -0.1f, z}, {width, height}, ColorOf(mist.IsList() ? mist[0].Text() : place["mist"].Text()),
                   mist[1].Float(dark ? 0.3f : 0.42f));
    }
    for (const Json& mist : place["mists"])
        parts.Mist(Vec3Of(mist), {mist[3].Float(), mist[4].Float()}, ColorOf(mist[5].Text()), mist[6].Float());
}

void PlaceBuilder::AddPlants() {
    constexpr float HidesFigures = 1.5f;
    const PaperColors trunk =
        place.Has("trunk") ? PaperColors(place["trunk"]) : PaperColors(Color::Rgb(0x4A3440), Color::Rgb(0x6A4A48), Color::Rgb(0x6A4A48));
    // An entry is [kind, x, z, height, palette, {options}].
    for (const Json& plant : place["near"]) {
        const std::string_view kind = plant[0].Text();
        const float x = plant[1].Float(), z = plant[2].Float(), height = plant[3].Float();
        const Json& options = plant[5];
        Plant p;
        p.place = {x, options["y"].Float(), z};
        p.height = height;
        // Negative numbers take the first palette and large ones wrap around. The plant keeps a
        // pointer, so `palettes` must not grow while plants are built.
        p.colors = &palettes[size_t(std::max(plant[4].Int(), 0)) % palettes.size()];
        // Unless given, the seed follows from the place: x -3 and z 2 give 65. So plants need
        // nothing from `chance`, and moving one leaves the seeds of the others alone.
        p.seed = uint32_t(options["seed"].Int(int(std::floor(x * 13 + z * 7 + 90.5f))));
        if (height > HidesFigures && kind != "fan") {
            const float radius = kind == "stack" ? options["radius"].Float(height) : height * 0.35f;
            // The index is read before the entry is added, so it is that of the new tree. What is
            // added to `parts` from here to NoTree belongs to it.
            parts.SetTree(int(scenery.trees.size()));
            scenery.trees.push_back({p.place, {radius, radius}, height, {}});
        }
        if (kind == "pine") {
            AddSpruce(parts, p, options["tiers"].Int(6));
        } else if (kind == "round") {
            AddRoundTree(parts, p, trunk);
        } else if (kind == "fan") {
            AddAgave(parts, p);
        } else if (kind == "stack") {
            const float radius = options["radius"].Float(height);
            // A stack without a radius is as wide as its height says, grows 1.4 times as tall and
            // sinks into the ground, whatever "y" was given.
            if (!options.Has("radius")) {
                p.height = height * 1.4f;
                p.place.y = -0.2f;
            }
            // What stands at the rim would darken the whole clearing.
            AddSheetTree(parts, p, radius, options["sheets"].Int(options.Has("radius") ? 5 : 3), z >= -5.2f && std::abs(x) <= 7.4f);
        }
        // Without this, later parts would count as belonging to the last tree.
        parts.SetTree(SceneryParts::NoTree);
    }
}

// "count" is the number of tries, not of tufts: a place too near to or far from the road, or
// inside a "free" box, is dropped. With a count above 0, "tops" needs at least one colour.
void PlaceBuilder::AddTufts(const Json& tufts) {
    const Rect box = BoxOf(tufts["box"], {});
    const Color foot = ColorOf(tufts["foot"].Text());
    const std::vector<Color> tops = ColorsOf(tufts["tops"]);
    const float low = tufts["height"][0].Float(), high = tufts["height"][1].Float();
    for (int i = 0; i < tufts["count"].Int(); ++i) {
        const Vec2 at{box.x + chance() * box.width, box.y + chance() * box.height};
        const float far = FromRoad(at);
        bool free = far >= tufts["fromRoad"][0].Float() && far <= tufts["fromRoad"][1].Float(1000);
        for (const Json& area : tufts["free"]) free &= !BoxOf(area, {}).Contains(at);
        // Drawn before the test, so a dropped tuft uses three numbers; one that grows uses more.
        const Color top = tops[chance.Index(tops.size())];
        if (free) AddTuft(parts, chance, {at.x, 0, at.y}, low + chance() * (high - low), {foot, top, top}, tufts["lean"].Float());
    }
}

// ---- things ----

void PlaceBuilder::AddThings() {
    Material wood;
    wood.rimShare = 0.5f;
    for (const Json& thing : place["props"]) {  // [name, x, z, yaw, size, y, own colours]
        const Json& shapes = things["props"][thing[0].Text()];
        if (shapes.IsNull()) throw std::runtime_error("place: there is no thing \"" + std::string(thing[0].Text()) + "\"");
        // Looks in the thing's own colours first, then in the place's, then in the defaults. A
        // name found nowhere gives a default Color.
        const auto color = [&](std::string_view name) {
            for (const Json* colors : {&thing[6], &place["propColors"], &things["defaults"]})
                if (colors->Has(name)) return ColorOf((*colors)[name].Text());
            return Color();
        };
        const ShapeSurfaces surfaces = [&](std::string_view name) {
            const Json& material = things["materials"][name];
            const std::string_view text = material["colour"].Text();
            // "$roof" stands for the colour named "roof", looked up as above; other text is a
            // colour itself.
            const Color c = text.starts_with('$') ? color(text.substr(1)) : ColorOf(text);
            const float darker = material["mul"].Float(1);
            const auto share = [&](const char* what, float otherwise) {
                return uint8_t(Clamp01(material[what].Float(otherwise)) * 255 + 0.5f);
            };
            return ShapeSurface{Color{c.r * darker, c.g * darker, c.b * darker, 1}.Packed(),
                                {share("glow", 0), share("grain", 0.5f), 0, 0}};
        };
        const float size = thing[4].Float(1);
        const Mat4 at = Mat4::Compose({thing[1].Float(), thing[5].Float(), thing[2].Float()}, AxisAngle({0, 1, 0}, thing[3].Float()),
                                      {size, size, size});
        // The thing is put together in a mesh of its own, because its size has to be known before
        // it is decided whether it becomes a tree.
        MeshData mesh;
        for (const Json& shape : shapes) AddShape(mesh, shape, at * ShapePlace(shape), surfaces);

        // Whoever walks behind a hut, or under a gate, is seen through it.
        constexpr float HutHeight = 2, HutLength = 2.4f, GateDepth = 0.3f;
        const Quat turn = AxisAngle({0, 1, 0}, thing[3].Float());
        const Vec3 foot{thing[1].Float(), thing[5].Float(), thing[2].Float()};
        Vec3 reach;
        for (const Vertex& vertex : mesh.vertices) {
            // Takes the yaw back, so that the reach is measured along the thing's own sides. For x
            // and z it is half the extent, for y the height above the foot.
            const Vec3 own = Rotate(Conjugate(turn), vertex.position - foot);
            reach = {std::max(reach.x, std::abs(own.x)), std::max(reach.y, own.y), std::max(reach.z, std::abs(own.z))};
        }
        // A hut 3 long, 2 deep and 2.5 high passes: 2.5 > 2, 1 > 0.3 and 3 > 2.4. A wall 0.4 deep
        // does not, as half its depth is 0.2.
        if (reach.y > HutHeight && std::min(reach.x, reach.z) > GateDepth && 2 * std::max(reach.x, reach.z) > HutLength) {
            parts.SetTree(int(scenery.trees.size()));
            scenery.trees.push_back({foot, {reach.x, reach.z}, reach.y, turn});
        }
        // Fetched after SetTree, so that the vertices go where this thing belongs.
        MeshData& all = parts.Into(wood);
        const auto first = uint32_t(all.vertices.size());
        all.vertices.insert(all.vertices.end(), mesh.vertices.begin(), mesh.vertices.end());
        // The indices counted from the thing's own first vertex and are moved behind what the mesh
        // already holds.
        for (const uint32_t index : mesh.indices) all.indices.push_back(first + index);
        parts.SetTree(SceneryParts::NoTree);
    }
}

// ---- lights in the air ----

void PlaceBuilder::AddLights() {
    for (const Json& g : place["glow"]) parts.Glow(Vec3Of(g), g[3].Float(), ColorOf(g[4].Text()), g[5].Float());
    // Pools lie 0.03 above the ground, since two surfaces at the same height would flicker.
    for (const Json& p : place["pools"])
        parts.Pool({p[0].Float(), 0.03f, p[1].Float()}, {p[2].Float(), p[2].Float()}, ColorOf(p[3].Text()), p[4].Float());
    for (const Json& prop : place["props"]) {  // street lamps that nobody has lit by hand
        if (prop[0].Text() != "road lamp" || place.Has("floor")) continue;
        // The light sits near the top of the lamp and rises with its size; a wide faint glow and a
        // small bright one lie on the same spot.
        const Vec3 at{prop[1].Float(), 1.83f * prop[4].Float(1), prop[2].Float() + 0.3f};
        parts.Glow(at, 2.2f, Color::Rgb(0xFFB057), 0.5f);
        parts.Glow(at, 0.7f, Color::Rgb(0xFFE2A8), 0.8f);
    }

    for (const Json& m : place["motes"]) {
        const Json& box = m["box"];
        AddSwarm(m["count"].Int(), Vec3Of(box), {box[3].Float(), box[4].Float(), box[5].Float()}, m["size"].Float(0.07f),
                 m["color"].Text("#ffffff"), m["alpha"].Float(0.8f), m["rise"].Float());
    }
    // A place that names no motes gets a few by default, warmer in the dark. An empty "motes" list
    // may be told apart by Has alone, so the test is on the name and not on the count.
    if (!place.Has("motes")) AddSwarm(14, {-5, 0.5f, -3}, {5, 4, 3}, 0.07f, place["dark"].Int() ? "#ffcf8a" : "#fff4d0", 0.7f, 0);
    if (place.Has("sparks")) AddSwarm(46, {0.75f, 0.9f, -1.4f}, {2.25f, 2.5f, -0.6f}, 0.085f, "#ffb050", 1, 0.5f);
    if (place.Has("flakes")) {
        // A negative rise makes the flakes fall.
        AddSwarm(110, {-7, 0, -5}, {7, 6.5f, 4}, 0.105f, "#ffffff", 0.9f, -0.6f);
        // Speaks of the swarm added just above, so nothing may come between.
        scenery.swarms.back().shines = false;
    }
}

// Scatter comes last, when the box and the count are set, and draws from `chance`. The alpha is
// set after the colour, which would overwrite it.
void PlaceBuilder::AddSwarm(int count, Vec3 from, Vec3 to, float size, std::string_view color, float alpha, float rise) {
    Swarm& swarm = scenery.swarms.emplace_back();
    swarm.from = from;
    swarm.to = to;
    swarm.count = count;
    swarm.size = size;
    swarm.color = ColorOf(color);
    swarm.color.a = alpha;
    swarm.rise = rise;
    swarm.Scatter(chance);
}

// ---- what hangs ----

void PlaceBuilder::AddHangings() {
    const PaperColors moon(place["hangColors"][0]), star(place["hangColors"][1]);
    // An entry is [kind, x, y, z, radius, turn]. The turn is in radians here and becomes degrees
    // for AxisAngle; anything but "moon" is cut as a star.
    for (const Json& h : place["hang"]) {
        const Vec3 at{h[1].Float(), h[2].Float(), h[3].Float()};
        const float radius = h[4].Float(), turn = h[5].Float() * 180 / Pi;
        if (h[0].Text() == "moon") Hang(Moon(radius), at, turn, moon, radius * 0.98f);
        else Hang(Star(radius), at, turn, star, radius * 0.8f);
    }
}

// `thread` is the height above the middle where the thread begins. It is chosen a little below the
// paper's top and the thread hangs 0.05 further back, so its end is hidden. The thread itself is
// not turned with the paper.
void PlaceBuilder::Hang(Outline outline, Vec3 at, float turn, const PaperColors& colors, float thread) {
    PaperSheet sheet = Card(std::move(outline), 0.06f);
    sheet.grain = 0;
    parts.Add(std::move(sheet), colors, At(at, AxisAngle({0, 0, 1}, turn)), Paper::Shining);
    constexpr float Half = 0.008f, Long = 6;
    parts.Add(Card({{-Half, 0}, {Half, 0}, {Half, Long}, {-Half, Long}}, 0.01f),
              PaperColors(Color::Rgb(0x8F93C8), Color::Rgb(0x4A4F8A), Color::Rgb(0x4A4F8A)), At(at + Vec3{0, thread, -0.05f}),
              Paper::Shining);
}

void PlaceBuilder::AddSun() {
    const auto disc = [](float radius) {
        Outline points = Circle({}, radius, 30);
        // Moving every other corner in and out gives the disc a jagged rim.
        for (size_t i = 0; i < points.size(); ++i) points[i] = points[i] * (i % 2 ? 0.94f : 1.04f);
        return points;
    };
    const Vec3 at{3.3f, 5.2f, -9};
    Hang(disc(1.15f), at, 0, PaperColors(ColorOf(place["sun"][1].Text())), 1);
    PaperSheet inner = Card(disc(0.82f), 0.05f);
    inner.grain = 0;
    // The inner disc reaches 0.85 at most and the outer at least 1.08, so a rim of the outer
    // colour shows all round. It stands 0.1 nearer, clear of the thickness of both.
    parts.Add(std::move(inner), PaperColors(ColorOf(place["sun"][0].Text())), At(at + Vec3{0, 0, 0.1f}), Paper::Shining);
}

void PlaceBuilder::AddFlags() {
    constexpr uint32_t Colors[] = {0xC9563F, 0xF3E6C8, 0x4F9489, 0xE4AE58, 0x465F8C};
    constexpr int Count = 17;
    Outline above, below;
    for (int i = 0; i < Count; ++i) {
        // The string hangs from 4.3 at both ends to 2.8 in the middle, and the pennants stand 0.75
        // apart from x -6 to 6. Their turn goes from 20 degrees through 0 to -20.
        const float share = float(i) / (Count - 1), x = -6 + 12 * share, y = 4.3f - 1.5f * exact::Sin(Pi * share);
        parts.Add(Card({{-0.2f, 0}, {0.2f, 0}, {0, -0.42f}}, 0.02f), PaperColors(Color::Rgb(Colors[i % 5])),
                  At({x, y, -1.9f}, AxisAngle({0, 0, 1}, (share - 0.5f) * -40)));
        below.push_back({x, y});
        above.push_back({x, y + 0.03f});
    }
    // The upper line is added backwards, which closes the string into one thin strip; it hangs
    // just behind the pennants.
    below.insert(below.end(), above.rbegin(), above.rend());
    parts.Add(Card(std::move(below), 0.02f), PaperColors(Color::Rgb(0x5A4A5C)), At({0, 0, -1.92f}));
}

void PlaceBuilder::AddIcicles() {
    const Json& c = place["teeth"];
    const PaperColors colors(ColorOf(c[1].Text()), ColorOf(c[0].Text()), ColorOf(c[2].Text()));
    for (int i = 0; i < 15; ++i) {
        // From 0.7 to 2.2 long. This number is drawn before the one for the depth below, and
        // swapping the two would change the row.
        const float length = 0.7f + chance() * 1.5f;
        // The root is at y 0 and the tip at -length, so the icicle hangs down from 5.35. The two
        // sides narrow at different heights, which keeps it from looking symmetrical.
        parts.Add(Card({{-0.4f, 0}, {0.4f, 0}, {0.12f, -length * 0.6f}, {0, -length}, {-0.14f, -length * 0.5f}}, 0.08f), colors,
                  At({float(i - 7) * 0.95f, 5.35f, -1.2f - chance() * 1.6f}));
    }
}

void PlaceBuilder::AddBanners() {
    const Color cloth = ColorOf(place["banners"][0].Text()), gold = ColorOf(place["banners"][1].Text());
    for (const float x : {-4.1f, -1.37f, 1.37f, 4.1f}) {
        // The lower edge is notched: its middle ends at -2.1, its corners at -2.5.
        parts.Add(Card({{-0.42f, 0}, {0.42f, 0}, {0.42f, -2.5f}, {0, -2.1f}, {-0.42f, -2.5f}}, 0.06f), {cloth, cloth, gold},
                  At({x, 5.5f, -5.9f}));
        // The diamond stands 0.07 in front of the cloth, more than half of both thicknesses
        // together (0.05), so the two do not cut into each other.
        parts.Add(Card({{0, 0.3f}, {0.2f, 0}, {0, -0.3f}, {-0.2f, 0}}, 0.04f), PaperColors(gold), At({x, 4.5f, -5.83f}));
    }
}

void PlaceBuilder::AddFlagpoles() {
    const PaperColors pole(Color::Rgb(0x5C3C44), Color::Rgb(0x7C5048), Color::Rgb(0x7C5048));
    for (int i = 0; i < 7; ++i) {
        // Seven poles, 2.6 apart, from x -7.8 to 7.8.
        const float x = float(i - 3) * 2.6f;
        parts.Add(Card({{-0.03f, 0}, {0.03f, 0}, {0.03f, 1.9f}, {-0.03f, 1.9f}}, 0.04f), pole, At({x, 6.7f, -9.1f}));
        // The pennant's corner sits at 8.6, the pole's foot at 6.7 plus its length of 1.9; change
        // these together.
        parts.Add(Card({{0, 0}, {0.95f, -0.2f}, {0, -0.55f}}, 0.03f), PaperColors(Color::Rgb(i % 2 ? 0xC9563F : 0x4F9489)),
                  At({x, 8.6f, -9.1f}));
    }
}

}  // namespace engine
