/*
 * Gives the scene its walkable mesh. The enabled Ground registers itself for its world, and Mesh
 * builds the mesh from the colliders below it on the first request, then reads stored data into it
 * if there is some. Later requests get the same mesh until the ground is disabled.
 */
#include "battle/rules/ground/Ground.h"

#include "battle/rules/actor/IStage.h"
#include "core/VantorHelper.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"

namespace game {

MEMBERS(Ground, mesh)

static PerWorld<Ground*> standing;

NavMesh* Ground::Mesh() {
    Ground* const current = *standing;
    if (!current) return nullptr;
    if (!current->_built) {
        current->_built = current->Build();
        // The stored data is optional: without a loader, a name or a result, the mesh just built
        // from the colliders stands by itself.
        if (const auto bytes = load && !current->mesh.empty() ? load(current->mesh) : std::nullopt) current->_built->Read(*bytes);
    }
    return current->_built.get();
}

void Ground::OnEnable() { *standing = this; }
void Ground::OnDisable() {
    // Another ground may have been enabled in the meantime, and its entry must not be wiped out.
    if (*standing == this) *standing = nullptr;
    _built = nullptr;
}

/// The upper side of a box.
static void AddTop(const Shape& box, bool isFlat, std::vector<NavMesh::Triangle>& ground) {
    // The box's own axes are used, so a turned or tilted box gives its true top. With half sizes
    // 2, 1, 3 around the origin, corner(-1, -1) is (-2, 1, -3), or (-2, 0, -3) when flat.
    const auto corner = [&](float x, float z) {
        Vec3 at = box.center + box.x * (box.half.x * x) + box.y * box.half.y + box.z * (box.half.z * z);
        if (isFlat) at.y = 0;
        return at;
    };
    const Vec3 a = corner(-1, -1), b = corner(1, -1), c = corner(-1, 1), d = corner(1, 1);
    // Both triangles share the edge from b to c and run round in the same direction.
    ground.push_back({a, c, b});
    ground.push_back({b, c, d});
}

std::unique_ptr<NavMesh> Ground::Build() const {
    std::vector<Collider*> all;
    Object().GetAllInChildren(all);
    const IStage* stage = GetWorld().Find<IStage>();
    // Without a stage to say otherwise, heights are dropped.
    const bool isFlat = !stage || stage->navMeshHeightType == NavMeshHeightType::AlwaysZero;
    std::vector<NavMesh::Triangle> ground;
    for (const Collider* collider : all)
        if (collider->Object().Layer() == LayerNavMesh) AddTop(collider->GetShape(), isFlat, ground);
    auto mesh = std::make_unique<NavMesh>(std::move(ground));
    // Obstacles are added to a finished mesh, hence a second pass over the same colliders.
    for (const Collider* collider : all) {
        const int layer = collider->Object().Layer();
        if (layer == LayerWall || layer == LayerBackground) mesh->AddObstacle(NavMesh::Obstacle::Of(collider->GetShape()));
    }
    return mesh;
}

}  // namespace game
