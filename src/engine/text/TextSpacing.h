#pragma once

#include <cstdint>

namespace engine {

/// Added to the spacing of every text, in units: letters and lines of some languages stand closer or wider.
struct TextSpacing {
    static inline float xOffset = 0, yOffset = 0;
    static inline uint32_t version = 0;

    /// Labels in sight are laid out anew in the next frame.
    static void Set(float x, float y) {
        xOffset = x;
        yOffset = y;
        ++version;
    }
};

}  // namespace engine
