/*
 * Works out which war day and season a moment falls in and whether the war is open then. At sets
 * reset before anything else, since NextReset and FortsClose count from it; without rules or a
 * season it returns early, still Closed.
 */
#include "account/guild/GuildWarHours.h"

#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"

namespace game {

GuildWarHours GuildWarHours::At(int64_t now) {
    GuildWarHours hours;
    const GuildWarBalanceData* rules = BalanceManager::GetGuildWarBalanceData();
    if (!rules) return hours;
    hours.reset = PlanSchemaUtil::GetPeriodStart(rules->resetPlan, now);
    // A season may begin in the middle of a day, as these servers count days. Each belongs to the one in which it ends.
    const int64_t end = hours.NextReset() - 1;
    hours.season = rules->GetCurrentSeason(end);
    if (!hours.season) return hours;
    const int64_t began = PlanSchemaUtil::GetLastTimeRangeOfPlan(hours.season->seasonOpenPlan.get(), end).start;
    // Both ends are starts of reset days, so the division has whole days: a season that began
    // today gives 0 + 1 = 1, two days later 3.
    hours.day = int32_t((hours.reset - PlanSchemaUtil::GetPeriodStart(rules->resetPlan, began)) / PlanSchemaUtil::OneDay) + 1;

    const int64_t opens = hours.reset + rules->preparingDurationAfterReset;
    const bool isOpen = now >= opens && now < hours.FortsClose();
    hours.state = isOpen ? State::Open : State::Preparing;
    // Before the opening it waits for today's, after the close for tomorrow's.
    hours.until = isOpen ? hours.FortsClose() : now < opens ? opens : opens + PlanSchemaUtil::OneDay;
    return hours;
}

int64_t GuildWarHours::NextReset() const { return reset + PlanSchemaUtil::OneDay; }
int64_t GuildWarHours::FortsClose() const {
    const GuildWarBalanceData* rules = BalanceManager::GetGuildWarBalanceData();
    return NextReset() - (rules ? rules->preparingDurationBeforeReset : 0);
}

}  // namespace game
