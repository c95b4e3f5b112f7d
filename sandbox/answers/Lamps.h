#pragma once

#include "sandbox/live/LiveDesk.h"
#include "server/requests/ArenaRequests.h"

namespace game {

class Caller;

/// What a game of companies against each other has brought, as the live server has seen it: the Ring of Lamps, duels.
void EndAgainstOthers(Caller& caller, const LiveResult& result, GameRequest::EndArenaBattle::ResponseData& answer);
/// Today's duels begin anew at midnight.
void ForgetYesterdaysDuels(const Caller& caller, TeamSchema& team);

}  // namespace game
