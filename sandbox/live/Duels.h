#pragma once

#include "chess/net/ChessServer.h"
#include "sandbox/live/LiveServer.h"

namespace game {

/// The tables of Chalk and Pegs at the live server. What a duel means for the players goes into their accounts.
class Duels final : public LivePart, private ChessServer::Host {
public:
    static inline double patience = 5;  // seconds that somebody waits for another player

    explicit Duels(LiveServer& server);
    /// Somebody wants to sit down. From now on everything that he says is heard here.
    void Come(const LiveCaller& caller, ArenaPacketId packet, const std::string& data);
    void Step(int64_t now) override;
    void OnLeft(const LivePeerPtr& peer) override;

private:
    void Send(ChessServer::Connection to, ArenaPacketId id, std::string message) override;
    Ptr<ChessServer::Company> LogIn(const String& teamId, const String& token) override;
    Ptr<ChessServer::Company> MakeRival(const ChessServer::Company& forWhom) override;
    void Decided(const ChessServer::Outcome& outcome) override;

    LiveServer& live;
    ChessServer server;
    std::unordered_map<ChessServer::Connection, LivePeerPtr> lines;
    LivePeerPtr speaks;  // who is being heard
    ChessServer::Connection lastLine = 0;
    int64_t lastStep = 0;
};

}  // namespace game
