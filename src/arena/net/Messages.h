#pragma once

#include "account/modes/ResultCode.h"
#include "arena.pb.h"

// For .cpp files alone: the messages themselves take half a second to compile.

namespace game::ArenaNet {

/// What came with an answer; false when it is no such message.
template <class Message>
bool Read(const std::string& reply, Message& message) {
    return message.ParseFromString(reply);
}

}  // namespace game::ArenaNet
