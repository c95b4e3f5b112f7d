#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

struct ShopRewardGroupUnlockCond;

struct ShopDescTool {
    static String BuildShopName(int32_t shopType);
    /// How long the shop stays as it is: until its goods change, or until it closes. Empty for one that does neither.
    static String BuildRemaindTime(int32_t shopType, int64_t curServerTick);
    /// In what time its goods are counted: "today", "on this visit". Whoever names a limit names this, too.
    static String BuildPeriod(int32_t shopType);
    /// What goods wait for; empty for those that wait for nothing that can be told.
    static String BuildUnlockCondDesc(const ShopRewardGroupUnlockCond& unlockCond);
};

struct CashShopDescTool {
    /// What one step of a package that grows with the player waits for; empty: there is no such step.
    static String BuildGrowRewardCondDesc(const String& productId, int32_t rewardIdx);
};

}  // namespace game
