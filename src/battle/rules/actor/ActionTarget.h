#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Ref.h"

namespace game {

class IActor;

enum class ActionTargetType : int32_t { None, Actor, Position, Direction, Editor };

/// What an action is aimed at: somebody, a spot, or a direction. A value: whoever keeps one has a copy.
struct ActionTarget {
    ActionTargetType type = ActionTargetType::None;
    Ref<IActor> target;       // for a direction: at whom it was aimed
    std::optional<Vec3> vec;  // the position or the direction

    explicit operator bool() const { return type != ActionTargetType::None; }
};

enum class MoveType : int32_t { None, Normal, Formation, Follow, DeadReckoning };
enum class MoveResult : int32_t { Success, Fail, Arrived };
enum class NullMoveType : int32_t { Normal, Rush, Shove };

}  // namespace game
