/*
 * Keeps reports against a company as posts in the accounts, and works out from them whether it is
 * silenced. No silence is stored: `Of` counts the recent posts anew at each call.
 */
#include "sandbox/chat/Silence.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "account/adventure/FirstSteps.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"

namespace game {

static constexpr size_t ReportsToBlock = 3;  // of different companies, within a day

static std::string ReportsOf(const String& teamId) { return "chat reports of " + std::string(teamId.View()); }

/// Only companies that have come some way count: anybody can found three new ones in a minute.
void Silence::Report(const Caller& caller, const String& teamId) {
    if (teamId == caller.Team()._id) throw Refusal("BadRequest");
    // The empty callback reads nothing: only whether the company can be found matters.
    if (!Neighbours::Find(teamId) && !caller.See(teamId, [](const TeamSchema&) {})) throw Refusal("BadRequest");
    // A newcomer's report is dropped without a refusal.
    if (FirstSteps::AreDone(caller.Team())) caller.GetAccounts().Post(ReportsOf(teamId), caller.Team()._id, std::to_string(caller.Now()));
}

// Reports at 10:00, 10:20 and 10:50 silence from 10:50 to 11:50; another at 11:30 moves the end to
// 12:30.
Silence::Times Silence::Of(const Accounts& accounts, const String& teamId, int64_t now) {
    std::vector<int64_t> times;
    for (const auto& [reporter, time] : accounts.Posted(ReportsOf(teamId)))
        if (const int64_t tick = std::atoll(time.c_str()); tick > now - PlanSchemaUtil::OneDay) times.push_back(tick);
    if (times.size() < ReportsToBlock) return {};
    const int64_t last = *std::ranges::max_element(times);
    return now < last + PlanSchemaUtil::OneHour ? Times{last, last + PlanSchemaUtil::OneHour} : Times();
}

}  // namespace game
