/*
 * Reads a stage rank, a set of bits with one for each objective, and turns it into a grade, a
 * letter or a count.
 */
#include "account/modes/StageRank.h"

#include <bit>

namespace game {

int32_t StageRank::GetPerfectRank(const StageData& stage) {
    uint32_t rank = 0;
    // Three objectives give binary 111, which is 7. The remainder keeps the shift below 32, since
    // a wider one is undefined.
    for (size_t i = 0; i < stage.rankObjectives.size(); ++i) rank |= 1u << i % 32;
    return int32_t(rank);
}

ClearGradeType StageRank::GetClearGrade(const StageData& stage, int32_t rank) {
    // Comes first, so that a stage whose sole objective is victory gives SS and not A.
    if (rank == GetPerfectRank(stage)) return ClearGradeType::SS;
    uint32_t victory = 0;
    for (size_t i = 0; i < stage.rankObjectives.size(); ++i)
        if (stage.rankObjectives[i]->condition == int32_t(GameObjectiveConditionType::StageVictory)) victory = 1u << i % 32;
    if (!(uint32_t(rank) & victory)) return ClearGradeType::NoRank;
    // The victory bit is known to be set here, so a greater value means that another bit is set
    // too. With victory as bit 0 of three, 1 gives A, 3 gives S, 7 gives SS, and 6 gives no rank.
    return uint32_t(rank) > victory ? ClearGradeType::S : ClearGradeType::A;
}

String StageRank::GetGradeLetter(const StageData& stage, int32_t rank) {
    // Indexed by the grade's value, so the letters must keep the order of ClearGradeType.
    constexpr const char* Letters[] = {"", "A", "S", "SS"};
    return Letters[int32_t(GetClearGrade(stage, rank))];
}

int32_t StageRank::CountReached(const StageData& stage, int32_t rank) {
    // Bits that belong to none of the stage's objectives are masked out before counting.
    return std::popcount(uint32_t(rank) & uint32_t(GetPerfectRank(stage)));
}

}  // namespace game
