/*
 * Stands in for a renderer and sums up in one digest what a drawing depends on. Creating a texture
 * or mesh stores a digest of its contents under a new id, and drawing adds that stored text
 * instead of the id. Two runs that draw the same things therefore agree, even if their ids differ.
 * Whatever affects the picture has to be added here, or a change in it goes unnoticed.
 */
#include "tools/content/scenery/SceneDigest.h"

#include "engine/render/Renderer.h"

namespace content {

using namespace engine;

namespace {

// The width tells apart pictures with the same data, such as 2 by 8 and 4 by 4. The height follows
// from the amount of data.
std::string Of(const Pixels& pixels) {
    Digest digest;
    digest.AddValue(pixels.width);
    digest.AddValues(pixels.data);
    return digest.Finish();
}
std::string Of(const MeshData& mesh) {
    static_assert(sizeof(Vertex) == 6 * sizeof(float) + 4 + sizeof(Vec2) + 12, "gaps hold anything");
    Digest digest;
    digest.AddValues(mesh.vertices);
    digest.AddValues(mesh.indices);
    return digest.Finish();
}

}  // namespace

Texture SceneDigest::CreateTexture(const Pixels& pixels, bool repeat) {
    // Ids start at 1 and textures share the count with meshes, so both fit into one map. Repeating
    // changes how a texture looks on a surface, so it is part of the text.
    known[++last] = Of(pixels) + (repeat ? "r" : "");
    return {last};
}
Texture SceneDigest::PaintTexture(UiList list, int width, int height) {
    Digest painted;
    Add(painted, list);
    painted.AddValue(width);
    painted.AddValue(height);
    known[++last] = painted.Finish();
    return {last};
}
// Updates are appended, so their order counts. Reaching the same pixels by another way gives
// another digest, which costs a new drawing but never a wrong picture.
void SceneDigest::UpdateTexture(Texture texture, int x, int y, const Pixels& part) {
    known[texture.id] += Of(part) + std::to_string(x) + "," + std::to_string(y);
}
Mesh SceneDigest::CreateMesh(const MeshData& data) {
    known[++last] = Of(data);
    return {last};
}
// The new data replaces the whole mesh, so nothing of the old text is kept.
void SceneDigest::UpdateMesh(Mesh mesh, const MeshData& data) { known[mesh.id] = Of(data); }

void SceneDigest::Add(Digest& to, const UiList& list) {
    to.AddValue(list.size);
    to.AddValue(list.viewport);
    to.AddValues(list.vertices);
    for (const UiBatch& batch : list.batches) {
        to.Add(known[batch.texture.id]);
        to.AddValue(batch.shader);
        to.AddValue(batch.clip);
        to.AddValue(batch.clipSoft);
        to.AddValue(batch.firstVertex);
        to.AddValue(batch.vertexCount);
    }
}

// Goes field by field, since the texture has to count by its contents and not by its id. A new
// field of Material needs a line here.
void SceneDigest::Add(const Material& m) {
    digest.Add(known[m.texture.id]);
    digest.AddValue(m.queue);
    for (const bool is : {m.lit, m.additive, m.twoSided, m.castsShadow, m.takesShadow, m.faceCamera, m.inFront, m.oneLayer})
        digest.AddValue(is);
    for (const float value : {m.fog, m.rimShare, m.dissolve, m.glow}) digest.AddValue(value);
    for (const Color& color : {m.tint, m.flash, m.rim}) digest.AddValue(color);
}

void SceneDigest::DrawScene(Target target, const SceneView& scene, const Grade& grade) {
    // The size counts, not which target it is.
    digest.AddValue(real.SizeOf(target));
    const CameraView& camera = scene.camera;
    digest.AddValue(camera.view);
    digest.AddValue(camera.projection);
    digest.AddValue(camera.viewport);
    digest.AddValue(camera.clear);
    digest.AddValue(camera.clearColor);
    const SceneLight& light = scene.light;
    digest.AddValue(light.sun);
    for (const Vec3& place : {light.position, light.rimFrom, light.shadowCenter}) digest.AddValue(place);
    for (const Color& color : {light.color, light.high, light.low, light.rim, light.fog}) digest.AddValue(color);
    for (const float value : {light.strength, light.range, light.fogFrom, light.fogTo, light.shadowSize}) digest.AddValue(value);
    for (const Lamp& lamp : light.lamps) {
        digest.AddValue(lamp.position);
        digest.AddValue(lamp.radius);
        digest.AddValue(lamp.color);
    }
    // An item without a material digests like one with a default Material.
    static const Material plain;
    for (const DrawItem& item : scene.items) {
        digest.Add(known[item.mesh.id]);
        digest.AddValue(item.transform);
        Add(item.material ? *item.material : plain);
        digest.AddValues(item.bones);
    }
    static_assert(sizeof(Grade) % sizeof(float) == 0);
    // Goes in as a whole, so a new field of Grade counts without a change here.
    digest.AddValue(grade);
}

void SceneDigest::DrawUi(Target, const UiList& list) { Add(digest, list); }

}  // namespace content
