#pragma once

#include <memory>
#include <string>
#include <vector>

#include "arena/chat/ChatProtocol.h"
#include "engine/base/Func.h"

namespace engine {
class HttpTransfer;
struct SocketPacket;
}  // namespace engine

namespace game {

class ChatImpl_Pelworth;
class LiveLine;

/// The client's way into one room: asks the desk where it is, connects, and hands on what is heard there.
class RoomNode : public std::enable_shared_from_this<RoomNode> {
public:
    enum class Step : int32_t { Offline, LobbyRequest, EnterRequest, Online };
    enum class RejectType : int32_t { None, LocalOnce, Local, Global = Local };

    RoomNode(ChatImpl_Pelworth& service, ChatRoomType type, const String& topic);
    ~RoomNode();

    const ChatRoomType type;
    const String topic;
    Step GetStep() const { return step; }
    bool IsOnline() const { return step == Step::Online; }
    RejectType GetRejectType() const { return rejectType; }

    /// `explicitCreate`: the player opens a private room that there may not be yet.
    void Lobby(bool explicitCreate);
    /// Also from a look-up of the channel, which answers for its room, too.
    void OnLobby(const Json* result);
    /// Ends whatever is going on. The listeners hear that the room is left.
    void Cancel();
    void Update();
    /// False when it can't go out. `payload` is written as the room's event demands.
    bool Emit(const char* eventName, const std::string& payload);
    /// For one more line. False: that many at once servers drop without a word.
    bool TakeBreath();

    String room;  // its id at the server
    double offlineTime = -100;
    double reconnectDelay;  // until the next try
    std::vector<ChatUserData> users;

private:
    void SetOffline();
    void Hear(const engine::SocketPacket& packet);
    void Reject(const Json& why);
    void Connect(const String& address);
    void Enter();

    ChatImpl_Pelworth& service;
    Step step = Step::Offline;
    RejectType rejectType = RejectType::None;
    std::shared_ptr<engine::HttpTransfer> lobbyRequest;
    std::unique_ptr<LiveLine> line;
    std::unique_ptr<Crypto> crypto;  // of what is heard
    double freeToSpeak = 0;          // a second later for each line
};

}  // namespace game
