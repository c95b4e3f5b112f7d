// Who has won most in the war of the houses.

#include <algorithm>

#include "data/RecordLists.h"
#include "sandbox/HouseWar.h"
#include "sandbox/Neighbours.h"
#include "sandbox/RankingPage.h"
#include "sandbox/ScoreBoard.h"
#include "server/requests/GuildWarRequests.h"

namespace game {
namespace {

using namespace GameRequest;
using Ranks = List<Ptr<RankDataSchema>>;

// The handlers here turn the scores of the house war into ranking lists: the leading houses, all
// houses page by page, the members of one house, and all companies together. Rows come from
// HouseWar, and ScoreBoard::Place makes rankings of the people's scores. RankingPage then chooses
// the stretch to show and is handed the answer, and the loops after it add the card of each house
// or company on that stretch.
const Answers<GetGuildWarTopRankerList> getBest([](Caller& caller, const auto&, auto& answer) {
    constexpr size_t Podium = 5;
    const HouseWar war(caller);
    const Ranks ranking = war.Ranking();
    for (size_t i = 0; i < std::min(ranking.size(), Podium); ++i) {
        const Ptr<HouseState> house = caller.Houses().Find(ranking[i]->m);
        const Ranks people = ScoreBoard::Place(war.ScoresOf(*house));
        answer.pageRanks.push_back(ranking[i]);
        answer.guilds.push_back(house->Card());
        // The people are gone through in the order of their ranking, and the first who is still a
        // member is shown. A house whose scorers have all left is listed without anybody.
        for (const auto& best : people) {  // whoever has moved out doesn't stand for the house
            if (!FindRecord(house->guild->members, &GuildMemberSchema::teamId, best->m)) continue;
            Neighbours::Show(caller, answer, best->m);
            break;
        }
    }
    // Everything below reads the first row, so an empty ranking has to end here.
    if (ranking.empty()) return;
    answer.pageTopRank = ranking[0]->cachedRank;
    // Houses level with the first don't count as second: with scores of 90, 90 and 70, page2ndRank
    // comes from the house with 70. If all are level it stays unset.
    const auto isBehind = [best = ranking[0]->s](const RankDataSchema& rank) { return rank.s != best; };
    if (const Ptr<RankDataSchema> second = FirstRecord(ranking, isBehind)) answer.page2ndRank = second->cachedRank;
});

const Answers<GetGuildWarGuildRankingPaged> getHouses([](Caller& caller, const auto& sent, auto& answer) {
    const Ranks rows = HouseWar(caller).Ranking();
    const RankingPage page(rows, caller.Team().guildId, sent.isTop, sent.page, answer);
    for (size_t i = page.begin; i < page.end; ++i) answer.guilds.push_back(caller.Houses().Find(rows[i]->m)->Card());
});

// Shared by the member and the team ranking, which differ only in how their rows are gathered. The
// rows must have been placed already.
template <class Sent, class Answer>
void TellPeople(const Caller& caller, const Ranks& rows, const Sent& sent, Answer& answer) {
    const RankingPage page(rows, caller.Team()._id, sent.isTop, sent.page, answer);
    for (size_t i = page.begin; i < page.end; ++i) Neighbours::Show(caller, answer, rows[i]->m);
}
const Answers<GetGuildWarMemberRankingPaged> getMembers([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    const Ptr<HouseState> house = caller.Houses().Find(sent.guildId);
    if (!house) throw Refusal("Guild_Changed");
    TellPeople(caller, ScoreBoard::Place(war.ScoresOf(*house)), sent, answer);
});
const Answers<GetGuildWarTeamRankingPaged> getTeams([](Caller& caller, const auto& sent, auto& answer) {
    const HouseWar war(caller);
    // Scores are added up by company before anybody is placed, so 30 points for one house and 20
    // for another make a single row of 50.
    Dict<String, int64_t> scores;  // some have fought for two houses
    for (const Ptr<HouseState>& house : caller.Houses().All())
        for (const auto& row : war.ScoresOf(*house)) scores[row->m] += row->s;
    Ranks rows = Empty;
    for (const auto& [team, score] : scores) rows.push_back(ScoreBoard::Row(team, score));
    TellPeople(caller, ScoreBoard::Place(rows), sent, answer);
});

}  // namespace
}  // namespace game
