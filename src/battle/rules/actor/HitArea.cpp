/*
 * Tests whether a target's round body meets a shape placed ahead of a point, and measures how far
 * such shapes stretch forward. The facing is turned first, and the offset then runs along the
 * turned direction. Shapes that name somebody fail the test and add no range.
 */
#include "battle/rules/actor/HitArea.h"

#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/MathHelper.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(HitAreaType, Sector, Circle, Self, Target, CollisionTarget, Line)
RECORD(HitAreaData, type, value, value2, offset, angle)

bool HitAreaUtility::IsIntesect(const HitAreaData& area, Vec3 origin, Vec3 forward, const IActor& target) {
    constexpr float Reach = 0.1f;
    const Vec3 ahead = MathHelper::RotateVector(forward, area.angle), from = origin + ahead * area.offset;
    switch (area.type) {
        case HitAreaType::Sector:
            return MathHelper::IsInsideSector(from, ahead, target.Position(), area.value + Reach, area.value2, target.Radius());
        case HitAreaType::Circle:
            return MathHelper::OverlapTwoCircles(target.Position(), target.Radius(), from, area.value, 0);
        case HitAreaType::Line: {
            // Half the width to each side: a width of 2 puts the corners 1 away from the middle
            // line, and the third corner gives the length.
            const Vec3 side = Cross(ahead, {0, 1, 0}) * (area.value2 / 2);
            return MathHelper::OverlapCircleAndRectangle(target.Position(), target.Radius(), from + side, from - side,
                                                         from + side + ahead * area.value);
        }
        default:
            return false;  // those name somebody whom the blow knows already
    }
}

float HitAreaUtility::GetMaxRange(const List<HitAreaData>& areas) {
    float best = 0;
    for (const HitAreaData& area : areas) {
        if (area.type != HitAreaType::Sector && area.type != HitAreaType::Circle && area.type != HitAreaType::Line) continue;
        // Only the forward part counts: at 60 degrees a circle of radius 10 without offset reaches
        // 5. Behind, the cosine is negative and the result stays at 0.
        const float share = exact::Cos(area.angle * Pi / 180);
        best = std::max(best, area.offset * share + std::max(0.0f, area.value * share));
    }
    return best;
}

}  // namespace game
