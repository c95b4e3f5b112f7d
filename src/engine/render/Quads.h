#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

class Renderer;
struct SceneView;

// Handles are numbers; 0 is none. What a handle names is released by hand.
struct Texture {
    uint32_t id = 0;
    explicit operator bool() const { return id != 0; }
    friend bool operator==(Texture, Texture) = default;
};
struct Mesh {
    uint32_t id = 0;
    explicit operator bool() const { return id != 0; }
    friend bool operator==(Mesh, Mesh) = default;
};
struct Target {
    uint32_t id = 0;
    explicit operator bool() const { return id != 0; }
    friend bool operator==(Target, Target) = default;
};

struct UiVertex {
    float x, y;  // units of the list, y down
    float u, v;
    uint32_t color;
};
enum class UiShader : int32_t { Picture, Gray, Additive, Alpha /* texture alpha only */ };

/// A run of quads (four vertices each: top left, top right, bottom right, bottom left) with one state.
struct UiBatch {
    Texture texture;
    UiShader shader = UiShader::Picture;
    Rect clip;      // in units; width 0: none
    Vec2 clipSoft;  // how far the edges fade
    uint32_t firstVertex = 0, vertexCount = 0;
    const SceneView* scene = nullptr;  // instead of quads: effects and models among widgets, drawn into `clip`
};

/// The interface in painter's order. `size` is how many units fit into the viewport.
struct UiList {
    Vec2 size{1280, 720};
    Rect viewport{0, 0, 1, 1};  // share of the target, y down
    std::vector<UiVertex> vertices;
    std::vector<UiBatch> batches;
    void Clear() {
        vertices.clear();
        batches.clear();
    }
};

}  // namespace engine
