/*
 * Gives the server's .cpp files the full state of one match and the bodies of two templates, which
 * must be visible wherever they are used. Tell sends one message to both sides, and Write puts
 * pieces into any message with a matching field.
 */
#pragma once

#include <arena.pb.h>

#include "chess/battle/ChessBattleWorld.h"
#include "chess/net/ChessNetClient.h"
#include "chess/net/ChessServer.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"

// For the .cpp files of the server of duels alone.

namespace game {

struct ChessServer::Match {
    String gameId;
    Side sides[2];
    Phase phase = Phase::Prepare;
    double since = 0;  // the phase, or the turn of choosing
    int32_t order = 0;

    int32_t seed = 0;
    List<ChessGameTeam> teams = Empty;
    std::unique_ptr<ChessBattleWorld> world;
    List<ChessGameUseSkillRecord> uses = Empty;
    double began = 0, turnSince = 0;
    int32_t refusedPasses = 0;  // in this turn
    // -1 means that no claim has been made in this turn.
    double overdueSince = -1;   // its owner is out of time, says his rival
    double firstReport = -1;
    int32_t winner = -1;  // side
    const char* reason = ChessNetClient::OverReason_None;

    // The sides take turns: order 0, 1, 2, 3 gives 0, 1, 0, 1.
    int32_t Chooses() const { return order % 2; }
    int32_t SideOfActor(int32_t gameActorId) const {
        for (int32_t side = 0; side < int32_t(teams.size()); ++side)
            if (teams[size_t(side)].FindGameActor(gameActorId)) return side;
        // Also the answer while teams is still empty, before MakeGame. Test for it before using it
        // as an index.
        return -1;
    }
};

template <class Message>
void ChessServer::Tell(const Match& match, ArenaPacketId id, const Message& message) const {
    // Written out once, so both sides get the same bytes.
    const std::string text = message.SerializeAsString();
    for (const Side& side : match.sides)
        if (side.line != Nobody) _host.Send(side.line, id, text);
}

template <class Wire>
void ChessServer::Write(const List<ChessGameActor>& actors, Wire* into) {
    for (const ChessGameActor& actor : actors) {
        auto* written = into->Add();
        written->set_id(actor.id);
        written->set_race(actor.race);
        written->set_level(actor.level);
        written->set_attr(int32_t(actor.attr));
    }
}

}  // namespace game
