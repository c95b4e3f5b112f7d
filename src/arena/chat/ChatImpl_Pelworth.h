#pragma once

#include "account/social/GameNotice.h"
#include "arena/chat/ChatRoomNode.h"
#include "arena/chat/IChatEventListener.h"
#include "core/Singleton.h"

namespace game {

/// Keeps the player connected to the chat: to a channel, to his house's room, to whatever room he has joined; and tells the listeners.
///
/// Others talk to it by `Chat`.
class ChatImpl_Pelworth : public Component, public Singleton<ChatImpl_Pelworth> {
    COMPONENT(ChatImpl_Pelworth, Component)
public:
    static constexpr const char* ObjectName = "~ChatImpl_Pelworth";
    enum class RoomKeepType : int32_t { None, Once, Auto };  // joined again after a loss: never, never, always
    using NodePtr = std::shared_ptr<RoomNode>;

    /// Null while the player isn't connected.
    static ChatImpl_Pelworth* Active();

    void Reset();
    void Connect(const String& userId, const String& nickname);
    void Disconnect();
    /// Tells everybody in the player's rooms what he is called now.
    void Nick(const String& nickname);
    void SetHostAddress(const String& host, int32_t port);

    void AddListener(IChatEventListener* listener);
    void RemoveListener(IChatEventListener* listener);

    // ---- rooms ----
    struct Room {
        Ptr<ChatRoom> room;
        NodePtr node;  // none: the system's room
        RoomKeepType keep = RoomKeepType::None;
    };
    const List<Room>& Rooms() const { return _rooms; }
    Room* Find(ChatRoomType type, const String& topic);
    NodePtr GetRoomNode(ChatRoomType type, const String& topic);
    bool IsLookingForChannel() const { return _channelRequest != nullptr; }
    void ChangeChannel(int32_t channel);
    void JoinToPrivateRoom(const String& roomId, const String& opponentNick, bool explicitCreate);
    void Join(ChatRoomType type, const String& roomId, bool isOnly, RoomKeepType keep);
    void LeaveFromRoom(ChatRoomType type, const String& roomId);
    void LeaveFromRoomOfType(ChatRoomType type, const String& except = nullptr);

    // ---- saying ----
    void SendSelfSystemMessage(const String& msg, const List<ChatRoomType>& targetCategories);
    void OnNotificationMessage(const Ptr<ChatMessage>& message);
    /// Asks the server through the channel. Null comes back when there is none, when it is lost meanwhile, or after ten seconds.
    using Answered = Func<void(const Json*)>;
    void Ask(const char* eventName, const Func<void(JsonWriter&)>& write, Answered answered);

    // ---- for the nodes ----
    const ChatUserData& Self() const { return _self; }
    std::shared_ptr<engine::HttpTransfer> Get(const String& path) const;
    bool IsRejected(const RoomNode& node) const { return _rejectedGlobally || node.GetRejectType() != RoomNode::RejectType::None; }
    void JoinToReceivedPrivateRooms(const Json& rooms);
    void OnNodeConnected(RoomNode& node);
    void OnNodeDisconnected(RoomNode& node);
    void OnNodeRejected(RoomNode& node);
    void OnRecv(RoomNode& node, const std::string& event, const Json& data);
    static double Seconds();
    /// Until the next try: nobody comes back at the same moment as all others.
    static double NewDelay();

    const List<Ptr<SDK::GameNotice>>& GameNotices() const { return _gameNotices; }
    /// Finds the words of a notice that its reader words; null keeps those that came. Registered beside the feature by its notice's
    /// type, or by how that begins.
    struct NoticeWords {
        using Words = String (*)(const List<String>& extras, const String& nickname);
        NoticeWords(const char* type, Words words);
    };

protected:
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Room& Register(ChatRoomType type, const String& topic);
    void DoAutoConnectChannel();
    void OnChannel(const Json* result);
    void DoPing();
    void DoAutoConnectGuild();
    void DoAutoReconnect();
    void AnswerLate();
    void Answer(const Json& data, const char* name);
    void OnBroadcast(const Ptr<ChatRoom>& room, const Json& said, bool isHistory);
    void OnLogs(const Ptr<ChatRoom>& room, const Json& logs);
    void OnNotices(const Json& data);
    void OnRankTop(const Ptr<ChatRoom>& room, const char* key, const String& type, const Json& data);
    template <class... Args, class... Given>
    void Tell(void (IChatEventListener::*what)(Args...), const Given&... given);

    String _host, _lobbyUrl;
    int32_t _port = 0;
    ChatUserData _self;
    List<NodePtr> _nodes;
    List<Room> _rooms;
    List<IChatEventListener*> _listeners;  // null: removed while they were told
    int32_t _telling = 0;
    List<Ptr<SDK::GameNotice>> _gameNotices = Empty;
    String _noticeSync = Empty;
    double _lastPingTime = 0;
    int64_t _lastUpdate = INT64_MAX;  // also counts while the device sleeps

    bool _active = false, _rejectedGlobally = false;
    int32_t _selectedChannel = 0;  // 0: the server's choice
    std::shared_ptr<engine::HttpTransfer> _channelRequest;
    double _channelAnswered = -100, _channelDelay = 0;

    struct SockRequestInfo {
        String requestKey;
        Answered callback;
        double since = 0;
    };
    List<SockRequestInfo> _sockRequestInfos;
    int64_t _sockRequestTick = 0;
};

}  // namespace game
