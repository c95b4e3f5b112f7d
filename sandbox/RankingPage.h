#pragma once

#include <algorithm>

#include "core/Game.h"
#include "sandbox/Neighbours.h"

namespace game {

/// One page of a ranking, the best first. `Row` has the members `m` and `s`, and its place in `cachedRank`.
struct RankingPage {
    static constexpr int32_t Size = 10;
    size_t begin = 0, end = 0;

    /// The last page is as full as the others, so that whoever is last has neighbours, too.
    static int32_t Begin(int32_t page, int32_t total) { return std::max(0, std::min(page * Size, total - Size)); }

    /// Fills what all answers with pages have in common. Without a place of one's own nothing is near.
    template <class Rows, class Answer>
    RankingPage(const Rows& rows, const String& ownId, bool isTop, int32_t page, Answer& answer) {
        size_t own = 0;
        while (own < rows.size() && rows[own]->m != ownId) ++own;
        const bool isRanked = own < rows.size();
        answer.totalRank = int32_t(rows.size());
        answer.maxPageIndex = std::max(0, answer.totalRank - 1) / Size;
        if (isRanked) {
            answer.myRank = rows[own]->cachedRank;
            answer.myScore = int32_t(rows[own]->s);
            answer.myPageIndex = int32_t(own) / Size;
        }
        if (!isTop && !isRanked) {
            answer.maxPageIndex = 0;
            return;
        }
        answer.page = std::clamp(page >= 0 ? page : isTop ? 0 : answer.myPageIndex, 0, answer.maxPageIndex);
        begin = size_t(Begin(answer.page, answer.totalRank));
        end = std::min(rows.size(), begin + Size);
        for (size_t i = begin; i < end; ++i) {
            if (i == begin) answer.pageTopRank = rows[i]->cachedRank;
            else if (answer.page2ndRank == 0 && rows[i]->s != rows[begin]->s) answer.page2ndRank = rows[i]->cachedRank;
            answer.pageRanks.push_back(rows[i]);
        }
    }
};

/// One page of a ranking whose rows are whole entries, with the companies that stand there. `sent` says which.
template <class Entries, class Member, class Sent, class Find, class Answer>
void TellEntryPage(const Entries& ranking, Member score, const String& ownId, const Sent& sent, const Find& findTeam, Answer& answer) {
    constexpr int32_t Size = RankingPage::Size;
    answer.totalRank = int32_t(ranking.size());
    answer.maxPageIndex = std::max(0, answer.totalRank - 1) / Size;
    for (const auto& entry : ranking)
        if (entry->teamId == ownId) {
            answer.myRank = entry->rank;
            answer.myScore = (*entry).*score;
            answer.myPageIndex = (entry->rank - 1) / Size;
        }
    answer.page = std::clamp(sent.page >= 0 ? sent.page : sent.isTop ? 0 : answer.myPageIndex, 0, answer.maxPageIndex);
    const int32_t begin = RankingPage::Begin(answer.page, answer.totalRank);
    for (int32_t i = begin; i < std::min(answer.totalRank, begin + Size); ++i) {
        const Ptr<TeamSchema> team = findTeam(ranking[size_t(i)]->teamId);
        if (!team) continue;
        answer.pageEntries.push_back(ranking[size_t(i)]);
        answer.entryTeams.push_back(Neighbours::Card(*team));
        if (const Ptr<ActorSchema> hero = Neighbours::Representative(*team)) answer.entryRepActors.push_back(Neighbours::Card(*hero));
    }
}

}  // namespace game
