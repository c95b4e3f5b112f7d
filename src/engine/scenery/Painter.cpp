/*
 * Turns outlines, lines and gradients into coloured quads of one list, which Finish hands over as
 * a single batch with the picture's size in pixels. Fill, Border, Stroke and Gradient all end in
 * Quad, and the richer brushes are made of them. Later quads lie over earlier ones, so the order
 * of calls is the order of layers. Soft edges come from thin strips that fade to the same colour
 * with alpha 0, not from the renderer.
 */
#include "engine/scenery/Painter.h"

#include <algorithm>
#include <utility>

namespace engine {

// `pixel` is the size of one pixel in units of the area; the soft edges are measured by it.
Painter::Painter(const Rect& area, int pixels) : area(area), pixels(pixels), pixel(std::max(area.width, area.height) / float(pixels)) {
    list.size = {area.width, area.height};
}

// Moves the corners so that the area's own corner is 0, 0. Four vertices are added at a time and
// no indices.
void Painter::Quad(const Vec2 (&corners)[4], const uint32_t (&colors)[4]) {
    for (int i = 0; i < 4; ++i) list.vertices.push_back({corners[i].x - area.x, corners[i].y - area.y, 0, 0, colors[i]});
}

/// A ring along the outline, between two distances from it; outwards is positive.
void Painter::Border(std::span<const Vec2> outline, float from, float to, Color inner, Color outer) {
    const size_t count = outline.size();
    // Makes the normals point outwards whichever way round the outline runs.
    const float side = SignedArea(outline) > 0 ? 1.0f : -1.0f;
    std::vector<Vec2> out(count);
    for (size_t i = 0; i < count; ++i) {
        const Vec2 a = outline[(i + count - 1) % count], b = outline[i], c = outline[(i + 1) % count];
        // The sum of both edge directions gives the normal at the corner. Where the outline nearly
        // turns back on itself the sum is close to zero, so the limit 0.7 below shortens the
        // normal instead of blowing it up.
        const Vec2 along = (b - a) * (1 / std::max(Length(b - a), 1e-5f)) + (c - b) * (1 / std::max(Length(c - b), 1e-5f));
        out[i] = Vec2{along.y, -along.x} * (side / std::max(Length(along), 0.7f));
    }
    const uint32_t in = inner.Packed(), far = outer.Packed();
    for (size_t i = 0; i < count; ++i) {
        const size_t k = (i + 1) % count;
        Quad({outline[i] + out[i] * from, outline[k] + out[k] * from, outline[k] + out[k] * to, outline[i] + out[i] * to},
             {in, in, far, far});
    }
}

void Painter::Fill(std::span<const Vec2> outline, Color color) {
    const uint32_t c = color.Packed();
    const std::vector<uint32_t> triangles = Triangulate(outline);
    for (size_t i = 0; i < triangles.size(); i += 3) {
        // A triangle is put in as a quad with its last corner given twice.
        const Vec2 last = outline[triangles[i + 2]];
        Quad({outline[triangles[i]], outline[triangles[i + 1]], last, last}, {c, c, c, c});
    }
    // Fades over one pixel outside the outline, so that the edge is not jagged.
    Border(outline, 0, pixel, color, {color.r, color.g, color.b, 0});
}

// Needs at least one stop, in rising order. Above the first and below the last stop the colour
// stays flat, and bands without height are left out: a single stop at 0 gives one quad over the
// whole area.
void Painter::Gradient(std::span<const std::pair<float, Color>> stops) {
    const auto row = [&](float share) { return area.y + area.height * share; };
    const float left = area.x, right = area.x + area.width;
    for (size_t i = 0; i <= stops.size(); ++i) {
        const auto& a = stops[i ? i - 1 : 0];
        const auto& b = stops[std::min(i, stops.size() - 1)];
        const float from = i ? row(a.first) : area.y, to = i < stops.size() ? row(b.first) : area.y + area.height;
        const uint32_t top = a.second.Packed(), bottom = b.second.Packed();
        if (to > from) Quad({{left, from}, {right, from}, {right, to}, {left, to}}, {top, top, bottom, bottom});
    }
}

void Painter::Stroke(std::span<const Vec2> line, float width, Color color, const Outline* within) {
    if (line.size() < 2) return;
    // The middle line with its half widths; ends are rounded by narrowing steps.
    struct Step {
        Vec2 place, side;
        float half;
    };
    std::vector<Step> steps;
    const float half = width / 2;
    for (size_t i = 0; i < line.size(); ++i) {
        const Vec2 way = line[std::min(i + 1, line.size() - 1)] - line[i ? i - 1 : 0];
        const Vec2 ahead = way * (1 / std::max(Length(way), 1e-5f)), side{-ahead.y, ahead.x};
        // Adds two steps of a half circle beyond the end, at 0.97 and 0.7 of the half width;
        // `sign` says whether they go before or after the line.
        const auto round = [&](float sign) {
            for (const Vec2 at : {Vec2{0.97f, 0.25f}, {0.7f, 0.71f}})
                steps.push_back({line[i] + ahead * (sign * half * at.x), side, half * at.y});
            // After the line the wider step has to come first, or the cap would fold back.
            if (sign > 0) std::swap(steps.back(), steps[steps.size() - 2]);
        };
        if (i == 0) round(-1);
        steps.push_back({line[i], side, half});
        if (i + 1 == line.size()) round(1);
    }
    const uint32_t full = color.Packed(), none = Color{color.r, color.g, color.b, 0}.Packed();
    for (size_t i = 0; i + 1 < steps.size(); ++i) {
        const Step &a = steps[i], &b = steps[i + 1];
        // A piece is painted whole or not at all, so near the border the stroke ends at a step,
        // not exactly at the outline.
        if (within && !(Contains(*within, a.place) && Contains(*within, b.place))) continue;
        const float soft = pixel / 2;
        const auto at = [&](const Step& s, float way) { return s.place + s.side * way; };
        // The full colour stops half a pixel inside the width and fades out half a pixel beyond
        // it. For strokes thinner than a pixel the core shrinks to nothing and just the two fading
        // sides remain.
        const float a0 = std::max(a.half - soft, 0.0f), b0 = std::max(b.half - soft, 0.0f), a1 = a.half + soft, b1 = b.half + soft;
        Quad({at(a, -a0), at(b, -b0), at(b, b0), at(a, a0)}, {full, full, full, full});
        Quad({at(a, a0), at(b, b0), at(b, b1), at(a, a1)}, {full, full, none, none});
        Quad({at(a, -a0), at(b, -b0), at(b, -b1), at(a, -a1)}, {full, full, none, none});
    }
}

// Paints two rings and leaves the middle empty, so the sheet has to be painted over it afterwards.
// With reach 0.14 the rings run from -0.07 to 0.035 and on to 0.14.
void Painter::Shadow(std::span<const Vec2> outline, Vec2 offset, float reach, Color color) {
    Outline moved(outline.begin(), outline.end());
    for (Vec2& p : moved) p = p + offset;
    Border(moved, -reach / 2, reach / 4, color, {color.r, color.g, color.b, color.a * 0.4f});
    Border(moved, reach / 4, reach, {color.r, color.g, color.b, color.a * 0.4f}, {color.r, color.g, color.b, 0});
}

// Draws all numbers of a stroke before testing `within`, so a rejected stroke does not shift those
// that follow. With a count above 0 there must be at least one colour.
void Painter::Scatter(Chance& chance, const Rect& box, const Strokes& s, const Outline* within) {
    for (int i = 0; i < s.count; ++i) {
        const Vec2 from{box.x + chance() * box.width, box.y + chance() * box.height};
        const float alpha = s.alpha * (0.5f + chance() * 0.5f);
        Color color = s.colors[chance.Index(s.colors.size())];
        color.a = alpha;
        const float width = s.width * (0.4f + chance()), angle = s.angle + (chance() - 0.5f) * 0.5f, length = s.length * (0.4f + chance());
        const Vec2 way = Vec2{exact::Cos(angle), exact::Sin(angle)} * length;
        const Vec2 bend = from + way * 0.5f + Vec2{chance.Around(0.05f), chance.Around(0.05f)};
        if (within && !Contains(*within, from)) continue;
        Vec2 line[5];
        for (int k = 0; k < 5; ++k) {
            const float t = float(k) / 4;
            // Two nested blends give a curve from `from` to its end that leans towards `bend`.
            line[k] = Lerp(Lerp(from, bend, t), Lerp(bend, from + way, t), t);
        }
        Stroke(line, width, color, within);
    }
}

// Rejected scraps use just two numbers, unlike in Scatter, so another `within` also changes the
// scraps after them.
void Painter::Crumbs(Chance& chance, const Rect& box, int count, std::span<const Color> colors, float size, const Outline* within) {
    for (int i = 0; i < count; ++i) {
        const Vec2 at{box.x + chance() * box.width, box.y + chance() * box.height};
        if (within && !Contains(*within, at)) continue;
        const float reach = size * (0.5f + chance()), turn = chance() * 2 * Pi;
        // From 4 to 6 corners, as the number drawn stays below 1.
        const int corners = 4 + int(chance() * 3);
        Outline scrap, below;
        for (int k = 0; k < corners; ++k) {
            const float angle = turn + float(k) / float(corners) * 2 * Pi;
            const float x = reach * (0.7f + chance() * 0.5f), y = reach * 0.8f * (0.7f + chance() * 0.5f);
            scrap.push_back({at.x + exact::Cos(angle) * x, at.y + exact::Sin(angle) * y});
            below.push_back(scrap.back() + Vec2{reach * 0.25f, reach * 0.35f});
        }
        Fill(below, Color::Rgba(0x18102859));
        Fill(scrap, colors[chance.Index(colors.size())]);
    }
}

// Tears the same outline twice; the edge colour shows where the two differ. Shadow, edge sheet,
// its rim and the fill have to be painted in this order, as each covers part of the one before.
Outline Painter::TornSheet(Chance& chance, std::span<const Vec2> outline, Color fill, Color edge, float torn) {
    const Outline below = Torn(chance, outline, torn), above = Torn(chance, outline, torn * 0.8f);
    Shadow(below, {0.05f, 0.07f}, 0.14f, Color::Rgba(0x140E2880));
    Fill(below, edge);
    Border(below, 0, 0.045f, edge, edge);
    Border(below, 0.045f, 0.045f + pixel, edge, {edge.r, edge.g, edge.b, 0});
    Fill(above, fill);
    return above;
}

// An area of 1280 by 720 with 1280 pixels gives a picture of just that size. The list's size, set
// in the constructor, goes with it, so the next picture needs a new Painter.
Painter::Painting Painter::Finish() {
    const float scale = float(pixels) / std::max(area.width, area.height);
    list.batches = {{{}, UiShader::Picture, {}, {}, 0, uint32_t(list.vertices.size()), nullptr}};
    return {std::exchange(list, {}), int(area.width * scale + 0.5f), int(area.height * scale + 0.5f)};
}

}  // namespace engine
