/*
 * Turns the objectives reached in a stage into a grade, by comparing their bits with those of
 * victory and of all rows.
 */
#include "account/modes/ClearGrade.h"

#include "data/StageRecords.h"

namespace game {

int32_t ClearGrade::GetPerfectRank(const StageData& stage) {
    uint32_t all = 0;
    for (size_t i = 0; i < stage.rankObjectives.size(); ++i) all |= 1u << (i & 31);
    return int32_t(all);
}

ClearGrade::Grade ClearGrade::Of(const StageData& stage, int32_t rank) {
    if (IsPerfect(stage, rank)) return SS;
    // With victory in the first of three rows, 1 gives A, 3 gives S, 7 gives SS and 6 gives
    // `NoRank`. Once victory's bit is there, a larger number means that something else was reached
    // too.
    int32_t victory = 0;
    for (size_t i = 0; i < stage.rankObjectives.size(); ++i)
        if (stage.rankObjectives[i]->condition == int32_t(GameObjectiveConditionType::StageVictory)) victory = int32_t(1u << (i & 31));
    return (rank & victory) != victory ? NoRank : rank > victory ? S : A;
}

}  // namespace game
