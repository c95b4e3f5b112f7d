/*
 * Looks up teams and pieces in the server's last ready step and keeps track there of who is away.
 * The pointers it returns lead into _ready.gameTeams, so don't hold them past the next ready step,
 * which replaces that list.
 */
#include "chess/net/ChessGameSystem.h"

#include <algorithm>

namespace game {

const ChessGameTeam* ChessGameSystem::FindGameTeam(int32_t clientId) const {
    const auto found = std::ranges::find(_ready.gameTeams, clientId, &ChessGameTeam::clientId);
    return found == _ready.gameTeams.end() ? nullptr : &*found;
}
const ChessGameTeam* ChessGameSystem::FindGameTeamOfGameActor(int32_t id) const {
    const auto found = std::ranges::find_if(_ready.gameTeams, [id](const ChessGameTeam& team) { return team.FindGameActor(id); });
    return found == _ready.gameTeams.end() ? nullptr : &*found;
}
bool ChessGameSystem::IsGameTeamDisconnected(int32_t clientId) const {
    const ChessGameTeam* team = FindGameTeam(clientId);
    // A client id without a team counts as disconnected.
    return !team || team->isDisconnected;
}
void ChessGameSystem::SetDisconnected(int32_t clientId, bool value) {
    for (ChessGameTeam& team : _ready.gameTeams)
        if (team.clientId == clientId) team.isDisconnected = value;
}

}  // namespace game
