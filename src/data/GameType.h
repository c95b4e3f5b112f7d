#pragma once

#include "core/Game.h"

namespace game {

enum class GameCategoryType : int32_t { None, Dominion, Raid, Duel, WorldBoss };

/// An arena game in one number: its category, the row that rules it, the difficulty.
struct GameType {
    static constexpr GameCategoryType GetCategory(int32_t gameType) { return GameCategoryType(gameType >> 24); }
    static constexpr int32_t GetSubType(int32_t gameType) { return gameType >> 8 & 0xFFFF; }
    static constexpr int32_t GetDifficulty(int32_t gameType) { return gameType & 0xFF; }
    static constexpr int32_t Make(GameCategoryType category, int32_t type, int32_t difficulty) {
        return int32_t(uint32_t(category) << 24 | (uint32_t(type) & 0xFFFF) << 8 | (uint32_t(difficulty) & 0xFF));
    }
};

}  // namespace game
