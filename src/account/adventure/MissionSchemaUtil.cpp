/*
 * Works out what a team may do with its missions: which tries are left, what another try or a
 * fought battle costs, which degrees are open, and which degree an expedition's battle power
 * reaches. Costs and counts go back to the caller in a Deal, while Charge and OpenAsFarForOthers
 * change the mission records at once. Open degrees and expeditions share one search,
 * HighestDegree, that compares a battle power with what each degree asks for. The data rows may
 * lack an entry: a query for an unknown mission then answers 0, false, null or -1, and calls it
 * locked.
 */
#include "account/adventure/MissionSchemaUtil.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "account/adventure/AdventureQuests.h"
#include "account/economy/Deal.h"
#include "account/hero/ActorPower.h"
#include "account/progress/AchievementEvents.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ManorRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"

namespace game {

// ---- one mission ----

void MissionSchema::CopyFrom(const MissionSchema& from) {
    // The charges belong to this record and not to the one copied from. The assignment overwrites
    // both fields, so they are put aside first and put back after it.
    const int32_t charges = chargeCnt;
    const int64_t chargedAt = lastChargeTime;
    *this = from;
    chargeCnt = charges;
    lastChargeTime = chargedAt;
}

// A mission without a set, or in one whose limit is below 1, isn't held back here.
bool MissionSchemaUtil::HasSetBattles(TeamSchema& team, const MissionData& data, int64_t now) {
    const MissionSetData* set = StageRows().FindMissionSetData(MissionSetType(data.setType));
    return !set || set->maxSetBattleCnt < 1 || team.GetMissionSet(data.setType)->HasRemainedSetBattleCnt(now);
}
Deal MissionSchemaUtil::Charge(MissionSchema& mission, const MissionData& data, int64_t now) {
    // The count so far must be taken before lastChargeTime is overwritten, since it is worked out
    // from that time. It also sets the price: with 2 charges so far, GetChargeCost(2) is paid and
    // 3 are noted.
    const int32_t charged = mission.CalcChargeCnt(now);
    // Charging lowers the number of battles fought instead of raising a limit. It stops at 0: with
    // 2 fought and a chargeAmount of 3, the third is lost.
    mission.battleCnt = std::max(0, mission.battleCnt - data.chargeAmount);
    mission.chargeCnt = charged + 1;
    mission.lastChargeTime = now;
    return {AnalyticsActionType::ChargeMissionBattleCnt, {data.GetChargeCost(charged)}};
}

// Before the plan's start date no day counts. From then on a daily plan fits any day; for the
// other repeat types the weekday of the server's date must be among those of the time ranges.
bool MissionSchema::IsMissionDay(int64_t now) const {
    const MissionData* data = RowOf::Mission(type);
    if (!data || !data->plan || now < data->plan->startDate) return false;
    if (PlanRepeatType(data->plan->repeatType) == PlanRepeatType::Daily) return true;
    const auto today = PlanWeekDay(TimeUtil::GetServerDateTime(now).DayOfWeek());
    return PlanSchemaUtil::GetAllWeekDaysInTimeRanges(data->plan->timeRanges).Contains(today);
}
bool MissionSchema::IsWaitForPlayableTimeRange(int64_t now) const {
    const MissionData* data = RowOf::Mission(type);
    if (!data || !data->plan || now < data->plan->startDate) return false;
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(data->plan.get(), now);
    // Both ends belong to the range: at exactly start or end there is nothing to wait for.
    return now < range.start || now > range.end;
}
int32_t MissionSchema::CalcChargeCnt(int64_t now) const {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    return stages ? stages->CalcMissionBattleChargeCnt(chargeCnt, lastChargeTime, now) : 0;
}
bool MissionSchema::HasRemainedBattleCnt(int64_t now, bool zeroIfClosed) const {
    return TeamSchema::GetRemainedMissionBattleCnt(*this, now, zeroIfClosed) > 0;
}
int64_t MissionSchema::GetRemainedTime() const {
    const MissionData* data = RowOf::Mission(type);
    // With no battles left there is nothing to wait for, so the answer is 0 even while
    // battleWaitDuration still runs.
    if (!data || !HasRemainedBattleCnt(Now(), true)) return 0;
    return std::max<int64_t>(0, TimeUtil::CalcRemainedTime(battleTime, data->battleWaitDuration));
}
bool MissionSetSchema::HasRemainedSetBattleCnt(int64_t now) const { return TeamSchema::GetRemainedMissionSetBattleCnt(*this, now) > 0; }

Deal MissionSchemaUtil::EndBattle(TeamSchema& team, const MissionData& mission, int32_t degree, const MissionBattleResult& result,
                                  int64_t now) {
    const auto set = MissionSetType(mission.setType);
    Deal deal{.cause = set == MissionSetType::Advent  ? AnalyticsActionType::EndAdventMissionBattle
                       : set == MissionSetType::Event ? AnalyticsActionType::EndEventMissionBattle
                                                      : AnalyticsActionType::EndMissionBattle,
              .actorIds = result.survivorIds,
              .showsHeroes = true};
    // Who has spent it during the battle pays with what is left.
    const int32_t energy = std::min(mission.GetEnergyCostByDegree(degree), team.GetCurEnergy(now));
    // With 7 asked and 4 left, 4 are paid. With nothing to pay, no cost is listed at all.
    if (energy > 0) deal.costs.push_back(GameResourceDataUtil::MakePointCost(GameResourceType::Energy, energy));
    // A lost battle still costs its energy and names the survivors, but counts for neither the
    // achievements nor the season pass.
    if (!result.isWon) return deal;
    deal.counts = AchievementEvents::OfMissionWon(mission, degree, result.kills, result.heroRaces);
    SeasonPassUtil::OnMissionWon(team, mission, now);
    return deal;
}

// With several squads the number goes in steps of ten by mission type, whatever the degree: type 3
// lies 30 above MissionMultiSqudIdx_Begin. Otherwise type and degree decide together.
static int32_t SquadOf(const MissionData& mission, int32_t degree) {
    return mission.useMultiSquad ? SquadSchema::MissionMultiSqudIdx_Begin + mission.missionType * 10
                                 : SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(mission.missionType, degree);
}
// Rates each hero alone, in the default equipment preset, and adds up the best. With powers of 50,
// 90 and 70 and room for two, the answer is 160. The room is read from the stage of degree 0. A
// company with fewer heroes than places just adds up those it has.
int32_t MissionSchemaUtil::CalcCompanyPower(const TeamSchema& team, const MissionData& mission) {
    std::vector<int32_t> powers;
    for (const auto& hero : team.actors) powers.push_back(team.CalcBattlePowerByActorIds({hero->_id}, int32_t(EquipPresetIdx::Default)));
    const int32_t most = SquadSchemaUtil::GetMaxActorNumInSquad(SquadOf(mission, 0), RowOf::Stage(mission.GetStageIdByDegree(0)));
    std::ranges::sort(powers, std::greater());
    powers.resize(std::min(powers.size(), size_t(std::max(0, most))));
    return std::accumulate(powers.begin(), powers.end(), 0);
}
int32_t MissionSchemaUtil::GetOpenDegree(const TeamSchema& team, const MissionData& mission, int32_t wonDegree) {
    const int32_t last = int32_t(mission.stageIdsByDegree.size()) - 1, power = CalcCompanyPower(team, mission);
    // The search wants a power strictly above what a degree asks, so 1 is added to let an exact
    // match count. With a power of 1000 and degrees that ask 800, 1000 and 1200, it finds degree
    // 1. A victory opens at least the next degree, so after the last one the result lies one past
    // the end.
    return std::max(wonDegree + 1, ExpeditionSchemaUtil::GetMissionExpeditionDegree(mission.missionType, last, power + 1));
}
void MissionSchemaUtil::OpenAsFarForOthers(TeamSchema& team, const MissionData& mission) {
    const auto set = MissionSetType(mission.setType);
    // Only the Advent set shares its progress; for any other nothing happens.
    const MissionSetData* guests = set == MissionSetType::Advent ? StageRows().FindMissionSetData(set) : nullptr;
    if (!guests) return;
    const int32_t reached = team.GetMission(mission.missionType)->degree;
    for (const auto& guest : guests->missionDatas) {
        int32_t& open = team.GetMission(guest->missionType)->degree;
        // A guest's degree is never lowered, nor raised past its own last one: with 5 reached, a
        // guest of four degrees that stood at 1 goes to 3.
        open = std::max(open, std::min(reached, int32_t(guest->stageIdsByDegree.size()) - 1));
    }
}

bool MissionSchemaUtil::IsMissionLocked(MissionType missionType, const TeamSchema& team) {
    const MissionData* data = RowOf::Mission(int32_t(missionType));
    return !data || IsMissionLocked(*data, team);
}
// It takes all three to lock a mission: no forced unlock, a quest that is named, and that quest
// not completed.
bool MissionSchemaUtil::IsMissionLocked(const MissionData& data, const TeamSchema& team) {
    return !data.forceUnlock && !data.questName.empty() && !AdventureQuests::Of(team).IsQuestCompleted(data.questName);
}

// ---- expeditions ----

const MissionData* ExpeditionSchema::GetCachedMissionData() const {
    // The kind is checked first because missions and manors keep their types in the same bits of
    // the uid: a manor's would be read as a mission's.
    return ExpeditionSchemaUtil::IsMission(*this) ? RowOf::Mission(ExpeditionSchemaUtil::GetMissionType(uid)) : nullptr;
}
const ManorData* ExpeditionSchema::GetCachedManorData() const {
    const ManorDefenseBalanceData* manors = BalanceManager::GetManorDefenseBalanceData();
    return manors && ExpeditionSchemaUtil::IsManorDefense(*this) ? manors->FindManor(ExpeditionSchemaUtil::GetManorType(uid)) : nullptr;
}

/// `powerOf` a degree: what it asks for, or Missing.
static constexpr int32_t Missing = -1;
// Goes down from the top, so the first fit is the highest. With degrees that ask 100, 200 and 300,
// a power of 250 gives degree 1, but 200 gives only 0, as equal isn't enough. A degree that is
// Missing ends the search at once, even if a lower one would fit.
template <class PowerOf>
static int32_t HighestDegree(int32_t maxDegree, int32_t battlePower, PowerOf powerOf) {
    for (int32_t degree = maxDegree; degree >= 0; --degree) {
        const int32_t power = powerOf(degree);
        if (power == Missing) return -1;
        if (power < battlePower) return degree;
    }
    return -1;
}
static int32_t StagePower(int32_t squadIdx, int32_t stageId) {
    const StageData* stage = RowOf::Stage(stageId);
    return stage ? SuggestedTeamBattlePowerCalculator::Calc(squadIdx, *stage) : Missing;
}

int32_t ExpeditionSchemaUtil::GetMissionExpeditionDegree(int32_t missionType, int32_t maxDegree, int32_t battlePower) {
    const MissionData* data = RowOf::Mission(missionType);
    if (!data) return -1;
    const int32_t count = int32_t(data->stageIdsByDegree.size());
    // Where all degrees are unlocked, the caller's limit is ignored. Without any degrees the limit
    // becomes -1 and the search finds nothing.
    if (data->forceUnlockAllDegrees || maxDegree >= count) maxDegree = count - 1;
    return HighestDegree(maxDegree, battlePower, [&](int32_t degree) {
        const int32_t power = StagePower(SquadOf(*data, degree), data->stageIdsByDegree.ValueAt(degree, -1));
        const int32_t suggested = data->suggestedBattlePowersByDegree.ValueAt(degree, -1);
        // A suggested power above 0 goes before the one calculated from the stage, but it can't
        // stand in for a stage that is missing.
        return power != Missing && suggested > 0 ? suggested : power;
    });
}
int32_t ExpeditionSchemaUtil::GetManorDefenseExpeditionDegree(int32_t manorType, int32_t maxDegree, int32_t battlePower) {
    const ManorDefenseBalanceData* manors = BalanceManager::GetManorDefenseBalanceData();
    const ManorData* data = manors ? manors->FindManor(manorType) : nullptr;
    if (!data) return -1;
    // With this bit in its tag a manor is searched from its last degree, whatever limit the caller
    // gave.
    if (data->tag & int32_t(ManorTagType::UnlockAllDegree)) maxDegree = int32_t(data->degrees.size()) - 1;
    return HighestDegree(maxDegree, battlePower, [&](int32_t degree) {
        const ManorDegreeData* row = data->GetDegreeData(degree);
        return row ? StagePower(SquadSchemaUtil::GetManorDefenseSquadIdx(manorType, 0), row->stageId) : Missing;
    });
}

}  // namespace game
