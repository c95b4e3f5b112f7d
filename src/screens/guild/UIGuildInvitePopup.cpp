#include "screens/guild/UIGuildInvitePopup.h"

#include "account/team/Session.h"
#include "screens/chat/ChatDirectMessage.h"
#include "server/AskServer.h"
#include "server/requests/GuildRequests.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIGuildInvitePopup)

void UIGuildInvitePopup::Show() {
    if (auto* popup = UIPopupBase::Show<UIGuildInvitePopup>("Ui/Popup/Guild/GuildInvitePopup")) popup->Begin();
}
void UIGuildInvitePopup::Invite(const Ptr<TeamSchema>& team) const {
    AskServer<GameRequest::SendGuildInvitation>({Team().guildId, team->_id}, [id = team->_id] {
        UIAlert::Show(Localizer::LT("code.guildviewcontextapplicant.15"), false);
        ChatDirectMessage::Send(ChatDirectMessage::MessageType::HouseInvitation, {id});
    });
}

}  // namespace game
