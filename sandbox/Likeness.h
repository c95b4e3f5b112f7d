#pragma once

#include <string>
#include <string_view>

namespace game {

/// The same for all names that a player would take for one another: without capitals and marks, and with one letter for all that look like
/// it, of whatever script they are. Nobody reads it.
std::string LikenessOf(std::string_view name);

/// Whether that word stands in the name for itself, however it is written. `word` is its own likeness.
bool HasLikeWord(std::string_view name, std::string_view word);

}  // namespace game
