#pragma once

#include <string>

#include "arena/net/ArenaPacketId.h"
#include "core/RecordBasics.h"

namespace game {
struct Arena_GameEntryInfo;
struct Arena_GameInfo;
}  // namespace game

namespace game::Arena::Virtual {

struct ActorInfo;
class Actor;
class Game;

/// Somebody who plays along: this client itself, or a company behind a socket.
class IVirtualNetwork {
public:
    virtual ~IVirtualNetwork() = default;
    /// `data` is one encoded message, written once for all who hear it.
    virtual void Send(ArenaPacketId notice, const std::string& data) = 0;
    /// Milliseconds in which nothing has come from him. His line may be dead without anybody's knowing.
    virtual int64_t SilentFor() const { return 0; }

    bool wasSilent = false;  // for so long that somebody else had to lead in his place
    String teamId;           // he speaks for this one alone; whoever let him in has checked the key
};

/// What a game asks of the house in which it is played: the client's session, the servers' accounts, a test.
struct GameHost {
    virtual ~GameHost() = default;
    /// Milliseconds since 1970: the time that clients are told.
    virtual int64_t Now() const = 0;
    /// Fills in who that is: the team has just come in, and only its id is sure.
    virtual void Introduce(Arena_GameEntryInfo& /*entry*/) {}
    /// The hero whom the team has chosen at the game server, dressed for this mode. Null: it has chosen none.
    virtual Ptr<ActorInfo> HeroOf(const String& teamId) = 0;
    /// The hero whom the team has just hired to play along. Null: it has hired none.
    virtual Ptr<ActorInfo> BotOf(const String& /*teamId*/) { return nullptr; }
    /// What the room's players have earned by hunting: it opens the doors of some spawn points.
    virtual int32_t HuntScoreOf(const Arena_GameInfo& /*room*/) { return 0; }
    /// Uses up the ticket that the game server has sold for this fall. False: there is none.
    virtual bool UseReviveTicket(const Game& /*game*/, const Actor& /*fallen*/) { return true; }
    /// The same when his time to decide is over: he may have paid, and his word of it is still on its way.
    virtual bool UseLateReviveTicket(const Game& /*game*/, const Actor& /*fallen*/) { return false; }
    /// A company that sends a hero of its own kind to fill a place. Empty: he comes by himself.
    virtual String NameOfBot(const Game& /*game*/) { return Empty; }
    /// His line is gone.
    virtual void OnLeave(const Game& /*game*/, const String& /*teamId*/) {}
    /// The battle is as good as won, and goes on for a moment. What counts then stands in the game as it does at its end.
    virtual void OnBossKilled(const Game& /*game*/) {}
    /// Who fought, how it ended, what was counted: all that stands in the game. Called once.
    virtual void OnEnd(const Game& /*game*/) {}
};

}  // namespace game::Arena::Virtual
