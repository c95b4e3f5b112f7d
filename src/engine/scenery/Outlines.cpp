/*
 * Cuts flat shapes as lists of corner points: trees, leaves, stars, arches, hills, and the smooth
 * or torn lines of painted ground. The edge from the last point back to the first is implied.
 * Shapes that take a Chance draw from its one running state, so the number and order of draws
 * settles what later shapes of the same Chance look like. SmoothLine, Band and Torn are made to be
 * chained: a few points become a curve, the curve a strip, the strip a ragged sheet.
 */
#include "engine/scenery/Outlines.h"

#include <algorithm>

namespace engine {
namespace {

constexpr float Round = 2 * Pi;

Vec2 Direction(float angle) { return {exact::Cos(angle), exact::Sin(angle)}; }

}  // namespace

// Steps the state by an odd constant, so it runs through all 2^32 values before it repeats, and
// mixes the bits of a copy. The last shift keeps 24 bits, which a float holds exactly; divided by
// 2^24 they reach 0 but never 1, which is what Index relies on.
float Chance::operator()() {
    state += 0x6D2B79F5u;
    uint32_t t = (state ^ state >> 15) * (1 | state);
    t = (t + (t ^ t >> 7) * (61 | t)) ^ t;
    return float((t ^ t >> 14) >> 8) / 16777216.0f;
}

// Builds both sides from the foot up, then joins left side, tip and reversed right side into one
// loop. The sides draw their own random reach, so the tree is not symmetrical.
Outline Spruce(Chance& chance, float height, float width, int tiers) {
    const float trunk = width * 0.05f;
    Outline left{{-trunk, 0}, {-trunk, height * 0.12f}}, right{{trunk, 0}, {trunk, height * 0.12f}};
    for (int i = 0; i < tiers; ++i) {
        const float share = float(i) / float(tiers);
        // Tiers share the height from 0.1 to 0.94. With 6 tiers and height 1 the first runs from
        // 0.1 to 0.24.
        const float y = height * (0.1f + 0.84f * share), above = height * (0.1f + 0.84f * float(i + 1) / float(tiers));
        const float reach = exact::Pow(1 - share, 0.85f) * width / 2;
        const float a = reach * (0.9f + chance() * 0.2f), b = reach * (0.9f + chance() * 0.2f);
        left.insert(left.end(),
                    {{-a, y - height * 0.018f * chance()}, {-a * 0.72f, y + height * 0.035f}, {-a * 0.4f, above + height * 0.012f}});
        right.insert(right.end(),
                     {{b, y - height * 0.018f * chance()}, {b * 0.72f, y + height * 0.035f}, {b * 0.4f, above + height * 0.012f}});
    }
    left.push_back({0, height});
    left.insert(left.end(), right.rbegin(), right.rend());
    return left;
}

// Sin is 0 where a scallop begins, so neighbours meet in a notch at 0.96 of their size and bulge
// to about 1.08 between. Changing the number of scallops also changes how many numbers are drawn.
Outline Crown(Chance& chance, float width, float height, int scallops, Vec2 center) {
    constexpr int Steps = 5;
    Outline points;
    for (int i = 0; i < scallops; ++i) {
        const float size = 0.93f + chance() * 0.14f;
        for (int j = 0; j < Steps; ++j) {
            const float along = float(j) / Steps;
            const float reach = size * (1 + 0.13f * exact::Sin(Pi * along) - 0.04f);
            const Vec2 way = Direction((float(i) + along) / float(scallops) * Round);
            points.push_back({center.x + way.x * width / 2 * reach, center.y + way.y * height / 2 * reach});
        }
    }
    return points;
}

// The tips lie at l on both sides of the centre, so the leaf is 2 * l long. Its corners are given
// in the leaf's own axes and turned by `angle`.
Outline LeafHole(Vec2 center, float angle, float l) {
    const Vec2 x = Direction(angle);
    Outline points;
    for (const Vec2 p : {Vec2{0, -l}, {l * 0.36f, -l * 0.2f}, {l * 0.3f, l * 0.4f}, {0, l}, {-l * 0.3f, l * 0.4f}, {-l * 0.36f, -l * 0.2f}})
        points.push_back({center.x + p.x * x.x - p.y * x.y, center.y + p.x * x.y + p.y * x.x});
    return points;
}

Outline TreeTrunk(float h) {
    const float w = h * 0.05f;
    return {{-w * 1.6f, 0},          {-w * 0.8f, h * 0.1f}, {-w * 0.7f, h * 0.5f},  {-h * 0.16f, h * 0.72f},
            {-h * 0.12f, h * 0.73f}, {0, h * 0.58f},        {h * 0.14f, h * 0.75f}, {h * 0.18f, h * 0.73f},
            {w * 0.8f, h * 0.48f},   {w * 0.8f, h * 0.1f},  {w * 1.7f, 0}};
}

// Adds two points for a blade, its left foot and its tip; the next blade's foot closes it on the
// right. `off` runs from -2 to 2, so outer blades lean outwards.
Outline Tuft(Chance& chance, float height) {
    constexpr int Blades = 5;
    Outline points;
    for (int i = 0; i < Blades; ++i) {
        const float off = float(i) - (Blades - 1) / 2.0f;
        const float x = off * height * 0.22f, lean = off * height * 0.2f + (chance() - 0.5f) * height * 0.15f;
        points.push_back({x - height * 0.09f, 0});
        points.push_back({x + lean * 0.7f, height * (0.55f + chance() * 0.5f)});
    }
    points.push_back({height * 0.55f, 0});
    return points;
}

Outline Circle(Vec2 center, float radius, int corners) {
    Outline points;
    for (int i = 0; i < corners; ++i) points.push_back(center + Direction(float(i) / float(corners) * Round) * radius);
    return points;
}

Outline Star(float radius) {
    Outline points;
    // Even points are tips and odd ones the notches between; the quarter turn puts the first tip
    // straight up.
    for (int i = 0; i < 10; ++i) points.push_back(Direction(float(i) / 10 * Round + Pi / 2) * (i % 2 ? radius * 0.42f : radius));
    return points;
}

Outline Moon(float radius) {
    Outline points;
    for (int i = 0; i <= 26; ++i) points.push_back(Direction(0.62f + float(i) / 26 * (Round - 1.24f)) * radius);
    // The inner arc runs back along a smaller circle set off to the right. Its two end points are
    // left out, because they all but fall on the ends of the outer arc.
    for (int i = 1; i < 20; ++i) {
        const Vec2 way = Direction(Round - 1.02f - float(i) / 20 * (Round - 2.04f));
        points.push_back({radius * (0.46f + way.x * 0.7f), radius * way.y * 0.7f});
    }
    return points;
}

Outline Arch(Vec2 foot, float width, float height) {
    // The head starts half a width below the height but is stretched by 1.15, so it rises a little
    // above it: width 2 and height 3 give a shoulder at 2 and a top at 3.15.
    const float half = width / 2, shoulder = foot.y + height - half;
    Outline points{{foot.x - half, foot.y}, {foot.x - half, shoulder}};
    for (int i = 0; i <= 6; ++i) {
        const Vec2 way = Direction(Pi - float(i) / 6 * Pi);
        points.push_back({foot.x + way.x * half, shoulder + way.y * half * 1.15f});
    }
    points.push_back({foot.x + half, foot.y});
    return points;
}

Outline Ridge(Chance& chance, const RidgeShape& s) {
    constexpr float Waves[] = {1, 2.3f, 5.1f}, Heights[] = {0.3f, 0.16f, 0.06f}, Below = -3;
    float shifts[3];
    for (float& shift : shifts) shift = chance() * 9;
    Outline points{{-s.width / 2, Below}};
    const float step = s.width / float(s.points);
    for (int i = 0; i <= s.points; ++i) {
        const float x = -s.width / 2 + step * float(i);
        float y = 0.5f;
        for (int k = 0; k < 3; ++k) y += Heights[k] * exact::Sin(x / s.width * Round * Waves[k] * s.waves + shifts[k]);
        y *= s.height;
        // Distance from the gap in gap widths. The middle of the gap keeps a quarter of the
        // height; without a gap, 9 makes the exponential vanish.
        const float off = s.dipWidth > 0 ? (x - s.dipAt) / s.dipWidth : 9;
        y *= 1 - 0.75f * exact::Exp(-off * off);
        points.push_back({x, y});
        // The order of these tests matters: a ridge without trees draws no number here, and trees
        // keep clear of the gap.
        if (s.trees <= 0 || i == s.points || chance() >= s.trees || std::abs(off) < 0.75f) continue;
        const float h = s.treeHeight * (0.6f + chance() * 0.8f), w = h * 0.34f, from = x + step * 0.3f;
        constexpr Vec2 Tree[] = {{0, 0},        {0.12f, 0.3f},  {0.1f, 0.32f}, {0.32f, 0.66f}, {0.3f, 0.68f}, {0.5f, 1},
                                 {0.7f, 0.68f}, {0.68f, 0.66f}, {0.9f, 0.32f}, {0.88f, 0.3f},  {1, 0}};
        for (const Vec2 p : Tree) points.push_back({from + p.x * w, y + p.y * h});
    }
    // Compares with a neighbour that may itself have been moved, so the push carries on until the
    // line catches up.
    for (size_t i = 1; i < points.size(); ++i)  // neighbours' trees may overlap, paper does not fold back
        if (points[i].x <= points[i - 1].x) points[i].x = points[i - 1].x + 0.001f;
    points.push_back({points.back().x + 0.01f, Below});
    return points;
}

// A Catmull-Rom curve: it passes through the given points and bends by their neighbours. A closed
// line wraps around and gives count * steps points; an open one repeats its end points as
// neighbours and gives (count - 1) * steps + 1. An open line needs at least one point.
Outline SmoothLine(std::span<const Vec2> points, int steps, bool closed) {
    const int count = int(points.size());
    const auto at = [&](int i) { return points[size_t(closed ? (i + count) % count : std::clamp(i, 0, count - 1))]; };
    Outline line;
    for (int i = 0; i < (closed ? count : count - 1); ++i)
        for (int j = 0; j < steps; ++j) {
            const float t = float(j) / float(steps);
            const Vec2 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
            line.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f);
        }
    if (!closed) line.push_back(points.back());
    return line;
}

// Needs at least two points, since the width is spread over size - 1 pieces. Dividing by the
// length of `way` turns it into a unit direction; the lower limit keeps coinciding points from
// dividing by zero.
Outline Band(std::span<const Vec2> line, float from, float to) {
    Outline left, right;
    for (size_t i = 0; i < line.size(); ++i) {
        const Vec2 way = line[std::min(i + 1, line.size() - 1)] - line[i ? i - 1 : 0];
        const float width = Lerp(from, to, float(i) / float(line.size() - 1)) / std::max(Length(way), 1e-4f);
        left.push_back(line[i] + Vec2{-way.y, way.x} * width);
        right.push_back(line[i] + Vec2{way.y, -way.x} * width);
    }
    left.insert(left.end(), right.rbegin(), right.rend());
    return left;
}

Outline Torn(Chance& chance, std::span<const Vec2> outline, float amount) {
    constexpr float Step = 0.18f;
    Outline points;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        // An edge of length 1 gives int(5.56 + 0.5) = 6 pieces, a very short one still gives 1.
        const int parts = std::max(1, int(Length(b - a) / Step + 0.5f));
        for (int j = 0; j < parts; ++j) {
            const float x = (chance() - 0.5f) * amount, y = (chance() - 0.5f) * amount;
            points.push_back(Lerp(a, b, float(j) / float(parts)) + Vec2{x, y});
        }
    }
    return points;
}

bool Contains(std::span<const Vec2> outline, Vec2 p) {
    bool inside = false;
    for (size_t i = 0, k = outline.size() - 1; i < outline.size(); k = i++) {
        const Vec2 a = outline[i], b = outline[k];
        // Counts the edges crossed to the right of the point; an odd number means inside.
        // Comparing with > on both ends counts a corner at the point's own height once, and skips
        // level edges, which would divide by zero.
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x)) inside = !inside;
    }
    return inside;
}

}  // namespace engine
