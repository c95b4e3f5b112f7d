/*
 * Holds the lookups behind timed events: a notebook page by its number, the action counts of a
 * season pass, and the event types that run at a given time. Reading and raising a count go
 * through one mapping from action to field, so both reach the same field. The event rows share one
 * test of their plan against a time, and the lists of running types are built on it.
 */
#include "account/progress/EventSchemas.h"

#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"

namespace game {

Ptr<HuntersNotebookPageSchema> HuntersNotebookSchema::FindPage(int32_t page) const {
    return FindRecord(pages, &HuntersNotebookPageSchema::no, page);
}

// ---- season passes ----

static int32_t* Counter(SeasonPassSchema& pass, SeasonPassDailyActionType type) {
    using enum SeasonPassDailyActionType;
    // A new kind of action needs a case here and its field in ClearAllActionCounts. Without the
    // case it reads as 0 and what is added to it is dropped.
    switch (type) {
        case EnergyCost:
            return &pass.energyCostActCnt;
        case MissionVictory:
            return &pass.missionVictoryActCnt;
        case RaidVictory:
            return &pass.raidVictoryActCnt;
        case WorldBossVictory:
            return &pass.worldBossVictoryActCnt;
        case FlagPvpBattle:
            return &pass.flagPvpBattleActCnt;
        case ChessEnemyKill:
            return &pass.chessEnemyKillActCnt;
        default:
            return nullptr;
    }
}
int32_t SeasonPassSchema::GetActionCnt(SeasonPassDailyActionType type) const {
    // Counter hands out a writable pointer, hence the cast; the value is only read here.
    const int32_t* count = Counter(const_cast<SeasonPassSchema&>(*this), type);
    return count ? *count : 0;
}
void SeasonPassSchema::IncActionCount(SeasonPassDailyActionType type, int32_t count) {
    if (int32_t* counter = Counter(*this, type)) *counter += count;
}
void SeasonPassSchema::ClearAllActionCounts() {
    energyCostActCnt = missionVictoryActCnt = raidVictoryActCnt = worldBossVictoryActCnt = flagPvpBattleActCnt = chessEnemyKillActCnt = 0;
}

// ---- events that run for a time ----

static bool IsOpen(const Ptr<PlanSchema>& plan, int64_t tick) {
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), tick);
    // The end is exclusive: a range from 100 to 200 holds 100 and 199 but not 200.
    return range.start <= tick && tick < range.end;
}
bool SpecialGrowRewardData::IsInTimeRange(int64_t now) const { return IsOpen(periodPlan, now); }
bool SpecialDailyRewardData::IsInTimeRange(int64_t now) const { return IsOpen(periodPlan, now); }
bool JumpingEventData::IsInTimeRange(int64_t now) const { return IsOpen(periodPlan, now); }
bool SeasonPassData::IsInTimeRange(int64_t now) const { return IsOpen(plan, now); }

List<int32_t> SpecialGrowRewardSchemaUtil::GetSpecialGrowRewardTypesInProgress(int64_t teamCreatedAt, int64_t serverTick) {
    const SpecialDailyRewardBalanceData* data = BalanceManager::GetSpecialDailyRewardBalanceData();
    List<int32_t> types = Empty;
    if (!data) return types;
    // Both times must be inside: with a range from 100 to 200, a team made at 150 gets the type at
    // 180, one made at 90 does not. Each time is tested against the range that the plan gives for
    // it.
    for (const auto& row : data->specialGrowRewardDatas)
        if (row->IsInTimeRange(teamCreatedAt) && row->IsInTimeRange(serverTick)) types.push_back(int32_t(row->type));
    return types;
}
List<int32_t> JumpingEventSchemaUtil::GetJumpingEventTypesInProgress(int64_t serverTick) {
    const JumpingEventBalanceData* data = BalanceManager::GetJumpingEventBalanceData();
    List<int32_t> types = Empty;
    if (!data) return types;
    for (const auto& row : data->jumpingEventDatas)
        if (row->IsInTimeRange(serverTick)) types.push_back(int32_t(row->type));
    return types;
}

}  // namespace game
