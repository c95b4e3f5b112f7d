/*
 * Walks actors over the ground: Play searches a path once and keeps its corners as way points, and
 * Update takes a step towards the current one until the last is reached. `pathIndex` joins the
 * two: it names the point walked to, and below 0 there is no walk. Simulate moves a bare position
 * instead and searches the path again on each call.
 */
#include "battle/rules/skill/MoveTask.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"

namespace game {

// Every search overwrites it, so corners have to be copied out before the next one. Each thread
// has its own.
static thread_local NavPath path;  // kept for its room: walks begin all the time

/// Whoever keeps a formation doesn't rub along the edge of the ground.
static Vec3 OffTheEdge(Vec3 point) {
    constexpr float Off = 0.1f;
    NavHit edge;
    // A point 0.04 from the edge is moved 0.06 along the normal, to 0.1.
    if (PathFinder::FindClosestEdge(point, edge) && edge.distance < Off) point = point + edge.normal * (Off - edge.distance);
    return point;
}

// If the walk already leads there, nothing of the new call is taken, neither its speed nor its
// `onComplete`. Otherwise the callback of the walk before is replaced without being called.
void MoveTask::Play(IActor& actor, MoveType moveType, Vec3 dest, float overrideMoveSpeed, Func<void()> onComplete) {
    constexpr float Same = 0.1f, Search = 10;
    MoveTask& walk = *actor.ActionSystem().Task<MoveTask>(true);
    // In a formation the way ends beside the place that was ordered, at an edge just too far from it to be known again.
    if (walk.IsActive() && (dest == walk.ordered || MathHelper::Distance2D(dest, walk.Dest()) <= Same)) return;
    // Kept as ordered, since Dest gives the last way point, which may lie elsewhere.
    walk.ordered = dest;
    const bool isFound = PathFinder::FindPathNonAlloc(actor.Position(), dest, path);
    walk.moveType = moveType;
    walk.onComplete = std::move(onComplete);
    walk.overrideMoveSpeed = overrideMoveSpeed;
    walk.wayPoints.clear();
    if (isFound && path.corners.size() > 1) {
        // Corner 0 is the start. Others at no flat distance from the actor are left out too, as
        // they give no direction.
        for (size_t i = 1; i < path.corners.size(); ++i)
            if (MathHelper::Distance2D(path.corners[i], actor.Position()) > 0) walk.wayPoints.push_back(path.corners[i]);
    } else {
        // With a path of fewer than two corners he goes straight to the goal; with none, to a
        // point sampled around it.
        walk.wayPoints.push_back(isFound ? dest : PathFinder::SamplePosition(dest, Search));
    }
    if (moveType == MoveType::Formation)
        for (Vec3& point : walk.wayPoints) point = OffTheEdge(point);
    walk.pathIndex = walk.wayPoints.empty() ? -1 : 0;
}

// Needs an active walk: `pathIndex` is used unchecked.
void MoveTask::Update(IActor& body, float seconds) {
    constexpr float Reached = 0.05f;
    using Utility = AnimationStateUtility;
    // The path is kept, so he goes on when he can move again.
    if (!body.ActionSystem().CanMove()) return;
    IAnimationSystem& animation = body.AnimationSystem();
    if (!body.ActionSystem().IsMovable(animation.CurState()) && !body.ActionSystem().IsMovable(animation.NextState()))
        animation.ChangeState(AnimationStateType::Run1);
    const Vec3 target = wayPoints[size_t(pathIndex)] * Vec3{1, 0, 1}, from = body.Position() * Vec3{1, 0, 1};
    // An override of 0 counts and holds him in place; only below 0 does the formation's average or
    // his own speed apply.
    const float speed = overrideMoveSpeed >= 0            ? overrideMoveSpeed
                        : moveType == MoveType::Formation ? body.Group().AverageMoveSpeed()
                                                          : body.MoveSpeed();
    // Never past the point: at speed 4, 0.1 seconds allow 0.4, but with 0.3 left the step is 0.3.
    const float left = Length(target - from), step = std::min(speed * seconds, left);
    const Vec3 next = left > 0 ? from + (target - from) * (step / left) : target;
    body.LookAt(next, false);
    body.SetPosition({next.x, body.Position().y, next.z});
    // The index moves on only when less than 0.05 is left: from 0.43 a step of 0.4 leaves 0.03,
    // which counts as reached.
    if (left - step >= Reached || ++pathIndex < int(wayPoints.size())) return;
    Stop();
    if (Utility::IsMovingState(animation.CurState()) || Utility::IsMovingState(animation.NextState()))
        animation.ChangeState(AnimationStateType::Stay1);
    // The callback comes last and is taken out first, so it can begin another walk through Play
    // without that walk being stopped or its own callback lost.
    if (const auto done = std::exchange(onComplete, nullptr)) done();
}

bool MoveTask::Simulate(const IActor& actor, Vec3 destPos, float seconds, Vec3& movePos) {
    const Vec3 target = PathFinder::SamplePosition(destPos, PathFinder::Anywhere);
    if (MathHelper::Distance2D(movePos, target) <= 0) return true;
    // `movePos` is left untouched when no way is found.
    if (!PathFinder::FindPathNonAlloc(movePos, target, path) || path.corners.size() < 2) return false;
    // Heads for the first corner after the start, on the flat and at the actor's own speed, even
    // if he walks in a formation.
    movePos = movePos + Normalized((path.corners[1] - movePos) * Vec3{1, 0, 1}) * (seconds * actor.MoveSpeed());
    return true;
}

}  // namespace game
