/*
 * Binds each notice about a room to a handler type: the packet id and the message class are
 * template arguments of ResponseEx, and the handler's Process override receives the decoded
 * message. The macro writes these structs so that id, message and handler stand on one line and
 * can't drift apart. Messages are only declared here, which is enough for a const reference; code
 * that reads their fields needs the full definitions. The macro is undefined at the end, so its
 * short name doesn't reach files that include this one.
 */
#pragma once

#include "arena/net/ArenaNet.h"

namespace Arena::Protocol {
// These belong to the global Arena::Protocol. The alias further down begins with :: because game
// has an Arena namespace of its own, which a plain Arena could find first.
class AddBotNotifyMsg;
class ChangeGameVisibilityNotifyMsg;
class ChangeMasterMsg;
class ChangeRequiredBattlePowerNotifyMsg;
class ChangeTeamNotifyMsg;
class CreatorDisconnectNotifyMsg;
class GameDestroyNotifyMsg;
class GameEndNotifyMsg;
class GameEnterNotifyMsg;
class GamePlayNotifyMsg;
class GameReadyNotifyMsg;
class GameStartNotifyMsg;
class KickPlayerNotifyMsg;
class PlayerConnectNotifyMsg;
class PlayerDisconnectNotifyMsg;
class PlayerReadyNotifyMsg;
class RetireNotifyMsg;
class RoundEndNotifyMsg;
class RoundReadyNotifyMsg;
class RoundStartNotifyMsg;
class SelectHeroNotifyMsg;
class UnSelectHeroNotifyMsg;
class UpdateLoadingProgressNotifyMsg;
}  // namespace Arena::Protocol

namespace game::ArenaNet {

namespace Protocol = ::Arena::Protocol;

// What a room's server tells. Each changes the service's room first; screens that register on it find it changed.
#define ROOM_NOTICE(Name, Packet, Message)                               \
    struct Name : ResponseEx<ArenaPacketId::Packet, Protocol::Message> { \
        void Process(const Protocol::Message& told) override;            \
    };

// This becomes struct OnGameReady, derived from ResponseEx<ArenaPacketId::NET_ARENA_GAME_READY,
// Protocol::GameReadyNotifyMsg>. A new notice needs a line here, a declaration of its message
// above and a definition of its Process elsewhere.
ROOM_NOTICE(OnGameReady, NET_ARENA_GAME_READY, GameReadyNotifyMsg)  // all are ready: now the battle is loaded
ROOM_NOTICE(OnGameStart, NET_ARENA_GAME_START, GameStartNotifyMsg)  // all have loaded
ROOM_NOTICE(OnGamePlay, NET_ARENA_GAME_PLAY, GamePlayNotifyMsg)
ROOM_NOTICE(OnGameEnd, NET_ARENA_GAME_END, GameEndNotifyMsg)
ROOM_NOTICE(OnGameDestroy, NET_ARENA_GAME_DESTROY, GameDestroyNotifyMsg)  // the room is closed
ROOM_NOTICE(OnRoundReady, NET_ARENA_ROUND_READY, RoundReadyNotifyMsg)
ROOM_NOTICE(OnRoundStart, NET_ARENA_ROUND_START, RoundStartNotifyMsg)
ROOM_NOTICE(OnRoundEnd, NET_ARENA_ROUND_END, RoundEndNotifyMsg)

ROOM_NOTICE(OnSelectHero, NET_ARENA_SELECT_HERO, SelectHeroNotifyMsg)
ROOM_NOTICE(OnUnSelectHero, NET_ARENA_UNSELECT_HERO, UnSelectHeroNotifyMsg)
ROOM_NOTICE(OnPlayerReady, NET_ARENA_PLAYER_READY, PlayerReadyNotifyMsg)
ROOM_NOTICE(OnChangeTeam, NET_ARENA_CHANGE_TEAM_NOTIFY, ChangeTeamNotifyMsg)
ROOM_NOTICE(OnAddBot, NET_ARENA_ADD_BOT_NOTIFY, AddBotNotifyMsg)
ROOM_NOTICE(OnGameEnter, NET_ARENA_ENTER_NOTIFY, GameEnterNotifyMsg)
ROOM_NOTICE(OnUpdateLoadingProgress, NET_ARENA_UPDATE_LOADING_PROGRESS, UpdateLoadingProgressNotifyMsg)

ROOM_NOTICE(OnPlayerConnect, NET_ARENA_PLAYER_CONNECT, PlayerConnectNotifyMsg)
ROOM_NOTICE(OnPlayerDisconnect, NET_ARENA_PLAYER_DISCONNECT, PlayerDisconnectNotifyMsg)
ROOM_NOTICE(OnCreatorDisconnect, NET_ARENA_CREATOR_DISCONNECT, CreatorDisconnectNotifyMsg)
ROOM_NOTICE(OnChangeMaster, NET_ARENA_CHANGE_MASTER, ChangeMasterMsg)
ROOM_NOTICE(OnRetire, NET_ARENA_RETIRE_NOTIFY, RetireNotifyMsg)
ROOM_NOTICE(OnKickPlayer, NET_ARENA_KICK_PLAYER_NOTIFY, KickPlayerNotifyMsg)
ROOM_NOTICE(OnChangeGameVisibility, NET_ARENA_CHANGE_GAME_VISIBILITY_NOTIFY, ChangeGameVisibilityNotifyMsg)
ROOM_NOTICE(OnChangeGameRequiredBattlePower, NET_ARENA_CHANGE_GAME_REQUIRED_BATTLEPOWER_NOTIFY, ChangeRequiredBattlePowerNotifyMsg)

#undef ROOM_NOTICE

}  // namespace game::ArenaNet
