/*
 * Sorts ability types into attack, defence and balance by a fixed table. The answer depends on the
 * type alone.
 */
#include "account/hero/AbilityUtility.h"

namespace game {

AbilityUtility::Group AbilityUtility::GroupOf(ActorAbilityType type) {
    using enum ActorAbilityType;
    switch (type) {
        case Str:
        case MagAtk:
        case PhyAtk:
        case AllAtk:
        case MagAtkRate:
        case PhyAtkRate:
        case AllAtkRate:
        case AtkSpdRate:
        case Critical:
        case CriticalDmgRate:
        case Accuracy:
        case NormalEnemyAtkRate:
        case WorldBossAtkRate:
        case PvPAtkRate:
        case RaidAtkRate:
        case SkillAtkRate:
        case DefPiercing:
        case EliteEnemyAtkRate:
        // Healing is split over the groups: HpDrain counts as attack, recovery and RecvHeal as
        // defence, GiveHeal as balance.
        case HpDrain:
        case UltimateSkillAtkRate:
        case DefaultAttackAtkRate:
            return Group::Attack;
        // Stm, Int and Res are counted here, while Str is with attack.
        case Stm:
        case Int:
        case Res:
        case MagDef:
        case PhyDef:
        case AllDef:
        case MagDefRate:
        case PhyDefRate:
        case AllDefRate:
        case CriticalDef:
        case Evade:
        case NormalEnemyDefRate:
        case WorldBossDefRate:
        case PvPDefRate:
        case RaidDefRate:
        case HpRecoverPerSec:
        case HpRecoverPerKill:
        case ReflectAllDmgRate:
        case ReflectPhyDmgRate:
        case ReflectMagDmgRate:
        case SkillDefRate:
        case EliteEnemyDefRate:
        case RecvHeal:
        case Tough:
        case CriticalDmgDefRate:
        case UltimateSkillDefRate:
        case DefaultAttackDefRate:
            return Group::Defence;
        case MoveSpdRate:
        case AllCCSuccessChance:
        case AllCCDefenseChance:
        case AllAbnormalSuccessChance:
        case AllAbnormalDefenseChance:
        case CooltimeReductionRate:
        case GiveHeal:
            return Group::Balance;
        // Hp, Shield, UsableShield and the reserved numbers land here, and so would a new type
        // without a case of its own. Callers must therefore expect None.
        default:
            return Group::None;
    }
}

}  // namespace game
