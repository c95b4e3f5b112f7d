/*
 * Converts colours to six hexadecimal digits and back.
 */
#include "core/ColorUtil.h"

#include <charconv>
#include <cstdio>
#include <stdexcept>

namespace game {

String ColorUtil::ToHexStringRGB(const Color& color) {
    // Clamped first, so a channel above 1 gives FF and can't spill into a third digit.
    const auto part = [](float v) { return unsigned(exact::ToInt(Clamp01(v) * 255)); };
    char text[8];
    std::snprintf(text, sizeof text, "%02X%02X%02X", part(color.r) & 255, part(color.g) & 255, part(color.b) & 255);
    return text;
}

Color ColorUtil::FromHexString(std::string_view hexString, float alpha) {
    uint32_t rgb = 0;
    // The length is tested before six characters are read. The end pointer shows whether all were
    // digits: "12G456" stops after two and throws, while "FF8000AA" passes and its rest is
    // ignored.
    if (hexString.size() < 6 || std::from_chars(hexString.data(), hexString.data() + 6, rgb, 16).ptr != hexString.data() + 6)
        throw std::invalid_argument("a colour begins with 6 hexadecimal digits, not \"" + std::string(hexString.substr(0, 16)) + "\"");
    Color color = Color::Rgb(rgb);
    color.a = alpha;
    return color;
}

}  // namespace game
