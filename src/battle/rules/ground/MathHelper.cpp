/*
 * Geometry for battles, mostly on the ground plane: angles in degrees, distances, overlap tests
 * and a stepped random number. The functions keep no state of their own, and the larger tests are
 * built from the smaller ones, as the sector test is from rotation, angle and nearest point. Only
 * BattleRandomAsUnit depends on something outside, as it draws from the battle's random numbers.
 */
#include "battle/rules/ground/MathHelper.h"

#include <algorithm>

#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/IActor.h"
#include "engine/object/GameObject.h"

namespace game {

namespace {
constexpr Vec3 Up{0, 1, 0};
Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
Vec2 Ground(Vec3 v) { return {v.x, v.z}; }
}  // namespace

// Turns about the vertical axis and drops the height. By 90 degrees (0, 0, 1) becomes (1, 0, 0).
Vec3 MathHelper::RotateVector(Vec3 v, float angle) {
    const float a = angle * 0.017453292f, sin = exact::Sin(a), cos = exact::Cos(a);
    return {v.z * sin + v.x * cos, 0, v.z * cos - v.x * sin};
}
Vec3 MathHelper::RotatePointAroundPivot(Vec3 point, Vec3 pivot, float angle) {
    Vec3 turned = RotateVector(point - pivot, angle);
    // RotateVector has set the height to 0, so the point's own is put back.
    turned.y = point.y - pivot.y;
    return pivot + turned;
}
// Takes off one full turn at most before it clamps: -370 within -80 to 80 gives -10, but 725
// becomes 365 and ends at 80.
float MathHelper::ClampAngle(float angle, float min, float max) {
    if (angle < -360) angle += 360;
    if (angle > 360) angle -= 360;
    return Clamp(angle, min, max);
}
// Brings an angle into -180 to 180, both ends included: 190 becomes -170 and 540 becomes 180.
float MathHelper::WrapAngle(float angle) {
    while (angle > 180) angle -= 360;
    while (angle < -180) angle += 360;
    return angle;
}
float MathHelper::Angle(Vec3 a, Vec3 b) {
    const float lengths = std::sqrt(Dot(a, a) * Dot(b, b));
    // Rounding can push the quotient a little past 1, where the arc cosine has no value, hence the
    // clamp. A vector without length has no direction and gives 0.
    return lengths < 1e-15f ? 0 : exact::Acos(Clamp(Dot(a, b) / lengths, -1, 1)) * 57.29578f;
}
float MathHelper::GetAngleDiff(Vec3 origin, Vec3 forward, Vec3 pos) { return Angle(Normalized(Flat(pos - origin)), forward); }
float MathHelper::LookAtAngleDiff(const IActor& actor, Vec3 lookPos) {
    const Vec3 way = Normalized(Flat(lookPos - actor.Position()));
    // A point right above, below or at the actor gives no direction to turn to, so there is no
    // difference.
    return way == Vec3() ? 0 : Angle(engine::Rotate(actor.Object().Rotation(), {0, 0, 1}), way);
}
int MathHelper::AngleDir(Vec3 forward, Vec3 target, Vec3 up) {
    // The sign of the cross product along up tells the side: from (0, 0, 1) the target (1, 0, 0)
    // gives 1, (-1, 0, 0) gives -1, and straight ahead or behind gives 0.
    const float side = Dot(Cross(forward, target), up);
    return side > 0 ? 1 : side < 0 ? -1 : 0;
}
float MathHelper::ContAngle(Vec3 forward, Vec3 target) {
    const float angle = Angle(forward, target);
    // Angle alone can't tell left from right. A target 90 degrees to the left becomes 270.
    const float turn = AngleDir(forward, target, Up) == -1 ? 360 - angle : angle;
    // A tiny rounding error to the left would look like a full turn; it is brought back to just
    // below 0.
    return turn > 359.9999f ? turn - 360 : turn;
}

float MathHelper::Distance2D(Vec3 a, Vec3 b) { return Length(Flat(a - b)); }
float MathHelper::ActorDistanceWithRadius(Vec3 pos, const IActor& target) {
    // Within the target's circle the distance is 0, not negative.
    return std::max(Distance2D(pos, target.Position()) - target.Radius(), 0.0f);
}
// Goes from pos towards the target, at most by the radius and never past it: with radius 2 and the
// target 1.5 away it ends on the target.
Vec3 MathHelper::CalcDesirePos(Vec3 target, Vec3 pos, float radius) {
    const Vec3 way = target - pos;
    return pos + Normalized(way) * std::min(radius, Length(way));
}
Vec3 MathHelper::ClosestPointOnLine(Vec3 a, Vec3 b, Vec3 p) {
    const Vec3 direction = Normalized(b - a);
    // How far along the line p lies, held between the two ends: from (0, 0, 0) to (10, 0, 0) the
    // point (4, 3, 0) gives 4, and so (4, 0, 0).
    const float along = Dot(direction, p - a);
    return along <= 0 ? a : along >= Length(b - a) ? b : a + direction * along;
}

bool MathHelper::OverlapTwoCircles(Vec3 center1, float radius1, Vec3 center2, float radius2, float margin) {
    // The margin makes the test stricter: two circles of radius 1 that are 1.9 apart overlap, but
    // not with a margin of 0.2.
    return Distance2D(center1, center2) + margin <= radius1 + radius2;
}
bool MathHelper::OverlapAABBAndCircle(Vec3 p0, Vec3 p1, Vec3 p2, Vec3, Vec3 center, float radius) {
    // Expects p0 as the low corner, p1 to give the high x and p2 the high z. The centre's own
    // height is used, so height plays no part.
    const Vec3 nearest{std::max(std::min(center.x, p1.x), p0.x), center.y, std::max(std::min(center.z, p2.z), p0.z)};
    return Length(center - nearest) <= radius;
}
bool MathHelper::IsIntersectedLineAndCircle(Vec2 p1, Vec2 p2, Vec2 center, float radius) {
    const Vec2 d = p2 - p1, f = p1 - center;
    const float a = Dot(d, d), b = 2 * Dot(f, d), c = Dot(f, f) - radius * radius;
    // The line is p1 + t * d, and the roots of this quadratic are where it meets the circle's
    // border. Only a root from 0 to 1 lies between p1 and p2; a negative discriminant means the
    // line misses altogether.
    const float discriminant = b * b - 4 * a * c;
    if (discriminant < 0) return false;
    const float root = std::sqrt(discriminant), t1 = (-b - root) / (2 * a), t2 = (-b + root) / (2 * a);
    return (t1 >= 0 && t1 <= 1) || (t2 >= 0 && t2 <= 1);
}
bool MathHelper::IsPointInRectangle(Vec2 a, Vec2 b, Vec2 c, Vec2 m) {
    // Measures m along the two sides that start at a, which must stand at right angles. Comparing
    // with squared lengths spares a division: along a side of 4 the value runs from 0 to 16.
    const float u = Dot(b - a, m - a), w = Dot(c - a, m - a);
    return u >= 0 && u <= Dot(b - a, b - a) && w >= 0 && w <= Dot(c - a, c - a);
}
bool MathHelper::OverlapCircleAndRectangle(Vec3 center, float radius, Vec3 p0, Vec3 p1, Vec3 p2) {
    // The fourth corner follows from the other three. The centre is tested by itself, since a
    // small circle in the middle crosses no edge.
    const Vec2 a = Ground(p0), b = Ground(p1), c = Ground(p2), d = b + (c - a), m = Ground(center);
    return IsPointInRectangle(a, b, c, m) || IsIntersectedLineAndCircle(a, b, m, radius) || IsIntersectedLineAndCircle(a, c, m, radius) ||
           IsIntersectedLineAndCircle(b, d, m, radius) || IsIntersectedLineAndCircle(c, d, m, radius);
}
bool MathHelper::IsInsideSector(Vec3 origin, Vec3 forward, Vec3 pos, float distance, float halfAngle, float radius) {
    // The slack applies to both ways below, so a target on the very rim still counts.
    const float reach = distance + 0.1f;
    if (radius <= 0) return IsInsideSector(origin, forward, pos, reach, halfAngle);
    // The points of the target's circle that come nearest to the origin and to the ends of both edges.
    for (const Vec3 corner :
         {origin, origin + RotateVector(forward * reach, -halfAngle), origin + RotateVector(forward * reach, halfAngle)})
        if (IsInsideSector(origin, forward, CalcDesirePos(corner, pos, radius), reach, halfAngle)) return true;
    return false;
}
bool MathHelper::IsInsideSector(Vec3 origin, Vec3 forward, Vec3 pos, float distance, float halfAngle) {
    const Vec3 way = Flat(pos - origin);
    const float length = Length(way);
    // Somebody right on the origin has no direction and counts as inside, whatever the angle.
    if (length == 0) return true;
    // The angle holds to each side of forward: 45 covers a sector of 90 degrees. The height of pos
    // is left out.
    return length <= distance && Angle(Normalized(way), forward) <= halfAngle;
}

float MathHelper::BattleRandomAsUnit(float min, float max, float unit) {
    // Returns before a number is drawn, so this case leaves the sequence of battle random numbers
    // as it was.
    if (max <= 0) return 0;
    // From 1 to 2 by 0.25 there are 4 steps. A broken count is rounded up, and there is at least
    // one step even where min and max are equal.
    const int32_t steps = exact::ToInt(std::max(1.0f, std::ceil((max - min) / unit)));
    return min + float(BattleRandom::Range(0, steps + 1)) * unit;
}

}  // namespace game
