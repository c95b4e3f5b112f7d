#pragma once

#include <memory>

#include "engine/render/Renderer.h"

namespace engine {

/// OpenGL ES 3.0 in the current context. `windowSize` tells the window's pixels; without one target 0 is a picture of `width` by `height`.
std::unique_ptr<Renderer> MakeGlRenderer(int width, int height, bool hasWindow);
/// The window has another size now.
void ResizeGlWindow(Renderer& renderer, int width, int height);

}  // namespace engine
