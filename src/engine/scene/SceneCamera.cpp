/*
 * Cameras, lightings and drawables enter themselves into their world's SceneSystem when enabled
 * and leave it when disabled. Draw goes through the cameras in order: for each it empties the
 * shared SceneItems, lets the drawables of its layers fill them, turns loose meshes into draw
 * items and hands the result to the renderer. What a view points to therefore holds only until the
 * next Begin. View also stores the aspect that FromWorld and Ray need, so these two answer for the
 * picture size last asked for.
 */
#include "engine/scene/SceneCamera.h"

#include <cmath>

#include "engine/base/Guard.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace engine {

MEMBERS(SceneCamera, order, mask, fieldOfView, nearest, farthest, viewport, clears, clearColor, usage)
MEMBERS(SceneLighting)
MEMBERS(Drawable)

namespace {

/// Without the scale of the objects above, which would squeeze the picture.
Mat4 ViewFrom(const GameObject& object) {
    const Vec3 eye = object.Position();
    const Quat turn = object.Rotation();
    return Mat4::LookAt(eye, eye + Rotate(turn, {0, 0, -1}), Rotate(turn, {0, 1, 0}));
}

}  // namespace

CameraView SceneCamera::View(Vec2 pixels) const {
    // Kept for FromWorld and Ray, which get no pixel size. A target of 1280 x 720 with a viewport
    // of half its width gives 640 / 720, about 0.89.
    aspect = pixels.x * viewport.width / (pixels.y * viewport.height);
    return {ViewFrom(Object()), Mat4::Perspective(fieldOfView, aspect, nearest, farthest), viewport, clears, clearColor, effects};
}

Vec2 SceneCamera::FromWorld(Vec3 place, float* distance) const {
    const Vec3 p = ViewFrom(Object()).Point(place);
    // The camera looks along -z, so what stands before it gets a positive distance. A place behind
    // it still yields a share of the picture; only the sign of the distance tells the two apart.
    if (distance) *distance = -p.z;
    const Vec4 c = Mat4::Perspective(fieldOfView, aspect, nearest, farthest).Transform({p.x, p.y, p.z, 1});
    if (c.w == 0) return {};
    // From -1..1 with y up to 0..1 with y down: an x of 0.5 becomes 0.75, a y of 0.5 becomes 0.25.
    return {0.5f + c.x / c.w / 2, 0.5f - c.y / c.w / 2};
}

void SceneCamera::Ray(Vec2 share, Vec3& from, Vec3& direction) const {
    const float half = fieldOfView * Pi / 360;
    // Half the picture's height at distance 1, the tangent of half the angle: 30 degrees give
    // about 0.268.
    const float height = exact::Sin(half) / exact::Cos(half);
    const Vec3 way{(share.x * 2 - 1) * height * aspect, (1 - share.y * 2) * height, -1};
    from = Object().Position();
    direction = Normalized(Rotate(Object().Rotation(), way));
}

void SceneCamera::OnEnable() {
    auto& cameras = GetWorld().Service<SceneSystem>().cameras;
    cameras.push_back(this);
    Sort(cameras, [](const SceneCamera* a, const SceneCamera* b) { return a->order < b->order; });
}
void SceneCamera::OnDisable() { std::erase(GetWorld().Service<SceneSystem>().cameras, this); }

void SceneLighting::OnEnable() { GetWorld().Service<SceneSystem>().lightings.push_back(this); }
void SceneLighting::OnDisable() { std::erase(GetWorld().Service<SceneSystem>().lightings, this); }

void Drawable::OnEnable() { GetWorld().Service<SceneSystem>().drawables.push_back(this); }
void Drawable::OnDisable() { std::erase(GetWorld().Service<SceneSystem>().drawables, this); }

SceneItems::~SceneItems() {
    for (const auto& each : loose)
        if (each->mesh) renderer->Release(each->mesh);
}

MeshData& SceneItems::Loose(const Material& material) {
    for (const auto& each : loose)
        if (each->material == material) return each->data;
    // Each one sits behind a pointer of its own, so the reference given out here and the
    // material's address in a DrawItem stay good when the list grows.
    loose.push_back(std::make_unique<LooseMesh>(material));
    return loose.back()->data;
}

void SceneItems::AddSpot(Vec3 ground, float radius) {
    if (!spots) return;
    static const Material dark = [] {
        Material material;
        material.queue = Queue::Glass;
        material.lit = material.castsShadow = material.takesShadow = false;
        material.twoSided = true;
        return material;
    }();
    constexpr int Corners = 12;
    constexpr float Above = 0.05f;  // the ground isn't quite even
    MeshData& mesh = Loose(dark);
    // All spots share one mesh, so the indices of each start behind the vertices already there.
    const auto middle = uint32_t(mesh.vertices.size());
    ground.y += Above;
    mesh.vertices.push_back({ground, {0, 1, 0}, Color{0, 0, 0, 0.5f}.Packed(), {}});
    for (uint32_t i = 0; i < Corners; ++i) {
        const float angle = 2 * Pi * float(i) / Corners;
        const Vec3 edge{std::cos(angle) * radius, 0, std::sin(angle) * radius};
        mesh.vertices.push_back({ground + edge, {0, 1, 0}, Color{0, 0, 0, 0}.Packed(), {}});
        // The last corner closes the ring: for i = 11 the next one is 12 % 12 = 0. In this order
        // the triangles face up.
        mesh.indices.insert(mesh.indices.end(), {middle, middle + 1 + (i + 1) % Corners, middle + 1 + i});
    }
}

void SceneItems::Begin(Renderer& by) {
    renderer = &by;
    items.clear();
    for (const auto& each : loose) {
        each->data.vertices.clear();
        each->data.indices.clear();
    }
}

void SceneItems::AddLooseMeshes() {
    for (const auto& each : loose) {
        // A material that got nothing this time keeps its mesh for later but isn't drawn.
        if (each->data.indices.empty()) continue;
        if (!each->mesh) each->mesh = renderer->CreateMesh({});
        renderer->UpdateMesh(each->mesh, each->data);
        items.push_back({each->mesh, {}, &each->material, {}, false});
    }
}

SceneCamera* SceneSystem::CameraFor(std::string_view usage) const {
    for (SceneCamera* camera : cameras)
        if (usage.empty() || camera->usage == usage) return camera;
    return nullptr;
}

SceneCamera* SceneSystem::CameraOf(int layer) const {
    for (SceneCamera* camera : cameras)
        if (camera->mask >> layer & 1) return camera;
    return nullptr;
}

void SceneSystem::Draw(Renderer& renderer) {
    static const Grade plain;
    bool anyOn = false;
    for (SceneCamera* camera : cameras) {
        camera->heldOff.Tidy();
        anyOn |= camera->heldOff.IsEmpty();
    }
    if (!anyOn) renderer.Clear({}, {0, 0, 0, 1});  // the last frame would shine through the interface
    for (size_t i = 0; i < cameras.size(); ++i) {
        SceneCamera& camera = *cameras[i];
        if (!camera.heldOff.IsEmpty() || camera.IsDying()) continue;
        items.Begin(renderer);
        items.spots = spots;
        for (Drawable* drawable : drawables)
            if (camera.mask >> drawable->Object().Layer() & 1 && !drawable->IsDying())
                Guarded(drawable->GetType().name, [&] { drawable->Collect(items); });
        items.AddLooseMeshes();
        SceneView view;
        view.camera = camera.View(renderer.SizeOf(camera.target));
        // Bloom goes to cameras that draw to the window; with `bloomsOnTopAlone` just to those
        // that don't clear.
        if (!camera.target && !(camera.clears && bloomsOnTopAlone)) view.camera.effects.bloom = bloom;
        const SceneLighting* lighting = Lighting();
        if (lighting) {
            view.light = lighting->light;
            view.light.lamps = lighting->lamps;
        }
        view.items = items.items;
        // Compared before the new matrices are stored. The projection holds the aspect, so a
        // resized target also ends the rest. The view counts as still from the sixth unchanged
        // frame in a row.
        const bool rests = camera.lastView == view.camera.view && camera.lastProjection == view.camera.projection;
        camera.lastView = view.camera.view;
        camera.lastProjection = view.camera.projection;
        camera.restingFrames = rests ? camera.restingFrames + 1 : 0;
        view.stillCamera = camera.restingFrames > 5;
        // True means that work is left: the picture is then only cleared, and WasUnfinished will
        // report it.
        if (isCovered && renderer.Prepare(view)) {
            isUnfinished = true;
            renderer.Clear(camera.target, camera.clearColor);
            continue;
        }
        renderer.DrawScene(camera.target, view, lighting ? lighting->grade : plain);
    }
}

std::span<const DrawItem> SceneSystem::Collect(SceneItems& into, Renderer& renderer, std::span<Drawable* const> from) {
    into.Begin(renderer);
    for (Drawable* drawable : from)
        if (drawable->IsActive()) Guarded(drawable->GetType().name, [&] { drawable->Collect(into); });
    into.AddLooseMeshes();
    // Points into `into`, so it holds until that is filled anew or destroyed.
    return into.items;
}

}  // namespace engine
