#pragma once

#include <optional>

#include "battle/rules/skill/ActionArg.h"

namespace game {

class IActor;

/// Where the marks on the ground are that warn of a blow.
struct WarningInfoUtil {
    static bool IsCollide(const WarningInfo& warning, Vec3 actorPos, float actorRadius);
    static Vec3 GetCenterPoint(const WarningInfo& warning);
    /// The first mark of somebody's enemies that covers him there.
    static const WarningInfo* FindDanger(const IActor& actor, Vec3 position);
};

}  // namespace game
