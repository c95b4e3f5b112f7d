#pragma once

#include <vector>

#include "engine/base/Pixels.h"
#include "engine/ui/Atlas.h"

namespace engine {
class Json;
}

namespace content {
using namespace engine;

enum class CornerShape : uint8_t { Notch /* a quarter circle bent inwards */, Cut, Round };

/// One coat of a frame. Lengths are units.
struct FrameLayer {
    enum class Kind : uint8_t { Fill, Line, Shadow, Inner, Edge, Glow, Mat };
    Kind kind = Kind::Fill;
    Color color, to;  // `to`: a fill's colour at the bottom
    float dx = 0, dy = 0;
    float inset = 0;      // further inside
    float cutBottom = 0;  // shorter by this much: the side of a wooden block shows below
    float width = 1;      // of lines and edges
    float blur = 0;
    float grain = 0;           // streaks of wood, along x so that they may be stretched
    bool atBottom = false;     // an edge below instead of above
    bool outsideOnly = false;  // a shadow that leaves the shape itself clear
    Vec2 at, radius;           // of a glow, as parts of the size
};

/// A panel, button or tile that is stretched by its nine slices.
struct Frame {
    Vec2 size;
    SliceBorder border;
    float bleed = 0;
    bool whole = false;
    CornerShape corner = CornerShape::Notch;
    float cornerRadius = 0;
    bool cornersAbove = true, cornersBelow = true;
    std::vector<FrameLayer> layers;  // back to front
};

/// One entry of frames.json; `colours` are the file's named ones. Throws with what is wrong.
Frame ReadFrame(const Json& from, const Json& colours);

/// The frame with its bleed, at `scale` pixels in a unit.
Pixels DrawFrame(const Frame& frame, float scale);

}  // namespace content
