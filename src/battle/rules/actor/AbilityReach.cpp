#include "battle/rules/actor/AbilityReach.h"

#include "account/hero/AbilityUtility.h"

namespace game {

AbilityReach ReachOf(ActorAbilityType type) {
    using enum ActorAbilityType;
    if (AbilityUtility::IsReserved(type)) return AbilityReach::Nowhere;
    switch (type) {
        case None:
        case ExEnd:
        case WorldBossAtkRate:  // bosses are elites
        case WorldBossDefRate:
        case RaidAtkRate:
        case RaidDefRate:
            return AbilityReach::Nowhere;
        case HpDrain:             // makes skills that draw life draw more
        case AllCCSuccessChance:  // only weighs against resistance, which no creature has
        case AllAbnormalSuccessChance:
        case UltimateSkillDefRate:  // no creature has a great skill
            return AbilityReach::Seldom;
        case NormalEnemyAtkRate:
        case NormalEnemyDefRate:
        case EliteEnemyAtkRate:
        case EliteEnemyDefRate:
        case HpRecoverPerKill:  // a duel's round is over then
        case MpRecoverPerKill:
            return AbilityReach::Creatures;
        case PvPAtkRate:
        case PvPDefRate:
            return AbilityReach::Rivals;
        default:
            return AbilityReach::Everywhere;
    }
}

}  // namespace game
