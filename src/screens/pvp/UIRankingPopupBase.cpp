/*
 * Runs what ranking popups share: tabs, turning pages, the own place and the graph of past places.
 * SwitchTab shows what is stored or calls RequestPage or RequestTrend of the derived class, whose
 * answers come back through Arrived and TrendArrived. Both store under the place given with the
 * request and draw only if that place is still in view, so a late answer can't replace another
 * ranking. Place combines ranking and tab: ranking 3 gives 7 for Top and 6 for Near and Trend,
 * whose data lie in separate dictionaries.
 */
#include "screens/pvp/UIRankingPopupBase.h"

#include <algorithm>

#include "core/TimeUtil.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/rank/AsksAgain.h"
#include "screens/rank/UIRankInfo.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIRankingPopupBase, rankTab, labelMyRankRate, switcherNoMyRank, switcherHasPrevPage, switcherHasNextPage, switcherRankListRoot,
        trendDateLabels, trendRankLabels, trendRankPoints, trendRankLines, trendRankGraphRadius)
METHODS(UIRankingPopupBase, SwitchTab, ShowPrevPage, ShowNextPage)

/// Places change with the day, and many begin anew with the week.
void UIRankingPopupBase::LookAgainAtMidnight() {
    const Ptr<PlanSchema> days = PlanSchemaUtil::CreateDailyPlan("Midnight");
    PlanSchemaUtil::AddDailyTimeRange(*days, 0, 24);
    TimeEventSystem::Attach(Object()).SetPlanStartTime("Midnight", TimeEventPriority::Low, days).SetOnTime([this](int64_t) {
        const GameClient::Glance glance;
        // Trends needn't be dropped here: each carries the start of its day, which SwitchTab
        // compares.
        _pages = {};
        return Reload(), TimeEventOnTimeResult::KeepRunning;
    });
}

void UIRankingPopupBase::SwitchTab(const String& tab) {
    if (_pages.empty()) LookAgainAtMidnight();
    _tab = tab;
    const bool isTrend = tab == "Trend";
    Switch(switcherRankListRoot, isTrend ? "Trend" : "List");
    // A page below 0 means that nothing has come for this place yet.
    if (!isTrend) return _pages[Place()].page < 0 ? RequestPage(tab == "Top", -1, Place()) : ShowPage();
    const Trend* known = _trends.Find(Place());
    if (known && known->today == TrendStart()) ShowTrend(*known);
    else RequestTrend(Place());  // midnight makes today's place yesterday's
}

/// The page that is shown stays until the other one has come.
void UIRankingPopupBase::TurnPage(int32_t step) {
    Pages& pages = _pages[Place()];
    const Page* shown = _tab == "Trend" ? nullptr : pages.known.Find(pages.page);
    const int32_t wanted = shown ? shown->page + step : -1;
    // The limits are those that came with the shown page: on page 3 of 1 to 3, a step forward
    // wants 4 and is refused. So is any step on the Trend tab, or before a first page is there.
    if (!shown || wanted < shown->minPageIndex || wanted > shown->maxPageIndex) return UIAlert::Refuse("code.uiflagpvprankingpopup.6");
    if (!pages.known.Find(wanted)) return RequestPage(_tab == "Top", wanted, Place());
    pages.page = wanted;
    ShowPage();
}
void UIRankingPopupBase::Arrived(int32_t place, const Page& page) {
    Pages& pages = _pages[place];
    const Page* before = pages.known.Find(pages.page);
    // If the last page was 5 and is now 4, the stored pages belong to an older state and are all
    // dropped. The new page must therefore not be a reference into known.
    if (before && page.maxPageIndex < before->maxPageIndex) pages.known = {};  // it has become shorter
    pages.known[page.page] = page;
    pages.page = page.page;
    // Near and Trend share a place, so the tab has to be tested as well.
    if (place == Place() && _tab != "Trend") ShowPage();
}
Func<bool()> UIRankingPopupBase::Again() {
    return AsksAgain(*this, [this] {
        // Looks at what is in view when this runs, not at what was asked for: if that has come
        // meanwhile, nothing is reloaded.
        const bool isThere = _tab == "Trend" ? _trends.Contains(Place()) : _pages[Place()].page >= 0;
        if (!isThere) Reload();
    });
}
void UIRankingPopupBase::ShowPage() {
    const Pages& pages = _pages[Place()];
    // Needs a stored page under pages.page. Arrived stores the page before setting the number, and
    // TurnPage looks it up first.
    const Page& shown = *pages.known.Find(pages.page);
    Switch(switcherHasPrevPage, shown.page > shown.minPageIndex);
    Switch(switcherHasNextPage, shown.page < shown.maxPageIndex);
    shown.show();
}
String UIRankingPopupBase::OwnPlace(int32_t rank, int32_t total, bool isGuilds) {
    // A share from 0 for the first to 1 for the last: place 12 of 340 gives 11 / 339, about 0.03.
    // A total of 1 would divide by zero and counts as 0.
    const float place = total > 1 ? float(rank - 1) / float(total - 1) : 0;
    return Localizer::LTFormat(isGuilds ? "ui.ranking.guildplace" : "code.uiflagpvprankingpopup.2", place, rank, total);
}
void UIRankingPopupBase::ShowOwnPlace(int32_t rank, int32_t total, bool isEmpty, bool isGuilds) {
    Switch(switcherNoMyRank, isEmpty);
    const bool isOfLastWeek = rank > total;  // and nobody has looked anew
    // A total of 0 leaves the label blank, too, since any rank is above it.
    Write(labelMyRankRate, rank > 0 && !isOfLastWeek ? OwnPlace(rank, total, isGuilds) : String(Empty));
}

// ---- how one's place has changed ----

void UIRankingPopupBase::TrendArrived(int32_t place, const List<int32_t>& ranks) {
    const Trend& trend = _trends[place] = {TrendStart(), ranks};
    if (place == Place() && _tab == "Trend") ShowTrend(trend);
}
void UIRankingPopupBase::ShowTrend(const Trend& trend) {
    const auto& [today, ranks] = trend;
    const int32_t points = int32_t(trendRankPoints.size());
    const auto shown = ranks.begin() + std::min<ptrdiff_t>(points, std::ssize(ranks));  // a server may tell of earlier days, too
    // Also true for an empty list, so no ranks at all count as having no place.
    Switch(switcherNoMyRank, std::none_of(ranks.begin(), shown, [](int32_t rank) { return rank > 0; }));
    // Ranks come newest first but are drawn oldest first: with 7 points, point 0 reads ranks[6]
    // and point 6 reads ranks[0].
    UIRankGraphUtil::Refresh(trendRankPoints, trendRankLines, points, trendRankGraphRadius,
                             [&](int32_t i) { return ranks.ValueAt(int64_t(points) - 1 - i); }, [&](int32_t i, int32_t rank) {
        // Runs along with the index above: with 7 points, point 6 is today and point 0 lies six
        // days back.
        const DateTime date = TimeUtil::GetServerDateTime(today - (points - 1 - i) * PlanSchemaUtil::OneDay);
        Write(trendDateLabels.ValueAt(i), Localizer::LTFormat("code.uiflagpvprankingpopup.3", date.Month(), date.DayOfMonth()));
        Write(trendRankLabels.ValueAt(i),
              rank < 1 ? Localizer::LT("code.uiflagpvprankingpopup.4") : Localizer::LTFormat("code.uiflagpvprankingpopup.5", rank));
    });
}

}  // namespace game
