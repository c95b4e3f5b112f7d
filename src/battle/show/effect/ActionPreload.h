#pragma once

#include "engine/base/Dict.h"
#include "engine/base/List.h"

namespace game {

/// Gets ready what the actions of fighters look and sound like: read in the middle of a fight, it would hold the picture up.
class ActionPreload {
public:
    void Add(int32_t raceType, int32_t costumeType);
    /// How many of which race one of a race may have at once.
    static Dict<int32_t, int32_t> SummonsOf(int32_t raceType, int32_t costumeType);

private:
    List<int64_t> _known;            // race and costume
    Dict<String, int32_t> _effects;  // how many of each there are
};

}  // namespace game
