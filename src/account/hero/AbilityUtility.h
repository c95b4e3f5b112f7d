/*
 * Classifies ability numbers: which are born abilities, which are reserved, which are points or
 * shares, and what group they belong to. The number checks are constexpr and build on each other:
 * the question of decimals rests on that of points, which in turn rests on the reserved numbers.
 */
#pragma once

#include "data/Enums.h"

namespace game {

/// How abilities are counted.
struct AbilityUtility {
    static constexpr bool IsBornAbility(int32_t type) { return type >= 0 && type <= 3; }
    /// Numbers that stand for nothing.
    static constexpr bool IsReserved(ActorAbilityType type) {
        using enum ActorAbilityType;
        switch (type) {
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
                return true;
            default:
                return false;
        }
    }
    /// Points and not shares.
    static constexpr bool IsNonPercentAbility(int32_t type) {
        using enum ActorAbilityType;
        // The range compares enum numbers, so it depends on the order of the enum: what lies
        // outside MagAtkRate to DefaultAttackDefRate is points. Reserved numbers inside it are
        // sorted out here as well.
        if (type < int32_t(MagAtkRate) || type > int32_t(DefaultAttackDefRate) || IsReserved(ActorAbilityType(type))) return true;
        switch (ActorAbilityType(type)) {
            case MagDef:
            case PhyDef:
            case AllDef:
            case Hp:
            case UsableShield:
            case Shield:
            case Tough:
                return true;
            // Inside the range a share is the rule, so a new type there that counts points needs
            // its own case above.
            default:
                return false;
        }
    }
    // Shares show decimals, points don't.
    static constexpr bool IsNeedToShowDecimalPoint(int32_t type) { return !IsNonPercentAbility(type); }

    /// What it is good for. Many are in none of these groups.
    enum class Group { None, Attack, Defence, Balance };
    static Group GroupOf(ActorAbilityType type);
};

}  // namespace game
