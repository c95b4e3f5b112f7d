#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"

namespace game {

class ColorUtil {
public:
    /// Six upper-case digits, as colour tags in texts take them; alpha is left out.
    static String ToHexStringRGB(const Color& color);
    /// Throws for anything but six hexadecimal digits at the start.
    static Color FromHexString(std::string_view hexString, float alpha = 1);
};

}  // namespace game
