#pragma once

#include <optional>
#include <tuple>

#include "engine/base/PerWorld.h"
#include "screens/parts/hero/HeroViewParam.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "showcase/ViewActorCameraController.h"
#include "ui/ViewBase.h"

namespace engine {
class UIScrollView;
}

namespace game {

class HeroViewContext;
class UIActorDetailInfo;
class UIGameResourceListElem;
class UISlide;
class UIUnlockInfo;

/// One hero on his stage, and tab by tab what he can become.
///
/// The view owns what the tabs share: the list of heroes, the figure behind the screen with its camera, the sheet of all numbers, and the
/// outfit that numbers are told for.
class HeroView : public ViewBaseEx<HeroViewParam> {
    COMPONENT(HeroView, ViewBaseEx<HeroViewParam>)
public:
    /// Whom the player has left there: the page begins with him the next time.
    struct LastShown {
        String teamId;
        int32_t race = -1;
    };
    static inline PerWorld<LastShown> lastShown;

    void CheckWhenBack(Func<void(bool)> callback) override;

    // ---- for the story and for other screens ----
    Ptr<ActorSchema> SelectedActorSchema() const;
    /// Shows that tab in the strip, and its group with it. It chooses nothing.
    bool FocusTabByContextName(const String& ctxName);
    bool SelectActorByLevel(int32_t level);
    /// Of those who go out on the road: whoever falls there learns nothing.
    bool SelectLeastPractised();
    bool SelectActorByRace(int32_t race);
    bool SelectWhoHasCards();   // of his own: who can be refined goes first, then who is in the squad, then who has most
    bool SelectWhoIsRefined();  // to the last ring of his star

    // ---- for the tabs ----
    /// As if the player had touched it.
    void OpenTab(const String& name);
    int32_t CurPresetIdx() const { return curPresetIdx; }
    int32_t EquipPresetApplyFlag() const { return equipPresetApplyFlag; }
    void SetCurPresetIdx(int32_t presetIdx, int32_t equipPresetApplyFlag, bool suppressRefresh);
    void RefreshSelectedActorRelatedInfos();
    void ChangeBackgroundActor(const Ptr<ActorSchema>& hero, bool showAppear, bool force);
    void ActiveBackgroundCharacter(bool active);
    Character* ViewBackgroundCharacter() const { return viewBackgroundCharacter.Get(); }
    void SetUiVisible(bool visible);
    ViewActorCameraController* Camera() const { return viewActorCameraController.Get(); }

    // ---- buttons and touches ----
    void OnSelectedActor(UIActorListElem& element);
    void SelectNextActor();
    void SelectPrevActor();
    void OpenActorFilterPopup();
    void CloseActorFilterPopup();
    void OpenActorDetailPopup();
    void CloseActorDetailPopup();
    void OnToggleZoom();
    void OnTouch(bool isDown);
    void OnDrag(Vec2 delta);
    void OnPinch(float delta);
    void ShowLockedTab(const String& tab);
    void OnChangeGroup(const String& group);

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnContextEntered(ViewContext& context) override;
    void OnContextExited(ViewContext& context) override;
    String GetTargetViewContextName() const override;

private:
    using Rank = std::optional<std::tuple<int32_t, int32_t, int32_t>>;  // nothing: he doesn't count
    bool SelectLowest(const Func<Rank(const ActorSchema&)>& rank);
    void SetupStage();
    void WelcomeNewHeroes();
    void SetupFilter();
    void LockTabs();
    void AimDots();
    void SlideList(bool isOpen);
    void ShowGroup(const String& group);
    List<Ptr<ActorSchema>> GetActorListSources() const;
    void RenewAndRecoverySelectedActor();
    bool CheckIfExistActorByRoleType(const String& role) const;
    bool HasOthers() const;
    void Show(const Ref<UIActorInfo>& panel, const Ptr<ActorSchema>& hero) const;
    void RefreshDetailPopup();
    HeroViewContext* CurrentTab() const;

    Ref<UIActorList> listActor;
    Ref<UITabString> tabMode, tabGroup;
    Ref<UIActorInfo> infoBasic, infoDetail;
    Ref<UIActorDetailInfo> actorDetailPopup;
    Ref<UIActorFilterPopup> actorFilterPopup;
    Ref<UIScrollView> tabScrollView;
    Ref<UISlide> slideActorList;
    Ptr<UISwitcherByBool> switcherVisibleActorDetailPopup, switcherVisibleUi, switcherOthersCanGrow;
    Ptr<UISwitcherByInt> switcherActorInfoByDepth;
    float dragSensitivity = 1;

    Ptr<ActorFilterContext> actorFilterContext;
    bool dontCloseFilterPopup = false;
    int32_t listedFrom = -1;                   // who was shown when the list opened: among all he is chosen again
    Ptr<ActorSchema> listedAnew;               // only the list has changed: what he holds, wears or tries on in the tab stays
    bool isFollowing = false;                  // the group follows the tab, not the player
    bool isActiveBackgroundCharacter = false;  // whether the current tab shows the figure
    Ptr<ActorSchema> viewBackgroundActorSchema;
    Ref<Character> viewBackgroundCharacter;
    Ref<ViewActorCameraController> viewActorCameraController;
    int32_t curPresetIdx = 0, equipPresetApplyFlag = 15;
};

/// One tab of the hero's page.
class HeroViewContext : public ViewContextEx<HeroView, HeroViewParam> {
    COMPONENT(HeroViewContext, ViewContextEx<HeroView, HeroViewParam>)
public:
    /// Another hero was chosen, or the tab has just opened.
    virtual void OnSelectedActor(const Ptr<ActorSchema>&) {}
    virtual String GetCameraZoomOutConfigName() const { return "HeroView"; }
    virtual String GetCameraZoomInConfigName() const { return "HeroViewZoomIn"; }
    virtual bool ShowAppearAnim() const { return true; }
    /// Whoever is chosen and steps in is heard.
    virtual bool UseActorSelectVoice() const { return false; }
    /// False: the tab has something to close first, and has closed it.
    virtual bool OnWhenBackCallback() { return true; }
    /// A finger leaves the hero's place while his figure isn't there.
    virtual void OnTouchPlace() {}
    /// The hero has grown, or something came that the tab counts.
    virtual void OnAccountChanged() {}
    /// Asked by a popup that closes: it went with the screen, because it sent the player elsewhere. It opens again when he is back.
    static bool IsLeaving();
    /// Where a thing can be got that a step takes.
    void ShowWhere(UIGameResourceListElem& element);
    void ShowPlacesOf(int32_t itemType);

protected:
    /// Something here has grown. It flares up once the page has been drawn anew; null: what was chosen is gone.
    void Celebrate(Func<GameObject*()> place);
    /// Who is shown; null while the company has nobody.
    Ptr<ActorSchema> Hero() const { return View() ? View()->SelectedActorSchema() : nullptr; }
    void OnEnter() override {
        if (const Ptr<ActorSchema> hero = Hero()) OnSelectedActor(hero);
    }
};

}  // namespace game
