#pragma once

#include "data/TeamRecords.h"
#include "sandbox/Sandbox.h"

namespace game {

/// Others on the road, so that nobody is alone in a ranking: thirty companies, the same on every machine.
struct Rivals {
    static const List<Ptr<TeamSchema>>& All();
    /// The heroes of that race are dressed.
    static const List<Ptr<TeamSchema>>& With(int32_t race);
};

/// A team, or one of the others, with everything that it has. Null when there is none.
Ptr<TeamSchema> FindTeamOrRival(const Caller& caller, const String& id);
/// What others may know of a team.
Ptr<TeamSchema> CardOf(const TeamSchema& team);

/// One page of a ranking, the best first. `Row` has the members `m` and `s`, and its place in `cachedRank`.
struct RankingPage {
    static constexpr int32_t Size = 10;
    size_t begin = 0, end = 0;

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
        begin = size_t(answer.page) * Size;
        end = std::min(rows.size(), begin + Size);
        for (size_t i = begin; i < end; ++i) {
            if (i == begin) answer.pageTopRank = rows[i]->cachedRank;
            else if (answer.page2ndRank == 0 && rows[i]->s != rows[begin]->s) answer.page2ndRank = rows[i]->cachedRank;
            answer.pageRanks.push_back(rows[i]);
        }
    }
};

}  // namespace game
