#pragma once

#include "core/Game.h"

namespace game {

struct StageData;

/// How well a stage was played, by the objectives that were reached: a bit for each of its rows.
struct ClearGrade {
    enum Grade : int32_t { NoRank, A, S, SS };
    static Grade Of(const StageData& stage, int32_t rank);
    static int32_t GetPerfectRank(const StageData& stage);
    static bool IsPerfect(const StageData& stage, int32_t rank) { return rank == GetPerfectRank(stage); }
};

}  // namespace game
