/*
 * Builds flat shapes on the ground from a skill's indicator rows and draws them while it is aimed.
 * Show turns the rows into outlines once, around their own origin; Rotate then gives each a place
 * and an angle, and Collect makes triangles of them for the frame. The indicators of a world stand
 * in one shared list, by which a less important one knows to stay unseen.
 */
#include "battle/show/screen/SkillShotIndicator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(SkillShotIndicator)

namespace {

constexpr float AboveGround = 0.1f, Edge = 0.07f;
// Raw pointers, one list for each world: Show enters an indicator, and OnDestroy has to take it
// out again, or IsShown of the others would read a dead one.
PerWorld<std::vector<SkillShotIndicator*>> all;

Vec3 At(float angle, float distance) { return MathHelper::RotateVector({0, 0, distance}, angle); }

/// From -half to half around +z; a whole turn ends where it began.
std::vector<Vec3> Arc(float radius, float half) {
    constexpr float Segment = 0.3f;
    // Steps of at most 0.3 along the curve, yet at least six. A radius of 3 with a half of 45 is
    // 4.71 long: 15.7 rounds up to 16 steps, hence 17 points.
    const int count = std::max(6, int(std::ceil(half / 180 * 2 * Pi * radius / Segment)));
    std::vector<Vec3> points;
    for (int i = 0; i <= count; ++i) points.push_back(At(-half + 2 * half * float(i) / float(count), radius));
    return points;
}

}  // namespace

SkillShotIndicator* SkillShotIndicator::Show(IActor& actor, const SkillControlData& control, Priority priority) {
    auto& indicator = actor.GetWorld().Create("~SkillShotIndicator").Add<SkillShotIndicator>();
    indicator.Object().SetLayer(LayerActor);
    indicator._actor = &actor;
    indicator._control = control;
    indicator._priority = priority;
    // The shapes keep pointers to their rows, so these come from the indicator's own _control and
    // not from the argument. It has to be filled before this, since Value looks up variables in
    // it.
    indicator.AddShapes(indicator._control.indicators, 0);
    all->push_back(&indicator);
    indicator.Rotate({}, 0, nullptr);
    return &indicator;
}
void SkillShotIndicator::Hide() { Object().Destroy(); }
void SkillShotIndicator::OnDestroy() { std::erase(*all, this); }

bool SkillShotIndicator::IsShown() const {
    return std::ranges::none_of(*all, [this](const SkillShotIndicator* other) { return other->_priority > _priority; });
}

float SkillShotIndicator::Value(float own, bool usesVariable, const String& variable) const {
    return own + (usesVariable ? _control.GetVariableAsFloat(variable) : 0);
}

void SkillShotIndicator::AddShapes(const List<SkillIndicator>& rows, int depth) {
    constexpr int Deepest = 4;  // presets that name each other
    constexpr float Least = 0.1f;
    for (const SkillIndicator& row : rows) {
        if (row.indicatorType == SkillIndicatorType::Preset) {
            const SkillIndicatorPreset* preset = SkillControlDataTable::Instance().GetSkillIndicatorPreset(row.presetKey);
            // An unknown preset adds nothing. Rows are read down to depth 4, where a further
            // preset is passed over, which ends a circle of presets.
            if (preset && depth < Deepest) AddShapes(preset->indicators, depth + 1);
            continue;
        }
        const float a = std::max(Least, Value(row.value1, row.useValue1Ref, row.value1Ref)),
                    b = std::max(Least, Value(row.value2, row.useValue2Ref, row.value2Ref)),
                    c = std::max(Least, Value(row.value3, row.useValue3Ref, row.value3Ref));
        Shape shape{.row = &row, .outer = {}, .inner = {}, .isRing = false, .place = {}};
        const auto box = [&](float width, float length) {
            shape.outer = {{-width / 2, 0, 0}, {-width / 2, 0, length}, {width / 2, 0, length}, {width / 2, 0, 0}, {-width / 2, 0, 0}};
        };
        const auto ring = [&](float half) {
            using enum SkillShotDonutIndicatorAligmentType;
            // With a = 5 and b = 2 the ring spans 4 to 6 for Center, 3 to 5 for Inner and 5 to 7
            // otherwise. A width beyond the outer radius leaves an inner edge of 0, not a negative
            // one.
            const float outer = row.alignment == Center ? a + b / 2 : row.alignment == Inner ? a : a + b;
            shape.outer = Arc(outer, half);
            for (const Vec3 point : shape.outer) shape.inner.push_back(point * (std::max(0.0f, outer - b) / outer));
            shape.isRing = true;
        };
        switch (row.indicatorType) {
            case SkillIndicatorType::Line:
                box(b, a);
                break;
            case SkillIndicatorType::Rectangle:
                box(a, b);
                break;
            case SkillIndicatorType::Circle:
                shape.outer = Arc(a, 180);
                break;
            case SkillIndicatorType::Sector:
                // Here b is half the opening: 30 gives a sector of 60 degrees. The origin at both
                // ends closes the outline along its straight sides.
                shape.outer = Arc(a, b);
                shape.outer.insert(shape.outer.begin(), Vec3());
                shape.outer.push_back({});
                break;
            case SkillIndicatorType::Donut:
                ring(180);
                break;
            case SkillIndicatorType::DonutSector:
                ring(c);
                break;
            case SkillIndicatorType::Preset:
                break;
        }
        _shapes.push_back(std::move(shape));
    }
}

void SkillShotIndicator::Rotate(Vec3 direction, float distance, const IActor* target) {
    constexpr float Around = 2;
    const IActor* actor = _actor.Get();
    if (!actor) return;
    const Vec3 ahead = direction == Vec3{} ? actor->Forward() : direction;
    for (Shape& shape : _shapes) {
        const SkillIndicator& row = *shape.row;
        const bool follows = row.useFollowTargetRef ? _control.GetVariableAsBool(row.followTargetRef) : row.followTarget;
        const float spin = Value(row.rotation, row.useRotationRef, row.rotationRef);
        const float turn = MathHelper::ContAngle({0, 0, 1}, ahead);
        const Vec3 offset = MathHelper::RotateVector(
            {Value(row.offset.x, row.useOffsetXRef, row.offsetXRef), 0, Value(row.offset.z, row.useOffsetZRef, row.offsetZRef)},
            row.useActorSpaceOffset ? turn : turn + spin);
        // What follows goes to the target, and without one to the end of the aim, which is
        // `distance` away only if the direction has length 1. The rest starts at the actor.
        const Vec3 from = !follows ? actor->Position() : target ? target->Position() : actor->Position() + ahead * distance;
        shape.place = from + offset;
        shape.place.y = PathFinder::SampleBottomHeight(shape.place, Around, AboveGround);
        // With a free position only rectangles turn with the aim. Aimed at 90 degrees with a
        // rotation of 30, a sector stands at 30 and a rectangle at 120; the offset turns with the
        // aim for both.
        const bool stands = _control.controlType == SkillControlType::FreePosition && row.indicatorType != SkillIndicatorType::Rectangle;
        shape.angle = (stands ? 0 : turn) + spin;
    }
}

void SkillShotIndicator::Collect(SceneItems& items) {
    if (!_actor || !IsShown()) return;
    // Lamplight where it will fall; ash where it won't.
    constexpr Color Light = Color::Rgb(0xFFC56B), Ash = Color::Rgb(0xC9695A), Ink = Color::Rgb(0x5A3020);
    constexpr float Fill = 0.16f, Line = 0.75f, Quiet = 0.55f;
    Material material;
    material.queue = Queue::Glass;
    material.lit = material.castsShadow = material.takesShadow = false;
    material.twoSided = true;
    material.fog = 0;
    MeshData& mesh = items.Loose(material);
    Color color = _usable ? Light : Ash;
    const auto add = [&](const Shape& shape, Vec3 point, float alpha) {
        color.a = alpha;
        Vertex vertex;
        vertex.position = shape.place + MathHelper::RotateVector(point, shape.angle);
        vertex.normal = {0, 1, 0};
        vertex.color = color.Packed();
        mesh.vertices.push_back(vertex);
        return uint32_t(mesh.vertices.size() - 1);
    };
    // Between two lines of as many points.
    const auto band = [&](const Shape& shape, const std::vector<Vec3>& outer, const auto& innerAt, float alpha) {
        for (size_t i = 0; i < outer.size(); ++i) {
            const uint32_t a = add(shape, outer[i], alpha), b = add(shape, innerAt(i), alpha);
            // Each step adds two vertices, so a - 2 and b - 2 are the pair before: with a = 2 and
            // b = 3 the triangles are 0 2 1 and 1 2 3.
            if (i > 0) mesh.indices.insert(mesh.indices.end(), {a - 2, a, b - 2, b - 2, a, b});
        }
    };
    for (const Shape& shape : _shapes) {
        const float strength = shape.row->colorType == SkillIndicatorColorType::Dark ? Quiet : 1;
        Vec3 middle;
        for (const Vec3 point : shape.outer) middle += point * (1 / float(shape.outer.size()));
        const auto line = [&](Color tint, const std::vector<Vec3>& along, float wide) {
            const Color own = std::exchange(color, tint);
            const auto inwards = [&](size_t i) {
                const Vec3 way = middle - along[i];
                // Goes `wide` towards the middle, but not past it; the inner max keeps a point
                // that lies on the middle from dividing by zero.
                return along[i] + way * std::min(1.0f, wide / std::max(wide, Length(way)));
            };
            band(shape, along, inwards, Line * strength);
            color = own;
        };
        // On sand it is seen by the ink.
        if (shape.isRing) {
            line(Ink, shape.inner, Edge / 2);
            band(shape, shape.outer, [&](size_t i) { return shape.inner[i]; }, Line * strength);
            continue;
        }
        // The ink is twice as wide and comes first, so the coloured line covers its outer half and
        // the inner half stays as a rim.
        line(Ink, shape.outer, 2 * Edge);
        line(color, shape.outer, Edge);
        band(shape, shape.outer, [&](size_t) { return middle; }, Fill * strength);
    }
}

}  // namespace game
