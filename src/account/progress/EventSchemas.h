#pragma once

#include "core/Game.h"
#include "engine/base/List.h"

namespace game {

struct SpecialGrowRewardSchemaUtil {
    /// Those that run now and ran already when the team was made.
    static List<int32_t> GetSpecialGrowRewardTypesInProgress(int64_t teamCreatedAt, int64_t serverTick);
};
struct JumpingEventSchemaUtil {
    static List<int32_t> GetJumpingEventTypesInProgress(int64_t serverTick);
};

}  // namespace game
