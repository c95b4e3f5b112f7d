#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"

namespace game {

struct WorldBossData;
struct WorldBossSchema;

/// What leads to great bosses, and what is asked before. Each check says itself what stands in the way.
struct WorldBossUtil {
    /// Of as many heroes as stand there together: whoever goes alone brings all of them.
    static int32_t PowerAlone(const WorldBossData& season);
    /// The hardest that they are up to.
    static int32_t FittingDegree(const WorldBossData& season);
    /// One that they may lose to. Whoever has lost to it finds one candle fewer, until he is clearly stronger than he was then.
    static int32_t DaringDegree(const WorldBossData& season);
    /// How a battle has ended that was fought alone: how strong those were who lost it, which may be fewer than could go. 0: it was won.
    static void Remember(int32_t gameType, int32_t lostBy);

    /// Brings the account's entry of the season up to date. An error is told as any.
    static void RequestEnterWorldBoss(Func<void(const Ptr<WorldBossSchema>&)> success, Func<void()> fail = nullptr);
    static bool PreCheckStartWorldBoss(int32_t season, bool isHelper, bool showMsg);
    /// Whether what he may bring fits the purses: without that nobody goes.
    static bool HasRoomInPurses(int32_t season, int32_t difficulty, bool isHelper);
    /// Whether what he may bring fits the bags; the player may go on all the same.
    static void CheckBagSpaceForWorldBoss(int32_t season, int32_t difficulty, bool isHelper, Func<void(bool)> answer);
};

}  // namespace game
