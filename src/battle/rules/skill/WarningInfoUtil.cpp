/*
 * Warning marks are tested here as flat shapes on the ground, circles and lines, with height left
 * out for lines. FindDanger walks the actors that show marks and asks IsCollide about each mark,
 * while WayOut builds on GetCenterPoint to give a direction of escape.
 */
#include "battle/rules/skill/WarningInfoUtil.h"

#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/MathHelper.h"
#include "engine/object/World.h"

namespace game {

using Shape = ActionArg::ShowWarningMark::Shape;

/// From where a line begins, as seen along it, to where it ends.
static std::pair<float, float> Span(const WarningInfo& line) {
    // A length of 6 runs from -3 to 3 when centred, and from 0 to 6 otherwise.
    return line.arg->centerAligned ? std::pair(-line.length * 0.5f, line.length * 0.5f) : std::pair(0.0f, line.length);
}

bool WarningInfoUtil::IsCollide(const WarningInfo& warning, Vec3 actorPos, float actorRadius) {
    constexpr float Margin = 0.1f;
    const float radius = actorRadius + Margin;
    if (warning.arg->type == Shape::Circle) return MathHelper::OverlapTwoCircles(warning.pos, warning.radius, actorPos, radius, 0);
    if (warning.arg->type != Shape::Line) return false;
    // The actor is measured along and across the line, then clamped to the nearest point of the
    // rectangle, whose half width is warning.radius. With length 6 from the start, radius 1 and an
    // actor of radius 0.4 standing 2 ahead and 1.3 aside, the gap is 0.3, within 0.4 + 0.1, so he
    // is hit.
    const Vec3 ahead = Normalized(warning.dir * Vec3{1, 0, 1}), aside{ahead.z, 0, -ahead.x}, away = actorPos - warning.pos;
    const auto [from, to] = Span(warning);
    const Vec2 at{Dot(away, aside), Dot(away, ahead)};
    const Vec2 nearest{std::clamp(at.x, -warning.radius, warning.radius), std::clamp(at.y, from, to)};
    return Length(at - nearest) <= radius;
}

Vec3 WarningInfoUtil::GetCenterPoint(const WarningInfo& warning) {
    if (warning.arg->type != Shape::Line) return warning.pos;
    const auto [from, to] = Span(warning);
    return warning.pos + Normalized(warning.dir * Vec3{1, 0, 1}) * ((from + to) * 0.5f);
}

Vec3 WarningInfoUtil::WayOut(const WarningInfo& warning, Vec3 from) {
    Vec3 away = (from - GetCenterPoint(warning)) * Vec3{1, 0, 1};
    if (warning.arg->type == Shape::Line) {  // nobody outruns what comes along it
        const Vec3 aside = Normalized(Vec3{warning.dir.z, 0, -warning.dir.x});
        // He leaves by the side on which he already stands.
        away = Dot(away, aside) < 0 ? aside * -1.0f : aside;
    }
    // In the very middle of a circle no direction stands out, so a fixed one is used.
    return Length(away) > 0.01f ? Normalized(away) : Vec3{0, 0, 1};
}

const WarningInfo* WarningInfoUtil::FindDanger(const IActor& actor, Vec3 position, const IActor* butOf) {
    for (const auto& other : actor.GetWorld().Service<WarningMarks>().owners) {
        if (!other || other.Get() == butOf || other->IsDead() || other->HasTag(ModelViewerActor) ||
            ActorTypeUtil::IsNonCharacterType(other->ActorType) || !other->IsEnemyOf(actor))
            continue;
        // The result points into the owner's own list, so it is good only as long as that list
        // stays unchanged.
        if (const List<WarningInfo>* warnings = other->ActionSystem().GetWarningInfos())
            for (const WarningInfo& warning : *warnings)
                if (warning.arg && IsCollide(warning, position, actor.Radius())) return &warning;
    }
    return nullptr;
}

}  // namespace game
