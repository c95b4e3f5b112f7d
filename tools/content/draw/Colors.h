#pragma once

#include <string_view>

#include "engine/base/Math.h"

namespace content {

/// "#rrggbb" or "#rrggbbaa". Throws on anything else.
engine::Color ColorOf(std::string_view text);

}  // namespace content
