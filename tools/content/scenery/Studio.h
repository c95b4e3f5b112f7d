#pragma once

#include "engine/base/Func.h"
#include "engine/render/Renderer.h"

namespace content {

/// Takes photographs for a maker. Makers run side by side, but one thread has the graphics context: they take turns there.
/// What `work` throws is thrown here.
void InStudio(const engine::Func<void(engine::Renderer&)>& work);

}  // namespace content
