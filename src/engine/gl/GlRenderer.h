#pragma once

#include <algorithm>
#include <memory>

#include "engine/base/String.h"
#include "engine/render/Renderer.h"

namespace engine {

/// The share of a window that is drawn to. Screens fill windows up to 20:9; a wider one shows them in its middle, between dark sides.
inline Rect UsedPartOf(Vec2 window) {
    const float width = std::min(1.0f, window.y * 20 / 9 / window.x);
    return {(1 - width) / 2, 0, width, 1};
}

/// OpenGL ES 3.0 in the current context, for a window of so many pixels. Without one, target 0 is a picture of that size.
std::unique_ptr<Renderer> MakeGlRenderer(int width, int height, bool hasWindow);
/// What the driver calls the card; empty before the first renderer.
struct GlDevice {
    String name = Empty, vendor = Empty, version = Empty;
};
const GlDevice& CurrentGlDevice();
/// The window has another size now.
void ResizeGlWindow(Renderer& renderer, int width, int height);

}  // namespace engine
