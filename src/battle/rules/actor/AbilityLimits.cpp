/*
 * Looks up the highest amount of an ability that counts, from the balance data on each call, and
 * gives infinity for abilities without a limit.
 */
#include "battle/rules/actor/AbilityLimits.h"

#include <limits>

#include "data/BalanceManager.h"
#include "data/StageRecords.h"

namespace game {

float MostThatCounts(ActorAbilityType type) {
    using enum ActorAbilityType;
    const BattleBalanceData& rules = BattleRows();
    switch (type) {
        case Critical:
            return float(rules.maxCriRate);
        case CriticalDmgRate:
            // The limit in the data includes the basic rate, which is taken off here: with a limit
            // of 300 and a basic rate of 150, this ability could add 150.
            return float(rules.maxCriDmgRate - rules.criDmgRate);  // everybody has some without it
        case Evade:
            return float(rules.maxEvdRate);
        case AtkSpdRate:
            return rules.maxAtkSpdRate;
        case MoveSpdRate:
            return rules.maxMoveSpdRate;
        case CooltimeReductionRate:
            return rules.maxCooltimeReductionRate;
        case NormalEnemyAtkRate:
            return rules.maxNormalEnemyAtkRate;
        case EliteEnemyAtkRate:
            return rules.maxEliteEnemyAtkRate;
        case PvPAtkRate:
            return rules.maxPvPAtkRate;
        case SkillAtkRate:
            return rules.maxSkillAtkRate;
        case UltimateSkillAtkRate:
            return rules.maxUltimateSkillAtkRate;
        default:
            // Infinity lets a caller take the smaller of value and limit without treating
            // unlimited abilities apart.
            return std::numeric_limits<float>::infinity();
    }
}

}  // namespace game
