#pragma once

#include "account/social/IChatNotificationAcceptable.h"
#include "arena/room/LobbyCommands.h"
#include "engine/object/Routine.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UIInput;
class UILabel;
class UISprite;
}  // namespace engine

namespace game {

class IActor;
class NS_Lobby;
class UIBattleQuickMenu;
class UIBattleSubUi;
class UISlide;

struct PlazaViewParam : ViewParam {};

/// The Night Watch's yard, where companies meet: the player's hero walks among the others of his channel, and whoever has opened a raid
/// there waits for company.
class PlazaView : public ViewBaseEx<PlazaViewParam>, public IChatNotificationAcceptable {
    COMPONENT(PlazaView, ViewBaseEx<PlazaViewParam>)
public:
    bool CanShowChatNotifictaion() const override;

    // ---- the buttons ----
    void GoBack();
    void ShowQuickMenu();
    void ShowDominionModeSelectPopup();
    void PlayVictoryAnim();
    void ShowGameList();
    void ChangePlazaChannel();
    void ClickWorldBoss();
    void ClickRaid();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnUpdate() override;

private:
    void Enter(NS_Lobby& yard);
    void OnEnterPlaza(NetworkService& yard);
    void UpdatePuppets();
    Routine BuildPuppets(std::vector<ArenaNet::OpenRoom> rooms);
    void UpdateQuickMenu();
    void UpdateAnimationDelayGauge();

    List<Ref<UISlide>> exclusiveHidingSlides;  // out of the way while the quick menu is open
    Ptr<UISwitcherByBool> switcherByUnlockWorldBoss, switcherByUnlockDominion;
    Ref<UILabel> labelPlazaInfo, labelGameCount;
    Ref<GameObject> rootJoystick;
    Ref<UIBattleSubUi> latency;
    Ref<UIBattleQuickMenu> quickChat, quickEmoticon;
    Ref<UISprite> animationGauge;  // fills up until he can cheer again
    float animationDelay = 5;      // seconds

    RoutineHandle building;
    bool _forceInQuickMenuCheck = false, _lastInQuickMenu = false;
    double _lastAnimationTime = 0;
};

}  // namespace game
