#pragma once

#include <deque>
#include <memory>

#include "chess/net/ChessNetClient.h"
#include "chess/net/ChessServer.h"
#include "engine/base/Dict.h"
#include "engine/base/PerWorld.h"

namespace game {

/// A server of duels inside this client: for playing without any other server, and for tests. Everybody may sit down, and nothing counts.
class ChessHomeTable final : private ChessServer::Host {
public:
    static constexpr const char* Address = "vr";

    explicit ChessHomeTable(int32_t seed);
    ChessServer& Server() { return _server; }
    /// Who sits down when somebody searches; by team.
    Dict<String, ChessServer::Company> companies;
    ChessServer::Company rival;

    /// Ends with the last line to it.
    static std::shared_ptr<ChessHomeTable> Open(int32_t seed);
    static std::shared_ptr<ChessHomeTable> Current() { return current->lock(); }

private:
    friend class ChessVirtualClient;
    void Send(ChessServer::Connection to, ArenaPacketId id, std::string message) override;
    Ptr<ChessServer::Company> LogIn(const String& teamId, const String& token) override;
    Ptr<ChessServer::Company> MakeRival(const ChessServer::Company& forWhom) override;

    struct Letter {
        ChessServer::Connection to;
        ArenaPacketId id;
        std::string message;
    };
    static inline PerWorld<std::weak_ptr<ChessHomeTable>> current;
    ChessServer _server;
    std::deque<Letter> _post;
    ChessServer::Connection _lastLine = 0, _clock = 0;  // the line whose client moves the time
};

/// Speaks with the server inside this client.
class ChessVirtualClient final : public ChessNetClient {
public:
    explicit ChessVirtualClient(std::shared_ptr<ChessHomeTable> table) : _table(std::move(table)) {}
    ~ChessVirtualClient() override { Shutdown(); }
    bool IsVirtual() const override { return true; }
    void Connect(const String& ip, int32_t port, Func<void(bool)> callback) override;
    void Disconnect() override;
    void Shutdown() override;
    void Update(float dt) override;

private:
    void Send(ArenaPacketId id, std::string message) override;
    void Leave();

    std::shared_ptr<ChessHomeTable> _table;
    ChessServer::Connection _line = 0;
    Func<void(bool)> _connected;
    std::vector<int32_t> _errors;
    bool _isLost = false;
    std::shared_ptr<int> _alive = std::make_shared<int>();
};

/// By the address: "vr" is the server inside this client.
std::unique_ptr<ChessNetClient> MakeChessClient(const String& ip);

}  // namespace game
