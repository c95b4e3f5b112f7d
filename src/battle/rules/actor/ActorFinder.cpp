/*
 * Walks through the actors of the ActorManager, keeps those a query allows and that lie in the
 * area or range, and returns them in order or just the best one. The searches share IsValidTarget,
 * so they differ only in geometry and measure; a hit-area search for oneself skips it. The primary
 * target gets no exemption: it has to be valid and within reach before it goes ahead of the
 * others.
 */
#include "battle/rules/actor/ActorFinder.h"

#include <limits>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "engine/base/Sort.h"

namespace game {

/// Whether it is one of those who are looked for at all.
static bool IsOfKind(const ActorFinder::Query& query, const IActor& target) {
    using enum ActorFinder::Flag;
    // Props, areas and chests are let in by their flag alone. The target type isn't asked, so a
    // search for enemies with IncludeProp finds props of either side.
    switch (target.ActorType) {
        case ActorType::Prop:
            return (query.flag & IncludeProp) != 0;
        case ActorType::AoE:
            return (query.flag & IncludeAoE) != 0;
        case ActorType::Chest:
            return (query.flag & IncludeChest) != 0;
        case ActorType::Puppet:
        case ActorType::FragPoint:
            return false;
        default:
            // IsFriendType counts All as friendly, too. It is taken out here, or a search for
            // everybody would miss those who are escorted or defended.
            if (ActorExtensions::IsFriendType(query.targetType) && query.targetType != TargetType::All &&
                (target.HasTag(EscortTargetActor | DefenseTargetActor) || target.AIForbidTargetingFromFriendSkill))
                return false;
            return ActorExtensions::IsValidAITarget(&query.actor, &target, query.targetType);
    }
}
bool ActorFinder::IsValidTarget(const Query& query, const IActor& target) {
    if (target.HasTag(ShownActor) || target.IsTrap() || target.CantBeTarget || target.IsDead() || !IsOfKind(query, target)) return false;
    // The filter comes after the tests of state and kind, so it is never asked about the dead or
    // about traps.
    if (query.filter && !query.filter(target)) return false;
    return !(query.flag & RecognizableOnly) ||
           ActorExtensions::CanBeRecognizedForTargetBy(target, query.actor, (query.flag & RecognizeSpawnState) != 0);
}

/// Calls with everybody who is valid.
template <class Visit>
static void ForEach(const ActorFinder::Query& query, Visit visit) {
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && ActorFinder::IsValidTarget(query, *actor)) visit(*actor);
}
/// By a measure, the smallest first; the one who is meant anyway before all.
template <class Measure>
static void Order(std::vector<IActor*>& found, const IActor* primary, Measure measure) {
    Sort(found, [&](const IActor* a, const IActor* b) {
        // Without a primary target this never applies and the measure alone decides.
        if ((a == primary) != (b == primary)) return a == primary;
        return measure(*a) < measure(*b);
    });
}

std::vector<IActor*> ActorFinder::FindActorsInHitAreas(const Query& query, Vec3 origin, Vec3 forward, const List<HitAreaData>& areas) {
    // Neither areas nor flags nor the filter are asked here: the actor is returned even when the
    // list of areas is empty.
    if (query.targetType == TargetType::Self) return {const_cast<IActor*>(&query.actor)};
    std::vector<IActor*> found;
    forward.y = 0;
    ForEach(query, [&](IActor& actor) {
        for (const HitAreaData& area : areas)
            if (HitAreaUtility::IsIntesect(area, origin, forward, actor)) {
                found.push_back(&actor);
                // One area is enough; without this, somebody in two overlapping areas would be
                // found twice.
                break;
            }
    });
    Order(found, query.primaryTarget, [&](const IActor& actor) { return MathHelper::GetAngleDiff(origin, forward, actor.Position()); });
    return found;
}

IActor* ActorFinder::FindNearestActorInRange(const Query& query, Vec3 origin, float range) {
    IActor* best = nullptr;
    float nearest = std::numeric_limits<float>::max();
    ForEach(query, [&](IActor& actor) {
        const float distance = MathHelper::ActorDistanceWithRadius(origin, actor);
        // Once the primary target is taken nobody replaces it. The test of best is needed as well:
        // without a primary target both are null at first, and everybody would be turned away.
        if (distance > range || (best == query.primaryTarget && best)) return;
        // The primary target wins even from farther off: with a range of 6, one at 5 replaces
        // another at 2. Among the rest, the first found stays when distances are equal.
        if (&actor != query.primaryTarget && distance >= nearest) return;
        nearest = distance;
        best = &actor;
    });
    return best;
}

std::vector<IActor*> ActorFinder::FindActorsInRange(const Query& query, Vec3 origin, float range) {
    std::vector<IActor*> found;
    ForEach(query, [&](IActor& actor) {
        if (MathHelper::ActorDistanceWithRadius(origin, actor) <= range) found.push_back(&actor);
    });
    // The range test uses ActorDistanceWithRadius but the order uses the distance to Position(),
    // so the first one here needn't be the one FindNearestActorInRange picks.
    Order(found, query.primaryTarget, [&](const IActor& actor) { return MathHelper::Distance2D(origin, actor.Position()); });
    return found;
}

IActor* ActorFinder::FindActorInFwdRange(const Query& query, Vec3 origin, Vec3 forward, float range) {
    std::vector<IActor*> found = FindActorsInRange(query, origin, range);
    // The order by distance gives way to one by angle; the primary target stays in front in both.
    Order(found, query.primaryTarget, [&](const IActor& actor) { return MathHelper::GetAngleDiff(origin, forward, actor.Position()); });
    return found.empty() ? nullptr : found.front();
}

}  // namespace game
