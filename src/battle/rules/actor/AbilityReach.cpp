#include "battle/rules/actor/AbilityReach.h"

namespace game {

AbilityReach ReachOf(ActorAbilityType type) {
    using enum ActorAbilityType;
    switch (type) {
        case None:
        case ExEnd:
        case Reserved1:
        case Reserved2:
        case Reserved3:
        case Reserved4:
        case Reserved5:
        case Reserved6:
        case Reserved7:
        case Reserved8:
        case Reserved9:
        case Reserved10:
        case Reserved11:
        case Reserved12:
        case Reserved13:
        case Reserved14:
        case Reserved15:
        case Reserved16:
        case Reserved17:
        case Reserved18:
        case Reserved19:
        case Reserved20:
        case Reserved21:
        case Reserved22:
        case Reserved23:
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
