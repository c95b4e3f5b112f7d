/*
 * A renderer for trial runs: code that draws is run against it first, and its digest then tells
 * whether a picture of the same content exists already. Creating and drawing feed the digest or
 * the table of contents, while questions about targets go to the real renderer.
 */
#pragma once

#include <map>
#include <stdexcept>

#include "engine/render/Renderer.h"
#include "tools/content/Digest.h"

namespace content {

/// Draws nothing, but knows whether it would be the same picture as before.
class SceneDigest final : public engine::Renderer {
public:
    // The real renderer is only referred to and has to outlive this one.
    explicit SceneDigest(engine::Renderer& real) : real(real) {}
    // Complete only after the drawing code has run; read it then.
    Digest digest;

    engine::Texture CreateTexture(const engine::Pixels& pixels, bool repeat) override;
    engine::Texture PaintTexture(engine::UiList list, int width, int height) override;
    void UpdateTexture(engine::Texture texture, int x, int y, const engine::Pixels& part) override;
    engine::Mesh CreateMesh(const engine::MeshData& data) override;
    void UpdateMesh(engine::Mesh mesh, const engine::MeshData& data) override;
    void DrawScene(engine::Target target, const engine::SceneView& scene, const engine::Grade& grade) override;
    void DrawUi(engine::Target target, const engine::UiList& list) override;
    bool Prepare(const engine::SceneView&) override { return false; }

    // Targets have to come from the real renderer before the trial run, as their sizes are asked
    // there.
    engine::Target CreateTarget(int, int) override { throw std::logic_error("photographs are taken on the targets of their maker"); }
    engine::Texture TextureOf(engine::Target target) override { return real.TextureOf(target); }
    // Nothing to free: ids are not used again, so old entries in the table do no harm.
    void Release(engine::Texture) override {}
    void Release(engine::Mesh) override {}
    void Release(engine::Target) override {}
    engine::Vec2 SizeOf(engine::Target target) override { return real.SizeOf(target); }
    void SetQuality(const engine::RenderQuality&) override {}
    bool DrawsInSoftware() const override { return real.DrawsInSoftware(); }
    void Clear(engine::Target, engine::Color color) override { digest.AddValue(color); }
    void Blur(engine::Target, engine::Target, float radius, int iterations) override { digest.AddValue(radius * float(iterations)); }
    void Present() override {}
    // The picture of a trial run is empty, so its caller must not use it.
    engine::Pixels Capture(engine::Target) override { return {}; }

private:
    void Add(Digest& to, const engine::UiList& list);
    void Add(const engine::Material& material);

    engine::Renderer& real;
    // Keyed by the id that was handed out. Updates change the text, and drawing reads it as it is
    // at that moment.
    std::map<uint32_t, std::string> known;  // textures and meshes, by what is in them
    uint32_t last = 0;
};

}  // namespace content
