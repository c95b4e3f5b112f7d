/*
 * Declares the ranking page of the office and the rows it lists. The page turns each ranked place
 * of a server page into a UIArenaHireHelpRankingInfoSource, and the list's elements draw
 * themselves from these. What the page has fetched lives in its own fields, so it lasts between
 * visits until the page decides that it is too old.
 */
#pragma once

#include "screens/office/RaidOfficeView.h"
#include "screens/rank/RankingPages.h"
#include "server/requests/RaidRequests.h"
#include "ui/UISwitcher.h"

namespace game {

class UIModelViewer;
class UITeamInfo;

// The order matters: IsHire compares with <=, and the row's text key is made from the number. A
// new kind needs both looked at.
enum class UIArenaHireHelpRankingType : int32_t { TotalHireRanking, MonthlyHireRanking, TotalHelpRanking, MonthlyHelpRanking };
const EnumType* EnumNames(const UIArenaHireHelpRankingType*);

/// A company and its place among those whose heroes are asked for, or who help.
struct UIArenaHireHelpRankingInfoSource {
    // Copied from the page into each row, so that a row can name its ranking without knowing the
    // page.
    UIArenaHireHelpRankingType type{};
    Ptr<TeamSchema> team;  // null: nobody knows it any more
    int32_t rank = 0, score = 0;
};
class UIArenaHireHelpRankingInfo : public UIInfo<UIArenaHireHelpRankingInfoSource> {
    COMPONENT(UIArenaHireHelpRankingInfo, UIInfo<UIArenaHireHelpRankingInfoSource>)
    LAYOUT_ASKS((None, Rank, Score, Type), (Always, IsMyTeam, IsNotMyTeam))
protected:
    void OnRefresh() override;

private:
    Ref<UITeamInfo> infoTeam;
};
class UIArenaHireHelpRankingListElem : public UIArenaHireHelpRankingInfo {
    COMPONENT(UIArenaHireHelpRankingListElem, UIArenaHireHelpRankingInfo)
public:
    using UIArenaHireHelpRankingInfo::SetSourceOnly;
    // Tags are reset before the new source is set, so a reused element does not carry over those
    // of its former row. The using line keeps the base's other overloads visible, which this
    // override would hide.
    UISource<UIArenaHireHelpRankingInfoSource>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override {
        ResetTags();
        return UIArenaHireHelpRankingInfo::SetSourceOnly(source, param);
    }
};
class UIArenaHireHelpRankingList : public UIList<UIArenaHireHelpRankingListElem, UIArenaHireHelpRankingInfoSource> {
    COMPONENT(UIArenaHireHelpRankingList, UIList<UIArenaHireHelpRankingListElem, UIArenaHireHelpRankingInfoSource>)
};

/// One of the office's rankings: from the top, or around one's own place; and who stands behind a name.
class RaidOfficeViewContextRanking : public ViewContextEx<RaidOfficeView, RaidOfficeViewParam> {
    COMPONENT(RaidOfficeViewContextRanking, ViewContextEx<RaidOfficeView, RaidOfficeViewParam>)
public:
    void OnRankTab(const String& tab);
    void ShowPrevPage() { TurnPage(-1); }
    void ShowNextPage() { TurnPage(1); }
    void OnSelectedRank(UIArenaHireHelpRankingListElem& elem);

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    using Page = GameRequest::GetArenaHireHelpRankingPaged::ResponseData;
    using Detail = GameRequest::GetArenaHireHelpRankingDetailInfo::ResponseData;
    // Relies on both hire kinds coming first: 0 and 1 are hiring, 2 and 3 are helping.
    bool IsHire() const { return rankingType <= UIArenaHireHelpRankingType::MonthlyHireRanking; }
    bool IsMonthlyRanking() const;
    // Gives the set itself, not a copy. Its address also serves to tell which set a request was
    // made for, so both sets must stay in place as long as the page lives.
    RankingPages<Page>& Pages() { return isNear ? near : top; }
    void ForgetOldPages();
    void WaitForNextMonth();
    void TurnPage(int32_t offset);
    void RequestAndInvalidate(int32_t page);
    void Refresh();
    void ShowDetail(const UIArenaHireHelpRankingInfoSource& row, const Detail& detail);

    UIArenaHireHelpRankingType rankingType{};
    Ref<UITabString> rankTab;
    Ref<UILabel> labelTitle, labelReset, labelRank, labelBattlePower;
    Ref<UIArenaHireHelpRankingList> listRanks;
    Ref<UITeamInfo> selectedTeam;
    Ref<UIActorInfo> repActor;
    Ref<UIModelViewer> modelViewer;
    Ptr<UISwitcherByBool> switcherIsEmpty, switcherWaitForResponse, switcherHasPrevPage, switcherHasNextPage, switcherNoSelectedRank;

    // Each set has its own current page, so changing between them does not lose the place in
    // either.
    RankingPages<Page> top, near;
    Dict<String, Ptr<Detail>> details;  // by team
    bool isNear = false;
    // Starting from 0, the first visit counts as long past and begins with empty sets.
    int64_t lastCacheTime = 0;  // when the page was left; server time
};

}  // namespace game
