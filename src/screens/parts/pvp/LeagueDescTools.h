#pragma once

#include "core/Game.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {
struct TextureAsset;
}

namespace game {

/// Where a player stands in a league: which of its stages he plays on, and his results there.
struct FlagPvpStanding {
    int32_t type = 0, tier = 0, battlePower = 0, rank = 0, leaguePoints = 0;
};

/// The words and pictures of the leagues' tiers.
struct FlagPvpDescTool {
    static String BuildTierName(int32_t tier);
    static String BuildPromotionName(int32_t promotion);
    static String BuildPromotionName(const FlagPvpStanding& standing) { return BuildPromotionName(GetPromotion(standing)); }
    static String BuildAssignPromotionResult(const FlagPvpStanding& standing);
    static Ptr<TextureAsset> GetPromotionIcon(const FlagPvpStanding& standing);
    static Ptr<TextureAsset> GetPromotionSmallIcon(const FlagPvpStanding& standing);

    /// How far the standing has risen: from 1 by battle power, and one more for the best of the highest tier. 0 without such a league.
    static int32_t GetPromotion(const FlagPvpStanding& standing);
};

/// The words for a tournament's rounds and games. Both count from 0.
struct TournamentDescTool {
    static String BuildNextRoundName(int32_t round);
    static String BuildGameName(int32_t round, int32_t order);
};

}  // namespace game
