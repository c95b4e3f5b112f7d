#pragma once

#include "data/MinigameRecords.h"
#include "data/RankRecords.h"
#include "data/TeamRecords.h"
#include "screens/rank/RankingPages.h"
#include "server/requests/MinigameRequests.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

struct UIMiniGameRankingListElemSource {
    Ptr<RankDataSchema> rank;
    Ptr<TeamSchema> team;
    Ptr<ActorSchema> actor;  // who stands for the team
    String score;
};

/// A company and its place.
class UIMiniGameRankingListElem : public UIInfo<UIMiniGameRankingListElemSource> {
    COMPONENT(UIMiniGameRankingListElem, UIInfo<UIMiniGameRankingListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texRepActor;
    Ref<UILabel> labelRank, labelTeamName, labelScore;
    Ref<GameObject> objSelf;
};
class UIMiniGameRankingList : public UIList<UIMiniGameRankingListElem, UIMiniGameRankingListElemSource> {
    COMPONENT(UIMiniGameRankingList, UIList<UIMiniGameRankingListElem, UIMiniGameRankingListElemSource>)
};

struct UIMiniGameRankRewardListElemSource {
    Ptr<RankRewardData> rankRewardData;
    bool isInRank = false;  // it would be the player's today
};

/// What a place brings at the end of the week.
class UIMiniGameRankRewardListElem : public UIInfo<UIMiniGameRankRewardListElemSource> {
    COMPONENT(UIMiniGameRankRewardListElem, UIInfo<UIMiniGameRankRewardListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelRankRange;
    Ref<UIRewardGenList> listRewards;
    Ref<GameObject> objInRank;
};
class UIMiniGameRankRewardList : public UIList<UIMiniGameRankRewardListElem, UIMiniGameRankRewardListElemSource> {
    COMPONENT(UIMiniGameRankRewardList, UIList<UIMiniGameRankRewardListElem, UIMiniGameRankRewardListElemSource>)
};

/// Who is how good at a game this week: the best, those around the player, and what it brings.
class UIMiniGameRankingListPopup : public UIPopupBase {
    COMPONENT(UIMiniGameRankingListPopup, UIPopupBase)
public:
    static void Show(MiniGameType type);

    void SwitchTab(const String& key);
    void ShowPrevPage() { TurnPage(-1); }
    void ShowNextPage() { TurnPage(1); }

protected:
    using Page = GameRequest::GetMiniGameRankingPaged::ResponseData;
    using Answer = Func<void(const Ptr<Page>&)>;
    /// Other rankings ask elsewhere, and say a score in their own way.
    virtual void Ask(bool isTop, int32_t page, Answer answer);
    virtual String ScoreOf(const RankDataSchema& rank) const;
    void Init(const String& title);
    /// What AskServer does when nothing comes.
    Func<bool()> Again();

private:
    RankingPages<Page>* Current();
    bool HasPage(int32_t offset);
    void TurnPage(int32_t offset);
    void RequestAndInvalidate(int32_t page);
    void Refresh();
    void RefreshRewards();

    Ref<UITabString> tabMenu;
    Ref<UITexture> texRepActor;
    Ref<UILabel> labelTitle, labelMyRank, labelMyRankRate, labelWeekLeft;
    Ref<UIMiniGameRankingList> listRankers;
    Ref<UIMiniGameRankRewardList> listRankRewards;
    Ptr<UISwitcherByString> switcherByTab;
    Ptr<UISwitcherByBool> switcherHasRank, switcherHasPrevPage, switcherHasNextPage;

    MiniGameType _type = MiniGameType::None;
    RankingPages<Page> cachedTop, cachedNear;
    int32_t totalRank = 0, myRank = 0;
};

}  // namespace game
