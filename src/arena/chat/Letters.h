#pragma once

#include <string>

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// Text letter by letter, where places in it count.
struct Letters {
    static std::u32string Of(std::string_view text);  // what is no UTF-8 becomes U+FFFD
    static String ToText(std::u32string_view letters);
    /// At most so many 16-bit units of it, and no letter cut in two.
    static String First16(const String& text, int32_t units);
};

}  // namespace game
