/*
 * Throws particles, moves them and hands them to the scene as flat shapes. Step does the work for
 * both the frame update and Simulate: it moves and removes the old ones first, then emits new
 * ones, which therefore start at age 0. With follows, particles are kept in the object's space and
 * converted in Collect; without it, Emit converts them once to world space.
 */
#include "engine/effects/ParticleSystem.h"

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/scenery/Outlines.h"

namespace engine {

MEMBERS(ParticleSystem, shape, color, endColor, shines, burst, rate, duration, delay, loops, life, area, ring, direction, spread, speed,
        gravity, drag, follows, size, growth, stretch, spin)

namespace {

Chance chance(20261);  // only for looks

float Between(Vec2 range) { return Lerp(range.x, range.y, chance()); }

/// Somewhere within `degrees` around a direction, evenly spread.
Vec3 Scattered(Vec3 direction, float degrees) {
    const Vec3 along = Normalized(direction);
    // The helper axis changes for steep directions, since a cross product with a nearly parallel
    // axis has almost no length to normalize.
    const Vec3 side = Normalized(Cross(std::abs(along.y) > 0.9f ? Vec3{1, 0, 0} : Vec3{0, 1, 0}, along)), over = Cross(along, side);
    // Drawing the cosine evenly, not the angle, is what spreads directions evenly over the cap;
    // even angles would crowd around the middle.
    const float cosine = Lerp(1, exact::Cos(degrees * Pi / 180), chance()), sine = std::sqrt(std::max(1 - cosine * cosine, 0.0f));
    const float turn = chance() * 2 * Pi;
    return along * cosine + (side * exact::Cos(turn) + over * exact::Sin(turn)) * sine;
}

}  // namespace

void ParticleSystem::OnEnable() {
    Drawable::OnEnable();
    Play();
}

void ParticleSystem::Play() {
    // Particles in flight are left alone, so a loop that starts over doesn't cut them off.
    _age = _due = 0;
    _emits = true;
    _hasBurst = false;
}

void ParticleSystem::Simulate(float seconds) {
    // Runs whole steps only: 0.12 seconds take three of them, which makes 0.15.
    for (float done = 0; done < seconds; done += 0.05f) Step(0.05f);
}

void ParticleSystem::OnLateUpdate() { Step(GetWorld().Clock().delta); }

void ParticleSystem::Step(float seconds) {
    // Held at 0 so that strong drag in a long frame stops a particle instead of turning it back:
    // drag 5 over 0.3 seconds would give -0.5.
    const float slower = std::max(1 - drag * seconds, 0.0f);
    for (Particle& p : _particles) {
        p.age += seconds;
        p.speed = p.speed * slower - Vec3{0, gravity * seconds, 0};
        p.place += p.speed * seconds;
        p.turn += p.spin * seconds;
    }
    std::erase_if(_particles, [](const Particle& p) { return p.age >= p.life; });

    if (!_emits) return;
    _age += seconds;
    if (_age < delay) return;
    if (!_hasBurst) {
        _hasBurst = true;
        for (int i = 0; i < burst; ++i) Emit();
    }
    // The fraction is carried over: rate 10 over 0.25 seconds makes 2.5, so two are emitted and
    // 0.5 waits for the next step.
    for (_due += rate * seconds; _due >= 1; _due -= 1) Emit();
    if (_age < delay + duration) return;
    // Play sets the age to 0, so each round waits for the delay and gives its burst again.
    if (loops) Play();
    else _emits = false;
}

void ParticleSystem::Emit() {
    Vec3 from{chance.Around(1), chance.Around(1), chance.Around(1)};
    if (ring) {
        const float turn = chance() * 2 * Pi;
        from = {exact::Cos(turn), from.y, exact::Sin(turn)};
    }
    Particle p{from * area, Scattered(direction, spread) * Between(speed), 0, Between(life), Between(size) + addedSize, 0, 0};
    p.turn = spin != 0 ? chance() * 2 * Pi : turned;
    p.spin = (spin + chance.Around(spin / 2)) * Pi / 180;
    if (!follows) {
        const Mat4& place = Object().WorldMatrix();
        p.place = place.Point(p.place);
        p.speed = place.Direction(p.speed);
        p.size *= Length(place.Direction({0, 1, 0}));  // a wide place has more room, not larger sparks
    }
    _particles.push_back(p);
}

void ParticleSystem::Collect(SceneItems& items) {
    if (_particles.empty()) return;
    EffectBrush brush(items, GetWorld(), {.shines = shines});
    const Mat4& place = Object().WorldMatrix();
    const float scale = follows ? Length(place.Direction({0, 1, 0})) : 1;
    for (const Particle& p : _particles) {
        const float share = p.age / p.life, width = p.size * scale * Lerp(growth.x, growth.y, share);
        float turn = p.turn;
        if (stretch != 1) {  // as seen from before and above
            const Vec3 way = follows ? place.Direction(p.speed) : p.speed;
            // A turn of 0 points upwards; a way along +x gives atan2(-1, 0), a quarter turn to the
            // negative side.
            turn = std::atan2(-way.x, way.y - way.z * 0.7f);
        }
        brush.Add(shape, follows ? place.Point(p.place) : p.place, {width, width * stretch}, Lerp(color, endColor, share), turn);
    }
}

}  // namespace engine
