#pragma once

#include <array>
#include <memory>
#include <span>

#include "engine/base/Pixels.h"
#include "engine/render/Quads.h"

namespace engine {

// ---- solid things ----

struct Vertex {
    Vec3 position;
    Vec3 normal;
    uint32_t color = 0xFFFFFFFF;  // Color::Packed
    Vec2 uv;
    std::array<uint8_t, 4> bones{};  // indexes into DrawItem::bones
    std::array<uint8_t, 4> weights{255, 0, 0, 0};
    std::array<uint8_t, 4> surface{};  // shares of 255: glow (shines by itself), grain (of wood, paper, cloth), shine (brass, glass, wax)
};
struct MeshData {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;  // triangles, counter-clockwise in front
};

/// Later queues are drawn later. Background keeps the given order, solid things go front to back, the rest back to front.
/// Glass is for mist and panes, Overlay for light and marks, which mist never dims.
enum class Queue : uint8_t { Background, Solid, Glass, Overlay };

/// One program with switches serves everything; members at their defaults cost nothing.
struct Material {
    Texture texture;  // multiplied with the vertex colour
    Queue queue = Queue::Solid;
    bool lit = true;
    bool additive = false;
    bool twoSided = false;
    bool castsShadow = true;
    bool takesShadow = true;
    bool faceCamera = false;  // a vertex's `normal`.xy is its way from `position` in the plane of the picture: glows, motes, smoke
    bool inFront = false;     // never hidden by what stands before it: a hit's spark
    bool oneLayer = false;    // a body seen through: only its foremost sides show, not what they hide
    float fog = 1;            // share of the scene's fog; cards in the distance take less
    float rimShare = 1;       // share of the scene's rim light; scenery takes half
    Color tint{1, 1, 1, 1};
    Color flash{1, 1, 1, 0};  // mixed over the result by its alpha: a hit
    Color rim{0, 0, 0, 0};    // an extra rim light: lock-on, selection
    float dissolve = 0;       // 0 whole, 1 gone
    float glow = 0;           // shines in its own colours, beside the light that falls on it
    friend bool operator==(const Material&, const Material&) = default;
};

struct DrawItem {
    Mesh mesh;
    Mat4 transform;
    const Material* material = nullptr;  // null: the default material
    std::span<const Mat4> bones;         // empty: rigid
    bool still = false;                  // scenery that stands: its shadows are drawn once, and itself under a still camera
};

struct Lamp {  // a small light without shadow
    Vec3 position;
    float radius = 0;
    Color color;
};

/// Everything about one scene's light, as the places' tables give it.
struct SceneLight {
    bool sun = false;        // parallel light, else a lantern at `position`
    Vec3 position{0, 4, 4};  // for a sun: the direction towards it
    Color color;
    float strength = 1;
    float range = 15;
    Color high, low;  // light from above and from below
    Color rim;
    Vec3 rimFrom{0.4f, 0.6f, -1};  // direction towards the light behind the scene
    Color fog;
    float fogFrom = 15, fogTo = 44;
    std::span<const Lamp> lamps;
    Vec3 shadowCenter;  // a sun's shadows reach `shadowSize` around this place
    float shadowSize = 12.5f;
};

/// Light that spills over the edges of what is bright.
struct Bloom {
    float threshold = 1;  // brightness above which it does
    float exposure = 1;   // how soon what is brighter spills all that it can
    float intensity = 0;  // 0: none
};

/// What a camera's picture goes through when all is drawn.
struct ImageEffects {
    Bloom bloom;
    /// Gives each colour another one: 16 squares of 16 x 16 side by side, red to the right, green down, blue from square to square.
    Texture lookUp;
    Texture lookUpMask;     // where it is bright the look-up counts; none: everywhere
    float lookUpShare = 0;  // 0 leaves the picture as it is
    float trail = 0;        // share of the frames before that stays in the picture: motion blur
};

struct CameraView {
    Mat4 view, projection;
    Rect viewport{0, 0, 1, 1};  // share of the target
    bool clear = true;
    Color clearColor{0, 0, 0, 1};
    ImageEffects effects{};
};

struct SceneView {
    CameraView camera;
    SceneLight light;
    std::span<const DrawItem> items;
    /// The camera rests: `still` items are kept as a picture with depth, and only what moves is drawn. Meant for views that
    /// stand for many frames, as keeping costs several frames' time. A change of a still item, the light or the camera is noticed.
    bool stillCamera = false;
};

/// Grading of a finished scene.
struct Grade {
    Color lo{0, 0, 0, 1}, hi{1, 1, 1, 1};
    float saturation = 1, curve = 0;
    Color vignette{1, 1, 1, 1};
    Vec2 vignetteCenter{0.5f, 0.5f};  // shares of the picture, y down
    float vignetteStrength = 0;
    float gray = 0;  // a lost battle
    float blur = 0;  // radius in units, behind popups
};

/// How much work a picture may take.
struct RenderQuality {
    float sharpness = 1;  // share of the target's size at which scenes are drawn; the interface always has all of it
    bool shadows = true;
    int shadowSize = 2048;  // pixels along the side of a shadow map
    bool smoothEdges = true;
    bool smoothWhileMoving = true;  // also where the camera doesn't rest; without a graphics card that takes most of a frame
};

/// Draws. Called by the thread that made it. Target 0 is the window, or the picture that stands for it where there is none.
class Renderer {
public:
    virtual ~Renderer() = default;

    virtual Texture CreateTexture(const Pixels& pixels, bool repeat = false) = 0;
    /// A picture drawn once from quads, seen from near and far: painted ground, a sky. Its first row is the upper one.
    virtual Texture PaintTexture(UiList list, int width, int height) = 0;
    virtual void UpdateTexture(Texture texture, int x, int y, const Pixels& part) = 0;
    virtual Mesh CreateMesh(const MeshData& data) = 0;
    /// Replaces all of a mesh: ribbons, particles and other things that change each frame.
    virtual void UpdateMesh(Mesh mesh, const MeshData& data) = 0;
    virtual Target CreateTarget(int width, int height) = 0;
    virtual Texture TextureOf(Target target) = 0;  // its first row is the upper one; of no use for the window
    virtual void Release(Texture texture) = 0;
    virtual void Release(Mesh mesh) = 0;
    virtual void Release(Target target) = 0;

    /// Size in pixels; of target 0 it may change from frame to frame.
    virtual Vec2 SizeOf(Target target) = 0;

    virtual void SetQuality(const RenderQuality& quality) = 0;
    /// There is no graphics card: the processor draws.
    virtual bool DrawsInSoftware() const = 0;
    /// Fills the whole target.
    virtual void Clear(Target target, Color color) = 0;
    virtual void DrawScene(Target target, const SceneView& scene, const Grade& grade = {}) = 0;
    /// Does some of what a scene's first picture takes: while a cover hides it, nobody waits. False: it can be seen.
    virtual bool Prepare(const SceneView& scene) = 0;
    virtual void DrawUi(Target target, const UiList& list) = 0;
    /// A blurred copy of a finished target, for what lies behind a popup. `radius` is in units, of which 720 are its height.
    virtual void Blur(Target from, Target to, float radius, int iterations) = 0;
    virtual void Present() = 0;
    virtual Pixels Capture(Target target) = 0;
};

/// Draws nothing and answers everything: for tests of logic and for servers.
std::unique_ptr<Renderer> MakeNullRenderer(int width = 1280, int height = 720);

}  // namespace engine
