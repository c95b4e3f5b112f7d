/*
 * Answers guild and guild war questions from balance rows: which row applies, whether a season is
 * open, what an attack scores, how much of a defence is left and which rewards a rank earns. These
 * are const lookups and sums over lists, except for AddTimeBuff, which appends a row. Scoring and
 * the defence rate both go from season number to season row to fortress row, and both give 0 when
 * either is missing. Pointers handed out belong to rows that the balance data owns, so they must
 * not outlive it.
 */
#include <cmath>

#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/GuildRecords.h"
#include "data/GuildWarRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"

namespace game {
namespace {

// Searches from the back, so of several rows with the same key the last one wins. Null entries are
// skipped.
template <class Row, class Key, class Value>
const Row* FindLastRow(const List<Ptr<Row>>& rows, Key Row::* key, const Value& value) {
    // The index runs one ahead of the row because size_t can't go below zero; an empty list ends
    // the loop at once.
    for (size_t i = rows.size(); i > 0; --i)
        if (rows[i - 1] && (*rows[i - 1]).*key == value) return rows[i - 1].get();
    return nullptr;
}

}  // namespace

const GuildMaxMemberCountByPositionEquationData* GuildBalanceData::FindMaxMemberCountByPositionEquation(int32_t position) const {
    return FindLastRow(maxMemberCountByPositionEquations, &GuildMaxMemberCountByPositionEquationData::position, position);
}
const GuildCommandPermissionData* GuildBalanceData::FindCommandPermission(std::string_view command) const {
    return FindLastRow(commandPermissions, &GuildCommandPermissionData::command, command);
}
const GuildMarkData* GuildBalanceData::FindMarkData(int32_t type) const { return FindRow(guildMarkDatas, &GuildMarkData::type, type); }
const GuildSquareData* GuildBalanceData::FindSquareData(int32_t type) const {
    return FindRow(guildSquareDatas, &GuildSquareData::type, type);
}
const GuildOrnamentData* GuildBalanceData::FindOrnamentData(int32_t type) const {
    return FindRow(guildOrnamentDatas, &GuildOrnamentData::type, type);
}

int32_t GuildMaxMemberCountByPositionEquationData::CalcMaxMemberCount(int32_t guildLevel) const {
    // The small addend makes up for rounding: a result that comes out as 2.999999 becomes 3.000009
    // and floors to 3 instead of 2.
    return exact::ToInt(std::floor((guildLevel + levelOffset) * mulOperand + addOperand + 0.00001));
}

int32_t GuildCommandPermissionData::AllowTargets(GuildMemberPrivilegeClass privilegeClass) const {
    switch (privilegeClass) {
        case GuildMemberPrivilegeClass::Master:
            return masterAllowTargets;
        case GuildMemberPrivilegeClass::ViceMaster:
            return viceMasterAllowTargets;
        case GuildMemberPrivilegeClass::Member:
            return memberAllowTargets;
        case GuildMemberPrivilegeClass::Unguileded:
            return unguildedAllowTargets;
    }
    // Reached only by a value outside the listed classes, which is given no targets.
    return 0;
}

// ---- guild war ----

bool GuildWarSeasonData::IsOpened(int64_t tick) const {
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(seasonOpenPlan.get(), tick);
    // The end is exclusive: for a range from 100 to 200, tick 100 is open and tick 200 is not.
    return range.start <= tick && tick < range.end;
}
const GuildFortressData* GuildWarSeasonData::FindFortress(int32_t type) const {
    return FindRow(fortresses, &GuildFortressData::type, type);
}

const GuildWarSeasonData* GuildWarBalanceData::GetCurrentSeason(int64_t tick) const {
    // If the open times of two seasons overlap, the one earlier in the list is taken.
    for (const Ptr<GuildWarSeasonData>& season : seasons)
        if (season->IsOpened(tick)) return season.get();
    return nullptr;
}
const GuildWarSeasonData* GuildWarBalanceData::FindSeason(int32_t season) const {
    return FindRow(seasons, &GuildWarSeasonData::season, season);
}
const GuildFortressUnitData* GuildWarBalanceData::FindUnit(int32_t type) const {
    return FindRow(units, &GuildFortressUnitData::type, type);
}

bool GuildWarBalanceData::IsAssignable(const GuildWarFortressSchema* fortress) const {
    // Only hero locations count towards the requirement; units don't. A null fortress is not
    // assignable.
    return fortress && int64_t(fortress->heroLocations.size()) >= reqHeroCountForDefense;
}

const GuildFortressUnitData* GuildWarBalanceData::GetRandomMercenary() const {
    constexpr int32_t mercenary = 2;
    List<const GuildFortressUnitData*> mercenaries;
    for (const Ptr<GuildFortressUnitData>& unit : units)
        if (unit->category == mercenary) mercenaries.push_back(unit.get());
    // The argument is the last valid index, so one candidate gives 0. The list is tested first
    // because an empty one would give -1.
    return mercenaries.empty() ? nullptr : mercenaries[size_t(MersenneTwister().Next(int32_t(mercenaries.size()) - 1))];
}

int32_t GuildWarBalanceData::CalcScore(int32_t season, int32_t type, const List<float>& clearTimes, int32_t enemyNumInCurArea,
                                       int32_t killNumInCurArea) const {
    const GuildWarSeasonData* seasonData = FindSeason(season);
    const GuildFortressData* fortress = seasonData ? seasonData->FindFortress(type) : nullptr;
    if (!fortress) return 0;
    const int64_t areas = int64_t(fortress->areaClearScores.size());
    // With hp 100000 and 5 areas, full is 100000 * 10 / 100 / 5 = 2000 and base is 2000 * 65 / 100
    // = 1300. Widening hp before the multiplication keeps a large value from overflowing, and the
    // test on areas avoids a division by zero.
    const int64_t full = areas > 0 ? int64_t(fortress->hp) * 10 / 100 / areas : 0, base = full * 65 / 100;
    int64_t score = 0;
    for (int64_t i = 0; i < areas && i < int64_t(clearTimes.size()); ++i) {
        // Faster clears move the score from base towards full: at half the timeout left is 0.5, so
        // 1300 + 700 * 0.5 = 1650. Without a positive timeout an area is worth base.
        const float left = offenseTimeoutPerArea > 0 ? Clamp01(1 - clearTimes[size_t(i)] / offenseTimeoutPerArea) : 0;
        score += exact::ToInt(float(base) + float(full - base) * left);
    }
    // Part credit for the area still being fought, so there is none once every area has a clear
    // time. Killing 3 of 10 enemies adds 1300 * 3 / 10 = 390, and surplus kills can't raise it
    // above base.
    if (enemyNumInCurArea >= 1 && killNumInCurArea >= 1 && int64_t(clearTimes.size()) < areas)
        score += base * std::min(killNumInCurArea, enemyNumInCurArea) / enemyNumInCurArea;
    // An attack that earned nothing still gets offenseTryScore, unlike an unknown season or
    // fortress, which has already returned 0.
    return score == 0 ? offenseTryScore : Saturated(score);
}

int32_t GuildWarBalanceData::CalcDefRate(int32_t season, int32_t type, int32_t score) const {
    const GuildWarSeasonData* seasonData = FindSeason(season);
    const GuildFortressData* fortress = seasonData ? seasonData->FindFortress(type) : nullptr;
    if (!fortress) return 0;
    // Tested before the maximum, so a bare try leaves 100 even for a fortress whose maximum is 0.
    if (score <= offenseTryScore) return 100;
    const int32_t most = fortress->maxGainableScore;
    if (most <= 0) return 0;
    // With a maximum of 10000, a score of 2500 gives (1 - 0.25) * 100 = 75. Capping the score
    // keeps the rate from going negative.
    return RoundHalfToEven((1 - float(std::min(score, most)) / float(most)) * 100);
}

List<Ptr<RewardGenData>> GuildWarBalanceData::GetOccupyRewardGens(int32_t type, int32_t rank, int32_t total) const {
    for (const Ptr<GuildWarOccupyRewardData>& row : occupyRewardDatas) {
        // Rows without rank entries are passed over, which also makes the back() below valid.
        if (!row->types.Contains(type) || row->rankRewardDatas.empty()) continue;
        const RankRewardData* rewards =
            rank != 0 && total != 0 ? RankRewardData::Find(row->rankRewardDatas, rank, total) : row->rankRewardDatas.back().get();
        // The first fitting row decides: if it has nothing for this rank, later rows are not
        // tried.
        return rewards ? rewards->rewardGens : nullptr;
    }
    return nullptr;
}

List<Ptr<RewardGenData>> GuildWarBalanceData::GetRankRewards(int32_t rank, int32_t totalRank) const {
    // Null means unranked; a rank that matches no row gets an empty list instead.
    if (rank == 0 || totalRank == 0) return nullptr;
    List<Ptr<RewardGenData>> gens = Empty;
    for (const auto* rows : {&rankRewardDatas, &higherRankRewardDatas})
        if (const RankRewardData* row = RankRewardData::Find(*rows, rank, totalRank))
            gens.insert(gens.end(), row->rewardGens.begin(), row->rewardGens.end());
    return gens;
}
List<Ptr<RewardGenData>> GuildWarBalanceData::GetGuildRankRewards(int32_t rank, int32_t totalRank) const {
    // Here a rank without a row gives null too, unlike in GetRankRewards.
    const RankRewardData* row = rank == 0 || totalRank == 0 ? nullptr : RankRewardData::Find(guildRankRewardDatas, rank, totalRank);
    return row ? row->rewardGens : nullptr;
}

void GuildWarBalanceData::AddTimeBuff(int32_t areaId, float time, List<int32_t> extraBuffs) {
    const auto buff = std::make_shared<GuildWarTimeBuffData>();
    buff->areaId = areaId;
    buff->time = time;
    buff->extraBuffOps = std::move(extraBuffs);
    timeBuffDatas.push_back(buff);
}

}  // namespace game
