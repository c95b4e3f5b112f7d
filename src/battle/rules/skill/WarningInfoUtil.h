#pragma once

#include <vector>

#include "battle/rules/skill/ActionArg.h"

namespace engine {
class World;
}

namespace game {

class IActor;

/// Who shows marks now, in the order in which they began: few of all who fight.
struct WarningMarks {
    explicit WarningMarks(World&) {}
    std::vector<Ref<IActor>> owners;
};

/// Where the marks on the ground are that warn of a blow.
struct WarningInfoUtil {
    static bool IsCollide(const WarningInfo& warning, Vec3 actorPos, float actorRadius);
    static Vec3 GetCenterPoint(const WarningInfo& warning);
    /// The shortest way out for somebody who stands there: from the middle of a circle, to the side of a line.
    static Vec3 WayOut(const WarningInfo& warning, Vec3 from);
    /// The first mark of somebody's enemies that covers him there. One of them may be left out.
    static const WarningInfo* FindDanger(const IActor& actor, Vec3 position, const IActor* butOf = nullptr);
};

}  // namespace game
