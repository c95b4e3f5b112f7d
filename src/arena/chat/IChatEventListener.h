#pragma once

#include "account/social/ChatMessage.h"

namespace game {

namespace SDK {
struct GameNotice;
}

/// Hears what happens in the chat, on the main thread. Whoever registers it (Chat::AddEventListener) takes it away again.
class IChatEventListener {
public:
    virtual ~IChatEventListener() = default;
    virtual void OnConnected() {}
    /// Never told of a channel: its loss is an OnLeaveRoom.
    virtual void OnDisconnected() {}
    virtual void OnJoinedToRoom(const Ptr<ChatRoom>&) {}
    virtual void OnLeaveRoom(const Ptr<ChatRoom>&) {}
    virtual void OnOtherMemberJoinedToRoom(const Ptr<ChatRoom>&, const Ptr<ChatMember>&) {}
    virtual void OnOtherMemberLeftFromRoom(const Ptr<ChatRoom>&, const Ptr<ChatMember>&) {}
    virtual void OnMessage(const Ptr<ChatMessage>&) {}
    virtual void OnTyping(const ChatTyping&) {}
    virtual void OnPrivateInvitation(const String& /*roomId*/) {}
    virtual void OnGameNotices(const List<Ptr<SDK::GameNotice>>&) {}
};

}  // namespace game
