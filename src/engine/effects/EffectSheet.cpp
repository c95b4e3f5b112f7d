/*
 * Paints a set of white shapes from formulas into one square texture, and turns requests for
 * single shapes into textured quads that pick their part of it. A brush asks the world's sheet for
 * the texture, which is painted at the first request and kept from then on. Each quad gets its
 * colour through its vertices and goes into the mesh that the brush holds. Painting and lookup
 * number the cells alike, row by row from the first enum value, so the two must change together.
 */
#include "engine/effects/EffectSheet.h"

#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

RECORD_ENUM(EffectShape, Glow, Spark, Ring, Crescent, Star, Smoke, Flame, Shard, Plus, Arrow, Rune, Disc, Bar, Leaf, Bubble, Beam)

namespace {

// Sixteen cells for sixteen shapes: a further one would fall below the picture unless this grows.
constexpr int PerRow = 4, Cell = 128;

// Eases from 0 to 1 without a kink at either end. `from` and `to` must differ, since their
// difference is a divisor.
float Smooth(float from, float to, float x) {
    const float t = Clamp01((x - from) / (to - from));
    return t * t * (3 - 2 * t);
}
/// How much of a shape covers a point `distance` inside its edge, with an edge as soft as cut paper seen from afar.
float Cover(float distance) { return Smooth(-0.02f, 0.02f, distance); }
/// A line of `width` around distance 0.
float Line(float distance, float width) { return Cover(width / 2 - std::abs(distance)); }

/// From 0 to 1 at a point of a cell; both ways from -1 to 1, y up.
float At(EffectShape shape, float x, float y) {
    const float r = std::sqrt(x * x + y * y), angle = std::atan2(y, x);
    switch (shape) {
        case EffectShape::Glow:
            return (1 - Smooth(0, 0.97f, r)) * (1 - r * 0.5f);
        case EffectShape::Spark:
            return Cover(0.95f - std::abs(y) - std::abs(x) * 4.5f);
        case EffectShape::Ring: {
            // The fifth power keeps the middle nearly clear: halfway to the rim it is 1/32, times
            // 0.75 about 0.02.
            const float inside = r < 0.9f ? std::pow(r / 0.9f, 5.0f) : 0;
            return std::max(inside * 0.75f, Line(r - 0.9f, 0.07f));
        }
        case EffectShape::Crescent:
            // A disc less a circle of radius 0.8 about x = -0.42, so at y = 0 it reaches from x =
            // 0.38 to 0.94.
            return Cover(0.94f - r) * Cover(std::sqrt((x + 0.42f) * (x + 0.42f) + y * y) - 0.8f) * Smooth(0.1f, 0.9f, r);
        case EffectShape::Star: {
            constexpr int Rays = 11;
            const float at = (angle / (2 * Pi) + 0.5f) * Rays;
            // At an angle of exactly Pi `at` is 11, which the remainder brings back to ray 0.
            const int ray = int(at) % Rays;
            const float reach = 0.62f + 0.33f * std::abs(std::sin(float(ray) * 2.4f + 0.7f));
            const float side = std::abs(at - std::floor(at) - 0.5f) * 2;  // 0 in the middle of a ray
            // Between rays `side` is 1 and the edge lies at 0.26 whatever `reach` is, so rays of
            // unequal length still meet.
            return Cover(reach * (1 - side) + 0.26f * side - r);
        }
        case EffectShape::Smoke: {
            const float edge = 0.82f + 0.08f * std::abs(std::sin(angle * 3.5f));
            return Cover(edge - r) * (0.72f + 0.28f * Smooth(-0.6f, 0.8f, y + x * 0.3f));
        }
        case EffectShape::Flame: {
            // The clamp keeps the base of the power from going negative, which would give NaN. The
            // exponent moves the widest place down, to about y = -0.33.
            const float width = 0.62f * std::sin(Pi * std::pow(Clamp01((y + 0.95f) / 1.9f), 0.62f));
            return Cover(width - std::abs(x - 0.12f * std::sin(y * 3))) * Smooth(-1.3f, 0.1f, -std::abs(x) - y * 0.35f);
        }
        case EffectShape::Shard:
            // The smallest of several edge distances keeps what lies inside all of them; the
            // largest, as in Plus and Arrow, joins parts.
            return Cover(std::min({0.85f - std::abs(y) - x * 0.5f, 0.5f - x - y * 0.2f, 0.45f + x + y * 0.35f}));
        case EffectShape::Plus:
            return Cover(std::max(std::min(0.24f - std::abs(x), 0.8f - std::abs(y)), std::min(0.24f - std::abs(y), 0.8f - std::abs(x))));
        case EffectShape::Arrow: {
            const float head = std::min(y - 0.02f, 0.88f - y - std::abs(x) * 1.1f),
                        shaft = std::min(0.24f - std::abs(x), std::min(y + 0.85f, 0.1f - y));
            return Cover(std::max(head, shaft));
        }
        case EffectShape::Rune: {
            float v = std::max(Line(r - 0.93f, 0.05f), Line(r - 0.72f, 0.03f));
            // The sine crosses zero 24 times in a turn, which makes 24 marks between the rings.
            if (r > 0.74f && r < 0.92f) v = std::max(v, Line(std::sin(angle * 12) * 0.06f, 0.035f));
            for (int i = 0; i < 3; ++i) {  // two triangles in each other
                const float a = float(i) * 2 * Pi / 3 + Pi / 2, along = std::cos(a) * x + std::sin(a) * y;
                // Sides 0.36 from the centre give triangles whose corners lie at 0.72, on the
                // inner ring.
                if (r < 0.72f) v = std::max(v, Line(along + 0.36f, 0.035f) + Line(along - 0.36f, 0.035f));
            }
            return std::min(v, 1.0f);
        }
        case EffectShape::Disc:
            return std::max(Cover(0.95f - r) * 0.24f, Line(r - 0.92f, 0.07f));
        case EffectShape::Bar: {
            const float edge = 0.95f - std::max(std::abs(x), std::abs(y));
            return std::max(Cover(edge) * 0.24f, Line(edge - 0.03f, 0.06f));
        }
        case EffectShape::Leaf:
            return Cover(0.42f * std::cos(y * Pi / 1.9f) - std::abs(x)) * (std::abs(x) < 0.03f ? 0.7f : 1);
        case EffectShape::Bubble: {
            const float gleam = Cover(0.2f - std::sqrt((x + 0.35f) * (x + 0.35f) + (y - 0.4f) * (y - 0.4f)));
            return std::max({Line(r - 0.82f, 0.1f), gleam, Cover(0.85f - r) * 0.25f});
        }
        case EffectShape::Beam:
            return std::pow(1 - std::min(std::abs(x), 1.0f), 1.5f);
    }
    return 0;
}

Material MaterialFor(EffectLook look, Texture sheet) {
    Material m;
    m.texture = sheet;
    m.queue = Queue::Overlay;
    m.lit = m.castsShadow = m.takesShadow = false;
    m.twoSided = true;
    m.additive = look.shines;
    m.faceCamera = !look.lies;
    m.fog = 0;
    return m;
}

}  // namespace

// The renderer that made the texture must still be alive here. A sheet that was never asked for
// has nothing to release.
EffectSheet::~EffectSheet() {
    if (_texture) _renderer->Release(_texture);
}

// Only the first call's renderer counts; later calls return the same texture whichever they pass.
Texture EffectSheet::Get(Renderer& renderer) {
    if (!_texture) {
        _renderer = &renderer;
        _texture = renderer.CreateTexture(Draw());
    }
    return _texture;
}

// Leaf is number 13: column 1, row 3, hence {0.25, 0.75, 0.25, 0.25}.
Rect EffectSheet::PartOf(EffectShape shape) {
    constexpr float Share = 1.0f / PerRow;
    const int number = int(shape);
    return {float(number % PerRow) * Share, float(number / PerRow) * Share, Share, Share};
}

Pixels EffectSheet::Draw() {
    Pixels sheet(PerRow * Cell, PerRow * Cell);
    for (int y = 0; y < sheet.height; ++y)
        for (int x = 0; x < sheet.width; ++x) {
            // Measured at pixel centres, so a cell runs from about -0.996 to 0.996. Rows count
            // downwards, hence the minus for y below.
            const auto within = [](int at) { return (float(at % Cell) + 0.5f) / Cell * 2 - 1; };
            uint8_t* pixel = sheet.At(x, y);
            // White even where alpha is 0, so that filtering blends no dark fringe into the edges.
            pixel[0] = pixel[1] = pixel[2] = 255;
            pixel[3] = uint8_t(Clamp01(At(EffectShape(y / Cell * PerRow + x / Cell), within(x), -within(y))) * 255);
        }
    return sheet;
}

// The brush keeps a reference to the mesh and must not be used after it is gone.
EffectBrush::EffectBrush(SceneItems& items, World& world, EffectLook look)
    : _mesh(items.Loose(MaterialFor(look, world.Service<EffectSheet>().Get(items.GetRenderer())))) {}

void EffectBrush::Add(EffectShape shape, Vec3 place, Vec2 size, Color color, float turn) {
    const float cosine = exact::Cos(turn), sine = exact::Sin(turn);
    // Half the size each way, as the offsets start from the centre. All four corners share `place`
    // and differ by offset alone.
    const Vec3 right = Vec3{cosine, sine, 0} * (size.x / 2), up = Vec3{-sine, cosine, 0} * (size.y / 2);
    const uint32_t c = color.Packed();
    AddCorners(EffectSheet::PartOf(shape), {place, place, place, place}, {up - right, up + right, right - up, Vec3{} - right - up},
               {c, c, c, c});
}

void EffectBrush::Add(EffectShape shape, Vec3 place, Vec3 right, Vec3 up, Color color) {
    const uint32_t c = color.Packed();
    AddCorners(EffectSheet::PartOf(shape), {place + up - right, place + up + right, place + right - up, place - right - up}, {},
               {c, c, c, c});
}

void EffectBrush::AddBand(const Vec3 (&corners)[4], const Color (&colors)[4]) {
    Rect solid = EffectSheet::PartOf(EffectShape::Glow);
    // A part without size at Glow's centre, {0.125, 0.125, 0, 0}: all corners read the same,
    // practically opaque spot, leaving just their colours.
    solid = {solid.x + solid.width / 2, solid.y + solid.height / 2, 0, 0};
    AddCorners(solid, corners, {}, {colors[0].Packed(), colors[1].Packed(), colors[2].Packed(), colors[3].Packed()});
}

// Corners must come in order around the quad, from the picture's top left by way of its top right,
// or the triangles cross and the shape is turned.
void EffectBrush::AddCorners(const Rect& part, const Vec3 (&places)[4], const Vec3 (&offsets)[4], const uint32_t (&colors)[4]) {
    const uint32_t first = uint32_t(_mesh.vertices.size());
    constexpr Vec2 corners[4] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    for (size_t i = 0; i < 4; ++i)
        _mesh.vertices.push_back({places[i],
                                  offsets[i],
                                  colors[i],
                                  {part.x + corners[i].x * part.width, part.y + corners[i].y * part.height},
                                  {},
                                  {255, 0, 0, 0},
                                  {}});
    // Counted from the vertices already there: a second quad uses 4, 5, 6 and 4, 6, 7.
    for (const uint32_t k : {0u, 1u, 2u, 0u, 2u, 3u}) _mesh.indices.push_back(first + k);
}

}  // namespace engine
