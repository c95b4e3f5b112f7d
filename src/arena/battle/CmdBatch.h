#pragma once

#include <span>

namespace Arena::Protocol {
class ExecCmd;
}

namespace game {

class ActorCmd;
class IActor;

/// What a fighter has done in one step, as it travels to everybody who plays along. Commands say their fields by the names that
/// arena.proto gives them, so nothing is listed here.
namespace CmdBatch {

/// Writes the command behind those that are there. It stays its actor's.
void Add(::Arena::Protocol::ExecCmd& batch, ActorCmd& command);
/// Does what has arrived, in the order in which the server tells it. Unknown kinds are skipped; a batch that contradicts itself ends there.
void Run(const ::Arena::Protocol::ExecCmd& batch, IActor& actor);

}  // namespace CmdBatch
}  // namespace game
