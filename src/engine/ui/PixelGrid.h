#pragma once

#include <cmath>

#include "engine/base/Math.h"

namespace engine {

/// The window's pixels, for what has to stand on whole ones. Places are units from the window's middle, y up.
struct PixelGrid {
    float perUnit;
    Vec2 middle;  // of a window with an odd number of pixels lies in one, not between two

    PixelGrid(Vec2 window, float pixelsPerUnit)
        : perUnit(pixelsPerUnit), middle{int(window.x) % 2 ? 0.5f : 0.0f, int(window.y) % 2 ? 0.5f : 0.0f} {}

    /// The nearest edge between two pixels. Where two are as near it is always the same one, whoever asks.
    float EdgeX(float x) const { return Edge(x, middle.x); }
    float EdgeY(float y) const { return Edge(y, middle.y); }

private:
    float Edge(float at, float shift) const { return (std::ceil(at * perUnit + shift - 0.51f) - shift) / perUnit; }
};

}  // namespace engine
