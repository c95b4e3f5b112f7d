// Chalk and Pegs: who stands where, the way to a table, and what pieces cost. The duels themselves are played at the live server.

#include <algorithm>

#include "account/modes/ChessDeals.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/ChessLeague.h"
#include "sandbox/Luck.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/RankingPage.h"
#include "sandbox/live/LiveServer.h"
#include "server/requests/ChessRequests.h"

namespace game {
namespace {

// Answers requests about the chess league: the main view, two ways to read the ranking, the way
// into a duel, its reward, and the cost of pieces. A handler builds a fresh ChessLeague from the
// accounts and the present time when it needs ranks or seasons. A duel runs through prepare, which
// gives out a port and a key, then the live server, then end, which pays by what the league has
// noted of the open duel. What breaks a rule leaves through Demand as a Refusal.
void Demand(bool holds) {
    if (!holds) throw Refusal("Chess_NotPossible");
}
ChessLeague LeagueFor(const Caller& caller) { return ChessLeague(caller.GetAccounts(), caller.Now()); }

using namespace GameRequest;

const Answers<EnterChessMainView> enter([](Caller& caller, const auto&, auto& answer) {
    ChessLeague league = LeagueFor(caller);
    // Enter comes before the record is put in the answer, so the client sees the record as Enter
    // left it.
    ChessDeals::Enter(caller.Team(), caller.Now());
    const ChessRankEntrySchema own = league.Of(caller.Team());
    answer.chess = caller.Team().chess;
    answer.curSeasonStartTime = league.SeasonStart();
    answer.nextSeasonStartTime = league.NextSeasonStart();
    answer.myLeagueTier = own.leagueTier;
    answer.myLp = own.lp;
    answer.myRank = own.rank;
    answer.myBattleCnt = own.battleCnt;
    answer.myWinCnt = own.winCnt;
});

/// Others see a company as it is now, whenever it has played: its name, its flag, and who stands for it on the board.
void Tell(const Caller& caller, const Ptr<ChessRankEntrySchema>& entry, List<Ptr<ChessRankEntrySchema>>& entries) {
    // Where no company is found, the entry goes out with the name it already had.
    if (const Ptr<TeamSchema> team = Neighbours::Find(caller, ChessLeague::TeamIdOf(entry->teamId)))
        entry->teamName = ChessLeague::NameOf(*team);
    entries.push_back(entry);
}

const Answers<GetChessTopRanking> getBest([](Caller& caller, const auto& sent, auto& answer) {
    constexpr int32_t Most = 100;
    answer.rankEntries = Empty;
    // A start below 1 becomes 1 and the number is held within 0 to 100, so a wish for 500 rows
    // from rank 0 gives ranks 1 to 100.
    const int32_t first = std::max(sent.startRank, 1), count = std::clamp(sent.num, 0, Most);
    for (const auto& entry : LeagueFor(caller).Ranking())
        if (entry->rank >= first && entry->rank - first < count) Tell(caller, entry, answer.rankEntries);
});

const Answers<GetChessRankingPaged> getPage([](Caller& caller, const auto& sent, auto& answer) {
    constexpr int32_t Size = RankingPage::Size;
    ChessLeague league = LeagueFor(caller);
    const ChessRankEntrySchema own = league.Of(caller.Team());
    const auto rows = league.Ranking();
    answer.pageEntries = Empty;
    answer.myTeamId = own.teamId;
    answer.totalRank = int32_t(rows.size());
    answer.myRank = own.rank;
    answer.myLp = own.lp;
    answer.myBattleCnt = own.battleCnt;
    answer.myWinCnt = own.winCnt;
    // A caller without a rank who asks for the page around himself gets the totals above but no
    // rows.
    if (!sent.isTop && own.rank < 1) return;  // nobody is near
    // Ranks count from 1 and pages from 0. If Size were 10, rank 10 would give 9 / 10 = 0 and rank
    // 11 would give page 1.
    answer.myPageIndex = std::max(0, own.rank - 1) / Size;
    answer.maxPageIndex = (answer.totalRank - 1) / Size;
    // A negative page leaves the choice to the server: the first page for the top, otherwise the
    // caller's own. Anything beyond the last page is pulled back to it.
    answer.page = std::clamp(sent.page >= 0 ? sent.page : sent.isTop ? 0 : answer.myPageIndex, 0, answer.maxPageIndex);
    const int32_t begin = RankingPage::Begin(answer.page, answer.totalRank);
    for (int32_t i = begin; i < std::min(answer.totalRank, begin + Size); ++i) Tell(caller, rows[size_t(i)], answer.pageEntries);
});

// ---- duels ----

const Answers<PrepareChessBattle> prepare([](Caller& caller, const auto&, auto& answer) {
    const auto& chess = caller.Team().chess;
    Demand(chess && int32_t(chess->actors.size()) >= ChessRows().GetMaxPickNum());
    ChessLeague league = LeagueFor(caller);
    // Duels stay closed for the first part of a season; the very moment the preparation ends
    // already counts as open.
    Demand(caller.Now() >= league.SeasonStart() + ChessRows().seasonPrepareDuration);
    answer.entryServerIp = "127.0.0.1";
    answer.entryServerPort = caller.Live().Port();
    answer.teamId = ChessLeague::IdOf(caller.Team()._id);
    // The key is made for the same id that the answer carries, so the two belong together.
    answer.token = caller.Live().NewKey(answer.teamId, caller.ReadsKorean());
});

/// Each duel pays once, and only as it was played at the table.
const Answers<EndChessBattle> end([](Caller& caller, const auto& sent, auto& answer) {
    TeamSchema& team = caller.Team();
    ChessLeague league = LeagueFor(caller);
    const ChessLeague::Duel duel = league.OpenDuel(team);
    // The outcome must match the table's, while kills may be understated but not overstated: with
    // 5 noted, 3 passes and 6 is refused.
    Demand(duel.isOpen && sent.isWin == duel.isWin && sent.killCount >= 0 && sent.killCount <= duel.killCount);
    const ChessRankEntrySchema own = league.Of(team);
    answer.lp = own.lp;
    answer.rank = own.rank;
    answer.rewards = Empty;
    if (const auto chalk = ChessDeals::ChalkOf(team, sent.isWin, caller.Now())) answer.rewards.push_back(chalk);
    Agree(caller, answer, ChessDeals::EndDuel(team, sent.isWin, sent.killCount, caller.Now()));
    // This comes last, so that a refusal further up leaves the duel open and it can still be
    // claimed.
    league.CloseDuel(team);
});

// ---- pieces ----

const Answers<LevelUpChessActor> levelUp([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<ChessActorSchema> piece = caller.Team().FindChessActorByRaceType(sent.raceType);
    // With a maximum of 30 and a piece at 28, only 1 or 2 levels may be added. Subtracting from
    // the maximum also keeps a huge incLevel from overflowing a sum.
    Demand(piece && sent.incLevel >= 1 && sent.incLevel <= ChessRows().maxChessActorLevel - piece->level);
    Agree(caller, answer, ChessDeals::LevelUp(caller.Team(), sent.raceType, sent.incLevel));
});

const Answers<GotchaChess> openBoxes([](Caller& caller, const auto& sent, auto& answer) {
    // One Luck is shared by all calls for as long as the program runs; the team id passed to Of
    // tells the companies apart.
    static Luck luck;
    const ChessGotchaData* box = ChessRows().FindChessGotchaData(sent.id);
    Demand(box && (sent.cnt == 1 || sent.cnt == 10) && caller.Team().chess);
    MersenneTwister random(NewSeed());
    answer.rewards = ChessGotchaSelector::Select(random, *box, sent.cnt, caller.Team().chess->actors, luck.Of(caller.Team()._id, random));
    Agree(caller, answer, ChessDeals::Draw(*box, sent.cnt));
});

}  // namespace
}  // namespace game
