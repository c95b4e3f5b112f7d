#pragma once

#include <cstdint>

#include "core/Game.h"

namespace engine {
struct RecordType;
}

namespace game {

struct PlanSchema;
struct PlanTimeRangeSchema;

/// What has its place in the year comes back each year, for as long as anybody plays: festivals with all that belongs to them, and seasons.
///
/// Authors write such times without a year, "14 October", two by two: when it begins, and when it's over. Whoever reads rows finds plain
/// times there: those of the window that runs, or of the next one from the moment on at which it has ended. The rows stay the same objects.
///
/// Seasons that are known by their number for ever, the great bosses' and those of the houses' war, have a row for each, and its times
/// never change. Authors write those of one year; after the last comes the first again, with the next number.
class Almanac {
public:
    /// Brings the rows to that time; costs nothing until something has ended. Whoever reads rows calls it first, again and again: the
    /// client each frame, and when its clock was set; the servers before they do anything. From any thread.
    static void Turn(int64_t now);

    /// The same days one year earlier; {0, 0} for what doesn't come back.
    static PlanTimeRangeSchema WindowBefore(const PlanSchema& plan);

    /// For `BalanceManager`, which has new containers, or none.
    static void Read(const RecordType& type, void* container);
    static void Forget();
};

}  // namespace game
