#pragma once

#include "data/RankRecords.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "sandbox/Sandbox.h"

namespace game {

/// Whose heroes are asked for most, and who has stood by others most often: ever, and in this month.
struct HireHelp {
    enum Kind { Hired, Helped };
    static void Count(const Caller& caller, Kind kind, int32_t times) { Count(caller, kind, times, caller.Team()._id); }
    static void Count(const Caller& caller, Kind kind, int32_t times, const String& teamId);
    /// The best first, with their places. The road's companies are among them.
    static List<Ptr<RankDataSchema>> Ranking(const Caller& caller, Kind kind, bool isMonthly);
};

}  // namespace game
