#pragma once

#include "core/Game.h"
#include "engine/base/Dict.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace engine {
struct RecordType;
}

namespace game {

/// The id of nobody: 24 zeros. Ids are 24 hexadecimal digits, the first 8 the second in which they were made.
inline constexpr const char* NilId = "000000000000000000000000";

}  // namespace game
