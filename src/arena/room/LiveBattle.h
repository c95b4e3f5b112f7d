#pragma once

#include "engine/base/Hook.h"

namespace game {

class IActor;
class NetworkService;
namespace Arena {
enum class GameResultState : int32_t;
}

/// What a room's server tells of the battle that is being fought on this client. The battle's side fills these.
struct LiveBattle {
    /// It really begins.
    static inline Hook<void(NetworkService&)> played{"LiveBattle::played", "battles on live servers"};
    /// False: no battle is being shown here, and the player must be told in another way.
    static inline Hook<bool(NetworkService&, Arena::GameResultState)> ended{"LiveBattle::ended", "battles on live servers"};
    /// The player has gone home without having heard how it ended: it may be over by now, or go on without him.
    static inline Hook<void()> missed{"LiveBattle::missed", "reports of live battles"};
    /// The player's own hero lies there: he may come back, or not. Whoever offers it to him shows it now.
    static inline Hook<void(IActor&, bool)> fell{"LiveBattle::fell", "the fallen in live battles"};
    static inline Hook<void(IActor&)> rose{"LiveBattle::rose", "the fallen in live battles"};
    /// The player wants him to get up: asks what that costs.
    static inline Hook<void(IActor&)> mend{"LiveBattle::mend", "the fallen in live battles"};
    /// The player has given up, or can't come back: from now on he only watches.
    static inline Hook<void()> retired{"LiveBattle::retired", "battles on live servers"};
};

}  // namespace game
