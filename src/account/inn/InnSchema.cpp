/*
 * Keeps count of what was done with a guest, in a flat list of number pairs: kind and count first,
 * then the second of the last time. Counts aren't cleared when a period ends. CalcInteractionCnt
 * compares periods when it reads, and CountInteraction writes the result back. Limits and waiting
 * times come from the balance data, not from the saved relation.
 */
#include "account/inn/InnRelationSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/InnRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"

namespace game {

using Util = InnRelationSchemaUtil;

Ptr<InnRelationSchema> InnSchema::FindRelation(int32_t race) const { return FindRecord(relations, &InnRelationSchema::race, race); }

int64_t InnRelationSchema::GetInteractionValue(int32_t interType) const {
    // Steps by pairs, and the bound keeps a lone number at the end from being read as one.
    for (size_t i = 0; i + 2 <= inters.size(); i += 2)
        if (Util::GetTypeFromHighInt(inters[i]) == interType) return Util::MakeInteractionValue(inters[i], inters[i + 1]);
    return 0;
}
int64_t InnRelationSchema::GetLastInteractionTime(int32_t interType) const {
    // 0 for a kind that was never used, which lies so far back that no ordinary delay still runs.
    return Util::GetLastTimeSec(GetInteractionValue(interType)) * 1000;
}

int32_t InnRelationSchema::CalcInteractionCnt(int32_t interType, int64_t now) const {
    const InnBalanceData* inn = BalanceManager::GetInnBalanceData();
    const int64_t value = GetInteractionValue(interType);
    if (!inn || value == 0) return 0;
    const auto periodOf = [inn](int64_t tick) { return PlanSchemaUtil::GetPeriodStart(inn->interactionCntResetPlan, tick); };
    // A count from an earlier period is worth 0, though the list still holds it.
    return periodOf(Util::GetLastTimeSec(value) * 1000) < periodOf(now) ? 0 : Util::GetCnt(value);
}
void InnRelationSchema::CountInteraction(int32_t interType, int64_t now) {
    // The old pair must be read before it is overwritten, as its time decides whether the count
    // goes on or starts at 1. The third time of kind 2 gives 2 * 65536 + 3 = 131075.
    const int32_t high = Util::MakeHighInt(interType, CalcInteractionCnt(interType, now) + 1), low = Util::MakeLowInt(now / 1000);
    for (size_t i = 0; i + 2 <= inters.size(); i += 2) {
        if (Util::GetTypeFromHighInt(inters[i]) != interType) continue;
        inters[i] = high;
        inters[i + 1] = low;
        return;
    }
    inters.push_back(high);
    inters.push_back(low);
}

static const InnInteractionData* Rules(int32_t race, int32_t interType) {
    const InnBalanceData* inn = BalanceManager::GetInnBalanceData();
    const InnRelationData* relation = inn ? inn->FindRelationData(race) : nullptr;
    return relation ? FindRecord(relation->interactionDatas, &InnInteractionData::type, interType).get() : nullptr;
}
bool InnRelationSchema::IsInteractionCntMax(int32_t interType, int64_t now) const {
    const InnInteractionData* rules = Rules(race, interType);
    // Without rules the way is closed, while -1 means there is no limit.
    return !rules || (rules->maxCnt != -1 && CalcInteractionCnt(interType, now) >= rules->maxCnt);
}
bool InnRelationSchema::IsInteractionInWaitTime(int32_t interType, int64_t now) const {
    const InnInteractionData* rules = Rules(race, interType);
    // The stored time has lost its milliseconds: after a use at 10900 with a delay of 5000 the
    // wait ends at 15000, not at 15900.
    return rules && now < GetLastInteractionTime(interType) + rules->delay;
}
bool InnRelationSchema::IsOpen() const {
    const InnBalanceData* inn = BalanceManager::GetInnBalanceData();
    return inn && inn->FindRelationData(race);
}

}  // namespace game
