#pragma once

#include "data/GuildRecords.h"
#include "data/RankRecords.h"
#include "screens/pvp/UIRankingPopupBase.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

class UIGuildInfo;
class UITeamInfo;

/// A place in one of the war's rankings. Houses have no company; of the own house's people nobody needs to read the house.
struct UIGuildWarRankingSource {
    Ptr<RankDataSchema> rank;
    Ptr<TeamSchema> team;
    Ptr<GuildSchema> guild;
};
class UIGuildWarRankingListElem : public UIInfo<UIGuildWarRankingSource> {
    COMPONENT(UIGuildWarRankingListElem, UIInfo<UIGuildWarRankingSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UITeamInfo> infoTeam;
    Ref<UIGuildInfo> infoGuild;
    Ref<UILabel> labelRank, labelScore;
    Ptr<UISwitcherByBool> switcherIsMine;
    Ptr<UISwitcherByString> switcherByWho;  // "Guild", "Team", "Member"
};
class UIGuildWarRankingList : public UIList<UIGuildWarRankingListElem, UIGuildWarRankingSource> {
    COMPONENT(UIGuildWarRankingList, UIList<UIGuildWarRankingListElem, UIGuildWarRankingSource>)
};

/// Who has done most in the house war: houses, companies, and those of the own house.
class UIGuildWarRankingListPopup : public UIRankingPopupBase {
    COMPONENT(UIGuildWarRankingListPopup, UIRankingPopupBase)
public:
    enum class CategoryMode : int32_t { Guild, Team, Member };
    static void Show();
    void OnChangeCategory(const String&) {
        if (_isOpen) Reload();
    }

protected:
    int32_t Ranking() const override;
    void RequestPage(bool isTop, int32_t page, int32_t place) override;
    void RequestTrend(int32_t) override {}  // nobody keeps it
    int64_t TrendStart() const override { return 0; }

private:
    template <class R>
    void Ask(typename R::RequestData data, int32_t place);

    Ref<UITabString> tabCategory;
    Ref<UIGuildWarRankingList> listRanking;
    Ref<UILabel> labelRank, labelScore;
    bool _isOpen = false;
};

}  // namespace game
