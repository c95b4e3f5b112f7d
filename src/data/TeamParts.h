#pragma once

#include <utility>
#include <vector>

#include "core/Game.h"
#include "engine/base/Ptr.h"

namespace engine {
struct Member;
struct RecordType;
}  // namespace engine

namespace game {

/// What features keep with a company, each its own record: see TeamPart. Copies share their records, as with the company's others.
class TeamParts {
public:
    /// The place of one kind of record; null: the company has none yet.
    const Ptr<void>* Find(const RecordType& type) const;
    Ptr<void>& Slot(const RecordType& type);

    /// Every part that a feature has declared is a member, after the company's own.
    static RecordType& Declared();
    /// Throws std::logic_error when there is one of that name or type.
    static void Declare(const Member& part);

private:
    std::vector<std::pair<const RecordType*, Ptr<void>>> parts;
};

}  // namespace game
