/*
 * Answers look-ups in the inn tables. GetDialogGrade finds a race's relation row, places closeness
 * as a percentage of its target among closenessGradeCut, and lets one random draw choose between
 * the two grades of that band. GetInteractionEventOrder reads the same cuts, so both need them in
 * ascending order.
 */
#include "core/MersenneTwister.h"
#include "data/InnRecords.h"
#include "data/Rows.h"

namespace game {

const RozoSupportData* RozoSupportBalanceData::FindRozoSupportData(int32_t type) const {
    return FindRow(supportDatas, &RozoSupportData::supportType, type);
}
const RozoSupportAccumBonusRewardData* RozoSupportData::FindAccumBonusRewardDataByApplyCnt(int32_t applyCnt) const {
    return FindRow(accumBonusRewardDatas, &RozoSupportAccumBonusRewardData::accumCnt, applyCnt);
}
const RozoSupportAccumBonusRewardData* RozoSupportData::FindNextAccumBonusRewardDataByApplyCnt(int32_t applyCnt) const {
    // The first step strictly above applyCnt wins, so the list must ascend by accumCnt for this to
    // be the nearest one.
    for (const Ptr<RozoSupportAccumBonusRewardData>& step : accumBonusRewardDatas)
        if (step && step->accumCnt > applyCnt) return step.get();
    return nullptr;
}

const InnRelationData* InnBalanceData::FindRelationData(int32_t race) const { return FindRow(relationDatas, &InnRelationData::race, race); }
int32_t InnBalanceData::GetDialogGrade(int32_t race, int32_t closeness, MersenneTwister& random) const {
    // Drawn before the row is looked up, so a call uses up one number even when it returns 0.
    const int32_t drawn = random.Next(1, 100);
    const InnRelationData* relation = FindRelationData(race);
    const int32_t target = relation ? relation->targetCloseness : 0;
    const float percent = target > 0 ? float(closeness) / float(target) * 100 : 0;
    size_t band = 0;  // also for a closeness above every cut
    while (band < closenessGradeCut.size() && float(closenessGradeCut[band]) < percent) ++band;
    if (band == closenessGradeCut.size()) band = 0;
    const InnDialogTransitionData* row = RowAt(dialogTransitionDatas, int64_t(band));
    if (!row) return 0;
    const float high = float(closenessGradeCut.ValueAt(int64_t(band))), low = band >= 2 ? float(closenessGradeCut[band - 1]) : 0;
    // In a band from 60 to 100, a percent of 80 and a rate of 40 give a chance of 20.
    const float chance = high > low ? (percent - low) / (high - low) * float(row->nextGradeTransitionRate) : 0;
    return float(drawn) <= chance ? row->nextDialogGrade : row->curDialogGrade;
}
int32_t InnBalanceData::GetInteractionEventOrder(int32_t rate) const {
    // Searches from the top. With cuts 30, 60 and 100, a rate of 60 gives 2, because a cut that is
    // just met counts; below 30 the result is 0.
    for (size_t i = closenessGradeCut.size(); i > 0; --i)
        if (closenessGradeCut[i - 1] <= rate) return int32_t(i);
    return 0;
}

}  // namespace game
