#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/navigation/NavMesh.h"

namespace engine {
struct EnumType;
}

namespace game {

/// Where the ground of a stage is: at height 0, or wherever its floor lies.
enum class NavMeshHeightType : int32_t { AlwaysZero, UseHeight };
const EnumType* EnumNames(const NavMeshHeightType*);

/// Where actors can go on the present stage: every query of battles and of the adventure field passes here.
///
/// Points are laid on the ground first, as the stage's height mode says. Without a stage, or without a mesh, nothing is reachable and the
/// ground is at 0. What stands on the ground is put 2 cm above its floor.
struct PathFinder {
    static constexpr float Anywhere = -1;  // as a range

    static NavMeshHeightType GetNavMeshHeightType();

    // ---- paths ----
    /// False when an end lies off the mesh; otherwise the path has a status of its own.
    static bool CalculatePath(Vec3 source, Vec3 target, NavPath& path);
    /// Also a partial path counts.
    static std::optional<NavPath> FindPath(Vec3 start, Vec3 destination);
    static bool FindPathNonAlloc(Vec3 start, Vec3 destination, NavPath& path);
    static bool CanMove(Vec3 point, Vec3 target);  // all the way
    /// Where somebody ends who is pushed or leaps there and can't follow a path. Nothing: he stays.
    static std::optional<Vec3> CalculateNullMove(Vec3 start, Vec3 destination);
    static bool FindClosestEdge(Vec3 source, NavHit& hit);
    /// True when something stands between.
    static bool Raycast(Vec3 source, Vec3 target, NavHit& hit);

    // ---- points ----
    static bool SamplePosition(Vec3 source, NavHit& hit, float maxDistance);
    /// The nearest one to stand on within the range and a little more; the target itself when there is none.
    static Vec3 SamplePosition(Vec3 target, float range);
    static bool CachedSamplePosition(Vec3 point, float range, Vec3& found);
    /// The same, as far as a path from the origin leads; the origin itself when none does.
    static Vec3 SamplePositionWithPathValidation(Vec3 origin, Vec3 target, float range, NavPathStatus* status = nullptr);
    /// Both draw twice from the battle's generator, whatever comes of it.
    static Vec3 GetRandomPosition(Vec3 origin, float range);
    static Vec3 GetRandomPositionInCircle(Vec3 origin, float range);

    // ---- heights ----
    /// Of the floor under a point; without one, of the mesh.
    static float GetBottomHeight(Vec3 point);
    /// The highest ground around a point, and `offset` above it.
    static float SampleBottomHeight(Vec3 point, float range, float offset);
    /// Straight down from a point to the first floor.
    static bool CachedBottomRayCast(Vec3 origin, float& height);
};

}  // namespace game
