/*
 * Reads a player's entry against the balance rules and the plans for its two resets: runs left,
 * whether the tier belongs to the current period, and who goes on with a run. Nothing is written
 * here; without rules the answers are 0 and false.
 */
#include "account/modes/SurvivalPvpEntrySchemaUtil.h"

#include "account/hero/ActorPower.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"

namespace game {

static const SurvivalPvpData* Rules() {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    return stages ? stages->survivalPvpData.get() : nullptr;
}

int32_t SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(const SurvivalPvpEntrySchema* entry, int64_t now) {
    const SurvivalPvpData* rules = Rules();
    if (!rules) return 0;
    // Nobody has to clear the counter when a period ends: a count stamped before the period's
    // start simply reads as 0. With a maximum of 3 and a stale count of 2, all 3 are left.
    const bool isCurrent = entry && entry->battleCntResetTime >= PlanSchemaUtil::GetPeriodStart(rules->rewardResetPlan, now);
    return rules->maxBattleCnt - (isCurrent ? entry->battleCnt : 0);
}
bool SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(const SurvivalPvpEntrySchema& entry, int64_t now) {
    const SurvivalPvpData* rules = Rules();
    return rules && entry.tierAssignedTime > PlanSchemaUtil::GetPeriodStart(rules->resetPlan, now);
}

List<SurvivalPvpEntrySchemaUtil::Fighter> SurvivalPvpEntrySchemaUtil::GetContinueBattleSquad(
    const TeamSchema& team, const List<Ptr<SurvivalPvpActorStateSchema>>& actorStates) {
    List<Fighter> squad = Empty;
    // A null state, one outside the squad or an actor that the team no longer has is skipped; the
    // fallen stay, with isAlive false.
    for (const auto& state : actorStates)
        if (auto actor = state && state->inSquad ? team.FindActor(state->actorId) : nullptr)
            squad.push_back({std::move(actor), state->hpRate > 0});
    return squad;
}

int32_t StageBalanceData::CalcSurvivalPvpDefaultScore(const List<Ptr<ActorSchema>>& actorSchemas) const {
    int32_t best = 0;
    ActorPowerParam param;
    param.equipPresetIdx = int32_t(EquipPresetIdx::Pvp);
    for (const auto& actor : actorSchemas)
        if (actor) best = std::max(best, ActorPower::current->CalcActorBattlePower(*actor, param));
    return CalcSurvivalPvpDefaultScore(best);
}

}  // namespace game
