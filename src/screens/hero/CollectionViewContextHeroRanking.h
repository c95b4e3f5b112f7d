/*
 * Declares the ranking page of the hero collection, the row it shows and the list of such rows. A
 * row carries one placing, with team and hero joined from the server's answer. The page keeps what
 * it has loaded in two sets, one for the top and one for the surroundings of the company's own
 * place, and the open tab decides which of them is read and turned.
 */
#pragma once

#include "screens/hero/CollectionView.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

class UIGuildInfo;
class UIMedalList;
class UIMedalListElem;

/// A company's hero in the ranking of his race.
struct UIActorBattlePowerRankingInfoSource {
    // Either of the two may be null when the answer had no record for this place.
    Ptr<TeamSchema> team;
    Ptr<ActorSchema> actor;
    int32_t rank = 0, battlePower = 0, challengeAchievementProgress = 0;
};
class UIActorBattlePowerRankingListElem : public UIInfo<UIActorBattlePowerRankingInfoSource> {
    COMPONENT(UIActorBattlePowerRankingListElem, UIInfo<UIActorBattlePowerRankingInfoSource>)
    LAYOUT_ASKS((None, Rank, BattlePower, ChallengeAchievementProgress), (Always, IsMyTeam, IsNotMyTeam, HasGuild))
public:
    void ShowMedal(UIMedalListElem& medal);

protected:
    void OnRefresh() override;

private:
    Ref<UIActorInfo> infoActor;
    Ref<UIGuildInfo> infoGuild;
    Ref<UILabel> labelTeamName;
    Ref<UIMedalList> listMedal;  // what the company has won, and this hero
};
class UIActorBattlePowerRankingList : public UIList<UIActorBattlePowerRankingListElem, UIActorBattlePowerRankingInfoSource> {
    COMPONENT(UIActorBattlePowerRankingList, UIList<UIActorBattlePowerRankingListElem, UIActorBattlePowerRankingInfoSource>)
};

/// Whose hero of that race is strongest: from the top, or around one's own place.
class CollectionViewContextHeroRanking : public CollectionViewContext {
    COMPONENT(CollectionViewContextHeroRanking, CollectionViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnRankTab(const String& tab);
    void ShowPrevPage() { Turn(-1); }
    void ShowNextPage() { Turn(1); }
    void PostBattlePower();
    void OnSelectedRank(UIActorBattlePowerRankingListElem& element);
    void ShowRankDetailPopup();

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    using Rows = List<Ptr<UIActorBattlePowerRankingInfoSource>>;
    struct Pages {
        // Loaded rows by page number. An entry with no rows is a page known to be empty; a page
        // without an entry has not been loaded or was dropped, and must be asked for.
        Dict<int32_t, Rows> known;
        int32_t page = -1, first = 0, last = 0;  // -1: the server chooses
    };
    Pages& Current() { return isTop ? top : near; }
    void Turn(int32_t offset);
    void Ask(int32_t page);
    void Show();
    void ShowWhenPostable();

    Ref<UITabString> rankTab;
    Ref<UIActorBattlePowerRankingList> listRanks;
    Ref<UILabel> labelRankingTitle, labelPostBtn;
    Ptr<UISwitcherByBool> switcherIsEmpty, switcherCanPost, switcherWaitForResponse, switcherHasPrevPage, switcherHasNextPage,
        switcherNoSelectedRank, switcherShowsGear;

    Pages top, near;
    // isTop picks the open tab, and with it the set that Current returns; isEntering holds back
    // the question while OnEnter sets the tab.
    bool isTop = true, isEntering = false;
    int32_t asked = 0;  // answers to older questions are dropped
};

}  // namespace game
