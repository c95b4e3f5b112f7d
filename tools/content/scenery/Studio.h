#pragma once

#include <source_location>

#include "engine/base/Func.h"
#include "engine/render/Renderer.h"

namespace content {

/// Takes photographs for a maker. Makers run side by side, but one thread has the graphics context: they take turns there.
/// What `work` throws is thrown here.
void InStudio(const engine::Func<void(engine::Renderer&)>& work);

/// The picture that `take` draws and captures. It isn't drawn when the same was drawn before: `take` is first asked what there is to see.
engine::Pixels Photographed(engine::Renderer& draw, const engine::Func<engine::Pixels(engine::Renderer&)>& take,
                            std::source_location place = std::source_location::current());

}  // namespace content
