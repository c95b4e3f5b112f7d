#pragma once

#include "arena/net/ArenaNet.h"

namespace Arena::Protocol {
class ExecCmd;
}

namespace game {

class IActor;

namespace ArenaNet {

/// What somebody has done in a step; battles and yards know it.
struct ExecActorCmd : Command<ArenaPacketId::NET_ACTOR_EXEC_CMD> {
    void Request(const ::Arena::Protocol::ExecCmd& batch, IActor& actor);
};
/// The same when it comes back to everybody: now it is done.
struct OnActorExecCmd : ResponseEx<ArenaPacketId::NET_ACTOR_EXEC_CMD, ::Arena::Protocol::ExecCmd> {
    void Process(const ::Arena::Protocol::ExecCmd& batch) override;
};

}  // namespace ArenaNet
}  // namespace game
