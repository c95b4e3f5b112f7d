#pragma once

#include <memory>

#include "chess/net/ChessGame.h"

namespace game {

/// The teams of a duel, as a server would tell them. Needs the world's rows.
List<ChessGameTeam> BoardTeams(int32_t seed);
/// The duel with everything that the computer chooses for both, ready to be used. It hasn't advanced yet.
struct BoardDuel {
    std::unique_ptr<ChessBattleWorld> world;
    List<ChessGameUseSkillRecord> uses = Empty;
    explicit BoardDuel(int32_t seed) : BoardDuel(seed, BoardTeams(seed)) {}
    BoardDuel(int32_t seed, const List<ChessGameTeam>& teams);
    /// To the end.
    void Run() const;
};

}  // namespace game
