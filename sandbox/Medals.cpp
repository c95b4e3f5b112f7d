/*
 * Gives medals to the first hundred of each ranking when a new period has begun. Every Medals
 * object adds a Source, and the weekly duty goes through them all, fetches the standings and
 * changes the teams found there. What has been posted under "medals" keeps a category from being
 * served twice in one period.
 */
#include "sandbox/Medals.h"

#include <algorithm>
#include <vector>

#include "data/BalanceManager.h"
#include "data/MedalUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "sandbox/Sandbox.h"

namespace game {
namespace {

// The constructors set exactly one of the two functions; the duty looks at `rankings` first.
struct Source {
    MedalCategoryType category;
    Medals::Ranking ranking = nullptr;
    Medals::Rankings rankings = nullptr;
};
// A static inside a function exists as soon as it is asked for, so Medals objects in other files
// may register in whatever order they are made.
std::vector<Source>& Sources() {
    static std::vector<Source> sources;
    return sources;
}

const Duty weekly([](Caller& caller) {
    constexpr size_t Best = 100;
    const MedalBalanceData& rules = MedalRows();
    const int64_t week = PlanSchemaUtil::GetPeriodStart(rules.resetPlan, caller.Now());
    for (const Source& source : Sources()) {
        const String category = Format("{0}", int32_t(source.category)), now = Format("{0}", week);
        if (caller.GetAccounts().Posted("medals").ValueOf(category) == now) continue;
        caller.GetAccounts().Post("medals", category, now);
        Dict<int32_t, List<String>> rankings;
        // A single ranking goes under subtype 0. It is asked for week - 1, the last moment before
        // the new period.
        if (source.rankings) rankings = source.rankings(caller);
        else rankings.Add(0, source.ranking(caller, week - 1));
        for (const auto& [subType, ranking] : rankings)
            for (size_t i = 0; i < std::min(ranking.size(), Best); ++i) {
                if (!caller.GetAccounts().Load(ranking[i])) continue;  // a company without a player
                caller.Change(ranking[i], [&](TeamSchema& team) {
                    List<Ptr<MedalSchema>>& medals = team.GetMedals();
                    // Clears out what has run out by the start of this period before the new medal
                    // is added.
                    std::erase_if(medals, [week](const auto& medal) { return medal->expires <= week; });
                    medals.push_back(std::make_shared<MedalSchema>(
                        MedalSchema{MedalUtil::Make(int32_t(source.category), subType, 0), int32_t(i) + 1, week + rules.keepTime}));
                });
            }
    }
});

}  // namespace

Medals::Medals(MedalCategoryType category, Ranking ranking) { Sources().push_back({category, ranking}); }
Medals::Medals(MedalCategoryType category, Rankings rankings) { Sources().push_back({category, nullptr, rankings}); }

}  // namespace game
