#pragma once

#include "battle/mind/PathFinder.h"
#include "engine/object/GameObject.h"

namespace game {

struct StageUtil {
    /// On the ground under a point.
    static void SetPosition(GameObject& object, Vec3 position) {
        object.SetPosition({position.x, PathFinder::GetBottomHeight(position), position.z});
    }
};

}  // namespace game
