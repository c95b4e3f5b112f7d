/*
 * Keeps one named list of scores in the accounts, as decimal text by team, and makes a ranking of
 * it. Ranking puts the teams and the road's companies together in no order that matters; Place
 * then sorts them and gives out the places.
 */
#include "sandbox/ScoreBoard.h"

#include "engine/base/Sort.h"
#include "engine/text/Format.h"
#include "sandbox/Accounts.h"
#include "sandbox/Neighbours.h"

namespace game {

int64_t ScoreBoard::ScoreOf(const String& teamId) const { return std::atoll(accounts.Posted(name).ValueOf(teamId).c_str()); }
void ScoreBoard::Write(const String& teamId, int64_t score) const { accounts.Post(name, teamId, Format("{0}", score)); }

ScoreBoard::Ranks ScoreBoard::Ranking(const Func<int64_t(size_t company)>& road) const {
    Ranks rows = Empty;
    for (const auto& [team, score] : accounts.Posted(name)) rows.push_back(Row(team, std::atoll(score.c_str())));
    for (size_t i = 0; i < Neighbours::All().size(); ++i) rows.push_back(Row(Neighbours::All()[i]->_id, road(i)));
    return Place(std::move(rows));
}
Ptr<RankDataSchema> ScoreBoard::Row(const String& id, int64_t score) {
    const auto row = std::make_shared<RankDataSchema>();
    row->m = id;
    row->s = score;
    return row;
}
ScoreBoard::Ranks ScoreBoard::Place(Ranks rows) {
    Sort(rows, [](const auto& a, const auto& b) { return a->s > b->s; });
    // Equal scores share a place, and the next lower one skips: 90, 70, 70, 50 become 1, 2, 2, 4.
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i]->cachedRank = i > 0 && rows[i]->s == rows[i - 1]->s ? rows[i - 1]->cachedRank : int32_t(i) + 1;
    return rows;
}

}  // namespace game
