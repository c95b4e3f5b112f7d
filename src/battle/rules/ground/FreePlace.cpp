/*
 * Finds a standing place around a centre that no other living character occupies.
 * GetNotOverlappedPos tries directions in widening steps, lets the PathFinder move each to
 * reachable ground and asks IsOverlappedPos whether it is taken.
 */
#include "battle/rules/ground/FreePlace.h"

#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"

namespace game {

bool FreePlace::IsOverlappedPos(const IActor& actor, Vec3 place) {
    bool isLater = false;
    for (const auto& other : ActorManager::Instance().Actors()) {
        // The list order settles who gives way: the destinations of those listed before him count,
        // those after him don't. Otherwise two with the same goal would both turn aside.
        if (other.Get() == &actor) isLater = true;
        else if (other && !other->IsDead() && !other->HasTag(ModelViewerActor) && !ActorTypeUtil::IsNonCharacterType(other->ActorType) &&
                 (MathHelper::OverlapTwoCircles(other->Position(), other->Radius(), place, actor.Radius(), 0) ||
                  (!isLater && other->ActionSystem().IsOverlapMoveTarget(place, actor.Radius()))))
            return true;
    }
    return false;
}

Vec3 FreePlace::GetNotOverlappedPos(const IActor& actor, Vec3 curPos, Vec3 tarCenter, Vec3 dir, float dist, float unitAngle,
                                    float maxAngle) {
    constexpr float Search = 10;
    std::optional<Vec3> first;
    const int steps = int(maxAngle / unitAngle);
    for (int i = 0; i <= 2 * steps; ++i) {
        // With a unit of 30 and a maximum of 90 the angles are 0, -30, 30, -60, 60, -90, 90, so
        // the wanted direction comes first.
        const float angle = float((i + 1) / 2) * (i % 2 ? -unitAngle : unitAngle);
        // From a full turn on the directions would only repeat.
        if (std::abs(angle) >= 360) break;
        NavPathStatus status;
        const Vec3 place = PathFinder::SamplePositionWithPathValidation(curPos, tarCenter + MathHelper::RotateVector(dir, angle) * dist,
                                                                        std::max(Search, dist), &status);
        // A spot that can be reached only in part is not even kept as a fallback.
        if (status != NavPathStatus::Complete) continue;
        if (!IsOverlappedPos(actor, place)) return place;
        if (!first) first = place;
    }
    return first.value_or(curPos);
}

}  // namespace game
