/*
 * Turns one place into textures, materials and meshes for the renderer, then keeps fading, tinting
 * and drifting them while it is shown. PlaceBuilder gathers the parts first, at once or on another
 * thread, and SceneryParts::MakeNext then hands them to the renderer one at a time. Reveal and
 * Shade write into the same tints: Reveal owns the opacity, and Shade carries it over. Trees,
 * swarms and items refer to each other by pointer or position, so their order matters.
 */
#include "engine/scenery/Scenery.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/base/Guard.h"
#include "engine/json/Json.h"
#include "engine/render/Renderer.h"
#include "engine/scenery/PlaceBuilder.h"

namespace engine {

Scenery::Scenery(Renderer& renderer, const Json& place, const Json& things) : renderer(renderer) {
    parts = std::make_unique<SceneryParts>(PlaceBuilder(*this, place, things).Build());
    while (parts->MakeNext(*this, renderer)) {
    }
    isBuilt = true;
}

Scenery::Scenery(Renderer& renderer, Ptr<const Json> places, const String& place, Ptr<const Json> things)
    : renderer(renderer), planned(std::async(std::launch::async, [this, places, place, things] {
          return std::make_unique<SceneryParts>(PlaceBuilder(*this, (*places)[place], *things).Build());
      })) {}

// The other thread works with `this`, so it has to finish before anything here is released. Once
// Build has taken the result, the future is no longer valid and there is nothing to wait for.
Scenery::~Scenery() {
    if (planned.valid()) planned.wait();
    for (const DrawItem& item : items) renderer.Release(item.mesh);
    for (const Texture texture : textures) renderer.Release(texture);
}

bool Scenery::Build(double seconds) {
    if (isBuilt) return true;
    using Clock = std::chrono::steady_clock;
    const std::chrono::duration<double> patience(seconds);
    const auto start = Clock::now();
    if (!parts) {
        if (planned.wait_for(std::chrono::duration_cast<std::chrono::microseconds>(patience)) != std::future_status::ready) return false;
        Guarded("a place", [this] { parts = planned.get(); });
        if (!parts) parts = std::make_unique<SceneryParts>();  // an empty place, and nobody waits for ever behind a cover
    }
    // The clock is read after a piece is made, so even a call with 0 seconds gets one piece
    // further.
    while (parts->MakeNext(*this, renderer))
        if (Clock::now() - start > patience) return false;
    parts = nullptr;
    isBuilt = true;
    return true;
}

bool Scenery::Tree::StandsBetween(Vec3 eye, Vec3 point) const {
    // Where the line runs over the circle of the ground, and how high it is there.
    const auto toCircle = [this](Vec3 v) {
        const Vec3 own = Rotate(Conjugate(turn), v);
        return Vec3{own.x / radii.x, own.y, own.z / radii.y};
    };
    const Vec3 way = toCircle(point - eye), from = toCircle(eye - foot);
    // Solves a·t² + 2b·t + c = 0 for the unit circle, with t = 0 at the eye and 1 at the point.
    // From x = -3 to x = 3 through the middle: a = 36, b = -18, c = 8, root = 36, so the line is
    // inside from t = 1/3 to 2/3.
    const float a = way.x * way.x + way.z * way.z, b = from.x * way.x + from.z * way.z, c = from.x * from.x + from.z * from.z - 1,
                root = b * b - a * c;
    if (a <= 0 || root <= 0) return false;
    const float half = std::sqrt(root), enters = std::max((-b - half) / a, 0.0f), leaves = std::min((-b + half) / a, 1.0f);
    if (enters >= leaves) return false;
    const auto [low, high] = std::minmax(from.y + way.y * enters, from.y + way.y * leaves);
    return low < height && high > 0;
}

void Scenery::Reveal(Vec3 eye, std::span<const Vec3> points, float least, float step) {
    for (Tree& tree : trees) {
        const bool hides = std::any_of(points.begin(), points.end(), [&](Vec3 point) { return tree.StandsBetween(eye, point); });
        const float opacity = hides ? std::max(tree.opacity - step, least) : std::min(tree.opacity + step, 1.0f);
        if (opacity == tree.opacity) continue;
        tree.opacity = opacity;
        for (Material* material : tree.materials) {
            material->tint.a = opacity;
            material->queue = opacity < 1 ? Queue::Glass : Queue::Solid;
        }
    }
}

bool Scenery::Hides(Vec3 eye, Vec3 point) const {
    constexpr float SeenThrough = 0.8f;
    return std::any_of(trees.begin(), trees.end(),
                       [&](const Tree& tree) { return tree.opacity > SeenThrough && tree.StandsBetween(eye, point); });
}

void Scenery::Shade(const Func<Color(Vec3)>& tintAt) {
    for (Tree& tree : trees) {
        Color tint = tintAt(tree.foot);
        tint.a = tree.opacity;
        for (Material* material : tree.materials) material->tint = tint;
    }
}

void Scenery::Drift(double seconds) {
    // Swarm i belongs to item i. That holds once MakeNext has made the swarms' meshes; before,
    // there can be fewer items than swarms.
    for (size_t i = 0; i < swarms.size(); ++i) renderer.UpdateMesh(items[i].mesh, swarms[i].At(seconds));
}

}  // namespace engine
