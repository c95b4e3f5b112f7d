#pragma once

#include "engine/effects/EffectSheet.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

/// Many small shapes thrown into the air: sparks, smoke, falling leaves. They stay in the world when their object moves on.
class ParticleSystem : public Drawable {
    COMPONENT(ParticleSystem, Drawable)
public:
    EffectShape shape = EffectShape::Glow;
    Color color, endColor;
    bool shines = false;

    // ---- when ----
    int32_t burst = 0;   // at once, when it begins
    float rate = 0;      // more of them each second
    float duration = 1;  // seconds in which they come
    float delay = 0;
    bool loops = false;
    Vec2 life{0.4f, 0.6f};  // pairs are the least and the most

    // ---- where from, and where to ----
    Vec3 area;  // reach around the object; with `ring` only along its edge
    bool ring = false;
    Vec3 direction{0, 1, 0};
    float spread = 180;  // degrees around the direction
    Vec2 speed{1, 2};
    float gravity = 0, drag = 0;
    bool follows = false;  // stays with the object

    // ---- what they look like ----
    Vec2 size{0.1f, 0.15f};
    Vec2 growth{1, 1};  // share of the size at their beginning and end
    float stretch = 1;  // longer along their way
    float spin = 0;     // degrees a second

    /// From the beginning.
    void Play();
    void Clear() { _particles.clear(); }
    /// No new ones; those that fly play out.
    void StopEmitting() { _emits = false; }
    /// As if it had run for so long.
    void Simulate(float seconds);
    size_t ParticleCount() const { return _particles.size(); }
    bool IsAlive() const { return _emits || !_particles.empty(); }
    float addedSize = 0;  // to every new one
    float turned = 0;     // radians, by which new ones lie from the beginning

    void Collect(SceneItems& items) override;

protected:
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    struct Particle {
        Vec3 place, speed;
        float age, life, size, turn, spin;
    };
    void Step(float seconds);
    void Emit();

    std::vector<Particle> _particles;
    float _age = 0, _due = 0;
    bool _emits = false, _hasBurst = false;
};

}  // namespace engine
