/*
 * Drives one room from the desk's answer to an open line and back. Lobby asks, Update polls for
 * the answer, OnLobby takes key, room id and address from it, Connect opens the line and Enter
 * announces the player. The step says how far this has come, and Lobby, OnLobby, Cancel and Emit
 * check it before they act. A failed look-up ends quietly in SetOffline, while Cancel also tells
 * the service.
 */
#include "arena/chat/ChatRoomNode.h"

#include <algorithm>

#include "arena/chat/ChatImpl_Pelworth.h"
#include "arena/net/LiveLine.h"
#include "engine/base/LetterCase.h"
#include "engine/net/Http.h"
#include "engine/net/SocketIo.h"
#include "engine/text/Format.h"
#include "server/Envelope.h"
#include "server/GameClient.h"

namespace game {

using engine::SocketPacket;

namespace {

constexpr int ConnectTimeoutMs = 5000;

/// Into an address; the marks that private and custom rooms have in their names stay.
String EscapedTopic(const String& topic) {
    std::string escaped;
    for (const char c : topic)
        escaped +=
            std::string_view(":(*)").find(c) != std::string_view::npos ? std::string(1, c) : std::string(EscapeForUrl({&c, 1}).View());
    return escaped;
}

}  // namespace

RoomNode::RoomNode(ChatImpl_Pelworth& s, ChatRoomType t, const String& name)
    : type(t), topic(name), reconnectDelay(ChatImpl_Pelworth::NewDelay()), service(s) {}
// Only a running request is aborted; unlike Cancel, this tells the service nothing.
RoomNode::~RoomNode() {
    if (lobbyRequest) lobbyRequest->Abort();
}

void RoomNode::Lobby(bool explicitCreate) {
    if (step != Step::Offline) return;
    step = Step::LobbyRequest;
    lobbyRequest = service.Get(
        Format("/desk/room/{0}/{1}/{2}/0/{3}", int32_t(type), EscapedTopic(topic), service.Self().user, int32_t(explicitCreate)));
}

void RoomNode::OnLobby(const Json* result) {
    // A channel's look-up can answer without Lobby having run, so an offline node is moved to the
    // step that awaits an answer. A node that is already entering or online ignores it.
    if (step == Step::Offline) step = Step::LobbyRequest;
    if (step != Step::LobbyRequest) return;
    lobbyRequest = nullptr;
    if (!result || !(*result)["result"].Bool()) {
        // A refused private room is given up through the service; after other failures the node
        // stays and Lobby can be called again.
        if (type == ChatRoomType::Private && result && (*result)["reject"].Bool()) service.LeaveFromRoom(type, topic);
        else SetOffline();
        return;
    }
    if (service.IsRejected(*this)) return SetOffline();
    const Json& info = (*result)["roomInfo"];
    try {
        // Key and room id must be set before Connect: Hear drops messages while there is no key,
        // and Enter sends the id.
        crypto = std::make_unique<Crypto>(info["digest"].Text());
    } catch (const CryptoError&) {
        LogWarning("the chat has given no usable key for a room");
        return SetOffline();
    }
    room = info["_id"].Text();
    const String address = info["addr"].Text();
    if (address.empty()) return SetOffline();
    Connect(address);
    service.JoinToReceivedPrivateRooms((*result)["privateRooms"]);
}

void RoomNode::Connect(const String& given) {
    step = Step::EnterRequest;
    std::string address = SameIgnoringCase(given.View().substr(0, 4), "http") ? std::string(given) : "http://" + given;
    if (!address.ends_with("/socket.io/")) address += address.ends_with("/") ? "socket.io/" : "/socket.io/";
    // The node must be owned by a shared_ptr, or weak_from_this gives an empty pointer.
    line = std::make_unique<LiveLine>(weak_from_this());
    line->Open(address, ConnectTimeoutMs, {.opened = [this] { Enter(); }, .lost = [this] { Cancel(); }, .failed = [this] { Cancel(); }});
    for (const char* event : ChatEvents::Told)
        line->Hear(event, [this](const SocketPacket& packet) -> LiveLine::Work { return [this, packet] { Hear(packet); }; });
}

void RoomNode::Enter() {
    // This comes first because Emit refuses in any other step.
    step = Step::Online;
    service.OnNodeConnected(*this);
    JsonWriter entering;
    service.Self().Write(entering, room.View());
    if (!Emit(ChatEvents::chatEnter, entering.Take())) Cancel();
}

void RoomNode::SetOffline() {
    step = Step::Offline;
    offlineTime = ChatImpl_Pelworth::Seconds();
}

void RoomNode::Cancel() {
    // Further calls do nothing, so the service hears of one loss once.
    if (step == Step::Offline) return;
    if (const auto request = std::exchange(lobbyRequest, nullptr)) request->Abort();
    line = nullptr;
    SetOffline();
    service.OnNodeDisconnected(*this);
}

void RoomNode::Update() {
    if (!lobbyRequest || !lobbyRequest->IsDone()) return;
    const auto done = std::exchange(lobbyRequest, nullptr);
    // A failed transfer or a status other than 200 reaches OnLobby as null.
    const Ptr<const Json> result =
        done->Failure() == engine::HttpFailure::None && done->Status() == 200 ? Json::Parse(done->Body()) : nullptr;
    OnLobby(result.get());
}

void RoomNode::Hear(const SocketPacket& packet) {
    if (packet.Count() < 1) return;
    // A rejection is read without the room's key; everything else must open with it or is dropped.
    if (packet.name == ChatEvents::chatReject) return Reject(packet.Arg(0));
    if (!crypto) return;
    if (const Ptr<const Json> payload = ChatEnvelope::Open(*crypto, packet.Arg(0))) service.OnRecv(*this, packet.name, *payload);
}

void RoomNode::Reject(const Json& told) {
    const Ptr<const Json> text = told.IsText() ? Json::Parse(told.Text()) : nullptr;
    const std::string_view why = (text ? *text : told)["rejectType"].Text();
    // Set before the service is told, so that IsRejected already counts it. Any other word resets
    // the type to None.
    rejectType = SameIgnoringCase(why, "Local") || SameIgnoringCase(why, "Global") ? RejectType::Local : RejectType::None;
    service.OnNodeRejected(*this);
    Cancel();
}

bool RoomNode::TakeBreath() {
    constexpr double Reserve = 4;  // seconds; servers have one more, for lines that catch up with each other on the way
    const double now = ChatImpl_Pelworth::Seconds();
    // At second 100, after a long silence, five lines pass and move freeToSpeak from 101 to 105.
    // The sixth is refused, as 105 > 104, until second 101.
    if (freeToSpeak > now + Reserve) return false;
    freeToSpeak = std::max(freeToSpeak, now) + 1;
    return true;
}

bool RoomNode::Emit(const char* eventName, const std::string& payload) {
    GameClient& client = GameClient::Instance();
    if (step != Step::Online || !line || !client.IsConnected()) return false;
    JsonWriter envelope;
    // What is said is encrypted by the GameClient's session; crypto only opens what is heard.
    envelope.BeginObject().Name("body").Text(client.Encrypt(payload).View());
    if (std::string_view(eventName) == ChatEvents::chatEnter)  // by these the server finds the cipher
        envelope.Name("sessionSid").Int(client.GetSessionSid()).Name("sessionId").Text(client.GetSessionId().View());
    line->Tell(eventName, {{envelope.EndObject().Take()}});
    return true;
}

}  // namespace game
