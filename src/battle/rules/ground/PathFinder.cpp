/*
 * Answers where one can stand and walk from two sources: the navigation mesh tells what can be
 * reached, rays cast straight down tell how high the floor is. Path queries lay both ends on the
 * ground with Laid before they ask the mesh. The methods that sample points look for the nearest
 * mesh point first and, where reach matters, for a path to it afterwards. Nothing is kept here
 * between calls: stage, mesh and collisions are looked up anew, and a missing mesh ends in false,
 * an empty optional or the fallback point.
 */
#include "battle/rules/ground/PathFinder.h"

#include <algorithm>
#include <limits>

#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/IStage.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/ground/MathHelper.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(NavMeshHeightType, AlwaysZero, UseHeight)

namespace {

constexpr float NoLimit = std::numeric_limits<float>::max();
constexpr float Sky = 100;      // from where the ground is looked for
constexpr float Above = 0.01f;  // what stands on the ground stands a little over it

/// A point at the height at which the stage's mesh is looked for.
Vec3 Laid(Vec3 point) {
    const bool isFlat = PathFinder::GetNavMeshHeightType() == NavMeshHeightType::AlwaysZero;
    return {point.x, isFlat ? 0 : PathFinder::GetBottomHeight(point), point.z};
}
// A range of 3 searches 5 far. Anywhere has to be recognised before the addition, or -1 would turn
// into a range of 1.
float RangeOf(float range) { return range == PathFinder::Anywhere ? NoLimit : range + 2; }

}  // namespace

NavMeshHeightType PathFinder::GetNavMeshHeightType() {
    const IStage* stage = IStage::Current();
    return stage ? stage->navMeshHeightType : NavMeshHeightType::AlwaysZero;
}

bool PathFinder::CalculatePath(Vec3 source, Vec3 target, NavPath& path) {
    NavMesh* mesh = Ground::Mesh();
    return mesh && mesh->FindPath(Laid(source), Laid(target), path);
}
bool PathFinder::FindPathNonAlloc(Vec3 start, Vec3 destination, NavPath& path) {
    return CalculatePath(start, destination, path) && path.status != NavPathStatus::Invalid;
}
std::optional<NavPath> PathFinder::FindPath(Vec3 start, Vec3 destination) {
    NavPath path;
    return FindPathNonAlloc(start, destination, path) ? std::optional(std::move(path)) : std::nullopt;
}
bool PathFinder::CanMove(Vec3 point, Vec3 target) {
    NavPath path;
    return CalculatePath(point, target, path) && path.status == NavPathStatus::Complete;
}

std::optional<Vec3> PathFinder::CalculateNullMove(Vec3 start, Vec3 destination) {
    NavPath path;
    if (CalculatePath(start, destination, path)) {
        if (path.status == NavPathStatus::Invalid || path.corners.empty()) return {};
        // With corners A, B and C the move ends at B, the first one after the start, not at C. A
        // lone corner is taken as it is.
        return path.corners[path.corners.size() > 1 ? 1 : 0];
    }
    // Comes here only when CalculatePath itself fails. The search around the destination goes no
    // farther than the start is away, and the point found needs a complete path, while a partial
    // one was enough above.
    Vec3 found;
    if (!CachedSamplePosition(destination, Length(destination - start), found)) return {};
    return CanMove(start, found) ? std::optional(found) : std::nullopt;
}

bool PathFinder::FindClosestEdge(Vec3 source, NavHit& hit) { return Ground::Mesh() && Ground::Mesh()->FindClosestEdge(Laid(source), hit); }
bool PathFinder::Raycast(Vec3 source, Vec3 target, NavHit& hit) {
    return Ground::Mesh() && Ground::Mesh()->Raycast(Laid(source), Laid(target), hit);
}

// ---- points ----

bool PathFinder::SamplePosition(Vec3 source, NavHit& hit, float maxDistance) {
    return Ground::Mesh() && Ground::Mesh()->FindNearest(Laid(source), maxDistance, hit);
}
bool PathFinder::CachedSamplePosition(Vec3 point, float range, Vec3& found) {
    NavHit hit;
    // Set before the first exit: SamplePosition ignores the result and relies on getting its own
    // point back.
    found = point;
    if (!Ground::Mesh() || !Ground::Mesh()->FindNearest(point, range, hit)) return false;
    float height;
    found = {hit.position.x, point.y, hit.position.z};
    // The ray's height already contains Above once, so a floor at 1.00 gives 1.02. Without a floor
    // the caller's height stays.
    if (CachedBottomRayCast({found.x, Sky, found.z}, height)) found.y = height + Above;
    return true;
}
Vec3 PathFinder::SamplePosition(Vec3 target, float range) {
    Vec3 found;
    CachedSamplePosition(Laid(target), RangeOf(range), found);
    return found;
}
Vec3 PathFinder::SamplePositionWithPathValidation(Vec3 origin, Vec3 target, float range, NavPathStatus* status) {
    NavPath path;
    Vec3 found;
    // The path needs the point that the sampling fills in, and && keeps that order. If either step
    // fails, the origin is returned and the status is Invalid.
    const bool reached = CachedSamplePosition(Laid(target), RangeOf(range), found) && FindPathNonAlloc(origin, found, path);
    if (status) *status = reached ? path.status : NavPathStatus::Invalid;
    return reached && !path.corners.empty() ? path.corners.back() : origin;
}

static Vec3 Reached(Vec3 origin, Vec3 wanted, float range) {
    NavPath path;
    Vec3 found;
    const bool reached = PathFinder::CachedSamplePosition(wanted, range, found) && PathFinder::FindPathNonAlloc(origin, found, path);
    return reached && !path.corners.empty() ? path.corners.back() : origin;
}
Vec3 PathFinder::GetRandomPosition(Vec3 origin, float range) {
    // Two declarators are evaluated from left to right, so x is drawn before z. As arguments of
    // one call their order would be open, and the same seed could lead elsewhere.
    const float x = BattleRandom::Range(-range, range), z = BattleRandom::Range(-range, range);
    return Reached(origin, Laid(origin + Vec3{x, 0, z}), range + 2);
}
Vec3 PathFinder::GetRandomPositionInCircle(Vec3 origin, float range) {
    // The distance is drawn evenly, not the area, so points gather near the origin: half of them
    // fall within half the range, a quarter of the circle.
    const float away = BattleRandom::Range(0.0f, range), angle = BattleRandom::Range(0.0f, 2 * Pi);
    return Reached(origin, Laid(origin + Vec3{away * exact::Cos(angle), 0, away * exact::Sin(angle)}), range * 2);
}

// ---- heights ----

float PathFinder::GetBottomHeight(Vec3 point) {
    float height;
    if (CachedBottomRayCast({point.x, Sky, point.z}, height)) return height + Above;
    Vec3 found;
    // The point goes in as it is. Laid calls this method in UseHeight mode, so laying the point
    // here would make the two call each other without end.
    return CachedSamplePosition(point, NoLimit, found) ? found.y : 0;
}
float PathFinder::SampleBottomHeight(Vec3 point, float range, float offset) {
    float highest = GetBottomHeight(point);
    for (const Vec3 away : {Vec3{-range, 0, 0}, {0, 0, range}, {range, 0, 0}, {0, 0, -range}})
        highest = std::max(highest, GetBottomHeight(point + away));
    return highest + offset;
}
bool PathFinder::CachedBottomRayCast(Vec3 origin, float& height) {
    height = 0;
    Application* app = Application::Instance();
    if (!app) return false;
    const Collisions& collisions = app->GetWorld().Service<Collisions>();
    CollisionHit hit;
    // The floor goes first: the mesh layer is tried only where no floor is hit, even if it lies
    // higher.
    for (const int layer : {LayerFloor, LayerNavMesh}) {
        if (!collisions.Raycast(origin, {0, -1, 0}, Collisions::Unlimited, 1u << layer, hit)) continue;
        height = hit.point.y + Above;
        return true;
    }
    return false;
}

}  // namespace game
