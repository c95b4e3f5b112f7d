#pragma once

#include "account/social/IChatNotificationAcceptable.h"
#include "engine/base/Hook.h"
#include "engine/object/Routine.h"
#include "screens/camp/CampViewParam.h"
#include "ui/ViewBase.h"

namespace game {

class HelperSpeechManager;
class UISlide;
struct UISwitcherByBool;

/// Home: the squad around the fire, the companion and the pet, and the ways to everything else.
class CampView : public ViewBaseEx<CampViewParam>, public IChatNotificationAcceptable {
    COMPONENT(CampView, ViewBaseEx<CampViewParam>)
public:
    void CheckWhenBack(Func<void(bool)> callback) override;
    bool CanShowChatNotifictaion() const override;
    /// Called in every frame in which the player may hear that others invite him; set by whoever asks their server now and then.
    static inline Hook<void()> checkInvitations{"CampView::checkInvitations", "arena games"};

    // ---- the buttons ----
    void ChooseSquad();
    void ShowQuickMenu();
    /// What there is at the inn: guests, quests and kettles lie behind doors of their own.
    void ShowInn();
    void GoToPackageShop();
    void GoToTeam();
    void ShowSeasonPass();
    void TouchRozo();

protected:
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    Routine LoadCampModelAndPreload(bool comesBack);
    void Arrive();
    void NoteWhereFrom();
    void ShowSeasonPassButton();
    void ShowGiftButton();
    void LetCompanionSpeak();
    void ProcessPicking();
    void UpdateQuickMenu();

    List<Ref<UISlide>> exclusiveHidingSlides;  // out of the way while the quick menu is open
    Ref<HelperSpeechManager> helperSpeechManager;
    Ptr<UISwitcherByBool> seasonPassBtnSwitcher;
    Ptr<UISwitcherByBool> taleIsNewSwitcher, giftWaitsSwitcher;
    RoutineHandle placing;
    game::ViewType comesFrom = ViewType::NoView;
    bool hooked = false;
    bool forceInQuickMenuCheck = false, lastInQuickMenu = false, requestedEnterMainViews = false;
    int64_t nextArrival = 0;  // that counts for whoever is here already
};

}  // namespace game
