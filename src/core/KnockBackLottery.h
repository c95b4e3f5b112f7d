#pragma once

#include "core/RandomGenerator.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"

namespace game {

/// Draws from weighted entries so that streaks are rare: what was drawn is knocked back, and recovers with every further
/// draw. Over many draws each entry comes as often as its weight says.
class KnockBackLottery {
public:
    /// Modifiers of entries that are all fresh.
    static List<float> GenerateModTable(int numPartitions);
    /// Modifiers between 0.25 and 0.75, as after some draws.
    static List<float> GenerateModTable(int numPartitions, RandomGenerator& generator);

    /// The drawn place on the plain scale of weights, from 0 up to their sum; the caller finds its entry there.
    ///
    /// `tableValueAt` gives each entry's weight, or with `srcIsIncremental` the sum up to and with it. The caller keeps
    /// `modTable` between draws; one that doesn't fit the entries is made anew. Throws when there is nothing to draw.
    static float Oracle(bool srcIsIncremental, int srcCount, const Func<float(int)>& tableValueAt, List<float>& modTable, float modScale,
                        RandomGenerator& generator);

    /// The float whose bits, read as a number, lie `step` further.
    static float FloatStepping(float value, int step);
};

}  // namespace game
