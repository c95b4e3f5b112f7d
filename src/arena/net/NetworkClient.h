#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "account/modes/ResultCode.h"
#include "core/Game.h"
#include "engine/base/Hook.h"
#include "engine/base/List.h"
#include "engine/base/PerWorld.h"
#include "engine/net/SocketIo.h"

namespace game {

/// A live connection to an arena, lobby or guild server, or to the one that runs solo games inside this client.
///
/// What arrives may be called on another thread than the game's: post it to the main thread.
class INetworkClientImpl {
public:
    using OnConnectDelegate = Func<void()>;
    using OnDisconnectDelegate = Func<void()>;
    using OnErrorDelegate = Func<void()>;
    using PacketCallback = Func<void(const engine::SocketPacket&)>;

    OnConnectDelegate onConnect;
    OnDisconnectDelegate onDisconnect;
    OnErrorDelegate onError;

    virtual ~INetworkClientImpl() = default;
    virtual bool IsVirtual() const = 0;
    virtual String Uri() const = 0;
    virtual bool IsConnected() const = 0;
    virtual void Open(const String& uri, int timeoutMs) = 0;
    /// Ends without a word: nothing is called any more.
    virtual void Shutdown() = 0;
    /// Ends, and reports it by `onDisconnect` before it returns.
    virtual void Disconnect() = 0;
    virtual void Emit(const std::string& eventName, engine::SocketArgs args) = 0;
    virtual void EmitAck(const std::string& eventName, PacketCallback ackCallback, engine::SocketArgs args) = 0;
    virtual void On(const std::string& eventName, PacketCallback callback) = 0;
    virtual void Off(const std::string& eventName, const PacketCallback& callback) = 0;
};

/// Over the network. Neither Shutdown nor Disconnect can be taken back: a new connection is a new client.
class NetworkClientImpl final : public INetworkClientImpl {
public:
    ~NetworkClientImpl() override { Shutdown(); }
    bool IsVirtual() const override { return false; }
    String Uri() const override { return _socketManager ? uri : String(); }
    bool IsConnected() const override { return _socketManager && _socketManager->IsOpen(); }
    void Open(const String& uri, int timeoutMs) override;
    void Shutdown() override;
    void Disconnect() override;
    void Emit(const std::string& eventName, engine::SocketArgs args) override;
    void EmitAck(const std::string& eventName, PacketCallback ackCallback, engine::SocketArgs args) override;
    void On(const std::string& eventName, PacketCallback callback) override;
    void Off(const std::string& eventName, const PacketCallback& callback) override;

private:
    void Deliver(const engine::SocketPacket& packet);

    std::shared_ptr<engine::SocketPeer> _socketManager;  // absent while closed
    String uri;
    std::mutex lock;  // of the subscriptions, which the network's thread reads
    std::vector<std::pair<std::string, PacketCallback>> subscriptions;
};

/// Chooses by the address: "vr" is the server inside this client.
class NetworkClient {
public:
    /// Makes the client of the server inside; while nobody has set it, "vr" can't be reached.
    static inline Hook<std::unique_ptr<INetworkClientImpl>()> makeVirtual{"NetworkClient::makeVirtual", "arena games without a server"};

    /// In place of every port that servers tell: somebody stands there who loses lines on purpose. 0: nobody does.
    static inline PerWorld<int32_t> detour;

    void Open(const String& ip, int32_t port, INetworkClientImpl::OnConnectDelegate onConnect,
              INetworkClientImpl::OnDisconnectDelegate onDisconnect, INetworkClientImpl::OnErrorDelegate onError);
    /// At "http://host:port/socket.io/", which is never the server inside.
    void OpenAt(const String& url, int timeoutMs, INetworkClientImpl::OnConnectDelegate onConnect,
                INetworkClientImpl::OnDisconnectDelegate onDisconnect, INetworkClientImpl::OnErrorDelegate onError);

    bool IsConnected() const { return _impl && _impl->IsConnected(); }
    bool IsVirtual() const { return _impl && _impl->IsVirtual(); }
    String Uri() const { return _impl ? _impl->Uri() : String(); }
    void Disconnect() {
        if (_impl) _impl->Disconnect();
    }
    void Shutdown() {
        if (_impl) _impl->Shutdown();
    }

    // These need an open connection.
    void Emit(const std::string& eventName, engine::SocketArgs args) { _impl->Emit(eventName, std::move(args)); }
    void EmitAck(const std::string& eventName, INetworkClientImpl::PacketCallback ackCallback, engine::SocketArgs args) {
        _impl->EmitAck(eventName, std::move(ackCallback), std::move(args));
    }
    void On(const std::string& eventName, INetworkClientImpl::PacketCallback callback) {
        if (_impl) _impl->On(eventName, std::move(callback));
    }
    void Off(const std::string& eventName, const INetworkClientImpl::PacketCallback& callback) { _impl->Off(eventName, callback); }

private:
    void OpenImpl(const String& url, int timeoutMs, INetworkClientImpl::OnConnectDelegate onConnect,
                  INetworkClientImpl::OnDisconnectDelegate onDisconnect, INetworkClientImpl::OnErrorDelegate onError);
    std::unique_ptr<INetworkClientImpl> _impl;
};

namespace PacketHelper {
/// Of an acknowledgement. `packet` null: none came.
Arena::ResultCode GetResultCode(const engine::SocketPacket* packet);
/// The encoded message that a packet carries; null when it carries none.
const std::string* GetData(const engine::SocketPacket& packet);
}  // namespace PacketHelper

namespace ProtocolBufferExtensions {
/// From a message's repeated field.
template <class Repeated>
auto ToNativeList(const Repeated& repeated) {
    return List<typename Repeated::value_type>(repeated.begin(), repeated.end());
}
}  // namespace ProtocolBufferExtensions

}  // namespace game
