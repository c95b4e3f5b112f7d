#pragma once

#include <cmath>
#include <string>

#include "arena.pb.h"

// For the .cpp files of this folder alone.

namespace game::Arena::Virtual {

/// Whether every number with a point in it is one: others send what they like.
bool IsFinite(const google::protobuf::Message& message);

inline bool Read(const std::string& data, google::protobuf::Message& message) { return message.ParseFromString(data) && IsFinite(message); }

}  // namespace game::Arena::Virtual
