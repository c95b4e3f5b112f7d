/*
 * Builds the parameters with which the squad view opens for each kind of battle. Every creator
 * goes through Create, which takes over the restrictions of the stage or the mode and then sets
 * the squad and allowZero. What only one kind of battle needs is added to that result afterwards.
 */
#include "screens/parts/team/SquadViewParam.h"

#include "account/team/SquadSchemaUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"

namespace game {

void SquadViewParam::SetupSquadConstraint(const SquadConstraint* constraint) {
    // Without a constraint in use the defaults stay: empty lists, filters of 0 and -1 for the
    // number of heroes.
    if (!constraint || !constraint->useConstraint) return;
    maxActorNum = constraint->maxActorNum;
    raceTagFilter = constraint->raceTagFilter;
    damageTypeFilter = constraint->damageTypeFilter;
    // One list serves two meanings: the flag decides whether it names the roles allowed or the
    // roles banned. Races below work alike.
    if (!constraint->roleTypesFilter.empty())
        (constraint->useRoleTypesFilterToExclude ? bannedRoleTypes : roleTypesFilter) = constraint->roleTypesFilter;
    if (!constraint->raceTypesFilter.empty())
        (constraint->useRaceTypesFilterToExclude ? bannedRaceTypes : raceTypesFilter) = constraint->raceTypesFilter;
}

static Ptr<SquadViewParam> Create(const SquadConstraint* constraint, int32_t squadIdx, bool allowZero) {
    const auto param = std::make_shared<SquadViewParam>();
    param->SetupSquadConstraint(constraint);
    param->initialSquadIdx = squadIdx;
    param->allowZero = allowZero;
    return param;
}

Ptr<SquadViewParam> SquadViewParamCreator::CreateForAdventure(const StageData* stageData, int32_t squadIdx) {
    return stageData ? Create(stageData->squadConstraint.get(), squadIdx, true) : nullptr;
}

Ptr<SquadViewParam> SquadViewParamCreator::CreateForMission(const StageData* stageData, const MissionSchema* mission,
                                                            int32_t initialSquadIdx) {
    const MissionData* data = mission ? RowOf::Mission(mission->type) : nullptr;
    if (!stageData || !data) return nullptr;
    const Ptr<SquadViewParam> param = Create(stageData->squadConstraint.get(), initialSquadIdx, true);
    // Each mission type has ten squad indices of its own: type 3 with two battles gets Begin + 30
    // and Begin + 31. An eleventh battle would reach into the next type's block.
    for (int32_t i = 0; data->useMultiSquad && i < data->maxBattleCnt; ++i)
        param->multiSquadIdxs.push_back(SquadSchema::MissionMultiSqudIdx_Begin + mission->type * 10 + i);
    // Who went in an earlier period is free again.
    const int64_t begin = PlanSchemaUtil::GetLastTimeRangeOfPlan(data->plan.get(), Now()).start;
    if (mission->battleCntResetTime >= begin) param->usedActorIds = mission->usedActorIds;
    // If several rewards ask for a race, the last of them counts.
    for (const auto& reward : stageData->rewardGens)
        if (reward->constraint && reward->constraint->reqRaceType > 0) param->reqRaceTypeForReward = reward->constraint->reqRaceType;
    return param;
}

Ptr<SquadViewParam> SquadViewParamCreator::CreateForAwakening(const StageData& stageData, int32_t squadIdx, int32_t raceType) {
    // Only here is allowZero false.
    const Ptr<SquadViewParam> param = Create(stageData.squadConstraint.get(), squadIdx, false);
    param->essentialActorRaces = {raceType};
    return param;
}

Ptr<SquadViewParam> SquadViewParamCreator::CreateForManorDefense(const StageData& stageData, const ManorSchema& manor,
                                                                 int32_t initialSquadIdx) {
    const Ptr<SquadViewParam> param = Create(stageData.squadConstraint.get(), initialSquadIdx, true);
    param->multiSquadIdxs = SquadSchemaUtil::GetManorDefenseSquadIdxList(manor.type);
    param->usedActorIds = manor.GetUsedActorIds(Now());
    return param;
}

Ptr<SquadViewParam> SquadViewParamCreator::CreateForGuildWar() {
    const GuildWarBalanceData* data = BalanceManager::GetGuildWarBalanceData();
    // Missing balance data gives a squad without restrictions, not a null result.
    return Create(data ? data->squadConstraint.get() : nullptr, SquadSchema::GuildWarBattleSquadIdx, true);
}

}  // namespace game
