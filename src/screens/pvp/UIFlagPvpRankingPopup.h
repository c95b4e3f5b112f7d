#pragma once

#include "screens/pvp/UIFlagPvpEntryInfo.h"
#include "server/requests/FlagPvpRequests.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

/// Who stands where in a league, tier by tier: from the top, around oneself, and how one's own place has changed. What has come stays for
/// as long as the popup is open.
class UIFlagPvpRankingPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpRankingPopup, UIPopupBase)
public:
    static void Show(const Ptr<FlagPvpEntrySchema>& entry);
    void SwitchTab(const String& tab);
    void ShowPrevPage() { TurnPage(-1); }
    void ShowNextPage() { TurnPage(1); }
    void ShowLowerTier() { ChangeTier(-1); }
    void ShowHigherTier() { ChangeTier(1); }

private:
    using Page = GameRequest::GetFlagPvpRankingPaged::ResponseData;
    struct Ranking {
        Dict<int32_t, Ptr<Page>> pages;
        int32_t page = -1;  // none yet
        const Page* Shown() const {
            const Ptr<Page>* found = pages.Find(page);
            return found ? found->get() : nullptr;
        }
    };
    void TurnPage(int32_t step);
    void ChangeTier(int32_t step);
    void Request(int32_t page);
    void RequestTrend();
    void Refresh();
    void RefreshTrend(const List<int32_t>& ranks);
    Ranking& Current() { return _rankings[_tier * 2 + int32_t(_tab == "Top")]; }

    Ref<UIFlagPvpEntryInfo> myEntryInfo;
    Ref<UIFlagPvpEntryList> listEntries;
    Ref<UITabString> rankTab;
    Ref<UILabel> labelMyRankRate, labelTier;
    Ptr<UISwitcherByBool> switcherNoMyRank, switcherHasPrevPage, switcherHasNextPage;
    Ptr<UISwitcherByString> switcherRankListRoot;
    List<Ref<UILabel>> trendDateLabels, trendRankLabels;
    List<Ref<GameObject>> trendRankPoints, trendRankLines;
    float trendRankGraphRadius = 80;

    Ptr<FlagPvpEntrySchema> _entry;
    String _tab = "Top";
    int32_t _tier = 1;
    Dict<int32_t, Ranking> _rankings;      // by tier, from the top and around oneself apart
    Dict<int32_t, List<int32_t>> _trends;  // by tier, the newest first
};

}  // namespace game
