#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Event.h"

namespace game {

namespace Arena {
enum class ResultCode : int32_t;
}
struct Arena_GameInfo;

/// The game on a live server that the player is about to join, as its loading screen sees it. Whoever holds the connection provides it.
class IArenaGame {
public:
    enum class State : int32_t { Ready = 2 };  // of the server's states the one in which all wait for each other

    virtual ~IArenaGame() = default;
    /// With everybody's progress as the server tells it; null before the server has told anything.
    virtual const Arena_GameInfo* GameInfo() const = 0;
    virtual void UpdateLoadingProgress(int32_t percent) = 0;
    /// Both callbacks hear once, whatever happens.
    virtual void GetWorldInfo(Func<void(Arena::ResultCode)> callback) = 0;
    virtual void EnterGame(Func<void(Arena::ResultCode)> callback) = 0;
    /// Away from a battle that is open, to the page before, without a question. He hears later how it ended.
    virtual void Leave() = 0;

    Event<> GameStarted, Disconnected;

    /// Null without a connection.
    static inline PerWorld<IArenaGame*> current;
};

}  // namespace game
