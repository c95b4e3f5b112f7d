/*
 * Shows six settings as toggles and saves each when its toggle is moved. Two pairs hang together:
 * chat with chat in battle, and push with push at night. Turning off the first of a pair shows the
 * second as off but keeps its saved value; turning on the second turns on the first. The handlers
 * reach each other by changing toggles, so each of the dependent ones stops when its toggle
 * already shows what is in force.
 */
#include "screens/option/UIOptionNotification.h"

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "core/GlobalSaveData.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "platform/Push.h"
#include "screens/option/OptionControls.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIOptionNotification, togglePush, toggleChat, toggleChatInBattle, toggleUseNightTimePush, toggleNotifyByVibrate,
        toggleReceiveInvitationFromOnlyFriend)
METHODS(UIOptionNotification, TogglePush, ToggleUseNightTimePush, ToggleChat, ToggleChatInBattle, ToggleNotifyByVibrate,
        ToggleReceiveInvitationFromOnlyFriend)

/// Whoever wants no line of the chat wants none in battle either.
static bool TellsInBattle() {
    // With chat off and chat in battle saved as on, this is false, and the toggle shows off. Once
    // chat is on again the saved value shows through.
    const GlobalSaveData& save = GlobalSaveData::Instance();
    return save.EnableChatNotification() && save.EnableChatNotificationInBattle();
}
/// And whoever wants no notices wants none at night.
static bool TellsAtNight() {
    const GlobalSaveData& save = GlobalSaveData::Instance();
    return save.EnablePushNotification() && save.UseNightTimePush();
}

void UIOptionNotification::OnStart() {
    using C = OptionControls;
    const GlobalSaveData& save = GlobalSaveData::Instance();
    const GameOptionManager& options = GameOptionManager::Instance();
    // The toggles get their values before any handler follows them, so that opening the page
    // neither saves anything nor raises an alert.
    C::Show(togglePush, save.EnablePushNotification());
    C::Show(toggleChat, save.EnableChatNotification());
    C::Show(toggleChatInBattle, TellsInBattle());
    C::Show(toggleUseNightTimePush, TellsAtNight());
    // Saved the other way round: the option says "disable", the toggle says "on".
    C::Show(toggleNotifyByVibrate, !options.DisableNotifyByVibrate());
    C::Show(toggleReceiveInvitationFromOnlyFriend, options.NotifyInvitationFromOnlyFriend());
    C::Follow(*this, togglePush, [this] { TogglePush(); });
    C::Follow(*this, toggleChat, [this] { ToggleChat(); });
    C::Follow(*this, toggleChatInBattle, [this] { ToggleChatInBattle(); });
    C::Follow(*this, toggleUseNightTimePush, [this] { ToggleUseNightTimePush(); });
    C::Follow(*this, toggleNotifyByVibrate, [this] { ToggleNotifyByVibrate(); });
    C::Follow(*this, toggleReceiveInvitationFromOnlyFriend, [this] { ToggleReceiveInvitationFromOnlyFriend(); });
}

void UIOptionNotification::ShowDeniedAlert() { UIAlert::Refuse("code.uioptionnotification.1"); }

bool UIOptionNotification::IsAllowed(const Ref<UIToggle>& toggle) {
    // Turning off needs no permission from the device.
    if (!OptionControls::IsOn(toggle) || SDK::Push::IsPushAllowed()) return true;
    ShowDeniedAlert();
    // Runs the toggle's handler once more, now with off, before this returns. For push that inner
    // call saves false; for night it finds nothing to change. The outer handler must therefore
    // stop on false, or it would go on with work that is already done.
    toggle->Set(false);  // which is told, and kept
    return false;
}

void UIOptionNotification::TogglePush() {
    if (!IsAllowed(togglePush)) return;
    const bool on = OptionControls::IsOn(togglePush);
    GlobalSaveData::Instance().SetEnablePushNotification(on);
    SDK::Push::SetPushNotificationEnabled(on);
    if (TeamCache* cache = Session::Instance().TeamCache()) cache->UpdatedPushRegistrationId = false;  // the server hears of it again
    // Comes after the saving, because TellsAtNight reads the saved push value.
    OptionControls::Show(toggleUseNightTimePush, TellsAtNight());
}
void UIOptionNotification::ToggleUseNightTimePush() {
    const bool on = OptionControls::IsOn(toggleUseNightTimePush);
    // The comparison comes before IsAllowed, so a toggle that merely follows push raises no alert
    // and leaves the saved night value as it was.
    if (on == TellsAtNight() || !IsAllowed(toggleUseNightTimePush)) return;
    GlobalSaveData::Instance().SetUseNightTimePush(on);
    // Night must be saved before push is turned on. TogglePush shows the night toggle anew from
    // the saved values, and with the old one it would switch it straight back off.
    if (on) OptionControls::Show(togglePush, true);
}
void UIOptionNotification::ToggleChat() {
    GlobalSaveData::Instance().SetEnableChatNotification(OptionControls::IsOn(toggleChat));
    OptionControls::Show(toggleChatInBattle, TellsInBattle());
}
void UIOptionNotification::ToggleChatInBattle() {
    const bool on = OptionControls::IsOn(toggleChatInBattle);
    if (on == TellsInBattle()) return;  // it only followed the other one
    GlobalSaveData::Instance().SetEnableChatNotificationInBattle(on);
    // Same order as for the night: ToggleChat reads the value saved just above.
    if (on) OptionControls::Show(toggleChat, true);
}
void UIOptionNotification::ToggleNotifyByVibrate() {
    GameOptionManager::Instance().SetDisableNotifyByVibrate(!OptionControls::IsOn(toggleNotifyByVibrate));
}
void UIOptionNotification::ToggleReceiveInvitationFromOnlyFriend() {
    GameOptionManager::Instance().SetNotifyInvitationFromOnlyFriend(OptionControls::IsOn(toggleReceiveInvitationFromOnlyFriend));
}

}  // namespace game
