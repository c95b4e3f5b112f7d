/*
 * Paints hills at night from the theme's colours, without any picture files. Landscape works from
 * back to front: sky, stars, then hill after hill with its trees, with mist between one hill and
 * the next. One Chance runs through all of it, so the order in which numbers are drawn is part of
 * the picture: one more call changes everything after it. The two public functions choose size,
 * seed and density, and the stage gets its lamps on top.
 */
#include "tools/content/draw/Backdrop.h"

#include <stdexcept>

#include "engine/json/Json.h"
#include "tools/content/draw/Canvas.h"
#include "tools/content/draw/Colors.h"

namespace content {
namespace {

/// The same numbers on every machine.
class Chance {
public:
    explicit Chance(uint32_t seed) : state(seed) {}
    float Between(float low, float high) {
        // The product wraps at 32 bits, which unsigned numbers do by definition. The lowest 8 bits
        // are dropped because they repeat soonest in such a sequence; the other 24 fit a float
        // exactly and give a share from 0 to just under 1.
        state = state * 1664525u + 1013904223u;
        return low + (high - low) * float(state >> 8) / 16777216.0f;
    }

private:
    uint32_t state;
};

/// The upper edge of a hill.
struct Ridge {
    float height, swing, phase;
    // The three weights add up to 1, so the edge stays within `swing` of `height`. y grows
    // downwards.
    float At(float x) const {
        return height + swing * (0.6f * exact::Sin(x * 0.0045f + phase) + 0.3f * exact::Sin(x * 0.011f + phase * 2.3f) +
                                 0.1f * exact::Sin(x * 0.03f + phase));
    }
    Path Below(float width, float bottom) const {
        Path path;
        path.Move({0, bottom});
        // Goes on past the right edge: for a width of 400 the last point of the ridge is at 400
        // and the outline drops to the bottom at 410, so that slanted side stays out of sight.
        for (float x = 0; x < width + 10; x += 10) path.Line({x, At(x)});
        return path.Line({width + 10, bottom}).Close();
    }
};

/// Five skirts cut from paper, each wider than the one above, on a short trunk. The foot stands at 0, 0.
Path Fir(Chance& chance, float high) {
    constexpr int Skirts = 5;
    const float slender = chance.Between(0.26f, 0.32f);
    // The right half only, for a tree 1 high with its tip at y = -1; it is scaled and mirrored
    // below.
    std::vector<Vec2> side{{0, -1}};
    for (int i = 1; i <= Skirts; ++i) {
        const float share = float(i) / Skirts, y = -1 + share * 0.86f, wide = slender * share;
        side.push_back({wide * 0.6f, y - 0.075f});
        side.push_back({wide + chance.Between(-0.015f, 0.015f), y + 0.015f});
        if (i < Skirts) side.push_back({wide * 0.56f, y - 0.005f});
    }
    side.push_back({0.02f, -0.15f});
    side.push_back({0.02f, 0.04f});
    for (Vec2& point : side) point = point * high;
    Path fir;
    fir.Move(side[0]);
    for (size_t i = 1; i < side.size(); ++i) fir.Line(side[i]);
    // Back up the left side. Point 0 is left out, as the tip lies on the axis and is there
    // already.
    for (size_t i = side.size(); i-- > 1;) fir.Line({-side[i].x, side[i].y});
    return fir.Close();
}

Path RoundTree(Chance& chance, float high) {
    // The crown reaches from -1 to -0.28 of the height and the trunk from -0.4 to 0.04, so the two
    // overlap and the trunk ends a little below the ground.
    Path tree = Path::Ellipse({0, -0.64f * high}, {chance.Between(0.24f, 0.31f) * high, 0.36f * high});
    return tree.Add(Path::Box({-0.025f * high, -0.4f * high, 0.05f * high, 0.44f * high}));
}

struct Landscape {
    std::vector<Color> sky, hills;
    Color mist;

    explicit Landscape(const Json& theme) {
        const Json& backdrop = theme["backdrop"];
        for (const Json& color : backdrop["sky"]) sky.push_back(ColorOf(color.Text()));
        for (const Json& color : backdrop["hills"]) hills.push_back(ColorOf(color.Text()));
        mist = ColorOf(backdrop["mist"].Text());
        if (sky.size() != 2 || hills.empty()) throw std::runtime_error("theme: the backdrop needs two colours of the sky, and hills");
    }

    /// `top`: where the upper edge of a usual window is; the hills share what lies between its middle and `bottom`.
    void Draw(Canvas& canvas, float width, float top, float bottom, float treeScale, float treeDistance, uint32_t seed) const {
        Chance chance(seed);
        // Above `top` the first colour simply goes on. For the backdrop, with 880 and 1600, the
        // second is reached at 1384.
        canvas.Fill(Path::Box({0, 0, width, bottom}), Paint::Line({0, top}, {0, bottom}, {{0, sky[0]}, {0.7f, sky[1]}}));
        const float high = bottom - top;
        // One star in each strip keeps them spread evenly: the backdrop has strips of 30 down to
        // 1240, which makes 42 stars.
        for (float y = 0; y < top + high * 0.5f; y += high / 24) {
            // Braces are worked out from left to right, so x is drawn before y with every
            // compiler. Arguments in parentheses have no such order.
            const Vec2 at{chance.Between(0, width), y + chance.Between(0, high / 24)};
            const float size = chance.Between(0.5f, 1.3f);
            canvas.Fill(Path::Circle(at, size), Color{1, 0.96f, 0.85f, chance.Between(0.15f, 0.7f)});
        }
        const size_t count = hills.size();
        for (size_t i = 0; i < count; ++i) {
            // 0 for the farthest hill and 1 for the nearest: three hills get 0, 0.5 and 1. Nearer
            // ones lie lower, swing more and carry taller trees.
            const float near = float(i) / float(count - 1);
            const Ridge ridge{top + high * Lerp(0.61f, 0.975f, near), high * Lerp(0.012f, 0.028f, near), chance.Between(0, 6)};
            if (i > 0) {  // mist rises before the next hill
                const float rise = high / 12;
                canvas.Fill(Path::Box({0, ridge.height - rise * 1.2f, width, rise * 2}),
                            Paint::Line({0, ridge.height - rise * 1.2f}, {0, ridge.height}, {{0, {mist.r, mist.g, mist.b, 0}}, {1, mist}}));
            }
            canvas.Fill(ridge.Below(width, bottom), hills[i]);
            const float tall = high * treeScale * Lerp(0.12f, 0.36f, near);
            // Begins around the left edge and runs past the right one, so that trees are cut off
            // there instead of stopping short.
            for (float x = chance.Between(-0.5f, 0.5f) * tall; x < width + tall; x += tall * treeDistance * chance.Between(0.18f, 0.75f)) {
                const float size = tall * chance.Between(0.7f, 1.1f);
                const Path tree = chance.Between(0, 1) < 0.74f ? Fir(chance, size) : RoundTree(chance, size);
                if (chance.Between(0, 1) < 0.2f) x += tall * 0.8f;  // a clearing
                // The foot goes 3 units into the hill, which hides gaps on a slope; both have the
                // same colour and become one outline. The clearing has moved x by now, so it lies
                // before this tree.
                canvas.Fill(tree.Transformed(Affine::Move(x, ridge.At(x) + 3)), hills[i]);
            }
        }
    }
};

}  // namespace

Pixels DrawBackdrop(const Json& theme) {
    constexpr int Side = 1600;
    Canvas canvas(Side, Side);
    Landscape(theme).Draw(canvas, Side, Side - 720, Side, 1, 1, 11);
    return canvas.ToPixels();
}

Pixels DrawStage(const Json& theme) {
    constexpr float Side = 400;
    const Landscape landscape(theme);
    // 800 pixels at scale 2: everything below is still given in 400 units.
    Canvas canvas(int(Side) * 2, int(Side) * 2, 2);
    landscape.Draw(canvas, Side, 0, Side, 0.6f, 4, 5);

    const Color lamp = ColorOf("#ffb454");
    const auto light = [&](Vec2 at, float radius, float strength) {
        canvas.Glow(at, {radius, radius}, {lamp.r, lamp.g, lamp.b, strength});
    };
    light({200, 190}, 190, 0.4f);
    for (const float x : {44.0f, 356.0f}) {
        // The post stands 20 units nearer the middle than its lamp: 44 gives 64, and 356 gives
        // 336.
        const float inward = x < 200 ? 1.0f : -1.0f;
        const Vec2 flame{x, 330};
        canvas.Stroke(Path().Move({x + 20 * inward, 392}).Line({x + 20 * inward, 296}).Line({x, 296}).Line({x, 318}), 3,
                      ColorOf("#0e122b"));
        // Drawn over the post but under the lamp, whose shape stays sharp.
        light(flame, 80, 0.42f);
        canvas.Fill(Path::Polygon({{x - 7, 322}, {x + 7, 322}, {x + 5, 338}, {x - 5, 338}}), ColorOf("#ffe2a6"));
        canvas.Fill(Path::Box({x - 8, 318, 16, 4}, 1), ColorOf("#0e122b"));
    }
    return canvas.ToPixels();
}

}  // namespace content
