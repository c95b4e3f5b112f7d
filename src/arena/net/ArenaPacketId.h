/*
 * Keeps the packet names and numbers in a single list, from which both the enum here and the table
 * behind ConvertToString and ToPacketId are generated, so that the two can't drift apart. The list
 * takes the name of a macro and applies it to each pair of name and number; whoever expands it
 * defines that macro first. Commands and responses take the enum's values as template arguments,
 * and the number, in decimal, is the event's name on the socket. Renaming an entry therefore
 * changes nothing that is sent, while renumbering it does, and both ends must agree on it.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/Game.h"

namespace game {

// clang-format off
#define ARENA_PACKET_IDS(X) \
    /* Not an event */                                                                                                                     \
    X(UNKNOWN, -1)                                                                                                                         \
    /* Server-internal ids, never sent or handled by the client */                                                                         \
    X(SERVER_PING, 1) X(SERVER_HEARTBEAT, 2) X(SERVER_EVENT_UPDATE, 12) X(SERVER_HEAP_DUMP, 13) X(SERVER_SET_MAX_SESSION, 14)              \
    X(SERVER_AGENT_HEARTBEAT, 15) X(SERVER_REQUEST_EVENT_UPDATE, 16) X(SERVER_UPDATE_FLAGPVP_TRANSACTION, 21)                              \
    X(SERVER_UPDATE_TIMETRAVEL, 22) X(SERVER_JOIN_LEAGUE_REQUEST, 30) X(SERVER_MATCHING_CREATED, 40)                                       \
    X(SERVER_ACCEPT_MATCHING_REQUEST, 41) X(SERVER_REJECT_MATCHING_REQUEST, 42) X(SERVER_MATCHING_ACCEPTED, 43)                            \
    X(SERVER_MATCHING_CANCELED, 44) X(SERVER_MATCHING_SUCCEED, 45) X(SERVER_GAME_CREATE, 50) X(SERVER_GAME_START, 51)                      \
    X(SERVER_GAME_DESTROY, 52) X(SERVER_GAME_UPDATE, 53) X(SERVER_AVATAR_CREATE, 60) X(SERVER_AVATAR_MOVE, 61)                             \
    X(SERVER_AVATAR_DESTROY, 62) X(SERVER_AVATAR_STOP, 63) X(SERVER_AVATAR_SHOW_EMOTICON, 64)                                              \
    /* Lobby server */                                                                                                                     \
    X(NET_LOBBY_LOGIN_REQUEST, 100) X(NET_LOBBY_GET_TOKEN_REQUEST, 101) X(NET_LOBBY_START_MATCH_MAKING_REQUEST, 102)                       \
    X(NET_LOBBY_STOP_MATCH_MAKING_REQUEST, 103) X(NET_LOBBY_MATCHING_CREATED, 104) X(NET_LOBBY_ACCEPT_MATCHING_REQUEST, 105)               \
    X(NET_LOBBY_REJECT_MATCHING_REQUEST, 106) X(NET_LOBBY_MATCHING_SUCCEED, 107) X(NET_LOBBY_MATCHING_ACCEPTED, 108)                       \
    X(NET_LOBBY_MATCHING_CANCELED, 109) X(NET_LOBBY_GET_WAITING_LINE_COUNT_REQUEST, 110) X(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, 111)      \
    X(NET_LOBBY_ENTER_PLAZA_REQUEST, 112) X(NET_LOBBY_LEAVE_PLAZA_REQUEST, 113) X(NET_LOBBY_GET_GAME_LIST_REQUEST, 114)                    \
    X(NET_LOBBY_MOVE_PLAZA_REQUEST, 115) X(NET_LOBBY_UPDATE_EVENT_NOTIFY, 116)                                                             \
    /* Arena server, game room */                                                                                                          \
    X(NET_ARENA_LOGIN_BY_TOKEN_REQUEST, 200) X(NET_ARENA_LOGIN_BY_GAMEID_REQUEST, 201) X(NET_ARENA_GAME_READY, 210)                        \
    X(NET_ARENA_GAME_START, 211) X(NET_ARENA_GAME_PLAY, 212) X(NET_ARENA_GAME_END, 213) X(NET_ARENA_GAME_DESTROY, 214)                     \
    X(NET_ARENA_ROUND_READY, 215) X(NET_ARENA_ROUND_START, 216) X(NET_ARENA_ROUND_END, 217) X(NET_ARENA_SELECT_HERO_REQUEST, 220)          \
    X(NET_ARENA_SELECT_HERO, 221) X(NET_ARENA_READY_REQUEST, 222) X(NET_ARENA_PLAYER_READY, 223) X(NET_ARENA_ENTER_REQUEST, 224)           \
    X(NET_ARENA_ENTER_NOTIFY, 225) X(NET_ARENA_CHANGE_TEAM_REQUEST, 226) X(NET_ARENA_CHANGE_TEAM_NOTIFY, 227)                              \
    X(NET_ARENA_ADD_USER_BOT_REQUEST, 228) X(NET_ARENA_ADD_BOT_NOTIFY, 229) X(NET_ARENA_UPDATE_LOADING_PROGRESS, 230)                      \
    X(NET_ARENA_GET_WORLD_INFO_REQUEST, 231) X(NET_ARENA_SELECT_ROTATION_HERO_REQUEST, 232) X(NET_ARENA_PRE_READY_REQUEST, 233)            \
    X(NET_ARENA_UNSELECT_HERO_REQUEST, 234) X(NET_ARENA_UNSELECT_HERO, 235) X(NET_ARENA_PLAYER_CONNECT, 240)                               \
    X(NET_ARENA_PLAYER_DISCONNECT, 241) X(NET_ARENA_CHANGE_SCORE, 242) X(NET_ARENA_CHANGE_MASTER, 243)                                     \
    X(NET_ARENA_USE_REVIVE_TICKET_REQUEST, 244) X(NET_ARENA_RETIRE_REQUEST, 245) X(NET_ARENA_CHANGE_HERO_REQUEST, 246)                     \
    X(NET_ARENA_RETIRE_NOTIFY, 247) X(NET_ARENA_GET_RECORD_REQUEST, 248) X(NET_ARENA_ACTIVATE_PORTAL, 249)                                 \
    X(NET_ARENA_DROP_POTION_NOTIFY, 250) X(NET_ARENA_USE_POTION_REQUEST, 251) X(NET_ARENA_USE_POTION_NOTIFY, 252)                          \
    X(NET_ARENA_KICK_PLAYER_REQUEST, 253) X(NET_ARENA_KICK_PLAYER_NOTIFY, 254) X(NET_ARENA_KILL_BOSS_NOTIFY, 255)                          \
    X(NET_ARENA_CHANGE_GAME_VISIBILITY_REQUEST, 256) X(NET_ARENA_CHANGE_GAME_VISIBILITY_NOTIFY, 257)                                       \
    X(NET_ARENA_CHANGE_GAME_REQUIRED_BATTLEPOWER_REQUEST, 258) X(NET_ARENA_CHANGE_GAME_REQUIRED_BATTLEPOWER_NOTIFY, 259)                   \
    X(NET_ARENA_GAIN_KILL_BONUS_SCORE_NOTIFY, 260) X(NET_ARENA_START_SUDDEN_DEATH_NOTIFY, 261) X(NET_ARENA_CREATOR_DISCONNECT, 262)        \
    /* Actors and world objects */                                                                                                         \
    X(NET_ACTOR_EXEC_CMD, 1000) X(NET_ACTOR_DIE_NOTIFY, 1001) X(NET_ACTOR_REVIVE_NOTIFY, 1002) X(NET_ACTOR_INC_HP_NOTIFY, 1003)            \
    X(NET_ACTOR_DEC_HP_NOTIFY, 1004) X(NET_ACTOR_APPEAR_NOTIFY, 1005) X(NET_ACTOR_DISAPPEAR_NOTIFY, 1006)                                  \
    X(NET_ACTOR_ADD_BUFF_NOTIFY, 1007) X(NET_ACTOR_RECOVERY_NOTIFY, 1008) X(NET_ACTOR_DESPAWN_NOTIFY, 1009)                                \
    X(NET_ACTOR_CHANGE_STATE_NOTIFY, 1010) X(NET_ACTOR_ENTER_PORTAL_NOTIFY, 1011) X(NET_ACTOR_EXIT_PORTAL_NOTIFY, 1012)                    \
    X(NET_ACTOR_WARP_NOTIFY, 1013) X(NET_ACTOR_RESET_TARGET, 1014) X(NET_ACTOR_ADD_CONDITION_NOTIFY, 1015)                                 \
    X(NET_ACTOR_MOVE_REQUEST, 1016) X(NET_ACTOR_MOVE_NOTIFY, 1017) X(NET_ACTOR_STOP_REQUEST, 1018) X(NET_ACTOR_STOP_NOTIFY, 1019)          \
    X(NET_ACTOR_LEVELUP_NOTIFY, 1020) X(NET_ACTOR_GAIN_EXP_NOTIFY, 1021) X(NET_ACTOR_CHANGE_IMMORTAL_NOTIFY, 2022)                         \
    X(NET_ACTOR_CHANGE_CANTBETARGET_NOTIFY, 1223) X(NET_ACTOR_SHOW_EMOTICON_REQUEST, 1100) X(NET_ACTOR_SHOW_EMOTICON_NOTIFY, 1101)         \
    X(NET_ACTOR_SHOW_MEDAL_REQUEST, 1102) X(NET_ACTOR_SHOW_MEDAL_NOTIFY, 1103) X(NET_ACTOR_CHANGE_ANIMATION_STATE_REQUEST, 1150)           \
    X(NET_ACTOR_CHANGE_ANIMATION_STATE_NOTIFY, 1151) X(NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST, 1200)                                        \
    X(NET_ACTOR_LEAVE_CAPTURE_POINT_REQUEST, 1201) X(NET_ACTOR_ENTER_START_POINT_REQUEST, 1202)                                            \
    X(NET_ACTOR_LEAVE_START_POINT_REQUEST, 1203) X(NET_ACTOR_ENTER_DAMAGE_AREA_REQUEST, 1204)                                              \
    X(NET_ACTOR_LEAVE_DAMAGE_AREA_REQUEST, 1205) X(NET_ARENA_START_CAPTURE_NOTIFY, 1206) X(NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY, 1207)    \
    X(NET_ARENA_ACTIVATE_SPAWNPOINT_REQUEST, 1208) X(NET_ARENA_ACTIVATE_SPAWNPOINT_NOTIFY, 1209)                                           \
    X(NET_ARENA_DEACTIVATE_SPAWNPOINT_REQUEST, 1210) X(NET_ARENA_DEACTIVATE_SPAWNPOINT_NOTIFY, 1211) X(NET_ARENA_SPAWN_REQUEST, 1212)      \
    X(NET_ARENA_CHANGE_SPAWNPOINT_AI_ENABLE_STATE, 1213) X(NET_ARENA_CHANGE_SPAWNPOINT_AI_ENABLE_STATE_NOTIFY, 1214)                       \
    X(NET_ARENA_CHANGE_AI_ENABLE_STATE_NOTIFY, 1215) X(NET_ARENA_SELF_DESTRUCT_SPAWNPOINT_ACTOR, 1216)                                     \
    X(NET_ARENA_INVOKE_TRIGGER_REQUEST, 1217) X(NET_ARENA_INVOKE_TRIGGER_NOTIFY, 1218)                                                     \
    X(NET_ARENA_SPAWN_SET_ACTOR_AI_POINT_REQUEST, 1219) X(NET_ARENA_SPAWN_SET_ACTOR_AI_POINT_NOTIFY, 1220)                                 \
    X(NET_ARENA_SPAWN_AT_POS_REQUEST, 1221) X(NET_ARENA_CHANGE_SPAWNPOINT_ENABLE_CANTBETARGET, 1222)                                       \
    /* Guild server */                                                                                                                     \
    X(NET_GUILD_LOGIN_REQUEST, 5000) X(NET_GUILD_ENTER_SQUARE_REQUEST, 5001) X(NET_GUILD_LEAVE_SQUARE_REQUEST, 5002)                       \
    /* Chess duel server, used by the chess duel's own client */                                                                           \
    X(NET_CHESS_DEV_REGISTER_TEAM_REQUEST, 6000) X(NET_CHESS_TRY_MATCH_REQUEST, 6001) X(NET_CHESS_MATCH_RECONNECTED_NOTIFY, 6010)          \
    X(NET_CHESS_MATCH_CREATED_NOTIFY, 6011) X(NET_CHESS_MATCH_CANCELLED_NOTIFY, 6012) X(NET_CHESS_DEV_PICK_REQUEST, 6020)                  \
    X(NET_CHESS_CHANGE_PICK_REQUEST, 6021) X(NET_CHESS_CONFIRM_PICK_REQUEST, 6022) X(NET_CHESS_READY_PICK_NOTIFY, 6030)                    \
    X(NET_CHESS_START_PICK_NOTIFY, 6031) X(NET_CHESS_CHANGE_PICK_NOTIFY, 6032) X(NET_CHESS_CONFIRM_PICK_NOTIFY, 6033)                      \
    X(NET_CHESS_PICK_COMPLETED_NOTIFY, 6034) X(NET_CHESS_PICK_CANCELLED_NOTIFY, 6035) X(NET_CHESS_GAME_READY_REQUEST, 6100)                \
    X(NET_CHESS_SELECT_SKILL_REQUEST, 6101) X(NET_CHESS_USE_SKILL_REQUEST, 6102) X(NET_CHESS_BATTLE_RESULT_REQUEST, 6104)                  \
    X(NET_CHESS_GIVEUP_REQUEST, 6105) X(NET_CHESS_INIT_STEP_NOTIFY, 6150) X(NET_CHESS_READY_STEP_NOTIFY, 6151)                             \
    X(NET_CHESS_BATTLE_STEP_NOTIFY, 6152) X(NET_CHESS_OVER_STEP_NOTIFY, 6153) X(NET_CHESS_SELECT_SKILL_NOTIFY, 6154)                       \
    X(NET_CHESS_USE_SKILL_NOTIFY, 6155) X(NET_CHESS_GAME_TEAM_DISCONNECTED_NOTIFY, 6160) X(NET_CHESS_GAME_TEAM_RECONNECTED_NOTIFY, 6161)   \
    X(SERVER_CHESS_MATCH_CREATED, 6500) X(SERVER_CHESS_MATCH_CANCELLED, 6501) X(SERVER_CHESS_PICK_CHANGED, 6510)                           \
    X(SERVER_CHESS_PICK_CONFIRMED, 6511) X(SERVER_CHESS_PICK_COMPLETED, 6512) X(SERVER_CHESS_PICK_CANCELLED, 6513)                         \
    X(SERVER_CHESS_CREATE_GAME, 6520) X(SERVER_CHESS_SETUP_GAME, 6521) X(SERVER_CHESS_GAME_IS_READY, 6522)                                 \
    X(SERVER_CHESS_GAME_IS_OVER, 6523)                                                                                                     \
    /* Every server */                                                                                                                     \
    X(NET_PING, 10000) X(NET_DEV_SET_WIN_TEAMFLAG, 60000)
// clang-format on

/// The events of the lobby, arena, guild and chess servers. What each carries stands in arena.proto.
enum class ArenaPacketId : int32_t {
// Makes one enumerator of each pair: X(NET_PING, 10000) becomes `NET_PING = 10000,`, and the comma
// after the last one is allowed in an enum. As each value is written out, entries can be added or
// moved without shifting the others; the numbers have gaps and don't always rise, as where 2022
// stands between 1021 and 1223. The macro is undefined again right after use, because
// ArenaPacketId.cpp defines the same name with another body, which the preprocessor would
// otherwise reject.
#define ARENA_PACKET(name, number) name = number,
    // What is added to the list must keep some rules. Every line but the last ends in a backslash,
    // and notes within it use the block form, since a `//` would swallow all that follows. A
    // repeated name doesn't compile, but a repeated number does: two enumerators would then be
    // equal and share one row of the name table. Numbers are plain decimal literals, because the
    // table takes its text from their spelling: 0x10 would be named "0x10", which ToPacketId
    // doesn't read back.
    ARENA_PACKET_IDS(ARENA_PACKET)
#undef ARENA_PACKET
};

namespace ArenaExtensions {
/// The event's name on the socket: the id in decimal. Throws for a number that is no packet.
const std::string& ConvertToString(ArenaPacketId packetId);
/// The way back; UNKNOWN for whatever is no packet's name.
ArenaPacketId ToPacketId(std::string_view eventName);
}  // namespace ArenaExtensions

}  // namespace game
