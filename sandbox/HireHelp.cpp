/*
 * Counts hires and helps on score boards, one for all time and one per month, and ranks teams
 * together with the road's companies, whose counts grow with the days.
 */
#include "sandbox/HireHelp.h"

#include "core/MersenneTwister.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "sandbox/Sandbox.h"
#include "sandbox/ScoreBoard.h"

namespace game {
namespace {

int64_t MonthOf(const Caller& caller) { return PlanSchemaUtil::GetPeriodStart(ArenaRows().hireHelpRankResetPlan, caller.Now()); }
/// 0: the counts of all months.
ScoreBoard Board(const Caller& caller, HireHelp::Kind kind, int64_t month) {
    return {caller.GetAccounts(), Format("{0} {1}", kind == HireHelp::Hired ? "hired" : "helped", month)};
}

}  // namespace

void HireHelp::Count(const Caller& caller, Kind kind, int32_t times, const String& teamId) {
    if (times < 1) return;
    // Both boards are written at once; a new month simply begins a board under another name.
    for (const int64_t month : {int64_t(0), MonthOf(caller)}) {
        const ScoreBoard board = Board(caller, kind, month);
        board.Write(teamId, board.ScoreOf(teamId) + times);
    }
}

List<Ptr<RankDataSchema>> HireHelp::Ranking(const Caller& caller, Kind kind, bool isMonthly) {
    constexpr DateTime Begun(2026, 6, 5);  // since then the road's companies have been at it
    const int64_t month = MonthOf(caller);
    const int64_t days = (caller.Now() - (isMonthly ? month : Begun.WallMs())) / PlanSchemaUtil::OneDay + 1;
    MersenneTwister random(kind == Hired ? 11 : 12);
    return Board(caller, kind, isMonthly ? month : 0).Ranking([&](size_t) {
        // The fixed seed gives each company the same two draws every time. On day 3 of a month, 5
        // halves and 15 busy days make (5 * 3 + 1) / 2 + 15 * 2 / 30 = 9.
        const int64_t halvesADay = random.Next(1, 9), busyDays = random.Next(1, 30);  // how often, in two days; and once more on so many
        return (halvesADay * days + 1) / 2 + (isMonthly ? busyDays * (days - 1) / 30 : busyDays);
    });
}

}  // namespace game
