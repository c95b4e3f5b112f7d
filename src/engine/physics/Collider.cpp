/*
 * Answers rays, sweeps and overlaps from one list of colliders per layer, sorted by number. A
 * collider enters a list when it is enabled, leaves it when disabled, and changes lists with its
 * object's layer. A query walks the lists whose bits are set, lets each collider refresh its
 * cached shape, rejects by upright boxes and leaves the exact test to the functions of Shape.
 * Contacts compares two successive overlaps to tell who came and who went.
 */
#include "engine/physics/Collider.h"

#include <algorithm>
#include <bit>

#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace engine {

MEMBERS(Collider, center, size, radius)

void Collider::Set(Vec3 newCenter, Vec3 newSize, float newRadius) {
    center = newCenter;
    size = newSize;
    radius = newRadius;
    // New measures don't change the object's place version, so the cached shape has to be marked
    // stale here.
    placeVersion = 0;
}
void Collider::SetCapsule(Vec3 newCenter, float newRadius, float height) {
    // The rounding adds a radius at both ends: height 2 and radius 0.5 leave a core of 1. A height
    // below two radii gives a ball.
    Set(newCenter, {0, std::max(0.0f, height - 2 * newRadius), 0}, newRadius);
}

void Collider::OnEnable() { GetWorld().Service<Collisions>().Add(*this, Object().Layer()); }
void Collider::OnDisable() { GetWorld().Service<Collisions>().Remove(*this); }

// Rebuilds only when the object's place version has moved on. `reach` is refreshed along with the
// shape, so read it only after this call.
const Shape& Collider::GetShape() const {
    const uint32_t version = Object().PlaceVersion();
    if (version == placeVersion) return shape;
    placeVersion = version;
    const Mat4& place = Object().WorldMatrix();
    const Vec3 x = place.Direction({1, 0, 0}), y = place.Direction({0, 1, 0}), z = place.Direction({0, 0, 1});
    // The lengths of the transformed axes are the scale. With scale (2, 3, 1) a radius of 0.5
    // becomes 1, since y stretches only the size.
    const Vec3 scale{Length(x), Length(y), Length(z)};
    // What is round stays round: it grows by the larger side.
    shape = {place.Point(center), size * scale * 0.5f, radius * std::max(scale.x, scale.z), Normalized(x), Normalized(y), Normalized(z)};
    reach = shape.Reach();
    return shape;
}

// ---- the colliders of a world ----

Collisions::Collisions(World& world) {
    world.LayerChanged.Add([this](GameObject& object) {
        for (const auto& component : object.Components()) {
            auto* collider = dynamic_cast<Collider*>(component.get());
            // An inactive collider is in no list; OnEnable will file it under the layer of that
            // time.
            if (!collider || !collider->IsActive()) continue;
            Remove(*collider);
            Add(*collider, object.Layer());
        }
    });
}

void Collisions::Add(Collider& collider, int layer) {
    // Given once and kept through switching off and layer changes, so age counts from the first
    // enabling. 0 means none yet.
    if (!collider.number) collider.number = ++lastNumber;
    auto& all = colliders[layer];
    // One that returns goes back to its place by age: number 3 enters {1, 2, 5} before 5.
    const auto at = std::upper_bound(all.begin(), all.end(), &collider, [](auto* a, auto* b) { return a->number < b->number; });
    all.insert(at, &collider);
}
void Collisions::Remove(Collider& collider) {
    // Searches every layer, because the object's layer may already differ from the one it was
    // filed under.
    for (auto& all : colliders)
        if (const auto at = std::find(all.begin(), all.end(), &collider); at != all.end()) all.erase(at);
}

/// Whether a line passes through an upright box.
static bool Passes(Vec3 from, Vec3 direction, float distance, Vec3 middle, Vec3 half) {
    float enter = 0, leave = distance;
    const float f[] = {from.x - middle.x, from.y - middle.y, from.z - middle.z}, w[] = {direction.x, direction.y, direction.z},
                h[] = {half.x, half.y, half.z};
    for (int i = 0; i < 3; ++i) {
        if (std::abs(w[i]) < 1e-9f) {
            if (std::abs(f[i]) > h[i]) return false;
            continue;
        }
        // Where the line crosses both planes of this axis. From -5 along +1 with half 1 that is 4
        // and 6, so a distance of 3 misses.
        const float a = (-h[i] - f[i]) / w[i], b = (h[i] - f[i]) / w[i];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave;
}

template <class Test>
size_t Collisions::Line(Vec3 from, Vec3 direction, float distance, Vec3 wider, uint32_t layers, std::span<CollisionHit> hits,
                        Test test) const {
    constexpr Vec3 Slack{0.001f, 0.001f, 0.001f};
    const auto isBefore = [](const CollisionHit& a, const CollisionHit& b) {
        return a.distance != b.distance ? a.distance < b.distance : a.collider->number < b.collider->number;
    };
    size_t count = 0;
    // Clears the lowest set bit each round: 0b1010 visits layers 1, then 3.
    for (; layers; layers &= layers - 1)
        for (Collider* collider : colliders[std::countr_zero(layers)]) {
            if (collider->IsDying()) continue;
            const Shape& shape = collider->GetShape();
            // Widening the box by the moving shape's reach lets that shape be treated as a point.
            if (!Passes(from, direction, distance, shape.center, collider->reach + wider + Slack)) continue;
            CollisionHit hit;
            hit.collider = collider;
            if (!test(shape, hit)) continue;
            // When full, a hit must come before the last one, which it then replaces: 5 into {3,
            // 7} gives {3, 5}. An empty buffer takes nothing.
            if (count == hits.size()) {
                if (count == 0 || !isBefore(hit, hits[count - 1])) continue;
                --count;
            }
            size_t at = count++;
            for (; at > 0 && isBefore(hit, hits[at - 1]); --at) hits[at] = hits[at - 1];
            hits[at] = hit;
        }
    return count;
}

size_t Collisions::Raycast(Vec3 from, Vec3 direction, float distance, uint32_t layers, std::span<CollisionHit> hits) const {
    return Line(from, direction, distance, {}, layers, hits,
                [&](const Shape& shape, Touch& touch) { return engine::Raycast(from, direction, distance, shape, touch); });
}
size_t Collisions::Sweep(const Shape& moving, Vec3 direction, float distance, uint32_t layers, std::span<CollisionHit> hits) const {
    return Line(moving.center, direction, distance, moving.Reach(), layers, hits,
                [&](const Shape& shape, Touch& touch) { return engine::Sweep(moving, direction, distance, shape, touch); });
}

size_t Collisions::Overlap(const Shape& area, uint32_t layers, std::span<Collider*> found) const {
    const Vec3 half = area.Reach();
    size_t count = 0;
    for (; layers; layers &= layers - 1)
        for (Collider* collider : colliders[std::countr_zero(layers)]) {
            // Ends this layer only; the next list may hold older ones.
            if (count == found.size() && (count == 0 || found[count - 1]->number < collider->number)) break;  // the rest is younger
            if (collider->IsDying()) continue;
            const Shape& shape = collider->GetShape();
            const Vec3 away = shape.center - area.center, both = half + collider->reach;
            if (std::abs(away.x) > both.x || std::abs(away.y) > both.y || std::abs(away.z) > both.z) continue;
            if (!engine::Overlap(area, shape)) continue;
            if (count == found.size()) --count;
            size_t at = count++;
            for (; at > 0 && collider->number < found[at - 1]->number; --at) found[at] = found[at - 1];
            found[at] = collider;
        }
    return count;
}

// ---- areas ----

void Contacts::Update(const Collisions& collisions, const Shape& area, uint32_t layers) {
    Collider* found[256];
    const std::span now(found, collisions.Overlap(area, layers, found));
    // The last result becomes `before`, and the older storage is refilled.
    inside.swap(before);
    inside.assign(now.begin(), now.end());
    entered.clear();
    left.clear();
    const auto in = [](const auto& all, const Collider* one) {
        return std::any_of(all.begin(), all.end(), [one](const Ref<Collider>& other) { return other.Get() == one; });
    };
    for (Collider* collider : now)
        if (!in(before, collider)) entered.push_back(collider);
    for (const Ref<Collider>& collider : before)
        if (collider && !in(inside, collider.Get())) left.push_back(collider);
}

}  // namespace engine
