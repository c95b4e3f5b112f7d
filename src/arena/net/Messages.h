#pragma once

#include "account/modes/ResultCode.h"
#include "arena.pb.h"

// For .cpp files alone: the messages themselves take half a second to compile.

namespace game::ArenaNet {

/// Whether every number with a point in it is one: others send what they like.
bool IsFinite(const google::protobuf::Message& message);

/// What the other end has sent; false when it is no such message.
inline bool Read(const std::string& data, google::protobuf::Message& message) { return message.ParseFromString(data) && IsFinite(message); }

}  // namespace game::ArenaNet
