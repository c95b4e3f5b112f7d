/*
 * Builds the navigation mesh from the colliders under one object: floor tops become triangles,
 * walls and background become obstacles. The work waits until Mesh is first asked, and the result
 * is kept until that Ground is disabled.
 */
#include "battle/mind/Ground.h"

#include "battle/mind/PathFinder.h"
#include "core/VantorHelper.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/physics/Collider.h"

namespace game {

MEMBERS(Ground)

static Ground* current = nullptr;

// Null when no Ground is enabled. The pointer is borrowed and dies with OnDisable, so don't keep
// it.
NavMesh* Ground::Mesh() {
    if (!current) return nullptr;
    if (!current->mesh) current->Build();
    return current->mesh.get();
}

void Ground::OnEnable() { current = this; }
void Ground::OnDisable() {
    // Another Ground may have been enabled in the meantime, and it must stay the current one.
    if (current == this) current = nullptr;
    mesh = nullptr;
}

/// The upper side of a box.
static void AddTop(const Shape& box, bool isFlat, std::vector<NavMesh::Triangle>& ground) {
    const auto corner = [&](float x, float z) {
        Vec3 at = box.center + box.x * (box.half.x * x) + box.y * box.half.y + box.z * (box.half.z * z);
        if (isFlat) at.y = 0;
        return at;
    };
    const Vec3 a = corner(-1, -1), b = corner(1, -1), c = corner(-1, 1), d = corner(1, 1);
    // The two triangles share the edge from b to c and wind the same way.
    ground.push_back({a, c, b});
    ground.push_back({b, c, d});
}

void Ground::Build() {
    std::vector<Collider*> all;
    Object().GetAllInChildren(all);
    const bool isFlat = PathFinder::GetNavMeshHeightType() == NavMeshHeightType::AlwaysZero;
    std::vector<NavMesh::Triangle> ground;
    for (const Collider* collider : all)
        if (collider->Object().Layer() == LayerNavMesh) AddTop(collider->GetShape(), isFlat, ground);
    mesh = std::make_unique<NavMesh>(std::move(ground));
    // A second pass, because obstacles can only be added once the mesh exists, and it takes its
    // triangles when it is made.
    for (const Collider* collider : all) {
        const int layer = collider->Object().Layer();
        if (layer == LayerWall || layer == LayerBackground) mesh->AddObstacle(NavMesh::Obstacle::Of(collider->GetShape()));
    }
}

}  // namespace game
