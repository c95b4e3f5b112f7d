/*
 * Stands in for a renderer without drawing anything: creation calls hand out fresh ids, drawing
 * calls do nothing, and only the sizes of targets are remembered. SizeOf and Capture answer from
 * those sizes, so code that lays out or captures by target size still gets matching dimensions.
 */
#include <unordered_map>

#include "engine/render/Renderer.h"

namespace engine {
namespace {

class NullRenderer final : public Renderer {
public:
    NullRenderer(int width, int height) : targets{{0, {float(width), float(height)}}} {}

    Texture CreateTexture(const Pixels&, bool) override { return {++last}; }
    Texture PaintTexture(UiList, int, int) override { return {++last}; }
    void UpdateTexture(Texture, int, int, const Pixels&) override {}
    Mesh CreateMesh(const MeshData&) override { return {++last}; }
    void UpdateMesh(Mesh, const MeshData&) override {}
    Target CreateTarget(int width, int height) override {
        targets[++last] = {float(width), float(height)};
        return {last};
    }
    // Textures, meshes and targets share one counter, so a target's id can double as its
    // texture's: after CreateTexture returns 1, CreateTarget returns 2, and texture 2 belongs to
    // that target alone.
    Texture TextureOf(Target target) override { return {target.id}; }
    void Release(Texture) override {}
    void Release(Mesh) override {}
    void Release(Target target) override { targets.erase(target.id); }
    Vec2 SizeOf(Target target) override { return targets[target.id]; }
    void SetQuality(const RenderQuality&) override {}
    bool DrawsInSoftware() const override { return false; }
    void Clear(Target, Color) override {}
    void DrawScene(Target, const SceneView&, const Grade&) override {}
    bool Prepare(const SceneView&) override { return false; }
    void DrawUi(Target, const UiList&) override {}
    void Blur(Target, Target, float, int) override {}
    void Present() override {}
    // Nothing was drawn, so just the dimensions of the result carry meaning.
    Pixels Capture(Target target) override {
        const Vec2 size = targets[target.id];
        return Pixels(int(size.x), int(size.y));
    }

private:
    uint32_t last = 0;
    // Size by target id. The constructor enters 0, which the counter skips by being raised before
    // use.
    std::unordered_map<uint32_t, Vec2> targets;
};

}  // namespace

std::unique_ptr<Renderer> MakeNullRenderer(int width, int height) { return std::make_unique<NullRenderer>(width, height); }

}  // namespace engine
