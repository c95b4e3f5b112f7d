#include "sandbox/HireHelp.h"

#include "account/modes/RankDataSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "core/PlanSchemaUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/text/Format.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Sandbox.h"

namespace game {
namespace {

int64_t MonthOf(const Caller& caller) {
    return PlanSchemaUtil::GetPeriodStart(BalanceManager::GetArenaBalanceData()->hireHelpRankResetPlan, caller.Now());
}
/// Where the counts are kept; 0: those of all months.
String Board(HireHelp::Kind kind, int64_t month) { return Format("{0} {1}", kind == HireHelp::Hired ? "hired" : "helped", month); }

Ptr<RankDataSchema> Row(const String& teamId, int64_t score) {
    const auto row = std::make_shared<RankDataSchema>();
    row->m = teamId;
    row->s = score;
    return row;
}

}  // namespace

void HireHelp::Count(const Caller& caller, Kind kind, int32_t times) {
    if (times < 1) return;
    for (const int64_t month : {int64_t(0), MonthOf(caller)}) {
        const String board = Board(kind, month), &team = caller.Team()._id;
        const auto counts = caller.GetAccounts().Posted(board);
        const String* before = counts.Find(team);
        caller.GetAccounts().Post(board, team, Format("{0}", (before ? std::atoi(before->c_str()) : 0) + times));
    }
}

List<Ptr<RankDataSchema>> HireHelp::Ranking(const Caller& caller, Kind kind, bool isMonthly) {
    constexpr int64_t Months = 7;  // for which the road's companies have been at it
    const int64_t month = MonthOf(caller);
    List<Ptr<RankDataSchema>> rows = Empty;
    for (const auto& [team, count] : caller.GetAccounts().Posted(Board(kind, isMonthly ? month : 0)))
        rows.push_back(Row(team, std::atoi(count.c_str())));
    const int64_t days = (caller.Now() - month) / PlanSchemaUtil::OneDay + 1;
    MersenneTwister random(kind == Hired ? 11 : 12);
    for (const auto& company : Neighbours::All()) {
        const int64_t halvesADay = random.Next(1, 9);  // how often, in two days
        rows.push_back(Row(company->_id, halvesADay * (isMonthly ? days : days + 30 * Months) / 2 + random.Next(1, 30)));
    }
    Sort(rows, [](const auto& a, const auto& b) { return a->s > b->s; });
    if (!rows.empty()) RankDataSchemaUtil::SetCachedRanksByDescending(rows, rows[0]->m, 1);
    return rows;
}

}  // namespace game
