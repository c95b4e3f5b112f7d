/*
 * Carries a survival PvP entry through its runs. BeginRun uses up a try, sets the starting score
 * and lists the heroes of the attack squad, KeepStates then records their health between battles,
 * and EndRun settles score and bests and clears the list. The limits and plans come from Rules,
 * and the entry passed in is the state that these steps share. HasSquads should hold before
 * BeginRun, which reads the attack squad without checking it.
 */
#include "account/modes/SurvivalPvpDeals.h"

#include <algorithm>

#include "account/modes/SurvivalPvpEntrySchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"

namespace game {

const SurvivalPvpData& SurvivalPvpDeals::Rules() {
    // Lives as long as the program, so that the returned reference stays valid even when no table
    // is there.
    static const SurvivalPvpData none;
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    return stages && stages->survivalPvpData ? *stages->survivalPvpData : none;
}
// Both the attack and the defence squad must exist and have at least one hero whom the team still
// owns. Slots that name a hero who is gone don't count.
bool SurvivalPvpDeals::HasSquads(const TeamSchema& team) {
    return std::ranges::all_of(std::initializer_list<int32_t>{SquadSchema::SurvivalPvpAtkSquadIdx, SquadSchema::SurvivalPvpDefSquadIdx},
                               [&](int32_t idx) {
        const Ptr<SquadSchema> squad = team.GetSquad(idx);
        return squad && std::ranges::any_of(squad->slots, [&](const auto& slot) { return slot && team.FindActor(slot->actorId); });
    });
}
List<SurvivalPvpEntrySchemaUtil::Fighter> SurvivalPvpDeals::HeroesOf(const TeamSchema& team, int32_t squadIdx,
                                                                     const SurvivalPvpEntrySchema* run) {
    // During a run the saved states decide who fights, and squadIdx is ignored. Without one the
    // squad is read as it stands, and all its heroes are marked as true.
    if (run) return SurvivalPvpEntrySchemaUtil::GetContinueBattleSquad(team, run->actorStates);
    List<SurvivalPvpEntrySchemaUtil::Fighter> heroes = Empty;
    if (const Ptr<SquadSchema> squad = team.GetSquad(squadIdx))
        for (const auto& slot : squad->slots)
            if (auto hero = slot ? team.FindActor(slot->actorId) : nullptr) heroes.push_back({std::move(hero), true});
    return heroes;
}
int64_t SurvivalPvpDeals::PreparationLeft(int64_t now) {
    // With a period that starts at 1000 and a duration of 300, there are 200 left at 1100 and 0
    // from 1300 on.
    return std::max<int64_t>(0, PlanSchemaUtil::GetPeriodStart(Rules().resetPlan, now) + Rules().resetPreparingDuration - now);
}
int64_t SurvivalPvpDeals::WeekLeft(int64_t now) { return PlanSchemaUtil::GetNextTimeRangeOfPlan(Rules().resetPlan.get(), now).start - now; }
bool SurvivalPvpDeals::IsInRun(const SurvivalPvpEntrySchema& entry, int64_t now) {
    // The flag alone isn't enough: it stays set until EndRun or ResetTier clears it, while the
    // tier may have stopped counting by then.
    return entry.isBattleStarted && SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(entry, now);
}

/// What has been earned stays to be taken.
void SurvivalPvpDeals::ResetTier(SurvivalPvpEntrySchema& entry) {
    // Fields that aren't named here fall back to their defaults, so a new field that must outlive
    // the reset has to be added to this list. A reward already marked as taken stays marked.
    entry = {.teamId = entry.teamId,
             .rewardRank = entry.rewardRank,
             .rewardTotalRank = entry.rewardTotalRank,
             .rewardResetTime = entry.rewardResetTime};
}
void SurvivalPvpDeals::BeginRun(const TeamSchema& team, SurvivalPvpEntrySchema& entry, int32_t cycle, int64_t now) {
    // With 5 battles at most and 3 left, this one is number 5 - 3 + 1 = 3. What is left has to be
    // asked before the entry's count and reset time are overwritten.
    entry.battleCnt = Rules().maxBattleCnt - SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(&entry, now) + 1;
    entry.battleCntResetTime = PlanSchemaUtil::GetPeriodStart(Rules().rewardResetPlan, now);
    entry.isBattleStarted = true;
    entry.initialCycle = cycle;
    entry.exitCnt = entry.penaltyCnt = entry.timeScore = 0;
    // Starting at a later cycle brings its bonus in advance. EndRun needs initialCycle to find the
    // same bonus again.
    entry.score = entry.defaultScore + StageRows().GetBonusScoreSkipableCycle(cycle);
    entry.extraBuffOps = Empty;
    entry.actorStates = Empty;
    for (const auto& slot : team.GetSquad(SquadSchema::SurvivalPvpAtkSquadIdx)->slots) {
        if (!slot || !team.FindActor(slot->actorId)) continue;
        entry.actorStates.push_back(std::make_shared<SurvivalPvpActorStateSchema>());
        *entry.actorStates.back() = {.actorId = slot->actorId, .hpRate = 1, .inSquad = true};
    }
}
void SurvivalPvpDeals::KeepStates(const TeamSchema& team, SurvivalPvpEntrySchema& entry,
                                  const List<Ptr<SurvivalPvpActorStateSchema>>& changed) {
    // Updates the heroes that are named and adds those not yet known. Others keep their state, and
    // heroes whom the team doesn't own are skipped.
    for (const auto& state : changed) {
        if (!state || !team.FindActor(state->actorId)) continue;
        Ptr<SurvivalPvpActorStateSchema> known = FindRecord(entry.actorStates, &SurvivalPvpActorStateSchema::actorId, state->actorId);
        // Has to be read before hpRate is overwritten below. A hero at 0 who is reported with 0.5
        // stays at 0, while a new one reported with 1.7 is capped at 1.
        const bool hasFallen = known && known->hpRate <= 0;
        if (!known) entry.actorStates.push_back(known = std::make_shared<SurvivalPvpActorStateSchema>());
        known->actorId = state->actorId;
        known->hpRate = hasFallen ? 0 : std::clamp(state->hpRate, 0.0f, 1.0f);  // who has fallen stays out
        known->inSquad = state->inSquad;
    }
}
bool SurvivalPvpDeals::EndRun(SurvivalPvpEntrySchema& entry, int32_t score, int32_t cycle) {
    entry.isBattleStarted = false;
    entry.actorStates = Empty;
    entry.bestCycle = std::max(entry.bestCycle, cycle);  // also a door that stayed shut
    // The advance bonus is kept just by getting beyond the starting cycle. With a start at 5, a
    // bonus of 300 and a score of 1000, ending at cycle 5 leaves 700 and ending at 6 leaves 1000.
    const bool hasEarnedStart = cycle > entry.initialCycle;
    entry.score = score - (hasEarnedStart ? 0 : StageRows().GetBonusScoreSkipableCycle(entry.initialCycle));
    // Compared before bestScore is raised, or it could never be true. Equalling the old best is
    // not a new one.
    const bool isBest = entry.score > entry.bestScore;
    entry.bestScore = std::max(entry.bestScore, entry.score);
    return isBest;
}
Deal SurvivalPvpDeals::TakeReward(SurvivalPvpEntrySchema& entry) {
    // The mark replaces the rank, so whoever needs the rank for the payout must read it before
    // this call.
    entry.rewardRank = Taken;
    return {AnalyticsActionType::GetSurvivalPvpReward};
}

}  // namespace game
