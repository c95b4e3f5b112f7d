#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/Game.h"

namespace game {

/// A whole file; nothing when there is none. Throws std::system_error when there is one that can't be read.
std::optional<std::string> ReadFile(const std::string& path);

/// Replaces a file at once and for good: whatever happens, either the old or the new content is there afterwards.
/// Only the player can read it. Throws std::system_error when it can't be written; the old file then stays.
void WriteFileAtomically(const std::string& path, std::string_view content);

}  // namespace game
