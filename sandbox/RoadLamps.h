#pragma once

#include "sandbox/Sandbox.h"

namespace game {

/// The lamps that the story is about. Clients tell the story; which lamps are lit the servers have counted themselves.
/// Only servers for strangers ask: a builder's scripts tell the story without its battles (`road 8`).
struct RoadLamps {
    /// Those of a quest, and of all before it on its road.
    static bool AreLit(const Caller& caller, int32_t questId);
    /// All that stand before this one on its road. Of what lies beside the road anybody may begin.
    static bool IsReached(const Caller& caller, int32_t pointUid);
};

}  // namespace game
