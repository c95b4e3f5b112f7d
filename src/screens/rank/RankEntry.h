#pragma once

#include <cstdint>

namespace game {

/// What every panel about somebody's place in a ranking answers its layout. The conditions have the same names in each of them.
template <class Condition>
bool HoldsForEntry(Condition condition, int32_t rank, bool isOwn) {
    switch (condition) {
        case Condition::Always:
            return true;
        case Condition::HasRank:
            return rank > 0;
        case Condition::HasNotRank:
            return rank < 1;
        case Condition::IsMyEntryInfo:
            return isOwn;
        case Condition::IsNotMyEntryInfo:
            return !isOwn;
        default:
            return false;
    }
}

}  // namespace game
