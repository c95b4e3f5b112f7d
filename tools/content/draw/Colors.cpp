/*
 * Turns a hex colour text into an engine colour, or throws and quotes the text.
 */
#include "tools/content/draw/Colors.h"

#include <charconv>
#include <stdexcept>
#include <string>

namespace content {

engine::Color ColorOf(std::string_view text) {
    uint32_t value = 0;
    const char* end = text.data() + text.size();
    const bool rightLength = text.size() == 7 || text.size() == 9;
    // Length is tested first, so text[0] exists; "#12g456" stops at the g and throws.
    if (!rightLength || text[0] != '#' || std::from_chars(text.data() + 1, end, value, 16).ptr != end)
        throw std::runtime_error("expected a colour like #rrggbb, found \"" + std::string(text) + "\"");
    return text.size() == 7 ? engine::Color::Rgb(value) : engine::Color::Rgba(value);
}

}  // namespace content
