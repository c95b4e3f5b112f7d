#pragma once

#include <cstdint>
#include <vector>

#include <GLES3/gl3.h>

#include "engine/base/Math.h"

namespace engine {

struct Box {
    Vec3 low{1, 1, 1}, high{-1, -1, -1};  // empty

    bool IsEmpty() const { return low.x > high.x; }
    void Add(Vec3 p);
    void Add(const Box& other);
    Vec3 Corner(int index) const { return {index & 1 ? high.x : low.x, index & 2 ? high.y : low.y, index & 4 ? high.z : low.z}; }
    /// The upright box around this one after a move.
    Box Moved(const Mat4& by) const;
};

struct GlMesh {
    GLuint array = 0, vertices = 0, indices = 0;
    GLsizei count = 0;
    GLsizei castFirst = 0, castCount = 0;  // the indexes for shadows: corners at one place are one
    uint32_t version = 0;                  // grows with every change of any mesh
    bool oneBone = true;                   // each vertex follows a single bone
    Box box;                               // around all of it
    std::vector<Box> boneBoxes;            // around what follows each bone; those vertices may be given beside their bone
    bool grainy = false, shiny = false;    // whether any vertex says so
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
