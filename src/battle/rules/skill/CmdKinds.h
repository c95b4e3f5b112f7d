#pragma once

#include "battle/rules/actor/ActorCmd.h"

namespace game {

/// All kinds of commands there are, by their order.
struct CmdKinds {
    /// One to be read from what has arrived; null for an order that nobody knows.
    static ActorCmd* Pop(CmdArgType order, IActor* actor);
};

}  // namespace game
