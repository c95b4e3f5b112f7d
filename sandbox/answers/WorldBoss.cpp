// Great bosses: what a season says to whoever comes, and who is best at it.

#include "account/modes/WorldBossRules.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/GreatBosses.h"
#include "sandbox/Neighbours.h"
#include "sandbox/RankingPage.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Victories.h"
#include "server/requests/WorldBossRequests.h"

namespace game {
namespace {

/// Also for companies that may not fight yet: they may be asked along, and look at the list of rooms. So may all after the last season,
/// when there is nothing to tell but what friends have shared.
const Answers<GameRequest::EnterWorldBoss> enter([](Caller& caller, const auto&, auto& answer) {
    const WorldBossData* season = ArenaRows().GetLastWorldBossData(caller.Now());
    answer.commonRewardCount = CountShares(caller);
    if (!season) return;
    answer.worldBoss = GreatBosses::ScoresOf(caller, season->season);
    answer.entry = caller.Team().FindWorldBossEntry(season->season);
    if (!answer.entry) {
        answer.entry = std::make_shared<WorldBossEntrySchema>();
        answer.entry->season = season->season;
        answer.entry->teamId = caller.Team()._id;
        WorldBossRules::TakeEntry(caller.Team(), *answer.entry);
    }
});

const Answers<GameRequest::GetWorldBossHuntScore> getScore([](Caller& caller, const auto& sent, auto& answer) {
    answer.score = GreatBosses::ScoresOf(caller, sent.season)->GetScore(caller.Now());
});

const Answers<GameRequest::GetWorldBossRankingList> getPage([](Caller& caller, const auto& sent, auto& answer) {
    const auto rows = GreatBosses::Ranking(caller, sent.season, sent.rankingType);
    const RankingPage page(rows, caller.Team()._id, sent.isTop, sent.page, answer);
    for (size_t i = page.begin; i < page.end; ++i) {
        Neighbours::Show(caller, answer, rows[i]->m);
        if (rows[i]->m == caller.Team()._id) answer.myScore = rows[i]->s;
    }
});

const Answers<GameRequest::GetWorldBossTopRankerList> getTop([](Caller& caller, const auto& sent, auto& answer) {
    for (const auto& row : GreatBosses::Ranking(caller, sent.season, sent.rankingType)) {
        if (int32_t(answer.ranks.size()) >= sent.count) break;
        answer.ranks.push_back(row);
        Neighbours::Show(caller, answer, row->m);
    }
});

}  // namespace
}  // namespace game
