#pragma once

#include <unordered_map>

#include "arena/net/NetworkClient.h"
#include "arena/server/GameHost.h"

namespace game::Arena::Virtual {

/// A live connection that goes no further than this client. It opens only while there is a solo game to be reached.
class NetworkClientVirtual final : public INetworkClientImpl, public IVirtualNetwork {
public:
    ~NetworkClientVirtual() override { Shutdown(); }

    bool IsVirtual() const override { return true; }
    String Uri() const override { return Empty; }
    bool IsConnected() const override { return _isConnected; }
    void Open(const String& uri, int timeoutMs) override;
    void Shutdown() override;
    void Disconnect() override;
    void Emit(const std::string& eventName, engine::SocketArgs args) override;
    void EmitAck(const std::string& eventName, PacketCallback ackCallback, engine::SocketArgs args) override;
    void On(const std::string& eventName, PacketCallback callback) override;
    void Off(const std::string& eventName, const PacketCallback& callback) override;

    void Send(ArenaPacketId notice, const std::string& data) override;

private:
    bool _isConnected = false;
    std::unordered_map<int32_t, std::vector<PacketCallback>> _events;  // by packet id
};

}  // namespace game::Arena::Virtual
