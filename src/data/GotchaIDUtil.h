#pragma once

#include "core/RecordBasics.h"

namespace game {

/// Draws and their names.
struct GotchaIDUtil {
    /// An unnamed draw's number in digits.
    static String ToString(int32_t gotchaId);
    /// Throws for an unknown name.
    static int32_t FromString(std::string_view name);
    /// The shop page of a draw, 0 for none. Only those below the last page's own number have one.
    static int32_t GetSetId(int32_t gotchaId);
    /// Whose wishes a draw follows: ten cards of the own deck have those of its single card.
    static int32_t GetItemPickId(int32_t gotchaId);
};

}  // namespace game
