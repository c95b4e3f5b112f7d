#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/physics/Shape.h"

namespace engine {

enum class NavPathStatus : uint8_t { Complete, Partial, Invalid };  // partial: it ends as near to the target as one can come

/// A way over the ground: the start, each bend, the end.
struct NavPath {
    NavPathStatus status = NavPathStatus::Invalid;
    std::vector<Vec3> corners;
};

/// A point of a mesh, and how it was met.
struct NavHit {
    Vec3 position, normal;  // of an edge: pointing back onto the mesh
    float distance = 0;
};

/// What walks on a mesh, and how finely the ground is looked at.
struct NavMeshSettings {
    float agentRadius = 0.3f, agentHeight = 1.75f, agentClimb = 0.4f, maxSlope = 45;
    float cellSize = 0.1f, cellHeight = 0.1f;
};

/// The ground that can be walked on, with everything that stands on it left out, for paths and nearest points.
///
/// It is made of tiles, so that what is put up or taken away later costs only the tiles that it touches, and only when somebody asks.
class NavMesh {
public:
    struct Triangle {
        Vec3 a, b, c;  // seen from above, they run clockwise
    };
    /// Something upright that nobody walks through or stands on. Walkers keep their radius away from it.
    struct Obstacle {
        Vec3 center;
        Vec3 halfExtents;  // of a box
        float angle = 0;   // its turn about the vertical, in degrees
        float radius = 0;  // above 0: round, with halfExtents.y as half its height
        /// What stands upright in the shape.
        static Obstacle Of(const Shape& shape);
        friend bool operator==(const Obstacle&, const Obstacle&) = default;
    };

    explicit NavMesh(std::vector<Triangle> ground, const NavMeshSettings& settings = {});
    ~NavMesh();
    NavMesh(const NavMesh&) = delete;

    uint32_t AddObstacle(const Obstacle& obstacle);
    void MoveObstacle(uint32_t id, const Obstacle& obstacle);
    void RemoveObstacle(uint32_t id);

    /// All of it, built, so that a mesh over the same ground with the same obstacles needn't be.
    std::string Write();
    /// False, and it builds itself as ever, when the bytes were made from something else.
    bool Read(std::string_view bytes);

    /// False when an end lies more than a step off the mesh; the path is then invalid.
    bool FindPath(Vec3 from, Vec3 to, NavPath& path);
    /// The nearest point within `range`. Any range goes.
    bool FindNearest(Vec3 point, float range, NavHit& hit);
    bool FindClosestEdge(Vec3 point, NavHit& hit);
    /// Along the ground from one point towards another: true when an edge stops it.
    bool Raycast(Vec3 from, Vec3 to, NavHit& hit);

private:
    struct Detour;
    struct Placed {
        uint32_t id;
        Obstacle obstacle;
    };
    void MarkStale(const Obstacle& around);
    void Refresh();
    void RemoveTile(int column, int row);
    struct Tile;
    Tile MakeTile(int column, int row) const;
    uint64_t Origin() const;  // tells what it is made from

    NavMeshSettings settings;
    std::vector<Triangle> ground;
    std::vector<Placed> obstacles;
    uint32_t lastId = 0;
    Vec3 low, high;
    int columns = 0, rows = 0;
    std::vector<uint8_t> stale;  // by tile
    bool anyStale = false;
    std::unique_ptr<Detour> detour;
};

}  // namespace engine
