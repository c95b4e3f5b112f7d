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

/// Which of a mesh's indexes are drawn, and which throw its shadow: for that, corners at one place are one.
struct GlForm {
    GLsizei first = 0, count = 0;
    GLsizei castFirst = 0, castCount = 0;

    static const void* At(GLsizei index) { return reinterpret_cast<const void*>(size_t(index) * 4); }
};

struct GlMesh {
    GLuint array = 0, vertices = 0, indices = 0;
    GlForm full, simple;                 // `simple`: as one of a crowd, where the processor draws
    uint32_t version = 0;                // grows with every change of any mesh
    bool oneBone = true;                 // each vertex follows a single bone
    Box box;                             // around all of it
    std::vector<Box> boneBoxes;          // around what follows each bone; those vertices may be given beside their bone
    bool grainy = false, shiny = false;  // whether any vertex says so
};

/// A picture that can be drawn to. Frame 0 is the window's.
struct GlTarget {
    GLuint frame = 0, texture = 0, second = 0, depth = 0;
    int width = 0, height = 0;

    /// What a target holds besides its colours.
    enum class With : uint8_t { Nothing, Depth, SecondAndDepth, Samples };
    static GlTarget Make(int width, int height, With with);
    void Free();
    /// Pictures in memory start with their upper row, so that targets and loaded textures are used alike; the window with its lowest.
    bool TopFirst() const { return frame != 0; }

private:
    With with = With::Nothing;
};

/// Finds what was made of the same contents before. Otherwise the longest unused entry is handed out to be made anew: its `key`
/// still differs. Entries have `key` and `used`.
template <class T>
T& Recall(std::vector<T>& all, uint64_t key, uint64_t now, size_t most = 4) {
    T* oldest = nullptr;
    for (T& entry : all) {
        if (entry.key == key) {
            entry.used = now;
            return entry;
        }
        if (!oldest || entry.used < oldest->used) oldest = &entry;
    }
    if (all.size() < most) oldest = &all.emplace_back();
    oldest->used = now;
    return *oldest;
}

/// Pictures for steps in between. Cameras of several sizes take turns in every frame, so each size keeps its own for a while.
class GlScratch {
public:
    /// `which` tells several of one size and kind apart.
    GlTarget Take(int width, int height, GlTarget::With with, int which = 0);

private:
    struct Entry {
        uint64_t key = 0, used = 0;
        GlTarget target;
    };
    std::vector<Entry> all;
    uint64_t now = 0;
};

}  // namespace engine
