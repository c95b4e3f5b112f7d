#pragma once

#include "account/modes/RankDataSchemaUtil.h"
#include "engine/base/Dict.h"

namespace game {

/// Pages of a ranking that the player has seen: those from the best on, or those around him. `PageT` is the answer that brings one.
template <class PageT>
struct RankingPages {
    int32_t page = -1;  // the one that is shown; the server chooses the first
    int32_t first = 0, last = 0;
    Dict<int32_t, Ptr<PageT>> seen;

    Ptr<PageT> Current() const { return seen.ValueOf(page); }
    /// Before the present one, or after it.
    bool Has(int32_t offset) const { return page >= 0 && page + offset >= first && page + offset <= last; }
    /// False: it has to be asked for first. Until it comes, the present one stays, and for good if it can't be had.
    bool Turn(int32_t wanted) {
        if (!seen.Contains(wanted)) return false;
        page = wanted;
        return true;
    }
    void Keep(const Ptr<PageT>& answer) {
        if constexpr (requires { answer->pageRanks; })  // in others each place is written
            RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByDescending(answer->pageRanks, answer->pageTopRank, answer->page2ndRank);
        if (answer->maxPageIndex < last) seen = {};  // somebody has left the list: everything moves up
        page = answer->page;
        first = answer->minPageIndex;
        last = answer->maxPageIndex;
        seen[page] = answer;
    }
};

}  // namespace game
