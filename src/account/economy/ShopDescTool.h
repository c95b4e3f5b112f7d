#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

struct PlanSchema;
struct ShopRewardGroupUnlockCond;

struct ShopDescTool {
    static String BuildShopName(int32_t shopType);
    /// How long the shop stays as it is: until its goods or prices change, until it is full again, or until it closes. Empty for one that
    /// does none of that.
    static String BuildRemaindTime(int32_t shopType, int64_t curServerTick);
    /// Of goods for which the player says whose they are: the same draw stands beside them for less. Empty for all others.
    static String BuildChoiceName(int32_t shopType, int32_t productId);
    /// In what time its goods are counted: "today", "on this visit". Whoever names a limit names this, too.
    static String BuildPeriod(int32_t shopType);
    static String BuildPeriod(const PlanSchema* plan);  // null: "in all"
    /// What goods wait for; empty for those that wait for nothing that can be told.
    static String BuildUnlockCondDesc(const ShopRewardGroupUnlockCond& unlockCond);
};

struct CashShopDescTool {
    /// What one step of a package that grows with the player waits for; empty: there is no such step.
    static String BuildGrowRewardCondDesc(const String& productId, int32_t rewardIdx);
};

}  // namespace game
