/*
 * Keeps one clock, _age, and one fade factor, and works out the shape's size, colour and turn from
 * them anew whenever the scene collects it. OnLateUpdate moves both values on; Collect only reads
 * them. Being enabled starts it over through Play.
 */
#include "engine/effects/GrowingShape.h"

#include <cmath>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

MEMBERS(GrowingShape, shape, color, endColor, shines, lies, size, tall, delay, time, stays, overshoot, angle, spin, loops)

void GrowingShape::OnEnable() {
    Drawable::OnEnable();
    Play();
}

void GrowingShape::OnLateUpdate() {
    const float seconds = GetWorld().Clock().delta;
    _age += seconds;
    _fade = Clamp01(_fade - _fadeSpeed * seconds);
}

void GrowingShape::Collect(SceneItems& items) {
    const double since = _age - double(delay);
    const float whole = time + stays;
    // The end is exclusive: with delay 0.5, time 0.3 and stays 0 it is drawn from age 0.5 until
    // just before 0.8.
    if (since < 0 || _fade <= 0 || (!loops && since >= double(whole))) return;
    const float age = float(loops && whole > 0 ? std::fmod(since, double(whole)) : since);

    // Fast at first, slow at the end: halfway, eased is 1 - 0.5 * 0.5 = 0.75. The overshoot's sine
    // vanishes at both ends, so growth still ends at size.y.
    const float grown = time > 0 ? Clamp01(age / time) : 1, eased = 1 - (1 - grown) * (1 - grown);
    const float width = Lerp(size.x, size.y, eased) * (1 + overshoot * exact::Sin(grown * Pi));
    Color now = stays > 0 ? color : Lerp(color, endColor, grown * grown);
    // With whole = 2 this factor is 1 until age 1.6 and 0.5 at age 1.8.
    if (stays > 0 && !loops) now.a *= Clamp01((whole - age) / (whole * 0.2f));
    now.a *= _fade;

    EffectBrush brush(items, GetWorld(), {.shines = shines, .lies = lies});
    const Mat4& place = Object().WorldMatrix();
    // The remainder is taken in double, before narrowing, so that the turn stays smooth at a great
    // age.
    const float turn = (angle + float(std::fmod(double(spin) * _age, 360.0))) * Pi / 180;
    if (lies) {
        const Vec3 right = Vec3{exact::Cos(turn), 0, exact::Sin(turn)} * (width / 2);
        const Vec3 up = Vec3{exact::Sin(turn), 0, -exact::Cos(turn)} * (width * tall / 2);
        brush.Add(shape, place.Point({}) + Vec3{0, 0.04f, 0}, place.Direction(right), place.Direction(up), now);
    } else {
        const float scale = Length(place.Direction({0, 1, 0}));  // what lies may be wider
        brush.Add(shape, place.Point({}), Vec2{width, width * tall} * scale, now, turn);
    }
}

}  // namespace engine
