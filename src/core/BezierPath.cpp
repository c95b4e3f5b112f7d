/*
 * Turns a path's control points, and the nearest points of the paths joined to it, into one run of
 * positions for cubic curves. Positions are read from the scene's objects at each call, so a
 * result doesn't follow objects that move later.
 */
#include "core/BezierPath.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(BezierPathControlPointTangent, dontUse)
MEMBERS(BezierPathControlPoint, startTangent, endTangent)
MEMBERS(BezierPath, startWithBezierPathEnd, endWithBezierPathStart, controlPoints, movePointToPointCurve, moveSec)

static Vec3 HandleOf(const BezierPathControlPoint& point, const BezierPathControlPointTangent& tangent) {
    return tangent.dontUse ? point.Object().Position() : tangent.Object().Position();
}

std::vector<Vec3> BezierPath::MakeLTBezierPathPts(int startIdx, int endIdx) const {
    // A copy, so that the joined points don't end up in the component's own list.
    auto points = controlPoints;
    if (startIdx == 0 && startWithBezierPathEnd && !startWithBezierPathEnd->controlPoints.empty())
        points.insert(points.begin(), startWithBezierPathEnd->controlPoints.back());
    if (endIdx == -1 && endWithBezierPathStart && !endWithBezierPathStart->controlPoints.empty())
        points.push_back(endWithBezierPathStart->controlPoints.front());
    // Resolved after the joins: three own points and one joined at the end make the last index 3.
    if (endIdx == -1) endIdx = int(points.size()) - 1;

    std::vector<Vec3> way;
    for (int i = std::max(0, startIdx); i < endIdx && i + 1 < int(points.size()); ++i) {
        const auto &from = points[size_t(i)], &to = points[size_t(i) + 1];
        if (!from || !to || !from->endTangent || !to->startTangent) break;
        // Only the first piece adds its start, since each later one begins where the last ended.
        // Three points give two pieces and 1 + 2 * 3 = 7 positions.
        if (way.empty()) way.push_back(from->Object().Position());
        way.insert(way.end(), {HandleOf(*from, *from->endTangent), HandleOf(*to, *to->startTangent), to->Object().Position()});
    }
    return way;
}

}  // namespace game
