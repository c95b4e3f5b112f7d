/*
 * Carries named packets between the game and a server over a socket, behind an interface that a
 * server inside the client can implement too. NetworkClient picks the implementation by address,
 * gives it the three callbacks and opens it. Incoming packets pass through Deliver to whoever
 * subscribed under the packet's name, and a mutex guards that list. PacketHelper takes the result
 * code or the message bytes out of a packet.
 */
#include "arena/net/NetworkClient.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "server/ServerSettings.h"

namespace game {

using engine::SocketPacket;

void NetworkClientImpl::Open(const String& address, int timeoutMs) {
    uri = address;
    _socketManager = engine::ConnectSocket(uri,
                                           {
                                               .opened =
                                                   [this] {
        if (onConnect) onConnect();
    },
                                               .closed =
                                                   [this] {
        if (onDisconnect) onDisconnect();
    },
                                               .failed =
                                                   [this](const std::string&) {
        if (onError) onError();
    },
                                               .event = [this](const SocketPacket& packet) { Deliver(packet); },
                                           },
                                           timeoutMs);
}

void NetworkClientImpl::Shutdown() {
    // Taking the pointer out first leaves a repeated call nothing to close, as when the destructor
    // runs after Disconnect.
    if (const auto socket = std::exchange(_socketManager, nullptr)) socket->Close();
    const std::lock_guard guard(lock);
    subscriptions.clear();
}

void NetworkClientImpl::Disconnect() {
    // The member is null from here on, so IsConnected is already false when `onDisconnect` runs,
    // and a second Disconnect returns without reporting again.
    const auto socket = std::exchange(_socketManager, nullptr);
    if (!socket) return;
    socket->BreakOff();
    // The socket is taken already, so this only clears the subscriptions.
    Shutdown();
    if (onDisconnect) onDisconnect();
}

void NetworkClientImpl::Emit(const std::string& eventName, engine::SocketArgs args) { _socketManager->Emit(eventName, std::move(args)); }

void NetworkClientImpl::EmitAck(const std::string& eventName, PacketCallback ackCallback, engine::SocketArgs args) {
    _socketManager->Emit(eventName, std::move(args), std::move(ackCallback));
}

void NetworkClientImpl::On(const std::string& eventName, PacketCallback callback) {
    const std::lock_guard guard(lock);
    subscriptions.emplace_back(eventName, std::move(callback));
}

void NetworkClientImpl::Off(const std::string& eventName, const PacketCallback& callback) {
    const std::lock_guard guard(lock);
    // Only the first equal entry goes: a callback subscribed twice under one name still hears once
    // after a single Off.
    const auto found = std::find(subscriptions.begin(), subscriptions.end(), std::pair(eventName, callback));
    if (found != subscriptions.end()) subscriptions.erase(found);
}

void NetworkClientImpl::Deliver(const SocketPacket& packet) {
    std::vector<PacketCallback> callbacks;  // they may subscribe and unsubscribe
    {
        // The lock covers only the copying. A callback that calls On or Off takes the same mutex,
        // which its holder can't lock twice. One that is removed after the copy still hears this
        // packet.
        const std::lock_guard guard(lock);
        for (const auto& [name, callback] : subscriptions)
            if (name == packet.name) callbacks.push_back(callback);
    }
    for (const PacketCallback& callback : callbacks) callback(packet);
}

void NetworkClient::Open(const String& ip, int32_t port, INetworkClientImpl::OnConnectDelegate onConnect,
                         INetworkClientImpl::OnDisconnectDelegate onDisconnect, INetworkClientImpl::OnErrorDelegate onError) {
    if (ip == "vr" && !makeVirtual) {
        engine::LogError("solo games have no server in this client yet");
        // The former client goes before the error is reported, and `onError` runs before Open
        // returns.
        _impl = nullptr;
        if (onError) onError();
        return;
    }
    constexpr int Patience = 10000;
    _impl = ip == "vr" ? makeVirtual() : std::make_unique<NetworkClientImpl>();
    // A detour other than 0 replaces the port: told 7000 with a detour of 9000, the address ends
    // in ":9000/socket.io/".
    OpenImpl(ServerSettings::Instance().scheme + "://" + ip + ":" + std::to_string(*detour ? *detour : port) + "/socket.io/", Patience,
             std::move(onConnect), std::move(onDisconnect), std::move(onError));
}
void NetworkClient::OpenAt(const String& url, int timeoutMs, INetworkClientImpl::OnConnectDelegate onConnect,
                           INetworkClientImpl::OnDisconnectDelegate onDisconnect, INetworkClientImpl::OnErrorDelegate onError) {
    _impl = std::make_unique<NetworkClientImpl>();
    OpenImpl(url, timeoutMs, std::move(onConnect), std::move(onDisconnect), std::move(onError));
}
void NetworkClient::OpenImpl(const String& url, int timeoutMs, INetworkClientImpl::OnConnectDelegate onConnect,
                             INetworkClientImpl::OnDisconnectDelegate onDisconnect, INetworkClientImpl::OnErrorDelegate onError) {
    // The callbacks must be in place before the connection starts, for it may report as soon as it
    // is opened.
    _impl->onConnect = std::move(onConnect);
    _impl->onDisconnect = std::move(onDisconnect);
    _impl->onError = std::move(onError);
    _impl->Open(url, timeoutMs);
}

Arena::ResultCode PacketHelper::GetResultCode(const SocketPacket* packet) {
    if (!packet) return Arena::ResultCode::CantConnect;
    const bool isAck = packet->type == SocketPacket::Type::Ack || packet->type == SocketPacket::Type::BinaryAck;
    // The code is the first argument of an acknowledgement; an ordinary event, an empty answer or
    // a text there counts as Error.
    if (!isAck || packet->Count() == 0 || !packet->Arg(0).IsNumber()) return Arena::ResultCode::Error;
    const double code = packet->Arg(0).Double();
    // The range is checked before the cast, which is undefined for a double that doesn't fit.
    // 3000000000 gives Error, and so does NaN, since its comparison is false; 2.7 becomes 2.
    return std::abs(code) <= INT32_MAX ? Arena::ResultCode(int32_t(code)) : Arena::ResultCode::Error;
}

const std::string* PacketHelper::GetData(const SocketPacket& packet) {
    switch (packet.type) {
        case SocketPacket::Type::Ack:
            // An answer with its bytes inline has exactly two arguments, the result code and then
            // the message; with the code alone there is no data.
            return packet.Count() == 2 ? packet.Bytes(1) : nullptr;
        case SocketPacket::Type::BinaryEvent:
        case SocketPacket::Type::BinaryAck:
            // The result points into the packet, so whoever needs the bytes longer than the packet
            // must copy them.
            return packet.attachments.empty() ? nullptr : &packet.attachments[0];
        default:
            return packet.Count() > 0 ? packet.Bytes(0) : nullptr;
    }
}

}  // namespace game
