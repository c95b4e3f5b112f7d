#pragma once

#include <cstdint>

namespace engine {
struct EnumType;
}

// The messages that protoc makes from arena.proto live beside what the game adds to them.
namespace Arena::Protocol {}

namespace game::Arena {
namespace Protocol = ::Arena::Protocol;

/// What every acknowledgement of the arena, lobby and guild servers begins with.
enum class ResultCode : int32_t {
    Ok,
    Error,  // also: the acknowledgement can't be read
    Decode,
    Auth,
    DBError,
    NoGameToken,
    NoGameInfo,
    NoGame,
    NoWaitingLine,
    NoArenaServer,
    NoInvitation,
    AlreadyStart,
    MaxEntryExceed,
    CantConnect,  // also: no acknowledgement could be had
    NoReceipt,
    DifferentReceipt,
    NotPreparing,
    NoEntry,
    NoActorSelect,
    NoActor,
    NoWorld,
    BalanceVersion,
    NoReviveTicket,
    InvalidReviveTicket,
    HasToken,
    HasTicket,
    NoLobbyServer,
    CantJoin,
    SameTeamNameInGame,
    Kicked,
    SamePlaza,
    PlazaIsFull,
    OtherEntryIsNotReady,
    ContentsLocked,
    ClosedGame,
    ActorIsNotDead,
    NoMatchingInfo,
    SameHeroSelected,
    LessThanRequiredBattlePower,
    SameRoleSelected,
    Retired,
    NoGuildServer,
    NoControl,
    DuplicateLogin,
    NotEnoughEntry,
    ClientError = 1000,  // found here, before anything was sent
};
const engine::EnumType* EnumNames(const ResultCode*);

}  // namespace game::Arena
