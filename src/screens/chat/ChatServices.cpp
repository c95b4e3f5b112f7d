#include "account/team/Session.h"
#include "arena/chat/Chat.h"
#include "content/CdnConfig.h"
#include "content/CdnConfigManager.h"
#include "content/CdnSetting.h"
#include "data/TeamRecords.h"
#include "engine/text/TextLayout.h"
#include "screens/chat/ChatUtil.h"
#include "screens/chat/UIChat.h"
#include "screens/chat/UIChatMsgManager.h"
#include "screens/chat/UIChatNotification.h"
#include "screens/menu/UINewsSlip.h"
#include "screens/social/BroadcastNotices.h"
#include "screens/social/UnreadChat.h"
#include "screens/startup/LoginSteps.h"
#include "screens/team/ChangeTeamDescSequence.h"
#include "ui/ViewRoot.h"

namespace game {
namespace {

using SDK::Chat;

/// The badges count what isn't being read.
void CountUnread(const ChatMessage& msg) {
    const UIChat* open = UIChat::Instance();
    if (open && msg.room->roomType == ChatRoomType::Private && open->CurrPrivateRoomId() == msg.room->roomId) return;
    if (open && msg.room->roomType == ChatRoomType::Guild && open->Mode() == UIChatSource::Mode::ChatGuild) return;
    UnreadChat::Count(int32_t(msg.room->roomType), msg.room->roomId, msg.userId, msg.timestamp);
}

void Listen() {
    UIChatMsgManager::Create();
    UIChatMsgManager& store = UIChatMsgManager::Instance();
    store.MsgAdded.Add([](const Ptr<ChatMessage>& msg) {
        if (msg->type != ChatMessage::Type::System) CountUnread(*msg);
        UIChatNotification::Tell(*msg);
        // In the camp the last word of somebody else's stands over the way out.
        if (msg->userId != Team()._id && msg->type != ChatMessage::Type::System && !ChatUtil::IsChatBlacklistTeam(msg->userId))
            UIChatLine::Say(msg->HasExtra("notification") ? String(Empty) : msg->nickname,
                            msg->SupportBBCode() ? StripMarkup(msg->message.View()) : msg->message);
    });
    store.GameNotices.Add([](const List<Ptr<SDK::GameNotice>>& notices) { BroadcastNotices::Instance().Receive(notices); });
    ViewRoot::SetBackHandler(ViewRoot::BackOrder::Chat,
                             [] { return UIChatMsgManager::HasInstance() && UIChatMsgManager::Instance().OnBackKey(); });
    ChatUtil::TryConnect();
}

const PlayService service(PlayService::Chat, [](const Ptr<TeamSchema>&, const LoginContext&) {
    Chat::Init();
    const CdnRegionConfig* region = CdnSetting::UseCdn() ? CdnConfigManager::Instance().SelectedRegionConfig() : nullptr;
    if (region && !region->chat_server_host.empty()) Chat::SetHostAddress(region->chat_server_host, region->chat_server_port);
});
const PlayService messages(PlayService::ChatMessages, [](const Ptr<TeamSchema>&, const LoginContext&) { Listen(); });
const LoginReset reset(LoginReset::Chat, [] {
    UIChatMsgManager::DestroyManager();
    Chat::Disconnect();
    UIChatLine::Say(Empty, Empty);
});
const ConnectionLost lost([] { Chat::Disconnect(); });

const int hooks = [] {
    UnreadChat::privateRooms = [] {
        List<String> rooms = Empty;
        for (const Ptr<ChatRoom>& room : Chat::GetJoinedRooms(ChatRoomType::Private)) rooms.push_back(room->roomId);
        return rooms;
    };
    ChangeTeamDescSequence::isBannedWord = [](const String& text) { return Chat::IsBannedWord(text); };
    return 0;
}();

}  // namespace
}  // namespace game
