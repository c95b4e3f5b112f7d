#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"

namespace game {

/// One cubic piece: its ends, and the handles between them.
struct Bezier {
    Vec3 p0, p1, p2, p3;

    Vec3 GetPointAtTime(float t) const {
        const float u = 1 - t;
        return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
    }
};

/// A handle of a path's point; it stands where its object stands.
class BezierPathControlPointTangent : public Component {
    COMPONENT(BezierPathControlPointTangent, Component)
public:
    bool dontUse = false;  // the point itself is the handle
};

class BezierPathControlPoint : public Component {
    COMPONENT(BezierPathControlPoint, Component)
public:
    Ref<BezierPathControlPointTangent> startTangent, endTangent;  // before the point and after it
};

/// A way through the scene that its author has laid: where a card or an effect flies.
class BezierPath : public Component {
    COMPONENT(BezierPath, Component)
public:
    Ref<BezierPath> startWithBezierPathEnd, endWithBezierPathStart;  // joined to these
    List<Ref<BezierPathControlPoint>> controlPoints;
    Curve movePointToPointCurve;  // how whoever follows the path speeds up and slows down
    float moveSec = 0;

    /// Cubic pieces from one point to another, as start, two handles, end, two handles, end ...; -1: to the last one. Ends early where a
    /// handle is missing.
    std::vector<Vec3> MakeLTBezierPathPts(int startIdx = 0, int endIdx = -1) const;
};

}  // namespace game
