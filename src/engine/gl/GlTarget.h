#pragma once

#include <cstdint>

#include <GLES3/gl3.h>

#include "engine/base/Math.h"

namespace engine {

struct GlMesh {
    GLuint array = 0, vertices = 0, indices = 0;
    GLsizei count = 0;
    GLsizei castFirst = 0, castCount = 0;  // the indexes for shadows: corners at one place are one
    uint32_t version = 0;                  // grows with every change of any mesh
    Vec3 low, high;                        // the box around it
    bool grainy = false, shiny = false;    // whether any vertex says so
    bool jointed = false;                  // every vertex hangs on one bone
};

/// A picture that can be drawn to. Frame 0 is the window's.
struct GlTarget {
    GLuint frame = 0, texture = 0, second = 0, depth = 0;
    int width = 0, height = 0;

    /// What a target holds besides its colours.
    enum class With : uint8_t { Nothing, Depth, DepthTexture, SecondAndDepth, Samples };
    static GlTarget Make(int width, int height, With with);
    void Free();
    With What() const { return with; }
    /// Pictures in memory start with their upper row, so that targets and loaded textures are used alike; the window with its lowest.
    bool TopFirst() const { return frame != 0; }

private:
    With with = With::Nothing;
};

}  // namespace engine
