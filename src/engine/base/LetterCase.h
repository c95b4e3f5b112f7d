#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Latin capitals as small letters; everything else stays.
std::string Lower(std::string_view text);
/// The same but for the case of Latin letters.
bool SameIgnoringCase(std::string_view a, std::string_view b);

}  // namespace engine
