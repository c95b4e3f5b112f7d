#pragma once

#include "account/economy/Deal.h"
#include "data/MinigameRecords.h"

namespace game {

/// What is written in the letter that brings the week's prize: its title is "$MiniGameReward".
struct MiniGameRewardMailData {
    int32_t rank = 0, totalRank = 0;
    static const RecordType Type;
};

/// Tries at Skitta's stalls, and the gift of the day for whoever has played.
struct MiniGameDeals {
    enum class Obstacle { None, Closed, NoTriesLeft };
    static const MiniGameData* FindData(int32_t type);
    /// The team's own record; made when there is none yet.
    static MiniGameSchema& RecordOf(TeamSchema& team, int32_t type);

    /// A young company finds one stall first, and the others morning by morning.
    static bool IsOpen(const MiniGameData& data, const TeamSchema& team, int64_t now);
    static bool HasOpenedToday(int32_t type, const TeamSchema& team, int64_t now);
    /// No limit reads as -1.
    static int32_t TriesLeft(const MiniGameData& data, const MiniGameSchema& own);
    static Obstacle ToStart(const MiniGameData& data, const TeamSchema& team, const MiniGameSchema& own, int64_t now);
    static void Start(MiniGameSchema& own, int64_t now);
    static Deal TakeDailyGift(MiniGameSchema& own);
};

}  // namespace game
