#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// How long names may be where a region's players live: wide scripts say more in fewer characters.
enum class NamePolicy : int32_t { Narrow, Wide };

struct NamePolicyUtil {
    /// As a region's configuration names it. Whatever else is written there means Narrow.
    static NamePolicy Parse(const String& text) { return text == "Wide" ? NamePolicy::Wide : NamePolicy::Narrow; }
};

}  // namespace game
