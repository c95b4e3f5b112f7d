/*
 * Makes plants out of flat paper sheets: each function cuts outlines, sets thickness and places
 * the sheets in SceneryParts, layered in depth or stacked in height. The trees draw their
 * irregularities from a Chance started with the plant's seed, so adding, dropping or reordering a
 * draw changes every later shape of that plant.
 */
#include "engine/scenery/Plants.h"

#include <algorithm>

namespace engine {
namespace {

Mat4 At(Vec3 place) { return Mat4::Compose(place, {}, {1, 1, 1}); }

// Indices past the end take the last colour, so a palette may have fewer entries than a plant has
// layers. It needs at least one, since size() - 1 wraps around at zero.
const PaperColors& Of(const Palette& palette, size_t index) { return palette[std::min(index, palette.size() - 1)]; }

}  // namespace

// Three spruces share one foot line, each shorter and 0.13 further forward: a height of 3 gives 3,
// 2.49 and 1.98, so the taller ones show above those in front.
void AddSpruce(SceneryParts& parts, const Plant& p, int tiers) {
    Chance chance(p.seed);
    for (int i = 0; i < 3; ++i) {
        const float height = p.height * (1 - float(i) * 0.17f);
        PaperSheet sheet;
        sheet.outline = Spruce(chance, height, height * 0.62f, tiers);
        const float aside = (chance() - 0.5f) * 0.1f;
        parts.Add(std::move(sheet), Of(*p.colors, size_t(i)), At(p.place + Vec3{aside, 0, float(i) * 0.13f}));
    }
}

void AddRoundTree(SceneryParts& parts, const Plant& p, const PaperColors& trunk) {
    constexpr int Holes = 5;
    Chance chance(p.seed);
    const float h = p.height, width = h * 0.8f;
    for (int i = 0; i < 3; ++i) {
        // The factor i keeps the rearmost crown centred, and only the smaller ones in front shift
        // sideways.
        const float size = 1 - float(i) * 0.24f, y = h * (0.66f - float(i) * 0.03f), x = (chance() - 0.5f) * width * 0.12f * float(i);
        PaperSheet sheet;
        for (int j = 0; j < Holes; ++j) {
            // Holes sit about 72 degrees apart, each with its own shift, at 0.2 to 0.32 of the
            // crown's width from its centre, short of the half width of 0.5. The 0.75 below
            // flattens their ring much as the crown is flattened, 0.62 to 0.8.
            const float angle = float(j) / Holes * 2 * Pi + chance(), reach = (0.2f + chance() * 0.12f) * width * size;
            const Vec2 at{x + exact::Cos(angle) * reach, y + exact::Sin(angle) * reach * 0.75f};
            sheet.holes.push_back(LeafHole(at, angle + 1.2f, h * 0.035f * (0.8f + chance() * 0.5f)));
        }
        sheet.outline = Crown(chance, width * size, h * 0.62f * size, 12 - i * 2, {x, y});
        parts.Add(std::move(sheet), Of(*p.colors, size_t(i)), At(p.place + Vec3{0, 0, float(i) * 0.14f}));
    }
    PaperSheet sheet;
    sheet.outline = TreeTrunk(h);
    sheet.thickness = 0.07f;
    // Depth 0.07 puts the trunk between the first crown at 0 and the second at 0.14.
    parts.Add(std::move(sheet), trunk, At(p.place + Vec3{0, 0, 0.07f}));
}

// Needs at least two sheets, because the share of the way up divides by sheets - 1.
void AddSheetTree(SceneryParts& parts, const Plant& p, float radius, int sheets, bool castsShadow) {
    Chance chance(p.seed);
    const Paper paper = castsShadow ? Paper::Near : Paper::Backdrop;
    const Quat flat = AxisAngle({1, 0, 0}, -90);
    // The trunk is a narrow cone of a few cards around the middle.
    constexpr int Sides = 6;
    const float foot = 0.13f * p.height / 3, top = 0.07f * p.height / 3, height = p.height * 0.75f;
    for (int i = 0; i < Sides; ++i) {
        PaperSheet side;
        // 0.58 is about the tangent of 30 degrees, half a hexagon side for a distance of 1 from
        // the middle, so neighbouring cards meet at their edges. It belongs to Sides being 6.
        const float w0 = foot * 0.58f, w1 = top * 0.58f;
        side.outline = {{-w0, 0}, {w0, 0}, {w1, height}, {-w1, height}};
        side.thickness = 0.01f;
        side.grain = 0.8f;
        const Quat turn = AxisAngle({0, 1, 0}, 360.0f / Sides * float(i));
        // For so slim a cone the slope serves as the angle: at height 3 it is 0.06 / 2.25, about
        // 1.5 degrees.
        const float lean = (foot - top) / height * 180 / Pi;
        parts.Add(std::move(side), PaperColors(Color::Rgb(0x5D4438)),
                  Mat4::Compose(p.place + Rotate(turn, {0, 0, foot}), turn * AxisAngle({1, 0, 0}, -lean), {1, 1, 1}), paper);
    }
    for (int i = 0; i < sheets; ++i) {
        const float up = float(i) / float(sheets - 1), size = radius * (1 - 0.78f * up);
        PaperSheet sheet;
        sheet.outline = Crown(chance, size * 2, size * 2, 11 - i);
        sheet.thickness = 0.07f;
        const float tiltX = (chance() - 0.5f) * 12.6f, tiltY = (chance() - 0.5f) * 12.6f, turn = chance() * 344;
        const Vec3 aside{(chance() - 0.5f) * 0.12f, p.height * (0.42f + 0.58f * up), (chance() - 0.5f) * 0.12f};
        // The top sheet has up = 1 and so an index one past the end, which Of brings back. Five
        // sheets with three colours take 0, 0, 1, 2, 2.
        parts.Add(std::move(sheet), Of(*p.colors, size_t(up * float(p.colors->size()))),
                  Mat4::Compose(p.place + aside,
                                AxisAngle({1, 0, 0}, tiltX) * AxisAngle({0, 0, 1}, tiltY) * flat * AxisAngle({0, 0, 1}, turn), {1, 1, 1}),
                  paper);
    }
}

// Seven leaves fan out from -72 to 72 degrees, the middle one longest and the outermost at 0.79 of
// it. Nothing is drawn by chance, so the seed has no effect.
void AddAgave(SceneryParts& parts, const Plant& p) {
    for (int i = 0; i < 7; ++i) {
        const float angle = float(i - 3) * 24 * Pi / 180, length = p.height * (1 - std::abs(float(i - 3)) * 0.07f);
        const Vec2 up{exact::Sin(angle), exact::Cos(angle)}, side{up.y, -up.x};
        PaperSheet leaf;
        for (const Vec2 c :
             {Vec2{-0.03f, 0}, {-p.height * 0.13f, length * 0.6f}, {0, length}, {p.height * 0.13f, length * 0.6f}, {0.03f, 0}})
            leaf.outline.push_back(side * c.x + up * c.y);
        leaf.thickness = 0.04f;
        // Every second leaf stands 0.09 forward, so overlapping neighbours don't share a plane.
        parts.Add(std::move(leaf), Of(*p.colors, size_t(i % 3)), At(p.place + Vec3{0, 0, i % 2 ? 0.09f : 0}));
    }
}

// Draws from the caller's Chance instead of a seed, so tufts added one after another differ. A
// positive lean tips the top towards -z before the turn of up to 20 degrees either way.
void AddTuft(SceneryParts& parts, Chance& chance, Vec3 place, float height, const PaperColors& colors, float lean) {
    PaperSheet sheet;
    sheet.outline = Tuft(chance, height);
    sheet.thickness = 0.02f;
    const Quat turn = AxisAngle({0, 1, 0}, (chance() - 0.5f) * 40) * AxisAngle({1, 0, 0}, -lean);
    parts.Add(std::move(sheet), colors, Mat4::Compose(place, turn, {1, 1, 1}));
}

}  // namespace engine
