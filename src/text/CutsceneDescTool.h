#pragma once

#include <algorithm>

#include "text/Localizer.h"

namespace game {

struct CutsceneDescTool {
    /// A line of the story stands there itself, or as "#" and its key.
    static String GetLocalizedMsg(const String& msg) {
        if (!msg.starts_with('#')) return msg;
        std::string key = msg;
        std::erase(key, '#');
        return Localizer::LT(key);
    }
};

}  // namespace game
