#pragma once

#include "account/team/Session.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/base/Dict.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
}

namespace game {

/// Who stands where, page by page: from the top, around oneself, and how one's own place has changed. What has come stays for as long as
/// the popup is open. A ranking of its own says what is asked, and shows a page.
class UIRankingPopupBase : public UIPopupBase {
    COMPONENT(UIRankingPopupBase, UIPopupBase)
public:
    /// "Place 12 of 340": a company's or a house's, which Korean counts differently.
    static String OwnPlace(int32_t rank, int32_t total, bool isGuilds = false);
    void SwitchTab(const String& tab);
    void ShowPrevPage() { TurnPage(-1); }
    void ShowNextPage() { TurnPage(1); }

protected:
    struct Page {
        int32_t page = 0, minPageIndex = 0, maxPageIndex = 0;
        Func<void()> show;
    };
    template <class Answer>
    static Page PageOf(const Answer& answer, Func<void()> show) {
        return {answer.page, answer.minPageIndex, answer.maxPageIndex, std::move(show)};
    }

    /// `place` names the ranking for Arrived. Page -1 is the one that the server chooses.
    virtual void RequestPage(bool isTop, int32_t page, int32_t place) = 0;
    virtual void RequestTrend(int32_t place) = 0;
    /// Of several rankings the one that is shown.
    virtual int32_t Ranking() const { return 0; }
    virtual int64_t TrendStart() const = 0;  // of today's

    void Arrived(int32_t place, const Page& page);
    void TrendArrived(int32_t place, const List<int32_t>& ranks);  // the newest first
    /// What AskServer does when nothing comes.
    Func<bool()> Again();
    void Reload() { SwitchTab(String(_tab)); }
    bool IsNear() const { return _tab == "Near"; }
    /// One's own place among all.
    void ShowOwnPlace(int32_t rank, int32_t total, bool isEmpty, bool isGuilds = false);

    /// A page's rows, each with its company. One's own is marked, and looked for among those around it.
    template <class RowParam, class Rows, class Answer>
    void ShowRows(const Ref<Rows>& list, const Answer& page) {
        if (!list) return;
        using Row = typename Rows::Elem;
        const Ptr<TeamSchema>& own = Session::Instance().TeamPtr();
        list->postProcessor = [teams = page.entryTeams, own](Row& row) {
            const String& id = row.Source()->teamId;
            const bool isOwn = id == own->_id;
            row.SetTagActive("Own", isOwn);
            row.SetParamOnly(std::make_shared<RowParam>(isOwn ? own : FindRecord(teams, &TeamSchema::_id, id), 0));
        };
        list->SetSourceList(page.pageEntries).Renew();
        if (IsNear()) list->Focus([own](Row& row) { return row.Source()->teamId == own->_id; });
    }

    Ref<UITabString> rankTab;

private:
    struct Pages {
        Dict<int32_t, Page> known;
        int32_t page = -1;  // none yet
    };
    struct Trend {
        int64_t today = 0;
        List<int32_t> ranks = Empty;
    };
    int32_t Place() const { return Ranking() * 2 + int32_t(_tab == "Top"); }
    void LookAgainAtMidnight();
    void TurnPage(int32_t step);
    void ShowPage();
    void ShowTrend(const Trend& trend);

    Ref<UILabel> labelMyRankRate;
    Ptr<UISwitcherByBool> switcherNoMyRank, switcherHasPrevPage, switcherHasNextPage;
    Ptr<UISwitcherByString> switcherRankListRoot;
    List<Ref<UILabel>> trendDateLabels, trendRankLabels;
    List<Ref<GameObject>> trendRankPoints, trendRankLines;
    float trendRankGraphRadius = 80;

    String _tab = "Top";
    Dict<int32_t, Pages> _pages;
    Dict<int32_t, Trend> _trends;
};

}  // namespace game
