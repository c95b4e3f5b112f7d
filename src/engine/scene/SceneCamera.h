#pragma once

#include <utility>

#include "engine/object/Component.h"
#include "engine/object/Holders.h"
#include "engine/render/Renderer.h"

namespace engine {

/// Sees the drawables of its layers from where its object stands, along the object's -z.
class SceneCamera : public Component {
    COMPONENT(SceneCamera, Component)
public:
    int32_t order = 0;
    int32_t mask = ~(1 << 8);  // bits by layer; what stands on 8, among the widgets, is drawn by those
    float fieldOfView = 30;    // upright, in degrees
    float nearest = 0.1f, farthest = 120;
    Rect viewport{0, 0, 1, 1};
    bool clears = true;
    Color clearColor{0, 0, 0, 1};  // without `clears` it lies over what lower cameras drew
    String usage;                  // "Camp", "Battle" ...: cameras are switched by it
    Target target;                 // 0: the window
    ImageEffects effects;
    /// Nothing is drawn as long as one of them lives: whatever hides this picture holds it off.
    Holders heldOff;

    CameraView View(Vec2 targetPixels) const;
    /// Shares of the viewport (0,0 upper left) and a ray through them.
    Vec2 FromWorld(Vec3 place, float* distance = nullptr) const;
    void Ray(Vec2 share, Vec3& from, Vec3& direction) const;
    float Aspect() const { return aspect; }  // of its picture, width by height

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class SceneSystem;
    mutable float aspect = 16.0f / 9;
    Mat4 lastView, lastProjection;
    int restingFrames = 0;  // a camera that has rested for a while will rest on
};

/// Light and grading of everything that its world shows. The last one enabled counts.
class SceneLighting : public Component {
    COMPONENT(SceneLighting, Component)
public:
    SceneLight light;
    Grade grade;
    std::vector<Lamp> lamps;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

/// Gives things to draw. Made by components; asked once a frame and camera.
class SceneItems {
public:
    ~SceneItems();
    void Add(const DrawItem& item) { items.push_back(item); }
    /// For what is made anew in each frame: everything added to it, in the world's own places, is drawn at once.
    MeshData& Loose(const Material& material);
    /// Darkens the ground beneath somebody. Only where there are no real shadows.
    void AddSpot(Vec3 ground, float radius);
    bool HasSpots() const { return spots; }
    Renderer& GetRenderer() const { return *renderer; }

private:
    friend class SceneSystem;
    struct LooseMesh {
        Material material;
        MeshData data;
        Mesh mesh;
    };
    void Begin(Renderer& renderer);
    void AddLooseMeshes();

    std::vector<DrawItem> items;
    std::vector<std::unique_ptr<LooseMesh>> loose;  // kept for their memory
    Renderer* renderer = nullptr;
    bool spots = false;
};

/// Whatever can be seen by scene cameras.
class Drawable : public Component {
    COMPONENT(Drawable, Component)
public:
    virtual void Collect(SceneItems&) {}

protected:
    void OnEnable() override;
    void OnDisable() override;
};

/// Draws one world's cameras, lowest order first.
class SceneSystem {
public:
    explicit SceneSystem(World&) {}
    void Draw(Renderer& renderer);
    /// In every picture that a camera draws for the window, or in those alone that lie over another one.
    Bloom bloom;
    bool bloomsOnTopAlone = false;
    /// Figures stand on dark spots: for pictures without shadows, in which they would seem to float.
    bool spots = false;
    /// A cover hides all of it: places are built and made ready bit by bit.
    bool isCovered = false;
    /// Whoever lifts the cover asks each frame whether something wasn't ready when it was last drawn.
    bool WasUnfinished() { return std::exchange(isUnfinished, false); }
    void TellUnfinished() { isUnfinished = true; }
    SceneCamera* CameraFor(std::string_view usage) const;                 // null when there is none; "" finds the first
    SceneCamera* CameraOf(int layer) const;                               // the first that sees the layer
    const std::vector<SceneCamera*>& Cameras() const { return cameras; }  // by order
    SceneLighting* Lighting() const { return lightings.empty() ? nullptr : lightings.back(); }
    /// What some drawables alone give, for whoever shows them himself.
    static std::span<const DrawItem> Collect(SceneItems& into, Renderer& renderer, std::span<Drawable* const> from);

private:
    friend class SceneCamera;
    friend class SceneLighting;
    friend class Drawable;
    std::vector<SceneCamera*> cameras;
    std::vector<SceneLighting*> lightings;
    std::vector<Drawable*> drawables;
    SceneItems items;
    bool isUnfinished = false;
};

}  // namespace engine
