#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// Korean particles have two forms, and the syllable before them decides. Texts that a name or number is put into write both, as
/// "(이)가"; here each becomes the right one.
struct KoreanUtil {
    /// What isn't Korean between the syllable and the mark is passed over: colours, digits, names in other letters.
    static String ReplaceJosa(std::string_view text);
};

}  // namespace game
