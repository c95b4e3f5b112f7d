#pragma once

#include "core/Game.h"
#include "engine/base/List.h"

namespace engine {
struct Member;
struct RecordType;
}  // namespace engine

namespace game {

/// Parts of rows that rules and pages read without asking whether they are there. Files may leave them out.
struct NeededParts {
    /// Those that this very record lacks.
    static List<const Member*> LackingIn(const RecordType& type, const void* record);
    /// Whatever lacks one gets it as new rows have it: a price of nothing, a table without levels.
    static void Complete(const RecordType& type, void* record);
};

}  // namespace game
