#pragma once

#include "sandbox/live/LiveDesk.h"
#include "server/requests/ArenaRequests.h"

namespace game {

class Accounts;
class Caller;
namespace Arena {
enum class GameResultState : int32_t;
}

/// What a game at the Ring of Lamps has brought, as the live server has seen it.
void EndAgainstOthers(Caller& caller, const LiveResult& result, GameRequest::EndArenaBattle::ResponseData& answer);
/// Today's duels begin anew at midnight.
void ForgetYesterdaysDuels(const Accounts& accounts, int64_t now, TeamSchema& team);
/// At once for both: whoever has given up may never ask how it ended.
void CountDuel(Accounts& accounts, int64_t now, TeamSchema& team, Arena::GameResultState result);
/// The road's companies have no account: what becomes of their duels is posted.
Ptr<DuelSchema> DuelsOfNeighbour(const Accounts& accounts, int64_t now, const String& teamId);
void CountDuelOfNeighbour(Accounts& accounts, int64_t now, const String& teamId, Arena::GameResultState result);

}  // namespace game
