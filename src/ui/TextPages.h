#pragma once

#include <string_view>

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace engine {
class UILabel;
}

namespace game {

/// Cuts texts that a label can't show at once.
struct TextPages {
    /// Where the character of that number begins; marks like [FFCC88] are no characters.
    static size_t PlaceOf(std::string_view text, int character);
    /// Takes from the text's beginning what the label shows at once; "..." stands at its end where more follows.
    static String TakePage(const UILabel& label, String& rest);
    /// Lines as the label breaks them, so many on a page. Colours go on over the pages.
    static List<String> Split(UILabel& label, const String& text, int linesPerPage);
    /// Each page gets the marks of those before it, and closes with those after it.
    static List<String> GetRestoredMsgs(const List<String>& pages);
};

}  // namespace game
