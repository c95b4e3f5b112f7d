#pragma once

#include <span>
#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Shape.h"

namespace engine {

class Collisions;

/// What an object is to rays, sweeps and overlaps: a body, a wall, a floor, an area. It follows its object, keeps its own size under
/// turned parents and grows with scaled ones. Nothing is pushed by it.
class Collider : public Component {
    COMPONENT(Collider, Component)
public:
    /// A box of `size` around `center`, in the object's own measure, its edges rounded by `radius`. See Shape.
    void Set(Vec3 center, Vec3 size, float radius);
    void SetCapsule(Vec3 center, float radius, float height);  // of the height from end to end
    const Shape& GetShape() const;                             // where it is now

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Collisions;
    Vec3 center, size;
    float radius = 0;
    mutable Shape shape;
    mutable Vec3 reach;
    mutable uint32_t placeVersion = 0;  // that `shape` was made for
    uint64_t number = 0;
};

struct CollisionHit : Touch {
    Collider* collider = nullptr;
};

/// Finds the colliders of one world, by the layers of their objects (bits).
///
/// Answers go into the caller's buffer and have a defined order: lines and sweeps by distance, then by age; overlaps by age. When there are
/// more than fit, the first ones in this order are kept. Queries see everything where it is now, and allocate nothing. Every collider of
/// the layers asked for is looked at: that is quick with hundreds, not with tens of thousands.
class Collisions {
public:
    static constexpr float Unlimited = 3e38f;

    explicit Collisions(World& world);

    /// `direction` has the length 1.
    size_t Raycast(Vec3 from, Vec3 direction, float distance, uint32_t layers, std::span<CollisionHit> hits) const;
    bool Raycast(Vec3 from, Vec3 direction, float distance, uint32_t layers, CollisionHit& nearest) const {
        return Raycast(from, direction, distance, layers, std::span(&nearest, 1)) > 0;
    }
    size_t Sweep(const Shape& moving, Vec3 direction, float distance, uint32_t layers, std::span<CollisionHit> hits) const;
    size_t Overlap(const Shape& shape, uint32_t layers, std::span<Collider*> found) const;

private:
    friend class Collider;
    void Add(Collider& collider, int layer);
    void Remove(Collider& collider);
    template <class Test>
    size_t Line(Vec3 from, Vec3 direction, float distance, Vec3 wider, uint32_t layers, std::span<CollisionHit> hits, Test test) const;

    std::vector<Collider*> colliders[32];  // by layer, the oldest first
    uint64_t lastNumber = 0;
};

/// Who is inside of an area, from one look to the next.
class Contacts {
public:
    /// Looks again. At most 256 are seen.
    void Update(const Collisions& collisions, const Shape& area, uint32_t layers);

    // Both by age. Who was switched off has left; who was destroyed isn't named.
    std::span<const Ref<Collider>> Entered() const { return entered; }
    std::span<const Ref<Collider>> Left() const { return left; }
    /// Everybody, also who has just come.
    std::span<const Ref<Collider>> Inside() const { return inside; }

private:
    std::vector<Ref<Collider>> inside, before, entered, left;
};

}  // namespace engine
