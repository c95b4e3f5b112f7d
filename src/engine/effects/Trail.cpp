/*
 * Records where a line on the object stands in each frame, in world space, and draws the band
 * between these records. OnLateUpdate ages the records, drops the old ones from the front and adds
 * the newest at the back; Collect then puts finer lines between them and fades each by its age.
 * After emission stops, the records left over run out by themselves.
 */
#include "engine/effects/Trail.h"

#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

MEMBERS(Trail, from, to, facesCamera, width, lasts, time, color, shines)

void Trail::OnEnable() {
    Drawable::OnEnable();
    Play();
}

void Trail::Play() {
    _lines.clear();
    _age = 0;
    _emits = true;
}

void Trail::OnLateUpdate() {
    const float seconds = GetWorld().Clock().delta;
    for (Line& line : _lines) line.age += seconds;
    // The first line beyond its time still bounds the last piece.
    while (_lines.size() > 1 && _lines[1].age >= lasts) _lines.erase(_lines.begin());
    // A single line bounds no piece, so once nothing follows it can go.
    if (!_emits && _lines.size() == 1) _lines.clear();

    _age += seconds;
    if (time > 0 && _age > time) _emits = false;
    // A frame in which no time passes would add a second line at the same moment.
    if (!_emits || seconds <= 0) return;
    const Mat4& place = Object().WorldMatrix();
    constexpr Vec3 Shoulders{0, 1.1f, 0};
    const Figure* body = Object().Parent() ? Object().Parent()->GetInParent<Figure>() : nullptr;
    _swings = body != nullptr;
    _lines.push_back({place.Point(from), place.Point(to), body ? body->Object().WorldMatrix().Point(Shoulders) : Vec3(), 0});
}

/// Around a figure's shoulders, so that its sweep stays round however few frames it takes.
Trail::Line Trail::Between(const Line& a, const Line& b, float share) const {
    const auto swing = [&](Vec3 from, Vec3 to) {
        if (!_swings) return Lerp(from, to, share);
        // Direction and distance from the shoulders are blended separately: the direction turns at
        // an even pace, the length changes linearly. Halfway through a right angle both directions
        // weigh 0.707, which gives length 1 again.
        const Vec3 out = from - a.pivot, in = to - b.pivot;
        const float angle = exact::Acos(Clamp(Dot(Normalized(out), Normalized(in)), -1, 1)), sine = exact::Sin(angle);
        // Nearly parallel or opposite directions would divide by almost nothing, so these go
        // straight.
        if (sine < 0.01f) return Lerp(from, to, share);
        const Vec3 way = Normalized(out) * (exact::Sin((1 - share) * angle) / sine) + Normalized(in) * (exact::Sin(share * angle) / sine);
        return Lerp(a.pivot, b.pivot, share) + way * Lerp(Length(out), Length(in), share);
    };
    return {swing(a.from, b.from), swing(a.to, b.to), {}, Lerp(a.age, b.age, share)};
}

void Trail::Collect(SceneItems& items) {
    if (!HasSegments()) return;
    constexpr int Pieces = 8;  // of each frame's way
    EffectBrush brush(items, GetWorld(), {.shines = shines, .lies = true});
    std::vector<Line> smooth;
    for (size_t i = 0; i + 1 < _lines.size(); ++i)
        for (int k = 0; k < Pieces; ++k) smooth.push_back(Between(_lines[i], _lines[i + 1], float(k) / Pieces));
    // Each pair gives shares 0 to 7/8 and leaves its end to the next pair, so the very last line
    // is missing until here: three records make 2 * 8 + 1 = 17 lines.
    smooth.push_back(_lines.back());
    // This also cuts the part of the oldest piece that is past its time, which keeps the faded
    // share above 0 below.
    std::erase_if(smooth, [this](const Line& line) { return line.age >= lasts; });
    const auto fadedTo = [this](const Line& line, float share) {
        const float left = 1 - line.age / lasts;
        Color c = color;
        c.a *= left * left * share;
        return c;
    };
    for (size_t i = 0; i + 1 < smooth.size(); ++i) {
        Line a = smooth[i], b = smooth[i + 1];
        if (facesCamera) {  // across the way, and thinner towards its end
            const Vec3 across = Normalized(Cross(b.from - a.from, {0, 0.7f, 0.7f})) * (width / 2);
            for (Line* line : {&a, &b}) {
                // Only from counts in this mode; the other end is replaced.
                const Vec3 middle = line->from;
                const float left = 1 - line->age / lasts;
                line->from = middle - across * left;
                line->to = middle + across * left;
            }
        }
        // A blade is brightest at its tip, which comes second.
        const float inner = facesCamera ? 1 : 0.15f;
        // Corners run around the piece, and the colours must follow in the same order.
        brush.AddBand({a.to, b.to, b.from, a.from}, {fadedTo(a, 1), fadedTo(b, 1), fadedTo(b, inner), fadedTo(a, inner)});
    }
}

}  // namespace engine
