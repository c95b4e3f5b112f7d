#pragma once

#include <utility>

#include "server/GameRequestDesc.h"

namespace game {

/// Sends the request R. `act` hears what the server has agreed to; of all else the client tells the player.
///
///     AskServer<GameRequest::EnterTournament>({}, [self = Ref(this)](const auto& answer) { ... });
///
/// What a player does is a flow instead (screens/parts/flow/RequestSequence.h).
template <class R, class Act>
void AskServer(typename R::RequestData data, Act act) {
    R::Request(std::move(data), [act = std::move(act)](GameResponseType type, const auto& answer) mutable {
        if (type != GameResponseType::OK || !answer) return false;
        act(*answer);
        return true;
    });
}

}  // namespace game
