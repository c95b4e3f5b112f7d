#pragma once

#include "battle/rules/actor/IActor.h"

namespace game {

/// Which fighters are described. All off, until somebody who looks for a fault turns some on.
struct ActorDebugInfoFilter {
    static inline bool controlActor = false;  // the hero whom the player steers
    static inline bool allActor = false;      // every hero
    static inline bool lockOnEnemy = false;   // whom that hero means
    static inline bool allEnemy = false;      // everybody else
};

/// What is told of them, in this order.
struct ActorDebugInfoOption {
    static inline bool showAIInfo = false, showTacticsInfo = false, showConditionInfo = false, showBasicAbilityInfo = false;
    static inline bool showItemStaticBuffOpInfo = false, showSkillStaticBuffOpInfo = false, showDynamicBuffOpInfo = false;
    static inline bool showExtraBuffOpInfo = false, showGlobalBuffOpInfo = false, showStackInfo = false, showActionInfo = false;
    static inline bool showTargetInfo = false, showSkillInfo = false;
};

/// A fighter's state in some lines, for those who wonder why he does what he does.
struct ActorDebug {
    static bool FilterDebugActorType(const IActor& body);
    /// Empty: he isn't to be described. Null: nothing is to be told of anybody.
    static String BuildActorDebugInfo(IActor& body);
};

}  // namespace game
