#pragma once

#include "battle/rules/actor/IActor.h"
#include "data/SkillRecords.h"

namespace game {

/// Who may be meant by whom.
struct ActorExtensions {
    static bool IsOverlap(const IActor& a, const IActor& b);
    /// Among others only the player's own heroes do, when he likes: nobody else's mind spends what lies in them.
    static bool MayOpenTreasures(const IActor& actor);
    /// Whether `actor` can notice the target and mean it.
    static bool CanBeRecognizedForTargetBy(const IActor& target, const IActor& actor, bool recognizeSpawnState);
    static bool IsValidAITarget(const IActor* actor, const IActor* target, TargetType targetType);
    /// Things can be hit, though nobody goes for them by himself.
    static bool IsValidHitableTarget(const IActor* actor, const IActor* target, TargetType targetType);
    static bool CheckTargetType(const IActor& actor, const IActor& target, TargetType targetType);
    static bool CheckTargetTagType(const IActor& target, TargetTagType targetTagType);
    static constexpr bool IsFriendType(TargetType type) {
        return type != TargetType::None && type != TargetType::Enemy && type != TargetType::Self && type != TargetType::CurTarget;
    }
};

}  // namespace game
