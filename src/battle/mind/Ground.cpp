#include "battle/mind/Ground.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"

namespace game {

RECORD_IN(Ground, Obstacle, center, size, angle, radius)
MEMBERS(Ground, extents, obstacles)

static NavMesh* current = nullptr;
NavMesh* Ground::Mesh() { return current; }

void Ground::OnEnable() {
    const Vec3 c = Object().Position(), e = extents;
    const Vec3 a = c + Vec3{-e.x, 0, -e.z}, b = c + Vec3{e.x, 0, -e.z}, d = c + Vec3{-e.x, 0, e.z}, f = c + Vec3{e.x, 0, e.z};
    mesh = std::make_unique<NavMesh>(std::vector<NavMesh::Triangle>{{a, d, b}, {b, d, f}});
    for (const Obstacle& obstacle : obstacles) mesh->AddObstacle({obstacle.center, obstacle.size * 0.5f, obstacle.angle, obstacle.radius});
    current = mesh.get();
}
void Ground::OnDisable() {
    if (current == mesh.get()) current = nullptr;
    mesh = nullptr;
}

}  // namespace game
