#pragma once

#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace engine {

/// Numbers for places that are too narrow for all their digits.
struct ShortNumber {
    /// "60K", or "" for what would gain nothing by it. Set by the game: languages count in different steps.
    static inline Func<String(int64_t)> write;

    /// "4,000+" as "4K+". What is no plain amount, as a time or a price of a store, stays as it is.
    static String In(std::string_view text);
    /// Whether a text is read as a number, which can't lose its last letters: "630~770", "Lv.40", "$4.99".
    static bool Is(std::string_view text);
};

}  // namespace engine
