#pragma once

#include "screens/hero/CollectionViewParam.h"
#include "screens/hero/UIActorCostumeInfo.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "screens/parts/item/UIItemList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class UIActorDetailInfo;
class UIActorFilterPopup;
class UIGuildInfo;
class UIMedalList;
class UIMedalListElem;
class UIModelViewer;
struct RankDataSchema;

/// Everybody who can be met on the road, whether he travels along or not.
class CollectionView : public ViewBaseEx<CollectionViewParam> {
    COMPONENT(CollectionView, ViewBaseEx<CollectionViewParam>)
public:
    void OnSelectedActor(UIActorListElem& element);
    void ShowScenes();
    /// Kew's tale of the bridge, once more.
    void MoveToIntroTutorial();
    void OpenActorDetailPopup();
    void CloseActorDetailPopup();
    /// After a page has changed the hero.
    void RefreshSelectedActorRelatedInfos();
    Ptr<ActorSchema> SelectedActorSchema() const { return listActor ? listActor->Source() : nullptr; }

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void OnContextEntered(ViewContext& context) override;
    String GetTargetViewContextName() const override { return tabMode ? tabMode->Source() : String(Empty); }

private:
    void SetupFilter();
    void SelectHero(const Func<bool(UIActorListElem&)>& wanted);

    Ref<UIActorList> listActor;
    Ref<UITabString> tabMode;
    Ref<UIActorFilterPopup> actorFilterPopup;
    Ref<UIActorDetailInfo> actorDetailPopup;
    Ptr<UISwitcherByBool> switcherVisibleActorDetailPopup;
};

/// One page about the chosen hero: his playbill, or what he can do.
class CollectionViewContext : public ViewContextEx<CollectionView, CollectionViewParam> {
    COMPONENT(CollectionViewContext, ViewContextEx<CollectionView, CollectionViewParam>)
public:
    virtual void OnSelectedActor(const Ptr<ActorSchema>& hero);

protected:
    Ref<UIModelViewer> modelViewer;

private:
    Ref<UIActorInfo> infoActor;
    Ref<UIActorSkillList> listSkill;
};

/// Every costume of a hero, on himself.
class CollectionViewContextHeroCostume : public CollectionViewContext {
    COMPONENT(CollectionViewContextHeroCostume, CollectionViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnTouch(bool isDown);
    void OnDrag(Vec2 delta);
    void ChangeOrientationPortrait();
    /// Where the costume can be got.
    void ShowWhere();

protected:
    void OnStartup() override;
    void OnCleanup() override;

private:
    void TryOn();

    Ref<UICostumeWardrobe> wardrobe;
    Ptr<UISwitcherByBool> switcherIsOwned;
    bool isTap = false;  // he bows to a touch that didn't turn him
};

/// A company's hero in the ranking of his race.
struct UIActorBattlePowerRankingInfoSource {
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

/// Another company's hero: what he wears, his runes, his numbers.
class UIActorRankingDetailPopup : public UIPopupBase {
    COMPONENT(UIActorRankingDetailPopup, UIPopupBase)
public:
    /// `rank` below 1: none.
    static void Show(const TeamSchema& team, int32_t rank, const Ptr<ActorSchema>& actor, UIPopupCallback callback);
    void ChangeContext(const String& name);
    void LookCloser(UIItemListElem& element);

private:
    Ref<UILabel> labelTeamName;
    Ref<UITabString> tabMenu;  // "Equip", "Rune", "Ability"
    Ptr<UISwitcherByBool> switcherShowAbility, switcherHasGuild;
    Ref<UIActorInfo> infoActor;
    Ref<UIGuildInfo> infoGuild;
    Ref<UIItemList> listEquip;
    Ref<GameObject> objNothing;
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
        switcherNoSelectedRank;

    Pages top, near;
    bool isTop = true;
    int32_t asked = 0;  // answers to older questions are dropped
};

}  // namespace game
