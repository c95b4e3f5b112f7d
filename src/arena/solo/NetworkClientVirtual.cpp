/*
 * Plays the part of a socket connection for a solo game. EmitAck turns an event's name into a
 * packet id and hands the request to the Server, whose answer comes back in the shape of a
 * socket's acknowledgement. Notices go the other way through Send, which calls whatever On has
 * stored under the packet id. Open has to come first: requests on a closed connection are dropped
 * without an answer.
 */
#include "arena/solo/NetworkClientVirtual.h"

#include <algorithm>

#include "account/team/Session.h"
#include "arena/solo/Server.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"

namespace game::Arena::Virtual {
namespace {

using engine::SocketPacket;

/// As if it had come from a socket.
SocketPacket MakeAck(int64_t argument, const std::string& data) {
    static const Ptr<const Json> ok = Json::Parse("[0]");  // nearly always
    SocketPacket packet;
    packet.type = SocketPacket::Type::BinaryAck;
    // The result goes as the only element of a list: 5 becomes "[5]".
    packet.list = argument == 0 ? ok : Json::Parse("[" + std::to_string(argument) + "]");
    packet.attachments.push_back(data);  // nothing is a message, too
    return packet;
}

const Fills filled([] {
    NetworkClient::makeVirtual = []() -> std::unique_ptr<INetworkClientImpl> { return std::make_unique<NetworkClientVirtual>(); };
});

}  // namespace

void NetworkClientVirtual::Open(const String&, int) {
    // Set before anybody hears of the connection, since the world counts who has asked for what by
    // this id. Address and timeout play no part, and onConnect is called before Open returns.
    teamId = Team()._id;
    _isConnected = true;
    if (onConnect) onConnect();
}
void NetworkClientVirtual::Shutdown() {
    // The exchange lets only the first call through, so the destructor may follow an earlier
    // Shutdown. Forget then drops the requests that still point to this connection.
    if (!std::exchange(_isConnected, false)) return;
    _events.clear();
    if (Server::HasInstance()) Server::Instance().Forget(*this);
}
void NetworkClientVirtual::Disconnect() {
    if (!_isConnected) return;
    // Shutdown itself tells nobody; onDisconnect comes last and finds the connection closed
    // already.
    Shutdown();
    if (onDisconnect) onDisconnect();
}

void NetworkClientVirtual::Emit(const std::string& eventName, engine::SocketArgs args) { EmitAck(eventName, {}, std::move(args)); }
void NetworkClientVirtual::EmitAck(const std::string& eventName, PacketCallback ackCallback, engine::SocketArgs args) {
    const ArenaPacketId request = ArenaExtensions::ToPacketId(eventName);
    if (!_isConnected || request == ArenaPacketId::UNKNOWN) return;  // nobody here has a policy of his own
    Server::Instance().Ask(*this, request, args.empty() || !args[0].isBytes ? std::string() : std::move(args[0].data),
                           [request, ackCallback](ResultCode result, const std::string& reply) {
        if (!ackCallback) return;
        // A ping is acknowledged with the present time in the place where others carry their
        // result.
        const bool isPing = request == ArenaPacketId::NET_PING;
        ackCallback(MakeAck(isPing ? Now() : int64_t(result), reply));
    });
}

void NetworkClientVirtual::On(const std::string& eventName, PacketCallback callback) {
    _events[int32_t(ArenaExtensions::ToPacketId(eventName))].push_back(std::move(callback));
}
void NetworkClientVirtual::Off(const std::string& eventName, const PacketCallback& callback) {
    std::erase(_events[int32_t(ArenaExtensions::ToPacketId(eventName))], callback);
}

void NetworkClientVirtual::Send(ArenaPacketId notice, const std::string& data) {
    const auto found = _events.find(int32_t(notice));
    if (found == _events.end() || found->second.empty()) return;
    SocketPacket packet;
    packet.type = SocketPacket::Type::BinaryEvent;
    packet.name = ArenaExtensions::ConvertToString(notice);
    packet.attachments.push_back(data);
    // As the loop runs over a copy, a callback taken away by an earlier one still hears this
    // packet, and one added meanwhile waits for the next.
    for (const PacketCallback& callback : std::vector(found->second)) callback(packet);  // they may subscribe and unsubscribe
}

}  // namespace game::Arena::Virtual
