#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"

namespace game {

class IActor;

/// Geometry of play. It happens on the ground: heights are left out unless a comment says otherwise. Angles are in degrees, clockwise
/// from above, 0 along +z.
struct MathHelper {
    // ---- turns ----
    static Vec3 RotateVector(Vec3 v, float angle);  // its height becomes 0
    static Vec3 Rotate(Vec3 v, float angle) { return RotateVector(v, angle); }
    static Vec3 RotatePointAroundPivot(Vec3 point, Vec3 pivot, float angle);  // keeps the height
    static float ClampAngle(float angle, float min, float max);
    static float WrapAngle(float angle);  // into -180 to 180
    /// Between two directions, in space, from 0 to 180.
    static float Angle(Vec3 a, Vec3 b);
    static float GetAngleDiff(Vec3 origin, Vec3 forward, Vec3 pos);
    static float LookAtAngleDiff(const IActor& actor, Vec3 lookPos);
    /// 1: the target lies to the right, -1: to the left.
    static int AngleDir(Vec3 forward, Vec3 target, Vec3 up);
    /// From 0 on, clockwise; a hair before the full turn it is a hair below 0.
    static float ContAngle(Vec3 forward, Vec3 target);

    // ---- distances ----
    static float Distance2D(Vec3 a, Vec3 b);
    static float ActorDistanceWithRadius(Vec3 pos, const IActor& target);  // to its skin; 0 inside
    /// From `pos` towards the target, `radius` far at most.
    static Vec3 CalcDesirePos(Vec3 target, Vec3 pos, float radius);
    static Vec3 ClosestPointOnLine(Vec3 a, Vec3 b, Vec3 p);  // in space

    // ---- overlaps ----
    static bool OverlapTwoCircles(Vec3 center1, float radius1, Vec3 center2, float radius2, float margin);
    /// The box spans p0.x to p1.x and p0.z to p2.z.
    static bool OverlapAABBAndCircle(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, Vec3 center, float radius);
    /// Whether the segment crosses the outline; one that lies wholly inside doesn't.
    static bool IsIntersectedLineAndCircle(Vec2 p1, Vec2 p2, Vec2 center, float radius);
    static bool IsPointInRectangle(Vec2 a, Vec2 b, Vec2 c, Vec2 m);  // spanned by a-b and a-c
    static bool OverlapCircleAndRectangle(Vec3 center, float radius, Vec3 p0, Vec3 p1, Vec3 p2);
    static bool IsInsideSector(Vec3 origin, Vec3 forward, Vec3 pos, float distance, float halfAngle, float radius);
    static bool IsInsideSector(Vec3 origin, Vec3 forward, Vec3 pos, float distance, float halfAngle);

    /// From min in steps of unit, drawn from the battle's generator; 0, undrawn, when max is none.
    static float BattleRandomAsUnit(float min, float max, float unit);
};

}  // namespace game
