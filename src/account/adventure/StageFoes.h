#pragma once

#include "engine/base/Dict.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace game {

struct KillDesc;
struct StageData;

/// Whom one meets on a stage.
struct StageFoes {
    /// How many of which race one of a race may have called to him at once.
    static Dict<int32_t, int32_t> SummonsOf(int32_t raceType);
    /// What can be true of a list of those who have fallen there.
    static List<Ptr<KillDesc>> Credible(const StageData& stage, const List<Ptr<KillDesc>>& kills);
};

}  // namespace game
