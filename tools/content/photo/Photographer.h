#pragma once

#include "engine/render/Renderer.h"

namespace content {

/// How a thing lies before the camera, and how much of it is seen.
struct Pose {
    engine::Vec3 tilt{14, -24, 0};  // degrees: from above, turned, rolled, as seen
    float scale = 1;                // 1: it fills four fifths of the picture
    size_t fitted = 0;              // vertices that count for its size, from the first; 0: all

    // Instead of fitting: what is in the middle, and half of the picture's side, both in the thing's own units.
    engine::Vec3 center;
    float half = 0;

    float outline = 1.9f;  // width, of 84 units of the picture; 0: neither outline nor shadow
};

/// Takes square pictures of things on clear ground, all in the same light, with an outline and a soft shadow.
///
/// Draws by itself, without a graphics card: the light, the shine and the darkened folds are made for small pictures, and the
/// same thing gives the same picture on every machine. Needs no window, so many threads can take pictures at once.
engine::Pixels Photograph(const engine::MeshData& mesh, const Pose& pose, int pixels);

}  // namespace content
