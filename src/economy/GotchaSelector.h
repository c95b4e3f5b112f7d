#pragma once

#include "data/CommonRecords.h"

namespace game {

class MersenneTwister;

/// Draws by weight. Servers and clients that begin with the same generator draw the same.
class GotchaSelector {
public:
    /// An index, each as likely as its weight; what is below 0 counts as 0. One number is always taken. -1 when there is no weight at all.
    static int32_t SelectIndex(MersenneTwister& random, const List<int32_t>& chances);
    /// One of the pairs, by `y`. `totalChance` may be known already; -1: it isn't. Null when there is nothing to draw.
    static const Tuple2* SelectTuple(MersenneTwister& random, const List<Ptr<Tuple2>>& tuples, int32_t totalChance = -1);
    /// Different ones, drawn one after the other.
    static List<int32_t> SelectIndices(MersenneTwister& random, const List<int32_t>& chances, int32_t selectNum);
};

}  // namespace game
