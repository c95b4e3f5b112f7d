/*
 * Declares the popups of the league: a ranking with two tabs, the rewards of a season, and the
 * notice after a change of tier. They are opened through their static Show with a league entry.
 * The ranking keeps state while it is open, namely the tab, a cache of pages for each tab and its
 * own copy of the entry. The other two hold just the parts that Show fills.
 */
#pragma once

#include "data/ChessRecords.h"
#include "screens/chess/UIChessRankEntryInfo.h"
#include "screens/rank/RankingPages.h"
#include "server/requests/ChessRequests.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

/// The season's ranking: the best, and those around the player.
class UIChessRankingPopup : public UIPopupBase {
    COMPONENT(UIChessRankingPopup, UIPopupBase)
public:
    static void Show(const ChessRankEntrySchema& myEntry);
    void SwitchTab(const String& key);
    void ShowPrevPage() { TurnPage(-1); }
    void ShowNextPage() { TurnPage(1); }

private:
    using Page = GameRequest::GetChessRankingPaged::ResponseData;
    // Gives a reference, so that turning or keeping a page changes the tab's own cache. Which one
    // it is depends on _isTop at the moment of the call.
    RankingPages<Page>& Current() { return _isTop ? _cachedTop : _cachedNear; }
    void TurnPage(int32_t offset);
    void RequestAndInvalidate(int32_t page);
    void Refresh();

    Ref<UITexture> texPortrait;
    Ref<UIChessRankEntryInfo> myEntryInfo;
    Ref<UIChessRankEntryList> listEntries;
    Ref<UITabString> rankTab;
    Ptr<UISwitcherByBool> switcherHasEntries, switcherHasPrevPage, switcherHasNextPage;

    bool _isTop = true;
    RankingPages<Page> _cachedTop, _cachedNear;
    // Set by Show before the first tab is chosen. Answers replace its teamId.
    Ptr<ChessRankEntrySchema> _myEntry;
    // Stays 0 until an answer brings it; the rate of the rank is 0 as long.
    int32_t _totalRank = 0;
};

/// A row of what a season's end brings.
class UIChessRankRewardListElem : public UIInfo<ChessSeasonRewardData> {
    COMPONENT(UIChessRankRewardListElem, UIInfo<ChessSeasonRewardData>)
public:
    // Decided from outside, since a row doesn't know the player's rank.
    void SetMine(bool isMine);

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelRankRewardRange;
    // Paired by index with the labels below.
    List<Ref<UISprite>> sprRewardIcons;
    List<Ref<UILabel>> labelRewardAmounts;
    Ref<GameObject> stateMine;
};
class UIChessRankRewardList : public UIList<UIChessRankRewardListElem, ChessSeasonRewardData> {
    COMPONENT(UIChessRankRewardList, UIList<UIChessRankRewardListElem, ChessSeasonRewardData>)
};
// What the season would pay the player as things stand, among the rewards of the other places.
class UIChessRewardPopup : public UIPopupBase {
    COMPONENT(UIChessRewardPopup, UIPopupBase)
public:
    static void Show(const ChessRankEntrySchema& myEntry);

private:
    Ref<UIChessRankRewardList> listReward;
    Ref<UIChessRankEntryInfo> myEntryInfo;
    Ref<UILabel> labelCurCrystalRewardAmount, labelCurHigherRewardAmount, labelNextSeason;
    Ptr<UISwitcherByBool> switcherHasPlayed, switcherPaysCoins;
};

/// Another lamp burns for the company now.
class UIChessLeagueTierChangedPopup : public UIPopupBase {
    COMPONENT(UIChessLeagueTierChangedPopup, UIPopupBase)
public:
    static void Show(bool isPromotion, const Ptr<ChessRankEntrySchema>& entry);

private:
    Ptr<UISwitcherByBool> switcherByPromotion;
    Ref<UIChessRankEntryInfo> chessRankEntryInfo;
    Ref<UILabel> labelMessage;
    Ref<GameObject> rootPromotionEffect;
};

}  // namespace game
