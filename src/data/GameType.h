/*
 * Packs an arena game into an int32_t and takes it apart again: category in the top 8 bits, sub
 * type in the middle 16, difficulty in the low 8. The tests read the category alone, so they hold
 * for any sub type and difficulty.
 */
#pragma once

#include "core/Game.h"

namespace game {

enum class GameCategoryType : int32_t { None, Dominion, Raid, Duel, WorldBoss };

/// An arena game in one number: its category, the row that rules it, the difficulty.
struct GameType {
    static constexpr GameCategoryType GetCategory(int32_t gameType) { return GameCategoryType(gameType >> 24); }
    static constexpr int32_t GetSubType(int32_t gameType) { return gameType >> 8 & 0xFFFF; }
    static constexpr int32_t GetDifficulty(int32_t gameType) { return gameType & 0xFF; }
    // Make(Raid, 5, 3) gives 0x02000503. Bits of `type` and `difficulty` beyond their fields are
    // cut off, so a type of 65537 reads back as 1. The shifts are unsigned to keep them off the
    // sign bit.
    static constexpr int32_t Make(GameCategoryType category, int32_t type, int32_t difficulty) {
        return int32_t(uint32_t(category) << 24 | (uint32_t(type) & 0xFFFF) << 8 | (uint32_t(difficulty) & 0xFF));
    }

    static constexpr bool IsDominion(int32_t gameType) { return GetCategory(gameType) == GameCategoryType::Dominion; }
    static constexpr bool IsRaid(int32_t gameType) { return GetCategory(gameType) == GameCategoryType::Raid; }
    static constexpr bool IsDuel(int32_t gameType) { return GetCategory(gameType) == GameCategoryType::Duel; }
    static constexpr bool IsWorldBoss(int32_t gameType) { return GetCategory(gameType) == GameCategoryType::WorldBoss; }
    static constexpr bool IsPvE(GameCategoryType category) {
        return category == GameCategoryType::Raid || category == GameCategoryType::WorldBoss;
    }
    static constexpr bool IsPvE(int32_t gameType) { return IsPvE(GetCategory(gameType)); }
    // None is neither PvE nor PvP.
    static constexpr bool IsPvP(int32_t gameType) { return IsDominion(gameType) || IsDuel(gameType); }

    // Games of which there is one kind each.
    static const int32_t DominionRank, DominionCustom, DominionDuel, Duel;
};
// Defined outside the struct because Make can't be used in a constant expression until the struct
// is complete.
inline constexpr int32_t GameType::DominionRank = Make(GameCategoryType::Dominion, 1, 0);
inline constexpr int32_t GameType::DominionCustom = Make(GameCategoryType::Dominion, 2, 0);
inline constexpr int32_t GameType::DominionDuel = Make(GameCategoryType::Dominion, 3, 0);
inline constexpr int32_t GameType::Duel = Make(GameCategoryType::Duel, 0, 0);

}  // namespace game
