/*
 * Lets the player type a channel number and asks the lobby service to move him there. Init fills
 * the labels from the current connection and has each change of the text checked again for the
 * button. Change repeats the check, since the connection or the channel may have changed since the
 * last key.
 */
#include "screens/yard/UIChangePlazaChannelPopup.h"

#include <charconv>

#include "arena/net/NetworkService.h"
#include "arena/room/LobbyCommands.h"
#include "engine/object/Members.h"
#include "engine/ui/UIInput.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIChangePlazaChannelPopup, inputTargetChannel, labelCurrentServer, labelCurrentChannel, switcherChangeBtn)
METHODS(UIChangePlazaChannelPopup, Change)

void UIChangePlazaChannelPopup::Show() {
    if (auto* popup = UIPopupBase::Show<UIChangePlazaChannelPopup>("ui/popup/ChangePlazaChannelPopup")) popup->Init();
}

void UIChangePlazaChannelPopup::Init() {
    const NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>();
    if (!yard) return;
    if (inputTargetChannel) {
        inputTargetChannel->wholeNumbers = true;
        inputTargetChannel->OnChange.Add(this, [this] { Switch(switcherChangeBtn, CheckValidChannel()); });
    }
    Write(labelCurrentServer, Localizer::LTFormat("code.uichangeplazachannelpopup.2", yard->ServerName));
    Write(labelCurrentChannel, Localizer::LTFormat("code.uichangeplazachannelpopup.3", yard->ChannelId));
    Switch(switcherChangeBtn, CheckValidChannel());
}

int32_t UIChangePlazaChannelPopup::GetChannelId() const {
    const std::string_view text = inputTargetChannel ? inputTargetChannel->Text().View() : std::string_view();
    int32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be a number that fits: "12" gives 12, while "12a", an empty field and
    // "99999999999" give 0, which CheckValidChannel refuses.
    return error == std::errc() && end == text.data() + text.size() ? number : 0;
}
bool UIChangePlazaChannelPopup::CheckValidChannel() const {
    constexpr int32_t Last = 999;
    const NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>();
    const int32_t wanted = GetChannelId();
    return yard && yard->IsConnected() && wanted >= 1 && wanted <= Last && wanted != yard->ChannelId;
}

void UIChangePlazaChannelPopup::Change() {
    const NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>();
    // Asked first, because CheckValidChannel refuses the present channel too and the player would
    // hear only the general message.
    if (yard && GetChannelId() == yard->ChannelId) return UIAlert::Refuse("code.uichat.5", yard->ChannelId);
    if (!CheckValidChannel()) return UIAlert::Refuse("code.uichat.14");
    // Find needs no null check here: CheckValidChannel has just found a connected service.
    NetworkServiceManager::Find<NS_Lobby>()->GetCommand<ArenaNet::MovePlaza>().Request(GetChannelId());
    Close();
}

}  // namespace game
