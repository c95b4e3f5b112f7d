#pragma once

#include "data/RankRecords.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "screens/pvp/UIRankingPopupBase.h"
#include "screens/rank/UIRankInfo.h"

namespace game {

struct UIGuildRankEntry {
    Ptr<RankDataSchema> rank;
    Ptr<GuildSchema> guild;  // one that stood here once, when it has gone
    int64_t timestamp = 0;   // of the page
};

/// A house and its place. It can be visited.
class UIGuildRankEntryInfo : public UIInfo<UIGuildRankEntry> {
    COMPONENT(UIGuildRankEntryInfo, UIInfo<UIGuildRankEntry>)
    LAYOUT_ASKS((None, Rank, Point, MonthAndDay), (Always, IsOwn = 10))
public:
    void OnEvent_VisitClick();

protected:
    void OnRefresh() override;

private:
    Ref<UIGuildInfo> guildInfo;
    double prevVisitTryTime = -1;
};
class UIGuildRankEntryList : public UIList<UIGuildRankEntryInfo, UIGuildRankEntry> {
    COMPONENT(UIGuildRankEntryList, UIList<UIGuildRankEntryInfo, UIGuildRankEntry>)
};

/// Which houses have done most this week.
class UIGuildRankingPopup : public UIRankingPopupBase {
    COMPONENT(UIGuildRankingPopup, UIRankingPopupBase)
public:
    static void Show();
    /// Whoever visits a house from here finds the ranking open at that house when he comes back.
    Func<void()> WayBack(const String& house) const;

protected:
    void RequestPage(bool isTop, int32_t page, int32_t place) override;
    void RequestTrend(int32_t) override {}  // nobody keeps it
    int64_t TrendStart() const override { return 0; }

private:
    Ref<UIGuildRankEntryList> listEntries;
    int32_t shownPage = -1, firstPage = -1;  // -1: the one that the server chooses
    String visited = Empty;
};

/// What the house's place in the last war brings its purse.
class UIGuildRankRewardPopup : public UIPopupBase {
    COMPONENT(UIGuildRankRewardPopup, UIPopupBase)
public:
    static void Show(int32_t myGuildRank, int32_t totalGuildRank);

private:
    Ref<UIRankRewardList> listGuildReward;
    Ref<UILabel> labelRank;
};

}  // namespace game
