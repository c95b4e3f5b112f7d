#pragma once

#include "account/social/ChatMessage.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

/// Somebody with whom the player exchanges notes, and the last of them.
class UIChatRoomListElem : public UIInfo<ChatRoom> {
    COMPONENT(UIChatRoomListElem, UIInfo<ChatRoom>)
    LAYOUT_ASKS((None, Name, LastMessage, Time, UnreadCount), (Always, HasUnread, IsOnline))
public:
    static String NameOf(const ChatRoom& room);
    static Ptr<ChatMessage> LastOf(const ChatRoom& room);

protected:
    void OnRefresh() override;
};
/// Who has written last stands first.
class UIChatRoomList : public UIList<UIChatRoomListElem, ChatRoom> {
    COMPONENT(UIChatRoomList, UIList<UIChatRoomListElem, ChatRoom>)
};

}  // namespace game
