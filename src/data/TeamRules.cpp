/*
 * Answers look-ups and sums over the balance tables of a team. Country queries go through an index
 * built on demand from the country list and kept until PostProcess drops it, so PostProcess must
 * run again after that list changes. The energy sums build on each other: CalcEnergy takes its cap
 * from CalcMaxEnergy and its level-up gift from CalcEnergyRechargeAmountByLevelUp. Sums run in 64
 * bits and are narrowed at the end through Saturated.
 */
#include <algorithm>
#include <stdexcept>

#include "core/Numbers.h"
#include "data/ExpRecords.h"
#include "data/NamePolicyUtil.h"
#include "data/PvpRecords.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"

namespace game {

// Holds bare pointers into countryDatas, which keeps the ownership, so the index must not outlive
// those records.
struct CountryIndex {
    Dict<int32_t, List<const CountryData*>> byContinent;
    Dict<String, const CountryData*> byCode;
};

const CountryIndex& TeamBalanceData::Index() const {
    return index.Get([this] {
        List<const CountryData*> sorted;
        for (const Ptr<CountryData>& country : countryDatas)
            if (country) sorted.push_back(country.get());
        const auto folded = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
        // Only ASCII letters are folded. Bytes are compared unsigned, so that the bytes of
        // accented or non-Latin UTF-8 names sort after ASCII even where char is signed.
        Sort(sorted, [&](const CountryData* a, const CountryData* b) {
            return std::lexicographical_compare(a->name.begin(), a->name.end(), b->name.begin(), b->name.end(),
                                                [&](char x, char y) { return uint8_t(folded(x)) < uint8_t(folded(y)); });
        });
        CountryIndex made;
        for (const CountryData* country : sorted) {
            // Filling in sorted order leaves each continent's list sorted by name without a sort
            // of its own.
            made.byContinent[int32_t(country->continent)].push_back(country);
            if (!made.byCode.Add(country->code, country)) throw std::runtime_error("two countries with the code " + country->code);
        }
        return made;
    });
}
void TeamBalanceData::PostProcess() {
    index.Drop();
    // Building at once makes a duplicate code throw here and not at some later look-up.
    Index();
}

const List<const CountryData*>* TeamBalanceData::GetCountryDatasByContinent(ContinentType continent) const {
    return Index().byContinent.Find(int32_t(continent));
}
const CountryData* TeamBalanceData::GetCountryDataByCode(std::string_view code) const {
    const auto& byCode = Index().byCode;
    const CountryData* country = byCode.ValueOf(code);
    // Still null when the table has no "NIL" row either.
    return country ? country : byCode.ValueOf("NIL");
}

int32_t TeamBalanceData::CalcMaxExp(int32_t teamLevel) const { return expTableData ? expTableData->CalcMaxExp(teamLevel) : 0; }
int32_t TeamBalanceData::CalcMaxEnergy(int32_t teamLevel) const {
    // Level 1 has the bare base: with base 50 and 2 per level, level 10 gives 50 + 2 * 9 = 68,
    // unless the limit is lower.
    return Saturated(std::min<int64_t>(maxEnergyLimit, maxEnergyBase + int64_t(maxEnergyIncPerLevel) * (int64_t(teamLevel) - 1)));
}

int32_t TeamBalanceData::CalcEnergyRechargeAmountByLevelUp(int32_t from, int32_t to) const {
    const Tuple2* last = RowNear(energyRechargeAmountByLevelUp, INT32_MAX);
    if (!last) return 0;
    int64_t sum = 0;
    // Walks the levels gained, from + 1 to `to`, one row at a time; rows must ascend by x, as the
    // first that reaches the level is taken. With rows (10, 5) and (20, 8), going from 8 to 12
    // gives 2 * 5 + 2 * 8 = 26.
    for (int64_t level = int64_t(from) + 1; level <= to;) {
        const auto row = std::find_if(energyRechargeAmountByLevelUp.begin(), energyRechargeAmountByLevelUp.end(),
                                      [&](const Ptr<Tuple2>& pair) { return pair && pair->x >= level; });
        // One row serves all levels up to its own; beyond the last, and for rows of 0, the last one's amount holds.
        const Tuple2* found = row == energyRechargeAmountByLevelUp.end() ? nullptr : row->get();
        const int64_t until = found ? std::min<int64_t>(to, found->x) : to;
        sum += (until - level + 1) * (found && found->y != 0 ? found->y : last->y);
        level = until + 1;
    }
    return Saturated(sum);
}

TeamBalanceData::CalcEnergyResult TeamBalanceData::CalcEnergy(int32_t oldLevel, int32_t curLevel, int32_t energy, int64_t lastEnergyTime,
                                                              int64_t currentServerTick, int32_t incEnergy, bool incFirst) const {
    const int64_t cap = CalcMaxEnergy(curLevel);
    // The order matters near the cap. With cap 100, energy 95, increment 10 and 8 periods passed,
    // incFirst starts at 105 and recharges nothing; otherwise time fills up to 100 and the
    // increment makes 110.
    const int64_t before = int64_t(energy) + (incFirst ? incEnergy : 0);
    int64_t recharged = before, last = lastEnergyTime;
    if (before < cap && rechargeEnergyTime > 0) {
        // Server time can jump back when clocks are set; energy is never taken away for it.
        const int64_t periods = std::max<int64_t>(0, currentServerTick - lastEnergyTime) / rechargeEnergyTime;
        recharged = std::min(cap, before + std::min(periods, cap - before));
        // Moves by whole periods only, so the started one isn't lost: at 300 per period, 750
        // elapsed gives 2 points and carries 150 over.
        last += periods * rechargeEnergyTime;
    }
    const int64_t increased = recharged + (incFirst ? 0 : incEnergy);
    const int32_t byLevelUp = curLevel > oldLevel ? CalcEnergyRechargeAmountByLevelUp(oldLevel, curLevel) : 0;
    const int64_t result = increased + byLevelUp;
    // Who spends from a full bar waits a whole period from now on.
    if (recharged >= cap && result < cap) last = currentServerTick;
    return {Saturated(result), last, Saturated(recharged - before), incEnergy, byLevelUp};
}

int32_t TeamBalanceData::CalcMaxFriendNum(int32_t teamLevel) const {
    // The division drops the remainder: with a span of 5, levels 1 to 5 add nothing and level 6 is
    // the first step.
    const int64_t steps = maxFriendIncLevelSpan > 0 ? (int64_t(teamLevel) - 1) / maxFriendIncLevelSpan : 0;
    return Saturated(std::min<int64_t>(maxFriendLimit, maxFriendBase + maxFriendIncLevelAmt * steps));
}

int32_t TeamBalanceData::GetMaxGameResourcePointAmount(GameResourceType type) const {
    const TeamPointMaxAmountData* row = FindRow(pointMaxAmountDatas, &TeamPointMaxAmountData::pointType, type);
    return row ? row->maxAmount : INT32_MAX;
}
const TeamCampData* TeamBalanceData::GetTeamCampData(int64_t timestamp) const {
    // The end is exclusive, so camps can follow each other without a gap; where they overlap, the
    // first in the list wins.
    for (const Ptr<TeamCampData>& camp : teamCampDatas)
        if (camp && camp->startTime <= timestamp && timestamp < camp->endTime) return camp.get();
    return nullptr;
}
Tuple2 TeamBalanceData::GetTeamNameLengthRange(NamePolicy policy) const {
    // x is the minimum and y the maximum; every policy but Wide gets the narrow range.
    return policy == NamePolicy::Wide ? Tuple2{minTeamNameLengthWide, maxTeamNameLengthWide}
                                      : Tuple2{minTeamNameLengthNarrow, maxTeamNameLengthNarrow};
}

const TeamGeneratorDegreeData* TeamGeneratorBalanceData::GetDegreeData(int32_t degree) const { return RowNear(degreeDatas, degree); }

}  // namespace game
