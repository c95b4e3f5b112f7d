/*
 * Builds a walkable mesh from ground triangles and obstacles with Recast, keeps it in Detour and
 * answers questions about paths, nearest points, edges and rays. The ground is cut into square
 * tiles; a changed obstacle just marks the tiles it may touch, and the next question or Write
 * calls Refresh, which builds the marked ones anew. MakeTile leaves the shared mesh alone, so
 * several can run at once. Write and Read carry finished tiles over, guarded by a hash of
 * settings, ground and obstacles. Questions may rebuild tiles and share scratch buffers, so they
 * must not overlap on one NavMesh.
 */
#include "engine/navigation/NavMesh.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>
#include <utility>

#include <algorithm>
#include <cfloat>
#include <cstring>
#include <future>
#include <stdexcept>

namespace engine {

namespace {

constexpr int TileCells = 96;
constexpr int MostCorners = 256;
constexpr float Step = 1;  // how far off the mesh an end of a path may lie
constexpr unsigned short Walkable = 1;

/// What the two libraries allocate, given back to them.
template <auto release>
struct Release {
    template <class T>
    void operator()(T* t) const {
        release(t);
    }
};
using Heightfield = std::unique_ptr<rcHeightfield, Release<rcFreeHeightField>>;
using CompactHeightfield = std::unique_ptr<rcCompactHeightfield, Release<rcFreeCompactHeightfield>>;
using Contours = std::unique_ptr<rcContourSet, Release<rcFreeContourSet>>;
using PolyMesh = std::unique_ptr<rcPolyMesh, Release<rcFreePolyMesh>>;
using PolyMeshDetail = std::unique_ptr<rcPolyMeshDetail, Release<rcFreePolyMeshDetail>>;

// Relies on x, y and z lying side by side in Vec3, as both libraries read three floats in a row.
const float* Of(const Vec3& v) { return &v.x; }
Vec3 From(const float* v) { return {v[0], v[1], v[2]}; }

/// Half the size of the upright box around it, whichever way it is turned.
Vec3 Around(const NavMesh::Obstacle& o) {
    if (o.radius > 0) return {o.radius, o.halfExtents.y, o.radius};
    // The diagonal on the ground covers the box at any angle: halves of 3 and 4 reach 5.
    const float reach = std::sqrt(o.halfExtents.x * o.halfExtents.x + o.halfExtents.z * o.halfExtents.z);
    return {reach, o.halfExtents.y, reach};
}

// Throws when a library step fails; from a task of Refresh the exception comes out at get().
void Need(bool done) {
    if (!done) throw std::runtime_error("a navigation mesh can't be built from this ground");
}

}  // namespace

NavMesh::Obstacle NavMesh::Obstacle::Of(const Shape& shape) {
    const Vec3 reach = shape.Reach();
    if (shape.half.x == 0 && shape.half.z == 0) return {shape.center, {0, reach.y, 0}, 0, shape.radius};
    const Vec3 half{shape.half.x + shape.radius, reach.y, shape.half.z + shape.radius};
    // The heading of the shape's z axis in degrees: along +x it gives 90, and MakeTile turns the
    // corners in the same sense.
    return {shape.center, half, exact::Atan2(shape.z.x, shape.z.z) * 180 / Pi};
}

// `query` keeps a pointer to `mesh`, so it is declared after it and destroyed first. `polys` and
// `corners` are scratch space that later questions overwrite.
struct NavMesh::Detour {
    std::unique_ptr<dtNavMesh, Release<dtFreeNavMesh>> mesh{dtAllocNavMesh()};
    std::unique_ptr<dtNavMeshQuery, Release<dtFreeNavMeshQuery>> query{dtAllocNavMeshQuery()};
    dtQueryFilter filter;
    dtPolyRef polys[MostCorners];
    float corners[MostCorners * 3];

    dtPolyRef PolyAt(Vec3 point, float sideways, float upAndDown, Vec3& on) const {
        const float extents[3] = {sideways, upAndDown, sideways};
        dtPolyRef found = 0;
        query->findNearestPoly(Of(point), extents, &filter, &found, &on.x);
        return found;
    }
    /// Back onto the mesh from the outer edge of `poly` that is nearest to the point.
    Vec3 InwardNormal(dtPolyRef poly, Vec3 point) const;
};

Vec3 NavMesh::Detour::InwardNormal(dtPolyRef ref, Vec3 point) const {
    const dtMeshTile* tile = nullptr;
    const dtPoly* poly = nullptr;
    if (dtStatusFailed(mesh->getTileAndPolyByRef(ref, &tile, &poly))) return {};
    Vec3 center, normal;
    // Detour's polygons are convex, so the mean of the corners lies inside and shows which side is
    // inward.
    for (int i = 0; i < poly->vertCount; ++i) center += From(&tile->verts[poly->verts[i] * 3]) * (1.0f / poly->vertCount);
    float best = FLT_MAX;
    for (int i = 0; i < poly->vertCount; ++i) {
        const Vec3 a = From(&tile->verts[poly->verts[i] * 3]), b = From(&tile->verts[poly->verts[(i + 1) % poly->vertCount] * 3]);
        float along;
        const float distance = dtDistancePtSegSqr2D(Of(point), Of(a), Of(b), along);
        if (distance >= best) continue;
        best = distance;
        // At right angles to the edge: from 0,0 to 4,0 in x and z it is 0,-1, and a centre at z 2
        // turns it to 0,1.
        normal = Normalized(Vec3{b.z - a.z, 0, a.x - b.x});
        if (Dot(normal, center - a) < 0) normal = -normal;
    }
    return normal;
}

NavMesh::NavMesh(std::vector<Triangle> g, const NavMeshSettings& s)
    : settings(s),
      ground(std::move(g)),
      low{FLT_MAX, FLT_MAX, FLT_MAX},
      high{-FLT_MAX, -FLT_MAX, -FLT_MAX},
      detour(std::make_unique<Detour>()) {
    for (const Triangle& t : ground)
        for (const Vec3& corner : {t.a, t.b, t.c}) {
            dtVmin(&low.x, Of(corner));
            dtVmax(&high.x, Of(corner));
        }
    if (ground.empty()) low = high = {};
    const float tile = TileCells * settings.cellSize;
    // Ground 50 wide with tiles of 24 makes 3 columns; ground without width still gets one.
    columns = std::max(1, int(std::ceil((high.x - low.x) / tile)));
    rows = std::max(1, int(std::ceil((high.z - low.z) / tile)));
    // Level ground would otherwise give the heightfield no height. MakeTile's test for hilly
    // ground counts on these two units.
    low.y -= 1;
    high.y += 1;

    dtNavMeshParams params{};
    dtVcopy(params.orig, Of(low));
    params.tileWidth = params.tileHeight = tile;
    params.maxTiles = columns * rows;
    // With Detour's 32-bit references, polygon, tile and salt share the bits: a higher limit here
    // leaves room for fewer tiles, and init fails when too few bits remain.
    params.maxPolys = 1 << 12;
    Need(dtStatusSucceed(detour->mesh->init(&params)) && dtStatusSucceed(detour->query->init(detour->mesh.get(), 4096)));
    // Must match the flag that MakeTile gives its polygons, or the questions would find nothing.
    detour->filter.setIncludeFlags(Walkable);
    // Nothing is built yet, so obstacles added before the first question cost no more than their
    // marks.
    stale.assign(size_t(columns) * size_t(rows), 1);
    anyStale = true;
}
NavMesh::~NavMesh() = default;

uint32_t NavMesh::AddObstacle(const Obstacle& obstacle) {
    obstacles.push_back({++lastId, obstacle});
    MarkStale(obstacle);
    return lastId;
}
void NavMesh::MoveObstacle(uint32_t id, const Obstacle& obstacle) {
    for (Placed& placed : obstacles) {
        if (placed.id != id || placed.obstacle == obstacle) continue;
        // The old place comes first, while it is still known: the ground there has to open again.
        MarkStale(placed.obstacle);
        MarkStale(placed.obstacle = obstacle);
    }
}
void NavMesh::RemoveObstacle(uint32_t id) {
    for (const Placed& placed : obstacles)
        if (placed.id == id) MarkStale(placed.obstacle);
    std::erase_if(obstacles, [id](const Placed& placed) { return placed.id == id; });
}

void NavMesh::MarkStale(const Obstacle& obstacle) {
    // MakeTile looks past its edge by the radius rounded up to cells, plus 3 cells, and this must
    // not be less. Radius 0.5 and cells of 0.2 give a border of 1.2 there and 1.3 here.
    const float tile = TileCells * settings.cellSize, wider = settings.agentRadius + 4 * settings.cellSize;
    const Vec3 half = Around(obstacle);
    // Clamped to one step outside the grid: to the right of 3 columns both ends are 3, and the
    // loop from 3 to 2 marks nothing.
    const auto at = [&](float v, int count) { return std::clamp(exact::ToInt(std::floor(v / tile)), -1, count); };
    const int left = at(obstacle.center.x - half.x - wider - low.x, columns),
              right = at(obstacle.center.x + half.x + wider - low.x, columns);
    const int near = at(obstacle.center.z - half.z - wider - low.z, rows), far = at(obstacle.center.z + half.z + wider - low.z, rows);
    for (int row = std::max(near, 0); row <= std::min(far, rows - 1); ++row)
        for (int column = std::max(left, 0); column <= std::min(right, columns - 1); ++column)
            stale[size_t(row * columns + column)] = anyStale = true;
}

struct NavMesh::Tile {
    std::unique_ptr<unsigned char, Release<dtFree>> data;  // null: nobody can walk there
    int size = 0;
};

void NavMesh::Refresh() {
    if (!std::exchange(anyStale, false)) return;
    // Tiles know nothing of each other, and a new ground needs all of them at once.
    constexpr auto Few = 2;
    // A deferred task runs in this thread at get(), which spares starting threads for one or two
    // tiles.
    const auto when = std::count(stale.begin(), stale.end(), 1) > Few ? std::launch::async : std::launch::deferred;
    std::vector<std::future<Tile>> tiles(stale.size());
    for (size_t i = 0; i < stale.size(); ++i)
        if (std::exchange(stale[i], false)) tiles[i] = std::async(when, &NavMesh::MakeTile, this, int(i) % columns, int(i) / columns);
    for (size_t i = 0; i < tiles.size(); ++i) {
        if (!tiles[i].valid()) continue;
        // Detour refuses a tile where one already lies. The mesh is altered in this thread alone,
        // while the tasks don't touch it.
        RemoveTile(int(i) % columns, int(i) / columns);
        Tile tile = tiles[i].get();
        if (!tile.data) continue;
        // On failure `tile` still owns the data and frees it; on success DT_TILE_FREE_DATA makes
        // the mesh do so.
        Need(dtStatusSucceed(detour->mesh->addTile(tile.data.get(), tile.size, DT_TILE_FREE_DATA, 0, nullptr)));
        tile.data.release();  // the mesh's own now
    }
}

void NavMesh::RemoveTile(int column, int row) {
    if (const dtTileRef old = detour->mesh->getTileRefAt(column, row, 0)) detour->mesh->removeTile(old, nullptr, nullptr);
}

NavMesh::Tile NavMesh::MakeTile(int column, int row) const {
    const float cell = settings.cellSize, tile = TileCells * cell;
    // A tile is built with a rim of its neighbours' ground, so that erosion and regions near the
    // seam take account of what lies beyond it. Radius 0.5 and cells of 0.2 give 3 cells and a
    // border of 6.
    const int radius = int(std::ceil(settings.agentRadius / cell)), border = radius + 3;
    // Rounded against the walker: with cells 0.25 high, a height of 1.8 needs 8 of them and a
    // climb of 0.4 allows 1.
    const int height = int(std::ceil(settings.agentHeight / settings.cellHeight)), climb = int(settings.agentClimb / settings.cellHeight);
    const Vec3 from{low.x + float(column) * tile - float(border) * cell, low.y, low.z + float(row) * tile - float(border) * cell};
    const Vec3 to{from.x + tile + 2 * float(border) * cell, high.y + settings.agentHeight, from.z + tile + 2 * float(border) * cell};

    rcContext context(false);
    const Heightfield solid(rcAllocHeightfield());
    Need(
        rcCreateHeightfield(&context, *solid, TileCells + 2 * border, TileCells + 2 * border, Of(from), Of(to), cell, settings.cellHeight));
    // The least upward part of a walkable triangle's normal. For 45 degrees that is about 0.707,
    // so a triangle wound to face down fails.
    const float steepest = exact::Cos(settings.maxSlope * Pi / 180);
    for (const Triangle& t : ground) {
        const auto outside = [&](float a, float b, float c, float least, float most) {
            return (a < least && b < least && c < least) || (a > most && b > most && c > most);
        };
        if (outside(t.a.x, t.b.x, t.c.x, from.x, to.x) || outside(t.a.z, t.b.z, t.c.z, from.z, to.z)) continue;
        const bool level = Normalized(Cross(t.b - t.a, t.c - t.a)).y >= steepest;
        // Steep triangles go in as well: nobody walks on them, but they still take away headroom
        // below.
        rcRasterizeTriangle(&context, Of(t.a), Of(t.b), Of(t.c), level ? RC_WALKABLE_AREA : RC_NULL_AREA, *solid, climb);
    }
    // The order counts: first low steps within `climb` become walkable, then ledges and places
    // without headroom are taken out. The compact heightfield keeps just what is walkable, so this
    // has to come before it.
    rcFilterLowHangingWalkableObstacles(&context, climb, *solid);
    rcFilterLedgeSpans(&context, height, climb, *solid);
    rcFilterWalkableLowHeightSpans(&context, height, *solid);

    const CompactHeightfield open(rcAllocCompactHeightfield());
    Need(rcBuildCompactHeightfield(&context, height, climb, *solid, *open));
    // `foot` is lowered by the walker's height because it is the floor's own height that gets
    // tested: for 1.8, an underside at 1.5 gives -0.3 and closes a floor at 0, while one at 2
    // gives 0.2 and leaves it open.
    for (const auto& [id, o] : obstacles) {
        // Nobody walks under something that hangs lower than he is tall.
        const float foot = o.center.y - o.halfExtents.y - settings.agentHeight, top = o.center.y + o.halfExtents.y;
        if (o.radius > 0) {
            const Vec3 base{o.center.x, foot, o.center.z};
            rcMarkCylinderArea(&context, Of(base), o.radius, top - foot, RC_NULL_AREA, *open);
            continue;
        }
        float corners[4 * 3];
        const float a = o.angle * Pi / 180, sin = exact::Sin(a), cos = exact::Cos(a);
        constexpr Vec2 Signs[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
        for (int i = 0; i < 4; ++i) {
            const float x = Signs[i].x * o.halfExtents.x, z = Signs[i].y * o.halfExtents.z;
            // Turns about the y axis: with halves of 1 and 3 at 90 degrees, corner 1,3 goes to
            // 3,-1.
            corners[i * 3] = o.center.x + x * cos + z * sin;
            corners[i * 3 + 1] = foot;
            corners[i * 3 + 2] = o.center.z - x * sin + z * cos;
        }
        rcMarkConvexPolyArea(&context, corners, 4, foot, top, RC_NULL_AREA, *open);
    }
    // Erosion comes after the obstacles, so that the walker's middle keeps its radius from them as
    // it does from walls. Regions grow from the distance field, which must exist by then; small
    // ones, measured in cells, may be dropped below 8 and merged below 20.
    Need(rcErodeWalkableArea(&context, radius, *open) && rcBuildDistanceField(&context, *open) &&
         rcBuildRegions(&context, *open, border, 8, 20));

    const Contours contours(rcAllocContourSet());
    const PolyMesh polys(rcAllocPolyMesh());
    Need(rcBuildContours(&context, *open, 1.3f, 120, *contours) && rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *polys));
    if (polys->npolys == 0) return {};
    for (int i = 0; i < polys->npolys; ++i) polys->flags[i] = Walkable;

    dtNavMeshCreateParams params{};
    // Declared out here because `params` just borrows its pointers, which must last until
    // dtCreateNavMeshData has copied from them.
    PolyMeshDetail detail;
    // Level ground gives 2 here, as the constructor added 1 above and below, so a real difference
    // beyond 0.1 counts as hilly.
    if (high.y - low.y > 2.1f) {  // hilly ground: polygons alone would cut through it
        detail.reset(rcAllocPolyMeshDetail());
        Need(rcBuildPolyMeshDetail(&context, *polys, *open, cell * 6, settings.cellHeight, *detail));
        params.detailMeshes = detail->meshes;
        params.detailVerts = detail->verts;
        params.detailVertsCount = detail->nverts;
        params.detailTris = detail->tris;
        params.detailTriCount = detail->ntris;
    }
    params.verts = polys->verts;
    params.vertCount = polys->nverts;
    params.polys = polys->polys;
    params.polyAreas = polys->areas;
    params.polyFlags = polys->flags;
    params.polyCount = polys->npolys;
    params.nvp = polys->nvp;
    params.walkableHeight = settings.agentHeight;
    params.walkableRadius = settings.agentRadius;
    params.walkableClimb = settings.agentClimb;
    // RemoveTile finds the tile again under this column and row, and Detour uses them to link it
    // to its neighbours.
    params.tileX = column;
    params.tileY = row;
    dtVcopy(params.bmin, polys->bmin);
    dtVcopy(params.bmax, polys->bmax);
    params.cs = cell;
    params.ch = settings.cellHeight;
    params.buildBvTree = true;
    unsigned char* data = nullptr;
    Tile made;
    Need(dtCreateNavMeshData(&params, &data, &made.size));
    made.data.reset(data);
    return made;
}

// ---- built before ----

namespace {

// Stands in front of the written tiles, which follow as a size and then that many bytes.
// Everything is copied as it lies in memory.
struct WrittenMesh {
    char kind[4] = {'n', 'a', 'v', '1'};
    uint32_t tiles = 0;
    uint64_t origin = 0;
};

}  // namespace

// Shows whether written tiles belong to this ground. Order counts, so the same obstacles added in
// another order give another hash; their ids don't matter.
uint64_t NavMesh::Origin() const {
    uint64_t hash = 14695981039346656037u;
    const auto add = [&hash](std::initializer_list<float> values) {
        // To the millimetre: machines may differ in the last bits of a turned corner.
        for (const float v : values) hash = (hash ^ uint64_t(int64_t(std::round(double(v) * 1000)))) * 1099511628211u;
    };
    const auto addPoint = [&add](Vec3 v) { add({v.x, v.y, v.z}); };
    add({settings.agentRadius, settings.agentHeight, settings.agentClimb, settings.maxSlope, settings.cellSize, settings.cellHeight});
    for (const Triangle& t : ground)
        for (const Vec3 corner : {t.a, t.b, t.c}) addPoint(corner);
    for (const auto& [id, o] : obstacles) {
        addPoint(o.center);
        addPoint(o.halfExtents);
        add({o.angle, o.radius});
    }
    return hash;
}

std::string NavMesh::Write() {
    Refresh();
    WrittenMesh head;
    head.origin = Origin();
    std::string tiles;
    const dtNavMesh& mesh = *detour->mesh;
    for (int i = 0; i < mesh.getMaxTiles(); ++i) {
        const dtMeshTile* tile = mesh.getTile(i);
        if (!tile || !tile->header) continue;
        ++head.tiles;
        tiles.append(reinterpret_cast<const char*>(&tile->dataSize), sizeof tile->dataSize);
        tiles.append(reinterpret_cast<const char*>(tile->data), size_t(tile->dataSize));
    }
    return std::string(reinterpret_cast<const char*>(&head), sizeof head) + tiles;
}

// The same obstacles must be in place before the call, or the origin differs. In that case the
// mesh and its marks stay as they were.
bool NavMesh::Read(std::string_view bytes) {
    const auto take = [&bytes](void* to, size_t size) {
        if (bytes.size() < size) return false;
        std::memcpy(to, bytes.data(), size);
        bytes.remove_prefix(size);
        return true;
    };
    WrittenMesh head;
    const WrittenMesh wanted;
    if (!take(&head, sizeof head) || std::memcmp(head.kind, wanted.kind, sizeof head.kind) != 0 || head.origin != Origin()) return false;
    // Whatever goes wrong from here on, all of it is built anew.
    std::fill(stale.begin(), stale.end(), uint8_t(1));
    anyStale = true;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) RemoveTile(column, row);
    for (uint32_t i = 0; i < head.tiles; ++i) {
        int size = 0;
        // Checked before allocating, so that a broken size neither asks for memory nor reads past
        // the end.
        if (!take(&size, sizeof size) || size <= 0 || size_t(size) > bytes.size()) return false;
        // Comes from dtAlloc because the mesh, once it has taken the tile, gives it back with
        // dtFree.
        auto* data = static_cast<unsigned char*>(dtAlloc(size_t(size), DT_ALLOC_PERM));
        take(data, size_t(size));
        if (dtStatusSucceed(detour->mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) continue;
        dtFree(data);
        return false;
    }
    // Reached once the counted tiles are in; places without one count as built and stay empty. An
    // earlier return leaves the marks set, and Refresh then clears away what was added.
    std::fill(stale.begin(), stale.end(), uint8_t(0));
    anyStale = false;
    return true;
}

// ---- questions ----

bool NavMesh::FindPath(Vec3 from, Vec3 to, NavPath& path) {
    Refresh();
    path.status = NavPathStatus::Invalid;
    path.corners.clear();
    Vec3 start, end;
    // Ends may lie up to 1 beside the mesh and a walker's height above or below it.
    const dtPolyRef first = detour->PolyAt(from, Step, settings.agentHeight, start),
                    last = detour->PolyAt(to, Step, settings.agentHeight, end);
    if (!first || !last) return false;
    int count = 0;
    const dtStatus found = detour->query->findPath(first, last, Of(start), Of(end), &detour->filter, detour->polys, &count, MostCorners);
    if (dtStatusFailed(found) || count == 0) return false;
    // If the goal can't be reached, Detour's chain ends at the polygon it found nearest to it. The
    // path then leads to that polygon's closest point to the goal.
    const bool whole = detour->polys[count - 1] == last;
    if (!whole) detour->query->closestPointOnPoly(detour->polys[count - 1], Of(Vec3(end)), &end.x, nullptr);
    int corners = 0;
    detour->query->findStraightPath(Of(start), Of(end), detour->polys, count, detour->corners, nullptr, nullptr, &corners, MostCorners);
    for (int i = 0; i < corners; ++i) path.corners.push_back(From(&detour->corners[i * 3]));
    path.status = whole ? NavPathStatus::Complete : NavPathStatus::Partial;
    return true;
}

bool NavMesh::FindNearest(Vec3 point, float range, NavHit& hit) {
    Refresh();
    // Far outside, the nearest point is as good as that of the rim: the library walks over every tile between.
    const Vec3 at{Clamp(point.x, low.x - 1, high.x + 1), Clamp(point.y, low.y - 1, high.y + 1), Clamp(point.z, low.z - 1, high.z + 1)};
    const float size = std::max(high.x - low.x, high.z - low.z) + 2, most = std::min(range, size);
    // Two tries at most, a small box and then the full reach: a range of 50 on a mesh of size 30
    // gives 2 and 30. In the first box a hit 2.5 away doesn't settle it, as something 2.1 away may
    // lie outside.
    for (float reach = std::min(Step * 2, most);; reach = most) {
        Vec3 on;
        if (detour->PolyAt(at, reach, std::max(reach, high.y - low.y), on)) {
            // Measured from the point asked for, not the clamped one, so that a point far outside
            // can still fail the range.
            const float distance = Length(on - point);
            // What lies in a corner of the box may be further than something outside it.
            if (reach >= most || distance <= reach) {
                if (distance > range) return false;
                hit = {on, {0, 1, 0}, distance};
                return true;
            }
        }
        if (reach >= most) return false;
    }
}

bool NavMesh::FindClosestEdge(Vec3 point, NavHit& hit) {
    Refresh();
    Vec3 on;
    const dtPolyRef poly = detour->PolyAt(point, Step, settings.agentHeight, on);
    if (!poly) return false;
    const float most = std::max(high.x - low.x, high.z - low.z);
    float distance = 0;
    Vec3 position, normal;
    if (dtStatusFailed(detour->query->findDistanceToWall(poly, Of(on), most, &detour->filter, &distance, &position.x, &normal.x)))
        return false;
    // The search gives back its full radius when it has met no wall.
    if (distance >= most) return false;
    // On the edge itself there is no direction from wall to point, so the polygon has to supply
    // it.
    if (distance < 0.001f) normal = detour->InwardNormal(poly, on);
    hit = {position, Normalized(normal * Vec3{1, 0, 1}), distance};
    return true;
}

bool NavMesh::Raycast(Vec3 from, Vec3 to, NavHit& hit) {
    Refresh();
    Vec3 start;
    const dtPolyRef poly = detour->PolyAt(from, Step, settings.agentHeight, start);
    if (!poly) {
        // Off the mesh the ray counts as blocked before it begins: distance 0 and no direction.
        hit = {from, {}, 0};
        return true;
    }
    float share = 0;
    Vec3 normal;
    int count = 0;
    detour->query->raycast(poly, Of(start), Of(to), &detour->filter, &share, &normal.x, detour->polys, &count, MostCorners);
    // Detour gives FLT_MAX when nothing is in the way. A share of 0.3 on a way of 10 stops after
    // 3.
    const bool blocked = share <= 1;
    const Vec3 way = to - start;
    if (Dot(normal, way) > 0) normal = -normal;
    const Vec3 end = blocked ? start + way * share : to;
    hit = {end, blocked ? normal : Vec3(), Length(end - start)};
    return blocked;
}

}  // namespace engine
