#pragma once

#include <vector>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/HitArea.h"

namespace game {

/// Finds whom somebody can mean or hit, in the order that counts: first the one who is meant anyway, then by how near they are or how
/// straight ahead.
struct ActorFinder {
    enum Flag : int32_t { None = 0, IncludeProp = 1, IncludeAoE = 2, IncludeChest = 4, RecognizableOnly = 8, RecognizeSpawnState = 32 };
    using Filter = Func<bool(const IActor&)>;

    struct Query {
        const IActor& actor;
        TargetType targetType = TargetType::Enemy;
        int32_t flag = RecognizableOnly;
        const IActor* primaryTarget = nullptr;
        Filter filter = nullptr;
    };
    static bool IsValidTarget(const Query& query, const IActor& target);

    static std::vector<IActor*> FindActorsInHitAreas(const Query& query, Vec3 origin, Vec3 forward, const List<HitAreaData>& areas);
    static IActor* FindNearestActorInRange(const Query& query, Vec3 origin, float range);
    static std::vector<IActor*> FindActorsInRange(const Query& query, Vec3 origin, float range);
    /// The one straightest ahead.
    static IActor* FindActorInFwdRange(const Query& query, Vec3 origin, Vec3 forward, float range);
};

}  // namespace game
