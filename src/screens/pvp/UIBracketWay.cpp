/*
 * Draws a bent row of dots from a bracket entry to the end point on the entry's side. Prepare
 * works out both points in this widget's own space and reports a change only when something moved
 * or came in or out of sight; Draw relies on those stored points.
 */
#include "screens/pvp/UIBracketWay.h"

#include <cmath>

#include "engine/object/Members.h"
#include "screens/pvp/UIAimLines.h"

namespace game {

MEMBERS(UIBracketWay, leftEnd, rightEnd)

void UIBracketWay::Prepare() {
    const Vec2 startBefore = start, endBefore = end;
    const bool wasSeen = std::exchange(isSeen, false);
    if (from && from->IsActive() && from->widget) {
        const Mat4 here = Object().WorldMatrix().Inverted();
        Vec3 corners[4];
        from->widget->WorldCorners(corners);
        const Vec3 left = here.Point(Lerp(corners[0], corners[1], 0.5f)), right = here.Point(Lerp(corners[2], corners[3], 0.5f));
        // With edges at -300 and -100 the sum is negative, so the entry lies left of the origin
        // and the way starts at its right edge, facing the middle.
        const bool isLeft = left.x + right.x < 0;
        start = isLeft ? Vec2{right.x, right.y} : Vec2{left.x, left.y};
        const Rect room = LocalRect();
        // Only the height is tested: an entry scrolled above or below the widget gets no way.
        if (const auto& goal = isLeft ? leftEnd : rightEnd; goal && start.y > room.y && start.y < room.y + room.height) {
            const Vec3 place = here.Point(goal->Position());
            end = {place.x, place.y};
            isSeen = true;
        }
    }
    if (isSeen != wasSeen || (isSeen && (start != startBefore || end != endBefore))) Changed();
}

void UIBracketWay::Draw(UIQuads& quads) {
    if (!isSeen) return;
    constexpr float Step = 20, Size = 5;
    constexpr Color Gold{1, 0.84f, 0.42f, 1}, Glow{1, 0.66f, 0.25f, 0.35f};
    const Vec2 bend{end.x, start.y};  // out of the bracket first, then to her hand
    // Legs of 200 and 100 give 255 / 20, so 12 dots; the curve is shorter than its two legs. Never
    // fewer than two.
    const int dots = std::max(2, int((Length(bend - start) + Length(end - bend)) * 0.85f / Step));
    for (int i = 1; i <= dots; ++i) {
        // Starting at 1 leaves the start point free and puts the last dot on the end.
        const float t = float(i) / float(dots), u = 1 - t;
        const Vec2 middle = start * (u * u) + bend * (2 * t * u) + end * (t * t);
        UIAimLines::AddDot(quads, middle, Size * 1.9f, Glow);
        UIAimLines::AddDot(quads, middle, Size, Gold);
    }
}

}  // namespace game
