/*
 * Gives a stage its weight by its id. The kind of stage is asked first and picks a table or a
 * constant; within a table, the first range that holds the id decides.
 */
#include "account/adventure/AdventureCoreUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"

namespace game {

float SuggestedTeamBattlePowerCalculator::GetWeightByStageType(int32_t stageId, int32_t) {
    using Stages = AdventureCoreUtil;
    const struct {
        int32_t first, last;
        float weight;
    } main[] = {{101010, 101010, 0.4f}, {101020, 101020, 0.4f}, {101030, 101030, 0.7f}, {101040, 101040, 0.7f},
                {101050, 101050, 0.7f}, {101060, 101060, 0.7f}, {101070, 101070, 0.7f}, {109010, 109500, 1.3f},
                {110010, 110500, 1.3f}, {111010, 111500, 1.3f}, {112010, 159990, 1.3f}},
      side[] = {{20301010, 20301080, 0.95f},
                {20401010, 20401080, 0.82f},
                {20601010, 20601080, 0.9f},
                {20701010, 20701080, 0.83f},
                {20801010, 20801080, 0.87f}};
    // Both ends of a range belong to it. Main stage 101020 gets 0.4, while 102010 lies in no row
    // and gets the 1.05 passed as otherwise.
    const auto weightIn = [stageId](const auto& rows, float otherwise) {
        for (const auto& row : rows)
            if (stageId >= row.first && stageId <= row.last) return row.weight;
        return otherwise;
    };
    // The order matters: a stage that answers to several kinds gets the weight of the first one
    // asked.
    if (Stages::IsMainAreaStage(stageId) || Stages::IsRepeatStage(stageId)) return weightIn(main, 1.05f);
    if (Stages::IsSpecialQuestStage(stageId)) return stageId >= 71000000 && stageId <= 71999999 ? 1.2f : 0.86f;
    if (Stages::IsWakenStage(stageId)) return 3.5f;
    return Stages::IsSubAreaStage(stageId) ? weightIn(side, 1) : 1;
}

}  // namespace game
