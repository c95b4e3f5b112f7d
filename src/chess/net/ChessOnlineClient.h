#pragma once

#include "arena/net/NetworkClient.h"
#include "chess/net/ChessNetClient.h"
#include "core/MainThreadWorker.h"

namespace game {

/// Over the network, to the entry server or to that of a duel.
class ChessOnlineClient final : public ChessNetClient {
public:
    static constexpr float PingInterval = 0.25f;  // between an answer and the next ping

    ~ChessOnlineClient() override { Shutdown(); }
    bool IsVirtual() const override { return false; }
    void Connect(const String& ip, int32_t port, Func<void(bool)> callback) override;
    void Disconnect() override;
    void Shutdown() override;
    void Update(float dt) override;

private:
    /// What arrives names the line on which it came: whatever belongs to one that was given up is dropped.
    struct Line {
        ChessOnlineClient* owner;  // null: given up. Only the main thread looks
        NetworkClient network;
        Func<void(bool)> connected;
        bool hasStood = false;
        MainThreadWorker& mainThread = MainThreadWorker::Instance();
    };
    static void Post(const std::shared_ptr<Line>& line, Func<void(ChessOnlineClient&, Line&)> work);
    void Answer(bool success);
    void Send(ArenaPacketId id, std::string message) override;

    std::shared_ptr<Line> _line;
    float _pingTimer = 0;  // 0: none is due
    int32_t _latency = 0;  // of the last ping that was answered, in milliseconds
};

}  // namespace game
