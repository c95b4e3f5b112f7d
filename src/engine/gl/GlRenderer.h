#pragma once

#include <algorithm>
#include <memory>

#include "engine/base/String.h"
#include "engine/device/Window.h"
#include "engine/render/Renderer.h"

namespace engine {

/// The share of a window that is drawn to. Screens are laid out for 16:9 and fill windows up to `widest`; others show them in their
/// middle, between dark bars.
inline Rect UsedPartOf(Vec2 window, float widest = WidestPicture) {
    constexpr float Narrowest = 16.0f / 9, Nearly = 0.01f;
    const float shape = window.x / window.y;
    const float width = std::min(1.0f, widest / shape), height = shape < Narrowest - Nearly ? shape / Narrowest : 1;
    return {(1 - width) / 2, (1 - height) / 2, width, height};
}

/// OpenGL ES 3.0 in the current context, for a window of so many pixels. Without one, target 0 is a picture of that size.
std::unique_ptr<Renderer> MakeGlRenderer(int width, int height, bool hasWindow);
/// What the driver calls the card; empty before the first renderer.
struct GlDevice {
    String name = Empty, vendor = Empty, version = Empty;
};
const GlDevice& CurrentGlDevice();
/// The window has another size now, or shows a picture of another shape.
void ResizeGlWindow(Renderer& renderer, int width, int height, float widest = WidestPicture);

}  // namespace engine
