#pragma once

#include "arena/net/LiveLine.h"
#include "chess/net/ChessNetClient.h"

namespace game {

/// Over the network, to the entry server or to that of a duel.
class ChessOnlineClient final : public ChessNetClient {
public:
    ~ChessOnlineClient() override { Shutdown(); }
    bool IsVirtual() const override { return false; }
    void Connect(const String& ip, int32_t port, Func<void(bool)> callback) override;
    void Disconnect() override;
    void Shutdown() override;
    void Update(float dt) override;

private:
    void Answer(bool success);
    void Send(ArenaPacketId id, std::string message) override;

    std::unique_ptr<LiveLine> _line;
    Func<void(bool)> _connected;  // hears whether the line stands
};

}  // namespace game
