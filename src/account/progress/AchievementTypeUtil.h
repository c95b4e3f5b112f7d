/*
 * Tells whether an achievement type belongs to a certain feature, such as missions, equipment or
 * shops. Each question compares the type with a fixed list and keeps no state, so it can be
 * answered at compile time. No type stands in two of the lists, and one that stands in none gets
 * false everywhere.
 */
#pragma once

#include "data/AchievementRecords.h"

namespace game {

/// What achievements have in common: where something that belongs to a feature has to know its own.
struct AchievementTypeUtil {
    /// None counts down.
    static constexpr bool IsReverseProgress(AchievementType) { return false; }
    static constexpr bool IsReverseProgress(int32_t) { return false; }

    // The bare names come from the using enum further down; it may stand below because member
    // bodies are compiled as if the class were complete.
    static constexpr bool IsAdventureAchievement(AchievementType type) { return IsOneOf(type, WorldPointClear, TotalAdventureBattleCount); }
    static constexpr bool IsMissionAchievement(AchievementType type) {
        return IsOneOf(type, MissionBattleCount, MissionClear, TotalMissionBattleCount);
    }
    // The GrandFlagPvp types are not included and give false.
    static constexpr bool IsFlagPvpAchievement(AchievementType type) {
        return IsOneOf(type, NormalFlagPvpChallengeCount, NormalFlagPvpVictoryCount);
    }
    static constexpr bool IsActorGradeCountAchievement(AchievementType type) { return type == TotalActorGradeCount; }
    static constexpr bool IsActorSkillUpAchievement(AchievementType type) { return type == ActorSkillLevelUpCount; }
    static constexpr bool IsActorLevelAchievement(AchievementType type) {
        return IsOneOf(type, ActorLevel, ActorLevelUpCount, UsedExpPotionCount);
    }
    static constexpr bool IsActorEnchantAchievement(AchievementType type) { return type == ActorEnchantCount; }
    static constexpr bool IsEquipAchievement(AchievementType type) {
        return IsOneOf(type, EquipEnchantCount, EquipUpgradeCount, EquipRefineCount);
    }
    static constexpr bool IsGotchaAchievement(AchievementType type) { return type == GotchaPick; }
    static constexpr bool IsShopAchievement(AchievementType type) { return IsOneOf(type, BuyAtShopCount, ShopBuyCost); }
    static constexpr bool IsBuyGoodsAchievement(AchievementType type) { return type == PointBuyCount; }

private:
    using enum AchievementType;
    template <class... Types>
    static constexpr bool IsOneOf(AchievementType type, Types... types) {
        // Folds to a chain of comparisons that stops at the first match: MissionClear, asked
        // against the mission types, fails on MissionBattleCount, matches next and never reaches
        // TotalMissionBattleCount.
        return ((type == types) || ...);
    }
};

}  // namespace game
