/*
 * Keeps an obstacle on the walkable ground for as long as its object is enabled, and tells
 * listeners through Raised when it goes up or down. _obstacle ties the two switches together:
 * OnEnable() adds only when it is 0, and OnDisable() sets it back to 0.
 */
#include "battle/rules/stage/Blocker.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/mind/Ground.h"
#include "battle/rules/mind/PathFinder.h"
#include "battle/rules/stage/StagePart.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(Blocker, deactivateOnAwake)

std::vector<Vec3> Blocker::Panes() const {
    constexpr float Border = 1.5f, Width = 2.25f;
    // At a scale of 10, 7 are left between the borders, room for 3 panes, at 2.25, 0 and -2.25
    // from the middle. A narrow one still gets 1.
    const int count = std::max(1, int(std::floor((Object().LocalScale().x - 2 * Border) / Width)));
    const Vec3 right = Rotate(Object().Rotation(), {1, 0, 0});
    std::vector<Vec3> panes;
    for (int i = 0; i < count; ++i) panes.push_back(Object().Position() + right * ((float(count - 1) / 2 - float(i)) * Width));
    return panes;
}

void Blocker::OnCreate() {
    StagePart<Blocker>::AddAll(*this);
    if (deactivateOnAwake) Object().SetActive(false);
}

void Blocker::OnEnable() {
    constexpr float Above = 0.1f, High = 2, Thin = 0.25f;
    Vec3 place = Object().Position();
    place.y = PathFinder::GetBottomHeight(place) + Above;
    Object().SetPosition(place);
    if (NavMesh* ground = Ground::Mesh(); ground && !_obstacle) {
        const Vec3 across = Rotate(Object().Rotation(), {0, 0, 1});
        _obstacle = ground->AddObstacle({.center = place,
                                         .halfExtents = {Object().LocalScale().x / 2, High, Thin},
                                         .angle = std::atan2(across.x, across.z) * 180 / Pi});
    }
    Raised(true);
}
void Blocker::OnDisable() {
    // Without a mesh there is nothing to take it from, but the id is forgotten all the same.
    if (NavMesh* ground = _obstacle ? Ground::Mesh() : nullptr) ground->RemoveObstacle(_obstacle);
    _obstacle = 0;
    Raised(false);
}

}  // namespace game
