#pragma once

#include "engine/base/Pixels.h"

namespace engine {
class Json;
}

namespace content {

/// Paper hills at night, for screens without a scene of their own: 1600 units square at one pixel a unit. Stands on the window's
/// lower edge in the middle; what doesn't fit is cut off. The one warm light is laid over it by the screen.
engine::Pixels DrawBackdrop(const engine::Json& theme);

/// The same hills between two lamps, behind heroes and things in their pictures: 400 units square at two pixels a unit.
engine::Pixels DrawStage(const engine::Json& theme);

}  // namespace content
