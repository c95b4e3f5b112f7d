/*
 * Draws two rings of quads around the hole: an inner one that fades from clear at the hole's edge
 * to the full colour, and an outer one that stays dark up to `reach`.
 */
#include "engine/ui/UIShade.h"

#include "engine/object/Members.h"

namespace engine {

MEMBERS(UIShade, round, softness, reach)

void UIShade::Draw(UIQuads& quads) {
    const Rect hole = LocalRect();
    const Vec2 middle{hole.x + hole.width / 2, hole.y + hole.height / 2};
    const int steps = round ? 48 : 4;
    const float first = round ? 0 : Pi / 4;
    // A point in a direction, so far outside the hole's edge.
    const auto at = [&](int step, float beyond) {
        // The rectangle's corners lie at 45 degrees, where sine and cosine are about 0.707; times
        // 1.414 that gives 1, which lands exactly on the corner.
        const float angle = first + 2 * Pi * float(step) / float(steps), stretch = round ? 1 : std::sqrt(2.0f);
        return Vec2{middle.x + std::cos(angle) * stretch * (hole.width / 2 + beyond),
                    middle.y + std::sin(angle) * stretch * (hole.height / 2 + beyond)};
    };
    const Color dark = Tint(), clear{dark.r, dark.g, dark.b, 0};
    for (int i = 0; i < steps; ++i) {
        quads.Add({at(i, 0), at(i + 1, 0), at(i + 1, softness), at(i, softness)}, {clear, clear, dark, dark});
        quads.Add({at(i, softness), at(i + 1, softness), at(i + 1, reach), at(i, reach)}, {dark, dark, dark, dark});
    }
}

}  // namespace engine
