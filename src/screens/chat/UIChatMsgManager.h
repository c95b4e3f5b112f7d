#pragma once

#include <map>

#include "arena/chat/IChatEventListener.h"
#include "core/Singleton.h"
#include "engine/object/Event.h"

namespace game {

/// Everything that has been said since the player signed in, by where it is read; and the events by which the chat's screens follow.
///
/// As long as it is there, the chat is kept connected under the company's name.
class UIChatMsgManager : public Component, public Singleton<UIChatMsgManager>, IChatEventListener {
    COMPONENT(UIChatMsgManager, Component)
public:
    static constexpr const char* ObjectName = "~UIChatMsgManager";
    static constexpr size_t MaxChatMessage = 1000;  // in each list
    using Messages = List<Ptr<ChatMessage>>;

    static void Create();
    static void DestroyManager();

    /// The oldest first. Empty when nobody has said anything there.
    const Messages& GetMsgList(ChatRoomType category) const;
    void ClearMessage(ChatRoomType category);
    void AddMessage(const Ptr<ChatMessage>& msg);
    /// False when it is there already.
    bool AddMessageWithCategory(ChatRoomType category, const Ptr<ChatMessage>& msg);
    /// True: the chat's screen has used it.
    bool OnBackKey();

    struct BackKeyEventArgs {
        bool Consumed = false;
    };
    Event<const Ptr<ChatMessage>&> MsgAdded;
    Event<const Ptr<ChatRoom>&> JoinedToRoom, LeaveRoom;
    Event<const Ptr<ChatRoom>&, const Ptr<ChatMember>&> OtherMemberJoinedToRoom, OtherMemberLeftFromRoom;
    Event<const List<Ptr<SDK::GameNotice>>&> GameNotices;
    Event<BackKeyEventArgs&> BackKey;

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void OnJoinedToRoom(const Ptr<ChatRoom>& room) override;
    void OnLeaveRoom(const Ptr<ChatRoom>& room) override;
    void OnOtherMemberJoinedToRoom(const Ptr<ChatRoom>& room, const Ptr<ChatMember>& member) override;
    void OnOtherMemberLeftFromRoom(const Ptr<ChatRoom>& room, const Ptr<ChatMember>& member) override;
    void OnMessage(const Ptr<ChatMessage>& message) override;
    void OnGameNotices(const List<Ptr<SDK::GameNotice>>& notices) override;
    void ForgetOthers(ChatRoomType category, const ChatRoom& joined);

    std::map<ChatRoomType, Messages> _msgDict;
    float sinceLook = 1;
};

}  // namespace game
