/*
 * Computes league tiers, point changes, scores and opponents from the balance data, and draws the
 * random parts of survival cycles. Flag battle methods first choose a league by type: an unknown
 * type throws, while a league without data gives zero, false or an empty result. Survival methods
 * read one shared record and fall back to a default one when it's absent. Random choices use the
 * caller's generator, so the order of calls decides the outcome. Bonus states drawn here carry a
 * row index and a seed, from which later calls work out the same buff again.
 */
#include <algorithm>
#include <stdexcept>

#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"

// Flag battles and survival battles: tiers, points, and what is drawn for a cycle.

namespace game {
namespace {

// The static default record lets callers read fields without a null check. It lives as long as the
// program, so references and pointers into it stay valid.
const SurvivalPvpData& SurvivalOf(const StageBalanceData& data) {
    static const SurvivalPvpData none;
    return data.survivalPvpData ? *data.survivalPvpData : none;
}

/// The tier of the first bound above a battle power; 0 when it is above all.
int32_t TierOf(const List<Ptr<Tuple2>>& criterias, int32_t bp) {
    // The first match wins, so the bounds must rise from row to row. The comparison is strict:
    // with bounds 1000 for tier 1 and 2000 for tier 2, a power of 999 gives tier 1, 1000 gives
    // tier 2 and 2000 gives 0.
    for (const Ptr<Tuple2>& row : criterias)
        if (row && row->y > bp) return row->x;
    return 0;
}
Tuple2 TierRange(const List<Ptr<Tuple2>>& criterias) {
    // Only the two end rows are read, so the result spans all tiers only while the list is sorted
    // by tier.
    const Tuple2 *first = RowNear(criterias, 0), *last = RowNear(criterias, INT32_MAX);
    return first && last ? Tuple2{first->x, last->x} : Tuple2();
}

// Returns the change to apply, not the new total. With 30 points a change of -50 becomes -30,
// which leaves exactly zero. The 64-bit type keeps the sum and the negation from overflowing
// before Saturated narrows the result.
int32_t NotBelowZero(int32_t lp, int64_t change) { return Saturated(std::max(change, -int64_t(lp))); }

const List<int32_t>* BuffsOf(const Dict<int32_t, Dict<int32_t, List<int32_t>>>& byCycle, int32_t cycle, int32_t positionType) {
    // A missing cycle and a missing position both end in null, so callers can't tell them apart.
    // The pointer refers into the dictionary and must not outlive it.
    const Dict<int32_t, List<int32_t>>* byPosition = byCycle.Find(cycle);
    return byPosition ? byPosition->Find(positionType) : nullptr;
}

}  // namespace

// ---- flag battles ----

const FlagPvpData* StageBalanceData::FindFlagPvpData(int32_t type) const {
    // The pointer can be null when the league has no data, so callers check it. Only an unknown
    // type throws.
    if (type == int32_t(FlagPvpType::Grand)) return flagPvpGrandData.get();
    if (type == int32_t(FlagPvpType::Normal)) return flagPvpNormalData.get();
    throw std::invalid_argument("there is no league " + std::to_string(type));
}

// The unnamed last parameter has no influence on the tier.
int32_t StageBalanceData::AssignFlagPvpTier(int32_t type, int32_t bp, int32_t) const {
    const FlagPvpData* league = FindFlagPvpData(type);
    return league ? TierOf(league->tierBpCriterias, bp) : 0;
}
Tuple2 StageBalanceData::GetFlagPvpTierRange(int32_t type) const {
    const FlagPvpData* league = FindFlagPvpData(type);
    return league ? TierRange(league->tierBpCriterias) : Tuple2();
}
int32_t StageBalanceData::GetFlagPvpTierBpCriteria(int32_t type, int32_t tier) const {
    const FlagPvpData* league = FindFlagPvpData(type);
    // The sign test comes before the cast, because a negative tier turned into size_t would become
    // a huge number.
    return league && tier >= 0 && size_t(tier) < league->tierBpCriterias.size() ? PairValue(league->tierBpCriterias, tier) : 0;
}

// The change begins at the least amount and moves in a straight line towards the most as the
// opponent's lead grows. With least 10, most 30 and mostDiff 200, a lead of 100 gives 10 + 20 *
// 0.5 = 20, and a lead of 200 or more gives 30. An equal or weaker opponent leaves it at 10.
int32_t StageBalanceData::CalcFlagPvpLp(int32_t type, int32_t myLp, int32_t oppLp, bool isWin, bool isBreakInto) const {
    const FlagPvpData* league = FindFlagPvpData(type);
    if (!league) return 0;
    const FlagPvpData& d = *league;
    struct Change {
        int32_t least, most, mostDiff;
    };
    // Picks one of four sets by break-in and result, so the formula below is the same for wins and
    // losses. Whether a loss subtracts depends on the sign of the amounts in the data.
    const Change by = isBreakInto ? isWin ? Change{d.lpWinMinForBI, d.lpWinMaxForBI, d.lpWinMaxDiffForBI}
                                          : Change{d.lpLoseMinForBI, d.lpLoseMaxForBI, d.lpLoseMaxDiffForBI}
                      : isWin ? Change{d.lpWinMin, d.lpWinMax, d.lpWinMaxDiff}
                                  : Change{d.lpLoseMin, d.lpLoseMax, d.lpLoseMaxDiff};
    int64_t change = by.least;
    if (oppLp > myLp) {
        // A mostDiff of 0 would divide by zero; it counts as the full ratio instead, so any lead
        // gives the most. The difference is taken in 64 bits because two int32_t values can be too
        // far apart for one.
        const float ratio = by.mostDiff == 0 ? 1.0f : std::min(1.0f, float(int64_t(oppLp) - myLp) / float(by.mostDiff));
        change += exact::ToInt(float(int64_t(by.most) - by.least) * ratio);
    }
    return NotBelowZero(myLp, change);
}

// Tiers count from 1 and the list from 0, so tier 1 reads the first entry. The subtraction is done
// in 64 bits so that the smallest int32_t can't overflow.
int32_t StageBalanceData::GetFixedLpCriteria(int32_t type, int32_t tier) const {
    const FlagPvpData* league = FindFlagPvpData(type);
    return league ? league->tierFixedLpCriterias.ValueAt(int64_t(tier) - 1) : 0;
}
int32_t StageBalanceData::GetFixedLpAmount(int32_t type, int32_t tier, int32_t myLp, bool isWin, bool isBreakInto) const {
    const FlagPvpData* league = FindFlagPvpData(type);
    if (!league) return 0;
    const List<int32_t>& amounts = isBreakInto ? isWin ? league->tierFixedLpWinAmountsForBI : league->tierFixedLpLoseAmountsForBI
                                   : isWin     ? league->tierFixedLpWinAmounts
                                               : league->tierFixedLpLoseAmounts;
    // A tier without an amount yields no change. A found amount is still limited, so a fixed loss
    // can't take more points than the player has.
    const int32_t* amount = amounts.At(int64_t(tier) - 1);
    return amount ? NotBelowZero(myLp, *amount) : 0;
}

bool StageBalanceData::CanGetFlagPvpHigherRankReward(int32_t type, int32_t tier, int32_t rank, int32_t total) const {
    const FlagPvpData* league = FindFlagPvpData(type);
    // The search goes on after a row of the right tier that has no matching rank, so several rows
    // may share a tier.
    if (league)
        for (const Ptr<FlagPvpTierRewardData>& row : league->tierRewardDatas)
            if (row->tier == tier && RankRewardData::Find(row->higherRankRewardDatas, rank, total)) return true;
    return false;
}

// ---- survival battles ----

int32_t StageBalanceData::AssignSurvivalPvpTier(int32_t bp) const { return TierOf(SurvivalOf(*this).tierBpCriterias, bp); }
Tuple2 StageBalanceData::GetSurvivalPvpTierRange() const { return TierRange(SurvivalOf(*this).tierBpCriterias); }
// The factor is a percentage: a power of 5000 with factor 120 gives 6000. The product is formed in
// 64 bits, and the division drops the fraction.
int32_t StageBalanceData::CalcSurvivalPvpDefaultScore(int32_t battlePower) const {
    return Saturated(int64_t(battlePower) * SurvivalOf(*this).defaultScoreFactor / 100);
}

// Takes the first row whose score lies strictly above the given one, so rows must rise by
// defaultScore. With rows 1000 for cycle 5 and 2000 for cycle 10, a score of 1000 gives 10; from
// 2000 on, the overall maxCycle applies.
int32_t StageBalanceData::GetMaxSkipableCycle(int32_t defaultScore) const {
    for (const Ptr<SurvivalPvpSkipableCycleData>& row : SurvivalOf(*this).skipableCycleDatas)
        if (row && row->defaultScore > defaultScore) return row->maxCycle;
    return SurvivalOf(*this).maxCycle;
}
int32_t StageBalanceData::GetBonusScoreSkipableCycle(int32_t cycle) const {
    // The bound is inclusive here: with rows ending at cycles 5 and 10, cycle 5 uses the first row
    // and cycle 6 the second. A cycle past the last row earns 0.
    for (const Ptr<SurvivalPvpSkipableCycleData>& row : SurvivalOf(*this).skipableCycleDatas)
        if (row && row->maxCycle >= cycle) return row->bonusScore;
    return 0;
}

int32_t StageBalanceData::GetSurvivalPvpOppHeroScore(int32_t cycle) const {
    const SurvivalPvpData& data = SurvivalOf(*this);
    // Cycles past maxCycle reuse the entry of maxCycle, so the table needs no rows beyond it. A
    // missing entry gives -1, which callers must tell from a real score.
    return data.oppHeroKillScoreDic.ValueOf(std::min(cycle, data.maxCycle), -1);
}
int32_t StageBalanceData::GetSurvivalPvpOppMonsterScore(int32_t cycle) const {
    const SurvivalPvpData& data = SurvivalOf(*this);
    return data.oppMonsterKillScoreDic.ValueOf(std::min(cycle, data.maxCycle), -1);
}
// Up to maxCycle the limit comes from the table, or is -1 without an entry. Later cycles shorten
// it step by step down to a floor. With maxCycle 10, a limit of 60 there, factor 2 and floor 20,
// cycle 15 gives 50 and cycle 40 gives 20.
float StageBalanceData::GetSurvivalPvpTimeLimit(int32_t cycle) const {
    const SurvivalPvpData& data = SurvivalOf(*this);
    if (cycle <= data.maxCycle) return data.timeLimitDic.ValueOf(cycle, -1.0f);
    const float limit = data.timeLimitDic.ValueOf(data.maxCycle) - data.timeLimitDecFactor * float(int64_t(cycle) - data.maxCycle);
    return std::max(limit, data.minTimeLimitForScoreCalc);
}

const SurvivalPvpDegreeData* StageBalanceData::GetSurvivalPvpRandomDegreeData(int32_t cycle, MersenneTwister& random) const {
    const SurvivalPvpData& data = SurvivalOf(*this);
    const List<Ptr<SurvivalPvpDegreeData>>* degrees = data.cycleDegreeDatas.Find(std::min(cycle, data.maxCycle));
    // Both ends of the draw are inclusive, hence the size minus one. An empty list returns null
    // without drawing, so the generator doesn't advance.
    return degrees && !degrees->empty() ? (*degrees)[size_t(random.Next(0, int32_t(degrees->size()) - 1))].get() : nullptr;
}
String StageBalanceData::GetSurvivalPvpRandomCannonLayout(MersenneTwister& random) const {
    const List<String>& layouts = SurvivalOf(*this).cannonLayouts;
    return layouts.empty() ? String() : layouts[size_t(random.Next(0, int32_t(layouts.size()) - 1))];
}

const SurvivalPvpBonusData* StageBalanceData::GetSurvivalPvpBonusData(int32_t idx) const {
    return RowAt(SurvivalOf(*this).bonusDatas, idx);
}

// Rows that share a groupId compete for cycles: inside a group no cycle is used twice, while rows
// of different groups may land on the same one. Each row makes a number of tries drawn from
// numRange, and a try must pass its chance before a cycle is sought. Changing the order of these
// draws changes the states that a given seed produces.
List<Ptr<SurvivalPvpBonusStateSchema>> StageBalanceData::RandomSurvivalPvpBonusStates(MersenneTwister& random) const {
    const List<Ptr<SurvivalPvpBonusData>>& rows = SurvivalOf(*this).bonusDatas;
    Dict<int32_t, List<int32_t>> groups;  // in the order in which their ids first appear
    // Rows without both ranges are left out here, so the loops below can read the ranges
    // unchecked. The index is stored because the state refers to its row by it.
    for (size_t i = 0; i < rows.size(); ++i)
        if (rows[i] && rows[i]->numRange && rows[i]->cycleRange) groups[rows[i]->groupId].push_back(int32_t(i));
    List<Ptr<SurvivalPvpBonusStateSchema>> states = Empty;
    for (const auto& [id, members] : groups) {
        List<int32_t> usedCycles;
        for (const int32_t idx : members) {
            const SurvivalPvpBonusData& row = *rows[size_t(idx)];
            for (int32_t left = random.Next(row.numRange->x, row.numRange->y); left > 0; --left) {
                if (random.Next(100) >= row.chance) continue;  // from 0 to 100: one in 101 fails even at 100
                // The limit keeps a crowded range from looping forever. With cycles 3 to 4 and
                // five successful tries, at most two states result; the others run out of attempts
                // and are dropped.
                for (int attempt = 0; attempt < 10; ++attempt) {
                    const int32_t cycle = random.Next(row.cycleRange->x, row.cycleRange->y);
                    if (usedCycles.Contains(cycle)) continue;
                    usedCycles.push_back(cycle);
                    const auto state = std::make_shared<SurvivalPvpBonusStateSchema>();
                    state->cycle = cycle;
                    state->idx = idx;
                    // Kept in the state so that GetSurvivalPvpRandomBuff can repeat its choice
                    // without storing the buff.
                    state->seed = random.Next();
                    states.push_back(state);
                    break;
                }
            }
        }
    }
    return states;
}

int32_t StageBalanceData::GetSurvivalPvpRandomBuff(int32_t seed, int32_t idx) const {
    const SurvivalPvpBonusData* bonus = GetSurvivalPvpBonusData(idx);
    if (!bonus || bonus->extraBuffDatas.empty()) return -1;
    const size_t count = bonus->extraBuffDatas.size();
    // A new generator is seeded on every call, so the same seed and row give the same buff. A draw
    // of 17 over five buffs picks index 17 % 5 = 2. Reordering or resizing the list changes what
    // existing seeds give.
    return bonus->extraBuffDatas[count == 1 ? 0 : size_t(MersenneTwister(seed).Next()) % count];
}
List<int32_t> StageBalanceData::GetSurvivalPvpBuffsBeforeSkip(int32_t curCycle,
                                                              const List<Ptr<SurvivalPvpBonusStateSchema>>& bonusStates) const {
    List<int32_t> buffs = Empty;
    for (const Ptr<SurvivalPvpBonusStateSchema>& state : bonusStates) {
        // Only cycles strictly before the current one count, so the bonus of curCycle itself isn't
        // collected.
        const SurvivalPvpBonusData* bonus = state && state->cycle < curCycle ? GetSurvivalPvpBonusData(state->idx) : nullptr;
        if (!bonus || bonus->bonusType != SurvivalPvpBonusType::Buff) continue;
        const int32_t buff = GetSurvivalPvpRandomBuff(state->seed, state->idx);
        // Drops the -1 of a row without buffs as well as an entry of 0.
        if (buff > 0) buffs.push_back(buff);
    }
    return buffs;
}

bool StageBalanceData::CanGetSurvivalPvpHigherRankReward(int32_t rank, int32_t total) const {
    return RankRewardData::Find(SurvivalOf(*this).higherRankRewardDatas, rank, total) != nullptr;
}
const SurvivalPvpSearchData* StageBalanceData::GetSurvivalPvpOpponentSearchData(int32_t cycle) const {
    const List<Ptr<SurvivalPvpSearchData>>& rows = SurvivalOf(*this).opponentSearchDatas;
    // Cycles below 1 use the first row. Otherwise an exact match is sought, and a cycle without
    // one uses the last row, whether it lies past the end or in a gap.
    if (cycle < 1) return RowNear(rows, 0);
    const SurvivalPvpSearchData* row = FindRow(rows, &SurvivalPvpSearchData::cycle, cycle);
    return row ? row : RowNear(rows, INT32_MAX);
}

int32_t StageBalanceData::CalcScoreWithPenalty(int32_t score, int32_t penaltyCnt) const {
    const SurvivalPvpData& data = SurvivalOf(*this);
    // The inner max keeps the upper bound from falling below 0, which std::clamp doesn't permit.
    // With 3 penalties at rate 10 and a maximum of 25, the 30 percent becomes 25, and a score of
    // 1000 drops to 750.
    const int64_t percent = std::clamp<int64_t>(int64_t(penaltyCnt) * data.penaltyRate, 0, std::max(0, data.maxPenaltyRate));
    return Saturated(std::max<int64_t>(0, score - score * percent / 100));
}

int32_t StageBalanceData::GetSurvivalPvpAttrTagByTime(int64_t timestamp) const {
    const SurvivalPvpData& data = SurvivalOf(*this);
    if (data.attrTable.empty()) return 0;
    // 86400000 is a day in milliseconds, so the tag changes once per full day counted from the
    // criteria time, not at local midnight. Earlier times count as day 0. With three tags, day 4
    // uses index 1.
    const int64_t day = std::max<int64_t>(0, timestamp - data.attrRotationCriteriaTime) / 86400000;
    return data.attrTable[size_t(day) % data.attrTable.size()];
}

const List<int32_t>* StageBalanceData::GetSurvivalPvpMyHeroExtraBuffs(int32_t positionType) const {
    return SurvivalOf(*this).heroExtraBuffOps.Find(positionType);
}
const List<int32_t>* StageBalanceData::GetSurvivalPvpAiHeroExtraBuffs(int32_t cycle, int32_t positionType) const {
    const SurvivalPvpData& data = SurvivalOf(*this);
    // The cycle is capped before the lookup, so later cycles keep the buffs of maxCycle.
    return BuffsOf(data.aiHeroExtraBuffOps, std::min(cycle, data.maxCycle), positionType);
}
const List<int32_t>* StageBalanceData::GetSurvivalPvpOppHeroExtraBuffs(int32_t cycle, int32_t positionType) const {
    const SurvivalPvpData& data = SurvivalOf(*this);
    return BuffsOf(data.oppHeroExtraBuffOps, std::min(cycle, data.maxCycle), positionType);
}

}  // namespace game
