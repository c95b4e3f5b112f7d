#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UIToggle;
}

namespace game {

/// The options' page about what may call the player, in the game and outside of it.
class UIOptionNotification : public Component {
    COMPONENT(UIOptionNotification, Component)
public:
    void TogglePush();
    void ToggleUseNightTimePush();
    void ToggleChat();
    void ToggleChatInBattle();
    void ToggleNotifyByVibrate();
    void ToggleReceiveInvitationFromOnlyFriend();

protected:
    void OnStart() override;

private:
    static void ShowDeniedAlert();
    /// False when the device forbids notices: the switch then goes back.
    static bool IsAllowed(const Ref<UIToggle>& toggle);

    Ref<UIToggle> togglePush, toggleChat, toggleChatInBattle, toggleUseNightTimePush, toggleNotifyByVibrate,
        toggleReceiveInvitationFromOnlyFriend;
};

}  // namespace game
